import { yuan } from '@/core/texts/format'
import { me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import type { Listing, ListQuestion } from '@/ui/record-list'
import type { ChosenOrderFilters } from './filter'
import type { ListedFranchiseOrder } from './order'
import { dateOrDash } from './order-facts'
import { listedOrderStateBadge, orderTabs, type FranchiseOrderKind } from './states'

// The lists of requisitions and shipments

interface FranchiseListScope {
  kind: FranchiseOrderKind
  chosen?: ChosenOrderFilters
  /** Lists only requisitions with goods of these lines of art paint. The codes are joined by commas. */
  companyFlags?: string
}

export const noOrdersFound = '抱歉啦，没有找到数据哦！'
export const badConnection = '当前网络不好，请重试'

/** Doesn't send the server's fields for a period, so the list contains the orders of all times. */
export function franchiseOrderListRequest(
  { kind, chosen = {}, companyFlags }: FranchiseListScope,
  { tab, keywords }: ListQuestion,
) {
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

export const franchiseOrderNumber = (
  kind: FranchiseOrderKind,
  { subPurchaseNo, mainPurchaseNo }: ListedFranchiseOrder,
) => (kind === '出货单' ? subPurchaseNo : mainPurchaseNo) ?? ''

/** A user who looks after certain lines of art paint (`companyFlags`) doesn't see the price of a requisition. */
export function franchiseOrderCard(
  order: ListedFranchiseOrder,
  { kind, companyFlags }: FranchiseListScope,
): Card {
  const isShipment = kind === '出货单'
  const fact = (label: string, value?: string, beside?: Fact['beside'] | false): Fact => ({
    label,
    value: value || '-',
    beside: beside || undefined,
  })
  const total = isShipment ? order.subOrderTotalprice : order.orderAmountSubtotal
  return {
    title: `${isShipment ? '出货单号' : '订单号'} ${franchiseOrderNumber(kind, order) || '-'}`,
    status: order.status ? listedOrderStateBadge(kind, order.status) : undefined,
    facts: facts([
      { ...fact('门店名称', order.storeName), leads: true },
      fact('订单类型', order.orderType, (isShipment || !companyFlags) && fact('成交总价', yuan(total))),
      isShipment && fact('仓库信息', order.whName, fact('运费信息', yuan(order.freight))),
      fact('零售经理', order.managerName, fact('收货人', order.receiver)),
      isShipment
        ? fact('提交日期', dateOrDash(order.createTime), fact('预计发货', dateOrDash(order.shipmentTime)))
        : fact('提交日期', dateOrDash(order.submitTime), fact('预计提货', dateOrDash(order.receiveTime))),
      fact('备注', order.remarks),
    ]),
  }
}

/** `scope` is called for each request, as the user can change the filters. */
export function franchiseOrderListing(scope: () => FranchiseListScope): Listing<ListedFranchiseOrder> {
  const { kind, companyFlags } = scope()
  const isShipment = kind === '出货单'
  return {
    title: companyFlags && !isShipment ? '主材订单' : kind,
    tabs: orderTabs[kind],
    swiped: !isShipment,
    search: { placeholder: '输入单号关键字', goesOn: true },
    request: question => franchiseOrderListRequest(scope(), question),
    isRecent: true,
    key: order => franchiseOrderNumber(kind, order),
    card: order => franchiseOrderCard(order, scope()),
    empty: noOrdersFound,
    refused: noOrdersFound,
    failed: badConnection,
    kind: 'requisition',
  }
}
