import type { DeliveryWay } from '../../src/checkout/delivery/ways'
import type { OrderStatus } from '../../src/core/trade/order-status'

// The texts for an order's status and for its way of delivery, by code.

export const orderStatusTexts: Record<OrderStatus, string> = {
  UNPAID: '待付款',
  PENDING_SHIPMENT: '待发货',
  PENDING_RECEIVE: '待收货',
  DELIVERY_FINISHED: '待确认收货',
  FINISHED: '已完成',
  CANCELING: '取消中',
  CANCELED: '已取消',
  REJECTED: '拒签',
  CLOSED: '已结案',
}

export const deliveryTexts: Record<DeliveryWay, string> = {
  HOUSE_DELIVERY: '送货上门',
  SELF_TAKE: '门店自提',
  STOREHOUSE_SELF: '仓库自提',
  STOREHOUSE_LOGISTICS: '物流发货',
  DELIVERY_STORE: '配送到店',
  STORE_DELIVERY: '门店配送',
  MARKET_DELIVERY: '市场配送',
}
