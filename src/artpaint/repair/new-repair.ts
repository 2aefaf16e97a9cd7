import { isAmount, showTelPhone, withoutSpaces } from '@/core/format'
import { post } from '@/core/request'
import { me } from '@/core/user'
import { facts } from '@/orders/facts'
import { writeJson } from '@/platform/json'
import type { CartLine } from '../cart'
import { linesOf } from '../dispatch'
import { getArtPaintOrderStatusInfo, linesName } from '../lines'
import type { ArtPaintOrder } from '../order'
import { siteLine } from '../people'
import type { RepairRecord } from './repair'

// Some of an order's effects are to be repaired: how much of each, and at what price.

export interface NewLine {
  effect: CartLine
  /** As typed. */
  acreage: string
  totalPrice: string
  remarks: string
}

/** What the order of a new repair is called, and who has to do with it. */
export function orderFacts(order: ArtPaintOrder) {
  const { cusType, customerName, customerPhone, designerName, designerPhone } = order
  const person = (label: string, value?: string, phone?: string) =>
    value && { label, value: phone ? value : `${value}（暂无电话）`, phone, shownPhone: showTelPhone(phone) }
  const isFirms = cusType === 'XZ' || cusType === 'DZ'
  const site = siteLine(order)
  return facts<'order'>([
    {
      label: '产品线',
      value: linesName(linesOf(order)) || '-',
      badge: getArtPaintOrderStatusInfo(order.status),
    },
    { label: '服务单号', value: order.fwOrderNo, link: 'order' },
    order.orderNo && { label: '订单单号', value: order.orderNo },
    person('业主信息', order.ownerName, order.ownerPhone),
    cusType === 'LS' && person('会员信息', customerName, customerPhone),
    cusType === 'LS' && person('设计师信息', designerName, designerPhone),
    cusType === 'HY' && person('设计师信息', customerName, customerPhone),
    isFirms && order.zsStoreName && { label: '装饰公司', value: order.zsStoreName },
    isFirms && person('项目经理信息', order.zsEmpName, order.zsEmpNamePhone),
    site && { label: '工地地址', value: site },
  ])
}

/** What the user has still to enter. A repair can be free. */
export function missingIn(lines: NewLine[]) {
  if (!lines.length) return '请选择效果商品！'
  for (const { effect, acreage, totalPrice } of lines) {
    if (!effect.colorNumber) return '请输入色号！'
    if (!isAmount(acreage, { min: 0 })) return '请输入修补面积！'
    if (!isAmount(totalPrice, { min: 0 })) return '请输入修补金额！'
  }
  return undefined
}

export function orderRepair(order: ArtPaintOrder, lines: NewLine[]) {
  const { fwOrderNo, designerId = '', designerName = '', designerPhone = '', designerStoreId = '' } = order
  const repairConstructInfo = writeJson(
    lines.map(({ effect, acreage, totalPrice, remarks }) => ({
      area: effect.area,
      skuName: effect.goodsName,
      sku: effect.sku,
      companyFlag: effect.companyFlag,
      colorNumber: effect.colorNumber,
      acreage,
      totalPrice,
      remarks: withoutSpaces(remarks),
    })),
  )
  const designer = { designerId, designerName, designerPhone, designerStoreId }
  const fields = { ...me(), fwOrderNo, repairConstructInfo, ...designer }
  return post<RepairRecord | undefined>('/app/artLacquer/addArtRepair', fields)
}
