/*
 * Plays whole payment flows in the test app while one field of a server answer is spoilt, and
 * checks that the right amount is paid or that the user reads why nothing was. A flow tells how to
 * open its screen, which steps to take and which request carries the money. `go` plays it and
 * returns the amounts from the request log together with the texts on screen. The table of cases
 * pairs a flow with a spoilt field and the expected end, and an optional run hands the same flows
 * to `tryRough`.
 */
import { expect, test } from 'vitest'
import { artRights } from '@/core/server/feeds'
import { questions, toasts } from '@/platform/dialogs'
import { topView } from '@/platform/views'
import { artOrders } from '../backend/artpaint/orders'
import { repairs } from '../backend/artpaint/repair-records'
import { fillMaterialList } from '../backend/cart/material-list'
import type { RoughField } from '../backend/rough'
import type { World } from '../backend/world'
import { waitUntilSettled, startTestApp } from '../test/app'
import { tryRough, textsIn } from '../test/rough'
import { openShipment } from '../test/shipment'
import { signInAs } from '../test/sign-in'

// Flows that move money. In each test, one field of the server's answers is missing or has an unexpected form.

interface Flow {
  /** Signs in and opens the screen. `prepare` runs before the screen opens. */
  open: (prepare: (world: World) => void) => Promise<Pick<App, 'world'>>
  /** What the user taps, by its text or a selector, and what the user types after "=". */
  steps: string[]
  /** The request that moves the money, and its field with the amount. */
  pays: [path: string, amount: string]
}
type App = Awaited<ReturnType<typeof startTestApp>>

/**
 * Returns a function, so that the app starts only when a flow is played and each case gets its own
 * world.
 */
const openAs =
  (account: string, view: string, extras: object | ((world: World) => object) = {}): Flow['open'] =>
  async prepare => {
    const app = await startTestApp()
    await signInAs(account)
    await artRights.load()
    // Extras may be computed from the world, as the number of an order is known only there. This
    // comes before `prepare`, and both follow the sign-in, so a spoilt answer affects the screen
    // and not the way to it.
    const extrasobj = typeof extras === 'function' ? extras(app.world) : extras
    prepare(app.world)
    await app.open({ view, extrasobj })
    return app
  }

/**
 * The `!` makes a missing order fail here at once, instead of opening a screen without a number.
 */
const openArtOrder = (status: string) =>
  openAs('head', 'page/artPaint/artPaintDetail', world => ({
    artLacquerNo: artOrders(world).find(one => one.creator.userId === 104 && one.status === status)!.number,
  }))

/**
 * Called as the extras of the `order` flow: it puts goods into the material list before the cart
 * opens, and returns the extras for that view.
 */
function fillList(world: World) {
  const owner = { customer: '李业主', mobile: '13800000006', cusId: 600, cusType: 'MEMBER' }
  fillMaterialList(world, { userId: 600, identityType: 6 }, { ...owner, ascriptionSeller: true })
  return { page: '1' }
}

const online: Flow['pays'] = ['/app/tonglianPay/order/pay', 'amountPayable']
/**
 * `satisfies` checks each flow but keeps the names as keys, so a misspelt flow in the table below
 * is a type error.
 */
const flows = {
  order: {
    open: openAs('member', 'cart', fillList),
    steps: ['下一步(', '不替换', '下一步', '提交订单', '支付宝', '支付成功'],
    pays: online,
  },
  repayment: {
    open: openAs('seller', 'page/guide/debtsQuery'),
    steps: ['.debt:nth-child(2) [role=radio]', '立即还款', '客户经理预存款'],
    pays: ['/app/seller/arrearsAudit/repayment/pay', 'payAmount'],
  },
  shipment: {
    // The helper starts the app itself, so `prepare` is handed on to it instead of being called
    // here.
    open: prepare => openShipment({ goods: { 2008: 600 }, prepare }),
    steps: ['去支付', '支付宝', '支付成功'],
    pays: online,
  },
  'first payment': {
    open: openArtOrder('PENDING_INSPECTION_COMPLETED'),
    steps: ['付首款', '[name=payment]=3000', '去支付', '支付宝', '支付成功'],
    pays: online,
  },
  'tail payment': {
    open: openArtOrder('COMPLETED'),
    steps: ['付尾款', '继续付尾款', '去支付', '支付宝', '支付成功'],
    pays: online,
  },
  repair: {
    open: openAs('seller', 'page/artPaint/artPaintRepairDetail', world => {
      const { number } = repairs(world).find(({ status }) => status === 'SUBMIT')!
      return { status: 'detail', orderInfo: { repairOrderNo: number } }
    }),
    steps: ['客户经理预存款', '去支付'],
    pays: ['/app/artLacquer/repairPayCredit', 'payAmount'],
  },
  requisition: {
    open: openAs('franchise', 'page/myJMSOrder/myJMSOrderDetail', { orderNo: 'YHD202600022' }),
    steps: ['支付宝', '[placeholder=付款金额]=500', '去支付', '支付成功'],
    pays: ['/app/tonglianPay/JMSOrder/pay', 'amount'],
  },
  claim: {
    open: openAs('seller', 'page/Audit/createReimbursement', { auditId: 8209 }),
    steps: ['提交'],
    pays: ['/reimbursement/apply/updateReimbursementApplyInfo', 'totalMoney'],
  },
} satisfies Record<string, Flow>

/** Returns the innermost element whose text begins with `step`, or the first one that `step` selects. */
const find = (step: string) =>
  /^[.[]/.test(step)
    ? document.querySelector<HTMLElement>(step)
    : [...document.querySelectorAll<HTMLElement>('body *')].findLast(one =>
        one.textContent.trim().startsWith(step),
      )

/** Does the steps of a flow until one isn't possible. */
async function go({ open, steps, pays: [path, amount] }: Flow, prepare: (world: World) => void = () => {}) {
  // The flows share one document, so what a former one has stored must go before the app starts.
  localStorage.clear()
  const { world } = await open(prepare)
  for (const step of steps) {
    // Answers may still be on their way, and a button may be disabled until they arrive.
    await waitUntilSettled()
    // Splits only at a "=" that follows "]". '[name=payment]=3000' gives the selector
    // '[name=payment]' and the text '3000', while '.debt:nth-child(2) [role=radio]' stays whole
    // and is clicked.
    const [place = '', typed] = step.split(/(?<=\])=/)
    const element = find(place)
    // Stopping is no error here: with a spoilt answer, a flow may rightly end early. The caller
    // judges by the amount and the texts.
    if (!element || element.closest('button')?.disabled) break
    // Setting `value` from a script fires no event, so the form would not notice it without this
    // one.
    if (typed) Object.assign(element, { value: typed }).dispatchEvent(new Event('input'))
    else element.click()
  }
  // The last tap may have sent the payment, which must be in the log before it is read.
  await waitUntilSettled()
  // Amounts are taken from the requests that were sent, not from the screen. Without a payment the
  // joined text is empty.
  const paid = world.log.filter(request => request.path === path).map(({ fields }) => fields[amount])
  const said = [...questions, ...toasts].map(({ text }) => text)
  // Reads only the top view, so a text of a screen beneath it can't satisfy a case.
  const shown = textsIn(document.querySelector(`[data-view="${topView.value?.id}"]`))
  return { paid: paid.join(), texts: [...said, ...shown] }
}

const artOrder = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
const tailOrder = '/app/artLacquer/tailOrder'
const repair = '/app/artLacquer/getFwRepairInfo'
const requisition = '/app/jms/order/get/main/order/detail'
const claim = '/reimbursement/apply/detail'
const debts = '/app/seller/arrearsAudit/list'

// The last column is the amount that was paid, or what the user reads if nothing was paid.
test.each<[keyof typeof flows, path: string, field: string, as: RoughField['as'], end: string]>([
  ['order', '/app/materialList/list', 'auditListRes.goodsList.qty', 'other type', '100.5'],
  ['order', '/app/order/enter', 'totalPrice', 'missing', '重试'],
  ['order', '/app/order/enter', 'totalPrice', 'other type', '100.5'],
  ['order', '/app/order/enter', 'orderDiscount', 'empty', '100.5'],
  ['order', '/app/city/get/order/deliveryTime', '0.deliveryTime', 'empty', '100.5'],
  ['order', '/app/order/create', 'amountPayable', 'null', '我的订单'],
  ['order', '/app/order/create', 'isPayUp', 'other type', '100.5'],
  ['order', '/app/order/create', 'creditLimitDOList', 'empty', '100.5'],
  ['repayment', debts, 'arrearageList.list.1.arrearageMoney', 'null', '欠款查询'],
  ['repayment', debts, 'arrearageList.list.arrearageMoney', 'other type', '482'],
  ['shipment', '/app/engineering/order/settlement', 'totalPrice', 'null', '重试'],
  ['shipment', '/app/engineering/order/create', 'isPayUp', 'missing', '19425.8'],
  ['shipment', '/app/engineering/order/create', 'amountPayable', 'empty', '我的订单'],
  ['first payment', artOrder, 'fwOrderPayInfoVOList.0.orderMoney', 'null', '3000'],
  ['first payment', artOrder, 'fwConstructInfoList.0.companyFlag', 'unknown code', '3000'],
  ['first payment', '/app/order/go/currentPay', 'amountPayable', 'null', '3000'],
  ['tail payment', '/app/order/go/currentPay', 'amountPayable', 'null', '我的订单'],
  ['tail payment', tailOrder, 'orderBillingDetails.totalGoodsPrice', 'null', '重试'],
  ['tail payment', tailOrder, 'artLacquerOrderInfoDOList.orderMoney', 'other type', '1645.6'],
  [
    'tail payment',
    tailOrder,
    'artLacquerOrderInfoDOList.0.fwPayType',
    'unknown code',
    '该订单有当前版本无法识别的付款，请更新App后再付款！',
  ],
  ['tail payment', tailOrder, 'chooseCashCouponList', 'empty', '1645.6'],
  ['repair', repair, 'repairConstructInfoDOList', 'null', '300'],
  ['repair', repair, 'repairPaymentDetailsDOList', 'empty', '300'],
  ['repair', repair, 'repairConstructInfoDOList.0.totalPrice', 'null', '未获取到修补金额，请刷新重试！'],
  ['requisition', requisition, 'phMainPaymentInformationList.0.payType', 'unknown code', '500'],
  ['claim', claim, 'subjectDOList.reimbursementMoney', 'other type', '400.00'],
])('%s, %s with %s %s: %s', async (name, path, field, as, end) => {
  // Fields in the table are relative to `content` of the answer, so 'totalPrice' means
  // 'content.totalPrice'.
  const rough: RoughField = { path, field: `content.${field}`, as }
  const { paid, texts } = await go(flows[name], world => void (world.rough = [rough]))
  // Without this check, a misspelt path or field would spoil nothing and the case could still
  // succeed.
  expect(rough.isMet).toBe(true)
  // An end that begins with a digit is an amount, such as '100.5', and is looked for in what was
  // paid. Other ends must equal one of the texts, and then nothing may have been paid.
  expect(/^\d/.test(end) ? paid : texts).toContain(end)
  if (!/^\d/.test(end)) expect(paid).toBe('')
})

// Runs only with `npm run rough`, which tries the flows with each field of the answers.
test.runIf(process.env.ROUGH).each(Object.keys(flows) as (keyof typeof flows)[])('%s', name =>
  tryRough(name, prepare => go(flows[name], prepare)),
)
