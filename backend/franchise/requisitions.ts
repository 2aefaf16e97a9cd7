import type { VoucherEntry } from '../../src/wallet/vouchers/submission'
import { alipayOrder, wechatOrder } from '../payment/phone-payments'
import { records, refuse, type Area } from '../world'

/** What franchise stores have paid online, by the number of the requisition order. */
export const requisitionPayments = records(() => new Map<string, number[]>())

export const main: Area = server => {
  const fields = ['userId', 'identityType', 'mainPurchaseNo', 'amount', 'remarks', 'payMethod']
  for (const processor of ['tonglianPay', 'wechatpay', 'alipay'])
    server.route(`/app/${processor}/JMSOrder/pay`, { fields }, ({ world, fields }) => {
      const { mainPurchaseNo = '', amount, payMethod } = fields
      if (!(Number(amount) > 0)) refuse('付款金额错误')
      const payments = requisitionPayments(world)
      const paid = () =>
        payments.set(mainPurchaseNo, [...(payments.get(mainPurchaseNo) ?? []), Number(amount)])
      return payMethod === 'WXAPP' ? wechatOrder(world, paid) : alipayOrder(world, paid)
    })

  // All vouchers of an order, with their pictures: for finance to check, or approved by it.
  const sent = ['userId', 'identityType', 'mainPurchaseNo', 'type', 'paymentInformation']
  for (const path of ['submit/credentials', 'check/main'])
    server.route(`/app/jms/order/${path}/order`, { fields: sent }, ({ fields }) => {
      const { mainPurchaseNo, type, paymentInformation } = fields
      if (type !== 'AUDIT') refuse('操作类型错误')
      for (const voucher of JSON.parse(paymentInformation!) as VoucherEntry[]) {
        if (voucher.mainPurchaseNo !== mainPurchaseNo) refuse('凭证不属于此要货单')
        if (!voucher.payTime || !(Number(voucher.money) >= 0)) refuse('请完善凭证信息')
      }
    })
}
