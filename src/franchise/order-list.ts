import { yuan } from '@/core/texts/format'
import { me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import type { Listing, ListQuestion } from '@/ui/record-list'
import type { Chosen } from './filter'
import type { ListedOrder } from './order'
import { dateText } from './order-facts'
import { listedState, orderTabs, type OrderKind } from './states'

// Requisitions and shipments, as lists show them.

interface Sight {
  kind: OrderKind
  chosen?: Chosen
  /** Only requisitions with goods of these lines of art paint. */
  companyFlags?: string
}

export const nothingFound = '抱歉啦，没有找到数据哦！'
export const badConnection = '当前网络不好，请重试'

/** For all lists alike: what is asked for, without dates. */
export function orderRequest({ kind, chosen = {}, companyFlags }: Sight, { tab, keywords }: ListQuestion) {
  const isShipment = kind === '出货单'
  return {
    path: isShipment ? '/app/jms/order/get/sub/order/list' : '/app/jms/order/get/main/order/list',
    fields: {
      ...me(),
      structureCode: chosen.COMPANY?.id ?? '',
      empIds: chosen.MANAGER?.id ?? '',
      storeIds: chosen.STORE?.id ?? '',
      status: tab,
      info: keywords,
      ...(companyFlags && !isShipment && { companyFlags }),
    },
    size: 5,
  }
}

export const numberOf = (kind: OrderKind, { subPurchaseNo, mainPurchaseNo }: ListedOrder) =>
  (kind === '出货单' ? subPurchaseNo : mainPurchaseNo) ?? ''

/** Whoever looks after lines of art paint doesn't learn what an order comes to. */
export function orderCard(order: ListedOrder, { kind, companyFlags }: Sight): Card {
  const isShipment = kind === '出货单'
  const fact = (label: string, value?: string, beside?: Fact['beside'] | false): Fact => ({
    label,
    value: value || '-',
    beside: beside || undefined,
  })
  const total = isShipment ? order.subOrderTotalprice : order.orderAmountSubtotal
  return {
    title: `${isShipment ? '出货单号' : '订单号'} ${numberOf(kind, order) || '-'}`,
    status: order.status ? listedState(kind, order.status) : undefined,
    facts: facts([
      { ...fact('门店名称', order.storeName), leads: true },
      fact('订单类型', order.orderType, (isShipment || !companyFlags) && fact('成交总价', yuan(total))),
      isShipment && fact('仓库信息', order.whName, fact('运费信息', yuan(order.freight))),
      fact('零售经理', order.managerName, fact('收货人', order.receiver)),
      isShipment
        ? fact('提交日期', dateText(order.createTime), fact('预计发货', dateText(order.shipmentTime)))
        : fact('提交日期', dateText(order.submitTime), fact('预计提货', dateText(order.receiveTime))),
      fact('备注', order.remarks),
    ]),
  }
}

/** `sight` is asked for anew with every question: what is chosen changes. */
export function orderListing(sight: () => Sight): Listing<ListedOrder> {
  const { kind, companyFlags } = sight()
  const isShipment = kind === '出货单'
  return {
    title: companyFlags && !isShipment ? '主材订单' : kind,
    tabs: orderTabs[kind],
    swiped: !isShipment,
    search: { placeholder: '输入单号关键字', goesOn: true },
    request: question => orderRequest(sight(), question),
    isRecent: true,
    key: order => numberOf(kind, order),
    card: order => orderCard(order, sight()),
    empty: nothingFound,
    refused: nothingFound,
    failed: badConnection,
    kind: 'requisition',
  }
}
