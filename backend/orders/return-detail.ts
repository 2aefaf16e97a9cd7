import type { ReturnDetail, ReturnedLine, ReturnPayment } from '../../src/orders/returns/return-detail'
import { findGoods } from '../company/catalogue'
import type { Area } from '../world'
import { ownOrder } from './actions'
import { lineOf, ways } from './detail'
import { addressOf } from './records'
import { findReturn, refundPrice, returnRecord } from './returns'

/** One return in full. */
export const main: Area = server =>
  server.route(
    '/app/returnOrder/detail',
    { fields: ['userId', 'identityType', 'returnNumber'] },
    (call): ReturnDetail => {
      const { world, fields } = call
      const one = findReturn(world, fields.returnNumber)
      const order = ownOrder(call, one.orderNumber)
      const { delivery, quantities, contractLines } = one
      return {
        ...returnRecord(call, one),
        receiver: delivery.rejecter,
        receiverPhone: delivery.rejecterPhone,
        returnDeliveryInfo: { returnFullAddress: addressOf(order.delivery), ...delivery },
        remarksInfo: one.reason,
        goodsList: order.lines.flatMap((line): ReturnedLine[] => {
          const qty = quantities.get(line.lineId)
          if (!qty) return []
          // What the customer gets for each: together the goods come to the refund.
          const agreed = contractLines?.find(({ sku }) => sku === line.sku)
          const retailPrice = agreed?.transactionPrice ?? refundPrice(order, line)
          return [{ ...lineOf(world, line), retailPrice, vipPrice: findGoods(world, line.id).price, qty }]
        }),
        retrunBillingList: one.refunds.map(({ payType, amount }): ReturnPayment => ({
          returnPayTypeDesc: ways[payType]?.text,
          returnMoney: amount,
        })),
        contractNumber: order.contractNumber,
        contractOrderDetailList: contractLines,
        sellerBillingDetailResponse: contractLines && { totalPrice: Math.abs(one.money) },
      }
    },
  )
