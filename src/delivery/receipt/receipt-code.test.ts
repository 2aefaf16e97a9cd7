/*
 * Checks how a code for paying a delivery receipt is requested, and how the answers of three
 * processors become an order number with a text, or a message for the driver. A row queues one
 * server answer, builds the charge with a stored photo, then compares both the outcome and the
 * fields that were sent.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { settings } from '@/core/app/settings'
import { savePictureInApp } from '@/platform/files'
import { store } from '@/platform/store'
import { payCodeKindForMethod, chargeForDelivery } from './receipt-code'

const alipay = (response: object) => JSON.stringify({ alipay_trade_precreate_response: response })

test.each([
  [
    '微信',
    'tonglianPay',
    '{"bizOrderNo":"QR7"}',
    { orderNumber: 'QR7', text: `${settings.paymentPageUrl}?bizOrderNo=QR7` },
  ],
  ['支付宝', 'tonglianPay', '{"bizOrderNo":"QR7","payInfo":"pay"}', { orderNumber: 'QR7', text: 'pay' }],
  ['支付宝', 'tonglianPay', null, '获取二维码失败，请稍后重试！'],
  ['微信', 'wechatpay', { codeUrl: 'pay', outTradeNo: 'QR7' }, { orderNumber: 'QR7', text: 'pay' }],
  ['微信', 'wechatpay', {}, '获取微信二维码失败，请稍后重试！'],
  ['支付宝', 'alipay', alipay({ msg: 'Business Failed' }), 'Business Failed'],
])('a receipt to be paid with %s through %s and %j gives %j', async (app, processor, content, outcome) => {
  const { world, sent } = await startTestApp()
  await signInAs('driver')
  // Set before `createCode` runs, because it picks the processor and `payMethod` at that moment.
  if (processor !== 'tonglianPay') {
    store.set('SURL', settings.testServerUrl)
    store.set('isPayMethodWithTL', 'YS')
  }
  const path = `/app/${processor}/deliverOrder/qrCode/pay`
  world.answer(path, { body: { code: 0, message: '操作成功', content } })
  const photos = { erp: await savePictureInApp(new Blob(['photo']), 'erp') }
  const { createCode } = chargeForDelivery('S1', () => ({ fields: { orderNumber: 'S1' }, photos }))
  // A rejection turns into its message, so one comparison serves all rows: a string must match
  // exactly, an object only in the fields it lists.
  const answer = createCode(payCodeKindForMethod(app)!).catch((failure: Error) => failure.message)
  expect(await answer).toEqual(typeof outcome === 'string' ? outcome : expect.objectContaining(outcome))
  // `payMethod` is expected only through tonglianPay.
  const payMethod = processor === 'tonglianPay' ? { payMethod: 'H5_CASHIER_VSP_ORG' } : {}
  expect(sent(path)).toEqual([{ orderNumber: 'S1', paymentMethod: app, ...payMethod }])
  // The stand-in reports that other fields of the receipt are missing. They don't matter here.
  world.faults.splice(0)
})
