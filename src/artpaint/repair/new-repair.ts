import { isAmount, tidyRemark } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { EffectLine } from '../cart'
import type { ArtPaintOrder } from '../order'
import type { RepairRecord } from './repair'

// A new repair for some effects of an order, with the area and the price of each.

export interface NewRepairLine {
  effect: EffectLine
  /** The area in square metres, as typed. */
  acreage: string
  totalPrice: string
  remarks: string
}

/**
 * Returns what the user still has to enter. `field` names the effect and its field, such as `7012-area`. The price may
 * be 0.
 */
export function newRepairProblem(lines: NewRepairLine[]): { text: string; field?: string } | undefined {
  if (!lines.length) return { text: '请选择效果商品！' }
  for (const { effect, acreage, totalPrice } of lines) {
    if (!effect.colorNumber) return { text: '请输入色号！' }
    if (!isAmount(acreage, { min: 0 })) return { text: '请输入修补面积！', field: `${effect.id}-area` }
    if (!isAmount(totalPrice, { min: 0 })) return { text: '请输入修补金额！', field: `${effect.id}-price` }
  }
  return undefined
}

export function orderRepair(order: ArtPaintOrder, lines: NewRepairLine[]) {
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
      remarks: tidyRemark(remarks),
    })),
  )
  const designer = { designerId, designerName, designerPhone, designerStoreId }
  const fields = { ...me(), fwOrderNo, repairConstructInfo, ...designer }
  return post<RepairRecord | undefined>('/app/artLacquer/addArtRepair', fields)
}
