/*
 * Takes online payments for requisition orders, with the same handler under a path for each
 * processor.
 */
import { alipayOrder, wechatOrder } from './phone-payments'
import { records, refuse, type Area } from './world'

/** What franchise stores have paid online, by the number of the requisition order. */
export const requisitionPayments = records(() => new Map<string, number[]>())

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'mainPurchaseNo', 'amount', 'remarks', 'payMethod']
  for (const processor of ['tonglianPay', 'wechatpay', 'alipay'])
    server.route(`/app/${processor}/JMSOrder/pay`, { fields }, ({ world, fields }) => {
      const { mainPurchaseNo = '', amount, payMethod } = fields
      // A missing or non-numeric amount becomes NaN, which fails this comparison just as zero and
      // negative amounts do.
      if (!(Number(amount) > 0)) refuse('付款金额错误')
      const payments = requisitionPayments(world)
      // Appends to the earlier amounts, so an order can be paid in parts.
      const paid = () =>
        payments.set(mainPurchaseNo, [...(payments.get(mainPurchaseNo) ?? []), Number(amount)])
      // The payMethod field decides here, not the processor in the path.
      return payMethod === 'WXAPP' ? wechatOrder(world, paid) : alipayOrder(world, paid)
    })
}
