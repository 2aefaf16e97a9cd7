/*
 * Answers the detail page of one return by joining the return with its order. The return supplies
 * quantities, refunds and contract prices, and the order supplies the goods and the address. The
 * list of refunds stays empty until `finishReturn` has run.
 */
import type { ReturnDetail, ReturnedLine, ReturnPayment } from '../../src/orders/returns/return-detail'
import { findGoods } from '../company/catalogue'
import type { Area } from '../world'
import { findOwnOrder } from './actions'
import { orderedLine, paymentWays } from './detail'
import { addressText } from './records'
import { findReturn, refundPrice, returnRecord } from './returns'

/** The detail page of a return. */
export const main: Area = server =>
  server.route(
    '/app/returnOrder/detail',
    { fields: ['userId', 'identityType', 'returnNumber'] },
    (call): ReturnDetail => {
      const { world, fields } = call
      const one = findReturn(world, fields.returnNumber)
      // The request names only the return, so the caller's access is settled through the order it
      // belongs to.
      const order = findOwnOrder(call, one.orderNumber)
      const { delivery, quantities, contractLines } = one
      // The delivery facts of the return are spread after the order's address, so they win if both
      // have the same field. The contract bill shows the amount without its sign, as `money` is
      // negative when the customer must pay more.
      return {
        ...returnRecord(call, one),
        receiver: delivery.rejecter,
        receiverPhone: delivery.rejecterPhone,
        returnDeliveryInfo: { returnFullAddress: addressText(order.delivery), ...delivery },
        remarksInfo: one.reason,
        goodsList: order.lines.flatMap((line): ReturnedLine[] => {
          // Lines that aren't part of this return have no quantity and are left out.
          const qty = quantities.get(line.lineId)
          if (!qty) return []
          // The price is the refund for one unit, so that all lines add up to the whole refund.
          const agreed = contractLines?.find(({ sku }) => sku === line.sku)
          // A contract price comes first. Otherwise, with goods for 400 and a discount of 40, a
          // unit bought for 100 shows 90; gifts and coupon goods show 0.
          const retailPrice = agreed?.transactionPrice ?? refundPrice(order, line)
          return [
            { ...orderedLine(world, line), retailPrice, vipPrice: findGoods(world, line.id).price, qty },
          ]
        }),
        retrunBillingList: one.refunds.map(({ payType, amount }): ReturnPayment => ({
          returnPayTypeDesc: paymentWays[payType]?.text,
          returnMoney: amount,
        })),
        contractNumber: order.contractNumber,
        contractOrderDetailList: contractLines,
        sellerBillingDetailResponse: contractLines && { totalPrice: Math.abs(one.money) },
      }
    },
  )
