import { shallowRef } from 'vue'
import { knownArtRights } from '@/core/server/feeds'
import { maskedPhone } from '@/core/texts/format'
import { currentUser, ownPhone } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { Asker } from '@/platform/use-view'
import { facts } from '@/ui/facts'
import { linesOf } from './dispatch'
import { isFirm } from './goods'
import { artOrderStatusText, linesName } from './lines'
import { loadOrderByNumber, type ArtPaintOrder } from './order'
import { siteLine } from './people'

// The art-paint order that something else belongs to: a repair, or a request for sample boards.

/** The order that the user chooses, shown by LinkedOrder.vue. */
export function useLinkedOrder(view: Asker, purpose: 'repair' | 'proofing', first?: string) {
  const number = shallowRef(first)
  const order = useLoad(async () => (number.value ? loadOrderByNumber(number.value) : undefined), {
    waiting: true,
    fallback: `获取${purpose === 'repair' ? '效果' : '艺术漆'}订单详情失败,请重试!`,
  })

  /** Without a number the user chooses anew. */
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

/** Who asks for what belongs to the order. */
export const applicantFacts = () =>
  facts([
    { label: '门店信息', value: currentUser()?.storeName || '-' },
    { label: '申请人信息', value: currentUser()?.userName || '-', phone: ownPhone() },
  ])

/** What it is called, and who has to do with it. */
export function linkedOrderFacts(order: ArtPaintOrder) {
  const { cusType, customerName, customerPhone, designerName, designerPhone } = order
  const person = (label: string, value?: string, phone?: string) =>
    value && { label, value: phone ? value : `${value}（暂无电话）`, phone, shownPhone: maskedPhone(phone) }
  const isFirms = isFirm(cusType)
  const isNewKind = cusType && !isFirms && cusType !== 'LS' && cusType !== 'HY'
  const site = siteLine(order)
  return facts<'order'>([
    {
      label: '产品线',
      value: linesName(linesOf(order)) || '-',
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
