import { shallowRef } from 'vue'
import { knownArtRights } from '@/core/server/feeds'
import { maskedPhone } from '@/core/texts/format'
import { currentUser, ownPhone } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { Asker } from '@/platform/use-view'
import { facts } from '@/ui/facts'
import { orderProductLines } from './dispatch'
import { isDecorationFirm } from './goods'
import { artOrderStatusText, lineOrWholeHouseName } from './lines'
import { loadOrderByNumber, type ArtPaintOrder } from './order'
import { siteAddressLine } from './people'

// The art-paint order to which a repair or a request for sample boards belongs.

/** Lets the user choose an order, and loads it. LinkedOrder.vue shows it. */
export function useLinkedOrder(view: Asker, purpose: 'repair' | 'proofing', first?: string) {
  const number = shallowRef(first)
  const order = useLoad(async () => (number.value ? loadOrderByNumber(number.value) : undefined), {
    waiting: true,
    fallback: `获取${purpose === 'repair' ? '效果' : '艺术漆'}订单详情失败,请重试!`,
  })

  /** Loads the chosen order. Without a number, removes the present order so that the user can choose again. */
  function choose(chosen?: string) {
    number.value = chosen
    order.data.value = undefined
    return order.load()
  }

  async function pick() {
    const picked = await view.ask({
      view: 'page/proofing/proofingArtPaintOrderList',
      extrasobj: { parentTitle: '选择效果订单', configArtInfo: knownArtRights(), purpose },
    })
    if (picked) void choose(picked.fwOrderNo)
  }

  return { number, order, choose, pick }
}

export type LinkedOrder = ReturnType<typeof useLinkedOrder>

/** Returns the user's store and name, for a form with which the user applies for something. */
export const applicantFacts = () =>
  facts([
    { label: '门店信息', value: currentUser()?.storeName || '-' },
    { label: '申请人信息', value: currentUser()?.userName || '-', phone: ownPhone() },
  ])

/** Returns what a form shows of the linked order: its numbers, people and address. */
export function linkedOrderFacts(order: ArtPaintOrder) {
  const { cusType, customerName, customerPhone, designerName, designerPhone } = order
  const person = (label: string, value?: string, phone?: string) =>
    value && { label, value: phone ? value : `${value}（暂无电话）`, phone, shownPhone: maskedPhone(phone) }
  const isFirms = isDecorationFirm(cusType)
  const isNewKind = cusType && !isFirms && cusType !== 'LS' && cusType !== 'HY'
  const site = siteAddressLine(order)
  return facts<'order'>([
    {
      label: '产品线',
      value: lineOrWholeHouseName(orderProductLines(order)) || '-',
      badge: artOrderStatusText(order.status),
    },
    { label: '服务单号', value: order.fwOrderNo, link: 'order' },
    order.orderNo && { label: '订单单号', value: order.orderNo },
    person('业主信息', order.ownerName, order.ownerPhone),
    cusType === 'LS' && person('会员信息', customerName, customerPhone),
    cusType === 'LS' && person('设计师信息', designerName, designerPhone),
    cusType === 'HY' && person('设计师信息', customerName, customerPhone),
    isNewKind && person('顾客信息', customerName, customerPhone),
    isFirms && order.zsStoreName && { label: '装饰公司', value: order.zsStoreName },
    isFirms && person('项目经理信息', order.zsEmpName, order.zsEmpNamePhone),
    site && { label: '工地地址', value: site },
  ])
}
