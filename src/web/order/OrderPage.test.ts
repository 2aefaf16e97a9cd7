/*
 * Follows a payer through the order page: WeChat's login, the order, the payment and the wait for
 * its confirmation. `open` sets up the browser and the payer's id and then shows the page,
 * `answerNext` prepares what the back-end says, and `invoke` plays WeChat's side of a payment.
 * Answers must be prepared before the step that asks for them. Many tests prepare the order twice,
 * because the page loads it again once a payment has ended. The main rule under test is that
 * nobody pays twice while the result of a payment is unknown.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { isShown } from '@/core/app/hidden'
import { sharePictures } from '@/core/app/servers'
import { linkWithData } from '@/core/texts/web-address'
import { startTestApp } from '../../../test/app'
import { readQrCode } from '../../../test/qr-code'
import { openWebPage } from '../../../test/web-page'
import { signaturePath, useWeChatLibrary } from '../../../test/wechat-library'
import { webSettings } from '../settings'
import OrderPage from './OrderPage.vue'

let app: Awaited<ReturnType<typeof startTestApp>>
const invoke = vi.fn<(name: string, fields: object, answer: (result: object) => void) => void>()
// `mockReset` returns `invoke` itself, without the calls and prepared outcomes of the test before.
// The session storage is emptied for the same reason: nothing noted there may reach the next test.
beforeEach(async () => {
  app = await startTestApp()
  sessionStorage.clear()
  vi.stubGlobal('WeixinJSBridge', { invoke: invoke.mockReset() })
})

const address = '/productPromotion/qdrOrderDetail'
const data = { userId: 600, userType: 6, orderNo: 'XS1', orderType: '', structureName: '50% "漆" & #1' }
const link = linkWithData(address, data)
/**
 * What WeChat's login adds to the address. These marks belong to one visit of one payer, so the
 * page must drop them from each address that it passes on.
 */
const loginMarks = '&code=0a1&state=STATE'

interface Visit {
  link?: string
  browser?: 'MicroMessenger' | 'AlipayClient' | 'Chrome'
  /** The payer's WeChat id, which the server has written into the page. */
  payer?: string
}

/**
 * By default, a payer comes back from WeChat's login with an id. The field `link` is renamed to
 * `opened` so that its default can use the outer `link`; under its own name it would refer to
 * itself and throw.
 */
function open({
  link: opened = link + loginMarks,
  browser = 'MicroMessenger',
  payer = 'oPayer-1',
}: Visit = {}) {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`Mozilla/5.0 ${browser}/8.0`)
  // Some tests open several pages. An input left by an earlier one would come first in the
  // document and hide the new payer's id.
  document.querySelector('#openId')?.remove()
  document.body.append(Object.assign(document.createElement('input'), { id: 'openId', value: payer }))
  return openWebPage(OrderPage, opened)
}

const detailPath = '/app/order/detail'
const payPath = '/app/tonglianPay/order/pay'
const hour = 3600_000
/**
 * A function, so that the hour counts from the moment of the call, also when a test has set the
 * clock.
 */
const unpaid = () => ({ status: 'UNPAID', amountPayable: 1165.5, effectiveEndTime: Date.now() + hour })

const answerNext = (path: string, content: unknown) => app.world.answer(path, { body: { code: 0, content } })

/** Lets the next payment reach WeChat, which ends it with `outcome`. Without an outcome, WeChat never answers. */
function prepareNextPayment(outcome?: string) {
  // The payment is JSON within JSON: the content is a text, and its `payInfo` is a text again.
  // `timeStamp` is a number here, but WeChat must get it as a text.
  const payment = { appId: 'wx1', timeStamp: 1700000000, nonceStr: 'n', package: 'p', signType: 'RSA' }
  answerNext(payPath, JSON.stringify({ payInfo: JSON.stringify({ ...payment, paySign: 's' }) }))
  // Serves a single payment. Without an outcome, `answer` stays in `invoke.mock.calls`, where a
  // test can call it later.
  invoke.mockImplementationOnce((_, __, answer) => outcome && answer({ err_msg: outcome }))
}
const paid = 'get_brand_wcpay_request:ok'

// The address to come back to must lose the used code, which WeChat accepts only once. In the
// older link, the "&" within "A&B%20" is part of the data, so the page can't simply cut the
// address at the first "&".
test.each([
  ['a new link', link, link],
  ['a forwarded link with a used code', link + loginMarks, link],
  ['the bare page', `${address}?code=0a1&state=STATE`, address],
  [
    'an older link',
    `${address}?dataInfo={"structureName":"A&B%20"}${loginMarks}`,
    `${address}?dataInfo={"structureName":"A&B%20"}`,
  ],
])('%s leads through WeChat’s login once', async (_, opened, comesBackTo) => {
  // An id that still reads `{{openId}}` means that no login has taken place, so the page leaves at
  // once. The empty id further down means that a login has failed to bring one.
  const { leaveFor } = open({ link: opened, payer: '{{openId}}' })
  expect(leaveFor).toHaveBeenCalledOnce()
  const login = new URL(leaveFor.mock.calls[0]![0])
  expect(`${login.origin}${login.pathname}`).toBe(`${webSettings.wechatLogin}/connect/oauth2/authorize`)
  expect(login.hash).toBe('#wechat_redirect')
  expect(Object.fromEntries(login.searchParams)).toEqual({
    appid: webSettings.wechatAccount,
    redirect_uri: new URL(comesBackTo, location.href).href,
    response_type: 'code',
    scope: 'snsapi_base',
    state: 'STATE',
  })
  // The page must not ask for the order before it leaves for the login.
  expect(app.world.log).toEqual([])

  // The login has brought no id: the payer sees the order, and decides whether to log in again.
  leaveFor.mockClear()
  answerNext(detailPath, unpaid())
  const page = open({ payer: '' })
  ;(await page.findByRole('button', { name: '重新登录微信' })).click()
  expect(page.queryByText('立即支付')).toBeNull()
  expect(leaveFor).toHaveBeenCalledOnce()

  // A visit with an id ends the failed attempt. When the id is missing after that, the page goes
  // to the login by itself again. This is the second call; the first was the tap on the button.
  answerNext(detailPath, unpaid())
  await open().findByText('立即支付')
  open({ payer: '' })
  expect(leaveFor).toHaveBeenCalledTimes(2)
})

// The second link has no `dataInfo` at all. In the third, `linkDataText` finds "XS1" but
// `linkData` finds no record, hence the other message.
test.each([
  [{ browser: 'Chrome', link }, '请在微信中打开哦！'],
  [{ link: `${address}?code=0a1&state=STATE` }, '订单信息错误！'],
  [{ link: `${address}?dataInfo=XS1` }, '订单参数信息错误！'],
] as const)('%o asks for no order', (visit, words) => {
  const page = open(visit)
  // `getByText` throws if the text is missing, so this line is a check. It doesn't wait, as the
  // message needs no answer from the back-end.
  page.getByText(words)
  expect(page.queryByText('刷新')).toBeNull()
  expect(app.world.log).toEqual([])
})

// `payLinkFields` turns an empty `userType` into "0". With an `orderType`, the request goes to
// another path and names the user a second time, as `userId`.
test.each([
  [{}, detailPath, { userID: '600', identityType: '6' }],
  [
    { userType: '', orderType: '1' },
    '/app/order/payForAnother/detail',
    { userID: '600', identityType: '0', userId: '600' },
  ],
])('a link with %o asks for the order of its sender', async (more, path, fields) => {
  app.world.answer(path, { body: { code: 3, message: '订单不存在' } })
  const page = open({ link: linkWithData(address, { ...data, ...more }) })
  await page.findByText('订单不存在')
  answerNext(path, { status: 'CLOSED' })
  page.getByText('刷新').click()
  await page.findByText('已结案')
  expect(app.sent(path)).toEqual(Array(2).fill({ orderNumber: 'XS1', ...fields }))
  expect(app.world.log[0]?.token).toBeUndefined()
})

// Amounts are cut, not rounded: 9876543.219 becomes 9,876,543.21. Yet 1.15 × 100 must give 115.00,
// although the product in floating point is 114.99999999999999. An order counts as paid if it is
// `FINISHED` or one of its bills says so, which is why the two orders in `PENDING_SHIPMENT`
// differ.
test.each([
  [
    { status: 'FINISHED', effectiveEndTime: 1, amountPayable: 9876543.219 },
    /^已付金额收货人：-¥9,876,543.21已完成订单/,
  ],
  [
    { status: 'PENDING_SHIPMENT', effectiveEndTime: 1, receiver: '欧阳雪' },
    /^待付金额收货人：\*阳雪¥-待发货订单/,
  ],
  [
    { status: 'PENDING_SHIPMENT', amountPayable: 686, customerBillingDetailResponse: { isPayUp: true } },
    /^已付金额收货人：-¥686.00待发货/,
  ],
  [{ status: 'UNPAID', amountPayable: 0.5 }, /¥0.50待付款订单商品无商品信息！$/],
  [{ status: 'UNPAID', effectiveEndTime: 1 }, /00:00:00订单已超时，请重新下单！订单/],
  [
    { status: 'CLOSED', goodsList: [{ goodsUnit: 'POT', retailPrice: 1.15, decimalsQty: 100 }] },
    /商品编码：-.*单位：桶¥1.15（总价¥115.00）x100$/,
  ],
])('an order with %o', async (order, text) => {
  answerNext(detailPath, order)
  const page = open()
  await page.findByText('订单商品')
  const { textContent: shown } = page.getByRole('main')
  expect(shown.replace(/\s+/g, '')).toMatch(text)
  // None of these orders can be paid. The two unpaid ones have no end time or one that is long
  // past.
  expect(shown).not.toContain('立即支付')
})

test('the time left follows the phone’s clock, also after the phone has slept', async () => {
  // Only the clock and the intervals obey the test. `setTimeout` stays real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'], now: 1_800_000_000_000 })
  answerNext(detailPath, { ...unpaid(), effectiveEndTime: Date.now() + 90_000 })
  const page = open()
  const timer = await page.findByRole('timer')
  const shows = (time: string) => vi.waitFor(() => expect(timer.textContent).toContain(time))
  await shows('- : - : -')
  vi.advanceTimersByTime(1000)
  await shows('00 : 01 : 30')
  // The clock jumps by 87 seconds without a tick, as when a phone sleeps. With the next tick, 88
  // of the 90 seconds shown are gone, which leaves 00:00:02. A timer that counted its ticks would
  // show 00:01:29.
  vi.setSystemTime(Date.now() + 87_000)
  vi.advanceTimersByTime(1000)
  await shows('00 : 00 : 02')
  page.getByText('立即支付')
  vi.advanceTimersByTime(2000)
  await page.findByText('订单已超时，请重新下单！')
  await shows('00 : 00 : 00')
  expect(page.queryByText('立即支付')).toBeNull()
})

test('after a payment there is no second one until the order shows the first', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  for (let times = 0; times < 7; times++) answerNext(detailPath, unpaid())
  // Without an outcome, WeChat stays silent until the test answers in its place below. Meanwhile,
  // the second of the two taps must not send another request.
  prepareNextPayment()
  let page = open()
  const button = await page.findByText('立即支付')
  button.click()
  button.click()
  await vi.waitFor(() => expect(invoke).toHaveBeenCalled())
  // The payer takes three minutes in WeChat.
  vi.advanceTimersByTime(180_000)
  invoke.mock.calls[0]![2]({ err_msg: paid })
  await page.findByText('支付成功！')
  expect(app.sent(payPath)).toEqual([
    {
      userId: '600',
      identityType: '6',
      orderNumber: 'XS1',
      openid: 'oPayer-1',
      amountPayable: '1165.5',
      payMethod: 'WXJS',
    },
  ])
  expect(invoke.mock.calls[0]!.slice(0, 2)).toEqual([
    'getBrandWCPayRequest',
    { appId: 'wx1', timeStamp: '1700000000', nonceStr: 'n', package: 'p', signType: 'RSA', paySign: 's' },
  ])
  const confirming = '正在确认支付结果，请勿重复支付！'
  await page.findByText(confirming)

  // The payer has paid in another window, and this page was opened before. A tap on "立即支付" must not start a second
  // payment.
  const noted = { ...localStorage }
  localStorage.clear()
  page = open()
  const older = await page.findByText('立即支付')
  // The note of the payment returns only after the page has opened. The page must therefore read
  // the storage at the tap, and not rely on what it found when it opened.
  Object.assign(localStorage, noted)
  older.click()
  await page.findByText(confirming)
  // A page that opens after the payment offers no payment either. After two minutes, the payer may pay again.
  page = open()
  await page.findByText(confirming)
  expect(page.queryByText('立即支付')).toBeNull()
  vi.advanceTimersByTime(121_000)
  await page.findByText(/如已扣款，请勿再次支付/)
  page.getByText('没有扣款，重新支付')

  // In the end, the buyer pays on delivery.
  answerNext(detailPath, { ...unpaid(), status: 'PENDING_SHIPMENT', managerBillingDetailResponse: {} })
  // The new status arrives with the next request of the page, so each try moves the clock on until
  // the page has asked again.
  await vi.waitFor(() => {
    vi.advanceTimersByTime(3000)
    page.getByText('待发货')
  })
  page.getByText('待付金额')
  expect(page.queryByText(/支付方式|如已扣款/)).toBeNull()
  // This counts the requests of all three pages, so none of the taps after the first has led to a
  // payment.
  expect(app.sent(payPath)).toHaveLength(1)
})

// After "cancel" and "fail", it is certain that no money has moved, and the button returns. Any
// other answer leaves this open, so the page blocks a second payment.
test.each([
  ['get_brand_wcpay_request:cancel', '用户取消支付！', true],
  ['get_brand_wcpay_request:fail', '支付失败！', true],
  ['system:busy', '没有收到微信的支付结果，请勿重复支付！', false],
])('WeChat ends a payment with %s', async (outcome, words, canPayAgain) => {
  answerNext(detailPath, unpaid())
  answerNext(detailPath, unpaid())
  prepareNextPayment(outcome)
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await page.findByText(words)
  await page.findByText(canPayAgain ? '立即支付' : '支付确认中')
})

const refuse = () => {
  throw new DOMException('No storage', 'QuotaExceededError')
}
// The three storages fail at different points: a full one only when it is written to, a forbidden
// one as soon as `window` is asked for it, and a missing one when a method of `null` is called.
// `safeStorage` does all three steps within its `try`.
test.each<[string, () => unknown]>([
  ['full', () => ({ getItem: () => null, setItem: refuse, removeItem() {} })],
  ['forbidden', refuse],
  ['missing', () => null],
])('a browser whose storage is %s keeps nobody from paying, and he pays once', async (_, storage) => {
  for (let times = 0; times < 4; times++) answerNext(detailPath, unpaid())
  for (const name of ['localStorage', 'sessionStorage'] as const)
    vi.spyOn(window, name, 'get').mockImplementation(storage as () => Storage)
  // The login has brought no id, so the page doesn't repeat it by itself.
  const unknown = open({ payer: '' })
  expect(unknown.leaveFor).not.toHaveBeenCalled()
  await unknown.findByText('重新登录微信')
  prepareNextPayment('get_brand_wcpay_request:cancel')
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await page.findByText('用户取消支付！')
  prepareNextPayment(paid)
  page.getByText('立即支付').click()
  await page.findByText('支付成功！')
  // Nothing could be stored, so the page itself must remember the payment. The cancelled one
  // before it must not have blocked this one.
  await page.findByText('支付确认中')
})

const general = '支付异常，请关闭弹窗，刷新订单重试！'
/**
 * What the processor's path answers. The server's own message is shown if there is one. A content
 * without a readable `payInfo` gets words of its own.
 */
const refusals: [body: object, words: string][] = [
  [{ code: 1, message: '订单已取消' }, '订单已取消'],
  [{ code: 0, content: '' }, general],
  [{ code: 0, content: '{}' }, '支付异常，刷新订单重试！'],
  [{ code: 0, content: '{"payInfo":"no record"}' }, '支付异常，刷新订单重试！'],
]
/**
 * Here the content is a record, not a text. The last one has no `result_code`, and the page must
 * refuse it although it has an `appId`.
 */
const directRefusals: typeof refusals = [
  [{ code: 0, content: { result_code: 'FAIL', err_code_des: '余额不足' } }, '余额不足'],
  [{ code: 0, content: { result_code: 'FAIL' } }, general],
  [{ code: 0, content: { appId: 'wx1' } }, general],
]

test.each([
  ...refusals.map(row => [true, ...row] as const),
  ...directRefusals.map(row => [false, ...row] as const),
])('a payment that can’t begin says why (processor: %s, %o)', async (isPayMethodWithTL, body, words) => {
  vi.spyOn(webSettings, 'isPayMethodWithTL', 'get').mockReturnValue(isPayMethodWithTL)
  answerNext(detailPath, unpaid())
  answerNext(detailPath, unpaid())
  app.world.answer(isPayMethodWithTL ? payPath : '/app/wechatpay/order/pay', { body })
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await page.findByText(words)
  await page.findByText('立即支付')
  expect(invoke).not.toHaveBeenCalled()
})

test('without an answer the payer sees the order anew before he can pay again', async () => {
  answerNext(detailPath, unpaid())
  prepareNextPayment('get_brand_wcpay_request:cancel')
  app.world.answer(payPath, { status: 502, body: '' })
  const late = { delay: Infinity, body: { code: 0, content: unpaid() } }
  // With an endless delay, an answer waits until the test calls the function returned here. The
  // page asks for the first of these orders after the cancelled payment, and for the second after
  // the payment without an answer.
  const [foundBefore, found] = [late, late].map(answer => app.world.answer(detailPath, answer))
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await page.findByText('用户取消支付！')
  page.getByText('立即支付').click()
  await page.findByText('没有收到支付请求的答复，请核对订单状态后再支付，以免重复支付！')
  // This order was asked for before the payment that got no answer, so it says nothing about that
  // payment. It must not bring the button back.
  foundBefore!()
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(page.queryByText('立即支付')).toBeNull()
  found!()
  await page.findByText('立即支付')
})

test('WeChat may bring its payment late, and directly', async () => {
  vi.spyOn(webSettings, 'isPayMethodWithTL', 'get').mockReturnValue(false)
  vi.stubGlobal('WeixinJSBridge', undefined)
  answerNext(detailPath, unpaid())
  // On this path the signature comes as `sign`. WeChat expects it as `paySign`, so the page has to
  // rename it.
  answerNext('/app/wechatpay/order/pay', { result_code: 'SUCCESS', appId: 'wx1', sign: 's' })
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await vi.waitFor(() => expect(app.sent('/app/wechatpay/order/pay')).toHaveLength(1))
  vi.stubGlobal('WeixinJSBridge', { invoke })
  // The page may not listen for the event yet at the first try, so each try sends it again.
  await vi.waitFor(() => {
    document.dispatchEvent(new Event('WeixinJSBridgeReady'))
    expect(invoke.mock.calls[0]?.[1]).toMatchObject({ appId: 'wx1', paySign: 's' })
  })
})

// The default link has the marks of a login. Without them, Chrome gets no order at all, as an
// earlier test shows.
test('outside WeChat the payer chooses how, and hears what is not possible', async () => {
  answerNext(detailPath, { ...unpaid(), amountPayable: 0 })
  const page = open({ browser: 'Chrome' })
  const button = await page.findByText('立即支付')
  const say = async (words: string) => {
    button.click()
    await page.findByText(words)
    // Closes the message, so that the next one can be told from it.
    page.getByText('确认').click()
  }
  await say('请选择支付方式！')
  page.getByText('微信支付').click()
  await say('请在微信中打开哦！')
  expect(app.sent(payPath)).toEqual([])

  page.getByText('支付宝支付').click()
  answerNext(payPath, '{"payInfo":"alipay"}')
  answerNext(detailPath, unpaid())
  await say('不支持当前方式支付哦！')
  expect(app.sent(payPath)).toEqual([{ userId: '600', identityType: '6', orderNumber: 'XS1', payMethod: '' }])

  answerNext(detailPath, unpaid())
  const alipay = open({ browser: 'AlipayClient' })
  await alipay.findByText('支付宝支付')
  expect(alipay.queryByText('微信支付')).toBeNull()
})

const ownAddress = () => new URL(link, location.href).href

test('an order that is passed on asks for its payment, without the login of whoever passes it on', async () => {
  isShown.shareCard = true
  const cards = useWeChatLibrary()
  answerNext(detailPath, unpaid())
  open()
  await vi.waitFor(() => expect(cards).toHaveLength(4))
  expect(cards[0]).toEqual([
    'updateAppMessageShareData',
    expect.objectContaining({
      title: '我在Quendry挑了样好东西，请你帮我付个款吧',
      link: ownAddress(),
      imgUrl: new URL(sharePictures.logo).href,
    }),
  ])
})

// `loadWeChatLibraryPayment` turns "permission denied" into "fail", so the payer reads that the
// payment has failed. It closes the page only after "ok".
test.each([
  ['ok', '支付成功！', [['closeWindow']]],
  ['cancel', '用户取消支付！', []],
  ['permission denied', '支付失败！', []],
])('WeChat’s library takes a payment, which ends with %s', async (outcome, words, closed) => {
  isShown.libraryPayment = true
  const calls = useWeChatLibrary()
  answerNext(detailPath, unpaid())
  answerNext(detailPath, unpaid())
  prepareNextPayment(`get_brand_wcpay_request:${outcome}`)
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await page.findByText(words)
  expect(invoke.mock.calls[0]![1]).toMatchObject({ timeStamp: '1700000000', package: 'p', paySign: 's' })
  expect(calls).toEqual(closed)
})

test('a page that WeChat’s library refuses takes the payment without it', async () => {
  isShown.libraryPayment = true
  const error = vi.spyOn(console, 'error').mockReturnValue()
  useWeChatLibrary()
  // The library refuses this signature. The payment must then reach `invoke` without it, and the
  // payer hears nothing of the error, which is only logged.
  app.world.answer(signaturePath, { body: { data: { appId: 'wx1', signature: 'expired' } } })
  answerNext(detailPath, unpaid())
  answerNext(detailPath, unpaid())
  prepareNextPayment(paid)
  const page = open()
  ;(await page.findByText('立即支付')).click()
  await page.findByText('支付成功！')
  expect(error).toHaveBeenCalledWith(new Error('config:invalid signature'))
})

test('the page leads into the app', async () => {
  isShown.appLink = true
  answerNext(detailPath, unpaid())
  expect((await open().findByText('打开QuendryApp')).getAttribute('href')).toBe('qdrapp://')
})

test('the link can be kept as a picture of its code', async () => {
  isShown.linkCode = true
  // Tests can't draw: `toDataURL` returns the squares of the QR code, and an SVG shows them.
  const code = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  let squares = ''
  const context = {
    setTransform() {},
    fillRect: (_x: number, _y: number, width: number) =>
      code.setAttribute('viewBox', `0 0 ${width} ${width}`),
    fill: ({ data }: { data: string }) => (squares = data),
  } as unknown as GPUCanvasContext
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(() => `data:,${squares}`)
  answerNext(detailPath, unpaid())
  const picture = await open().findByAltText('付款二维码')
  code.innerHTML = `<path d="${picture.getAttribute('src')}" />`
  // Reading the code back checks the whole way from the link to the squares. The page was opened
  // with the marks of a login, and they must not be in the code.
  expect(await readQrCode(code)).toBe(ownAddress())
})
