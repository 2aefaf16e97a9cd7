// The texts that users read for the codes of orders.

const orderStatus = {
  UNPAID: '待付款',
  PENDING_SHIPMENT: '待发货',
  PENDING_RECEIVE: '待收货',
  FINISHED: '已完成',
  CANCELING: '取消中',
  CANCELED: '已取消',
  REJECTED: '拒签',
  CLOSED: '已结案',
}

/**
 * "DELIVERY_FINISHED": the decoration company must confirm that the goods have arrived. The app has no text for this
 * status.
 */
export type OrderStatus = keyof typeof orderStatus | 'DELIVERY_FINISHED'

export const deliveryTexts = {
  HOUSE_DELIVERY: '送货上门',
  SELF_TAKE: '门店自提',
  STOREHOUSE_SELF: '仓库自提',
  STOREHOUSE_LOGISTICS: '物流发货',
  DELIVERY_STORE: '配送到店',
  STORE_DELIVERY: '门店配送',
  MARKET_DELIVERY: '市场配送',
}

const texts = new Map(Object.entries({ ...orderStatus, ...deliveryTexts }))

/** Returns the text for the code of a status or a way of delivery. Without a code, returns the code of `text`. */
export function translateOrderCodeOrText(code?: string, text?: string) {
  if (code) return (!text && texts.get(code)) || ''
  return [...texts].find(([, known]) => known === text)?.[0] ?? ''
}

const requisitionStatus = ['保存', '待发货', '已完成', '已取消', '取消中', '待收货', '已提交']

/** Returns the status of a requisition of main materials (领用单) as a text. `status` begins with its number. */
export const requisitionStatusText = (orderType: string, status?: number | string) =>
  (orderType === '领用单' && requisitionStatus[Number.parseInt(String(status || 0), 10)]) || ''
