/*
 * Tests repairs on two levels. The tables and short tests call the rules for rights, payment and
 * work directly, with small repairs made by hand. The longer tests run the whole app against a
 * simulated server: `start` opens it, `openRepair` shows a repair to a given account, and `sent`
 * lists the requests that went out. `world` holds the server's records, so a test can change a
 * repair behind an open screen or make a request fail, and then look at what was stored.
 */
import { expect, test, vi } from 'vitest'
import { artOrders } from '../../../backend/artpaint/orders'
import { repairs, type RepairStatus } from '../../../backend/artpaint/repair-records'
import { inView, pressBack, readAlert, waitUntilSettled, startTestApp } from '../../../test/app'
import { userActions, waitUntilClosed } from '../../../test/art-order'
import { openEmptyScreen } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { tellChangeByOthers } from '@/core/server/changes'
import { artRights } from '@/core/server/feeds'
import { userId } from '@/core/user'
import { questions, toasts, type DialogOutcome } from '@/platform/dialogs'
import * as simulated from '@/platform/simulated'
import { closeView } from '@/platform/views'
import type { LineWork } from '../work-form'
import { repairPayRows } from './payment'
import { repairAmounts, type Repair } from './repair'
import { repairRightsOfRole, type RepairRole } from './rights'
import { checkRepairWork } from './work'

/**
 * One view serves both for ordering a repair and for showing one. The `status` in `extrasobj`
 * tells which: `add` or `detail`.
 */
const view = 'page/artPaint/artPaintRepairDetail'

async function start() {
  const app = await startTestApp()

  // The order of steps matters. The old view has to be gone before the account changes, and the
  // rights are loaded after the sign-in, so that the new screen opens with the rights of its own
  // user.
  async function openAs(account: string, extrasobj: object, opener?: string) {
    closeView('artPaintRepairDetail')
    await waitUntilClosed('artPaintRepairDetail')
    await signInAs(account)
    await artRights.load()
    const screen = await app.open({ view, extrasobj }, opener)
    return { screen, ...userActions(screen, app.user) }
  }
  // `paid` is compared with the first payment only; without it, the first repair in that status is
  // taken. The result is the server's own record, so changing it changes what the app loads next.
  const repairIn = (status: RepairStatus, paid?: number) =>
    repairs(app.world).find(
      one => one.status === status && (paid === undefined || one.payments[0]?.amount === paid),
    )!
  const openRepair = (account: string, { number }: { number: string }, opener?: string) =>
    openAs(account, { status: 'detail', orderInfo: { repairOrderNo: number } }, opener)
  return { ...app, openAs, openRepair, repairIn }
}

const seller = { isCreator: true, isCentre: false, isDispatcher: false, isCollector: true }
const dispatcher = { isCreator: false, isCentre: false, isDispatcher: true, isCollector: false }
/**
 * Still has `isCollector`, so the rows below also show that collecting alone, without having
 * ordered the repair, offers no way to pay.
 */
const nobody = { ...seller, isCreator: false }

// The last column joins the button texts, `paid` if payments are shown, the kind of amount entry
// and the kind of work form. An empty text means that the role is offered nothing. A dispatcher of
// a repair in progress sees payments once there are some: compare the rows with 0 and 100.
test.each<[status: RepairStatus, paid: number, role: RepairRole, offered: string]>([
  ['SUBMIT', 0, seller, '取消修补单 去支付 paid part'],
  ['SUBMIT', 0, { ...dispatcher, isCreator: true }, '取消修补单 派工 paid dispatchRepair'],
  ['SUBMIT', 0, dispatcher, '修补派工 dispatchRepair'],
  ['SUBMIT', 0, nobody, ''],
  // Workers of the delivery centre never dispatch.
  ['REPAIRING', 0, { ...dispatcher, isCentre: true }, ''],
  ['REPAIRING', 0, dispatcher, '修补改派工 dispatchRepair'],
  ['REPAIRING', 100, dispatcher, '修补改派工 paid dispatchRepair'],
  ['REPAIRING', 0, seller, '去支付 paid part'],
  ['REPAIRING', 100, nobody, 'paid'],
  ['COMPLETED', 300, seller, '去支付 paid rest'],
  ['COMPLETED', 450, seller, '提交退款 paid refund'],
  ['COMPLETED', 450, { ...seller, isCollector: false }, 'paid'],
  ['FINISHED', 300, seller, 'paid'],
])('%s, %s of 300 yuan paid: what %o may do', (status, amount, role, offered) => {
  // An amount of 0 becomes an empty list, not a payment of 0, because the rights depend on whether
  // anything was paid.
  const repair: Repair = {
    fwRepairInfoDO: { repairOrderNo: 'XB1', fwOrderNo: 'FW1', status },
    repairConstructInfoDOList: [
      { companyFlag: 'MV', totalPrice: 300, status: true },
      { companyFlag: 'SN', totalPrice: 80, status: false },
    ],
    repairPaymentDetailsDOList: amount ? [{ amount }] : [],
  }
  const { buttons, payments, entry, work } = repairRightsOfRole(repair, role)
  const told = [...buttons.map(({ text }) => text), payments && 'paid', entry, work?.mode]
  expect(told.filter(Boolean).join(' ')).toBe(offered)

  // The same repair again, now with a payment that waits for finance. Nobody can enter an amount
  // then, and `takeBack` is offered to exactly those roles that could enter one before.
  const waiting = repairRightsOfRole({ ...repair, unpaidInfo: { status: 'UNPAID' } }, role)
  expect(waiting.entry).toBeUndefined()
  expect(waiting.buttons.some(({ id }) => id === 'takeBack')).toBe(Boolean(entry))
})

test('only whoever was sent last can say that a repair is done', async () => {
  await start()
  await signInAs('painter')
  const sent = (constructorIds: string) =>
    ({ companyFlag: 'MV', fwDispatchType: 'REPAIR_WORKER', constructorIds }) as const
  // Builds a repair with the given dispatches in order of time, the latest last, and returns the
  // buttons that a worker of the centre gets.
  const offeredAfter = (...dispatchedWorkerList: ReturnType<typeof sent>[]) =>
    repairRightsOfRole(
      {
        fwRepairInfoDO: { repairOrderNo: 'XB1', fwOrderNo: 'FW1', status: 'REPAIRING' },
        repairConstructInfoDOList: [{ companyFlag: 'MV' }],
        order: { status: 'COMPLETED' } as Repair['order'],
        dispatchedWorkerList,
      },
      { ...nobody, isCentre: true },
    ).buttons.map(({ text }) => text)
  // The signed-in painter is found in both lists. Only the position differs: as the last one sent
  // he may confirm, as the first one he may not.
  expect(offeredAfter(sent(userId()), sent('7'))).toEqual(['确认完工'])
  expect(offeredAfter(sent('7'), sent(userId()))).toEqual([])
})

// Of the 300 yuan, 200 are paid and 100 are left, yet a balance of 299 is still too short. The
// credit of 900 is not offered to `HY`, as it belongs to decoration firms. For `DZ` a credit of 0
// is listed but refused, since only an undefined credit hides the row.
test.each<[balances: Partial<Repair>, cusType: 'DZ' | 'HY', offered: string[]]>([
  // A balance must cover the whole repair, even if little is left to pay.
  [{ sellerPreDeposit: 299 }, 'HY', ['SELLER_PREPAY short']],
  [{ sellerPreDeposit: 300, storeCreditMoney: 900 }, 'HY', ['SELLER_PREPAY']],
  [{ sellerPreDeposit: 300, storeCreditMoney: 0 }, 'DZ', ['STORE_CREDIT_MONEY short', 'SELLER_PREPAY']],
])('%o, customer %s: what can pay 300 yuan', (balances, cusType, offered) => {
  const ways = repairPayRows({
    fwRepairInfoDO: { repairOrderNo: 'XB1', fwOrderNo: 'FW1', status: 'SUBMIT', cusType },
    repairConstructInfoDOList: [{ totalPrice: 300, status: true }],
    repairPaymentDetailsDOList: [{ amount: 200 }],
    ...balances,
  })
  const told = ways.map(({ way, refusal }) => (refusal ? `${way} short` : way))
  expect(told).toEqual(['WXAPP', 'ZFBAPP', ...offered, 'finance'])
})

test('a repair whose lines are missing costs what its record says, and is not free', () => {
  // There is no `repairConstructInfoDOList` here, so the price has to come from `totalPrice` of
  // the record, which is text and must become a number.
  const fwRepairInfoDO = {
    repairOrderNo: 'XB1',
    fwOrderNo: 'FW1',
    status: 'SUBMIT',
    totalPrice: '300',
  } as const
  expect(repairAmounts({ fwRepairInfoDO })).toMatchObject({ price: 300, rest: 300 })
})

/**
 * A complete entry that passes both checks, so a case names only what it spoils. Start and end are
 * the same day, which is allowed.
 */
const lineWork = (line: LineWork['line'], entries: Partial<LineWork> = {}): LineWork => ({
  line,
  workers: [{ id: 121, workerGroupId: 51 }],
  start: '2026-03-05',
  end: '2026-03-05',
  result: '1',
  remark: '',
  pictures: [],
  ...entries,
})

// Unfinished blocks are left out as long as another one can be sent: in the first row `MV` goes
// alone. If none is complete, the first two kinds of gap are reported. A worker without
// `workerGroupId` is a fault even beside a complete block. A report needs one line with a result
// of `1`; then `SN` goes along without a result, while `YJ`, which has no workers, stays out.
test.each<['dispatchRepair' | 'reportRepair', LineWork[], sentOrFault: string]>([
  ['dispatchRepair', [lineWork('MV'), lineWork('SN', { end: '' }), lineWork('YJ', { workers: [] })], 'MV'],
  ['dispatchRepair', [lineWork('SN', { end: '' })], '请选择主题墙绘预计完工日期！'],
  ['dispatchRepair', [lineWork('QDR', { workers: [] })], '请选择施工人员！'],
  ['dispatchRepair', [lineWork('MV'), lineWork('SN', { workers: [{ id: 7 }] })], '请选择主题墙绘施工人员！'],
  [
    'reportRepair',
    [lineWork('MV'), lineWork('SN', { result: '' }), lineWork('YJ', { workers: [] })],
    'MV,SN',
  ],
  [
    'reportRepair',
    [lineWork('MV', { result: '0' }), lineWork('SN', { result: '' })],
    '请选择主题墙绘施工状态！',
  ],
  [
    'reportRepair',
    [lineWork('MV', { end: '2026-03-04' }), lineWork('SN')],
    '艺术漆完工日期必须大于施工日期,请重新选择！',
  ],
])('%s: what is sent, or has to be mended', (mode, blocks, expected) => {
  const { sent, fault } = checkRepairWork(mode, blocks)
  // A fault takes precedence over the lines to send, so the expected text is either a message or
  // the line codes joined by commas.
  expect(fault?.text ?? sent.map(({ line }) => line).join()).toBe(expected)
})

test('a repair is ordered for a finished order, and shown at once', async () => {
  const { openAs, user, sent, world } = await start()
  const opener = openEmptyScreen('artPaintRepair', 'changed')
  const { screen, tap, tapAndReadToast } = await openAs('seller', { status: 'add' }, 'artPaintRepair')
  const order = artOrders(world).find(one => one.status === 'COMPLETED' && one.creator.userId === 100)!
  await tap('提交')
  expect(await readAlert()).toBe('请选择效果单！')
  const picker = await inView('proofingArtPaintOrderList')
  // The pattern is open at its end, so the tab is found whatever follows its title, such as a
  // count.
  await user.click(await picker.findByRole('tab', { name: /^收尾款/ }))
  await user.click(await picker.findByText(order.payments[0]!.orderNumber))

  await screen.findByText(order.number)
  expect(await tapAndReadToast('提交')).toBe('请输入修补面积！')
  // The message alone is not enough: the cursor must also land in an area field. An order can have
  // several effects, hence the search among all such fields.
  expect(screen.getAllByPlaceholderText('输入面积')).toContain(document.activeElement)
  for (const area of screen.getAllByPlaceholderText('输入面积')) await user.type(area, '2.5')
  // A lone point is not an amount. The areas are filled in for all effects first, since the check
  // goes effect by effect and would otherwise stop at a missing area.
  for (const money of screen.getAllByPlaceholderText('输入金额')) await user.type(money, '.')
  expect(await tapAndReadToast('提交')).toBe('请输入修补金额！')
  for (const money of screen.getAllByPlaceholderText('输入金额')) await user.type(money, '80')
  await user.type(screen.getAllByPlaceholderText(/^修补备注/)[0]!, '墙角 磕碰')
  await tap('提交')
  // Answering no must send nothing, which the next check proves. The question appears some time
  // after the tap, so it has to be waited for.
  await vi.waitFor(() => questions[0]!.answer('no'))
  expect(sent('/app/artLacquer/addArtRepair')).toHaveLength(0)
  await tap('提交')
  await vi.waitFor(() => questions[0]!.answer('yes'))
  await screen.findByText('效果修补单详情')
  // The newest repair comes first in the server's list. Its remark has lost the space that was
  // typed.
  const [repair] = repairs(world)
  await screen.findByText(repair!.number)
  expect(repair).toMatchObject({
    order: { number: order.number },
    lines: [{ remarks: '墙角磕碰', acreage: 2.5 }],
  })
  // The screen that opened the form hears of the change once, although the form was submitted
  // several times.
  await vi.waitFor(() => expect(opener.heard).toHaveLength(1))
})

test('a repair that may have been ordered is not ordered twice, wherever the user begins anew', async () => {
  const { openAs, user, sent, world } = await start()
  const path = '/app/artLacquer/addArtRepair'
  const order = artOrders(world).find(one => one.status === 'COMPLETED' && one.creator.userId === 100)!
  const answer = async (text: RegExp, outcome: DialogOutcome) => {
    await vi.waitFor(() => expect(questions[0]?.text).toMatch(text))
    questions[0]!.answer(outcome)
  }
  // Begins anew with a fresh form, since `openAs` closes the old one. The order is given, so no
  // picker is needed, and a price of 0 is accepted.
  async function fillIn() {
    const extrasobj = { status: 'add', orderInfo: { fwOrderNo: order.number } }
    const { screen, tap } = await openAs('seller', extrasobj, 'artPaintManager')
    for (const area of await screen.findAllByPlaceholderText('输入面积')) await user.type(area, '2')
    for (const money of screen.getAllByPlaceholderText('输入金额')) await user.type(money, '0')
    await tap('提交')
    return { screen, tap }
  }

  const { screen, tap } = await fillIn()
  // After a 504 nobody knows whether the server has stored the repair, so the app must neither
  // report a plain failure nor simply send again.
  world.answer(path, { status: 504 })
  // The list of repairs can't be loaded either, so the user can't see whether the repair exists.
  world.answer('/app/artLacquer/repair/page/condition', { status: 500 })
  await answer(/是否正确/, 'yes')
  expect(await readAlert()).toMatch('操作可能已经成功')
  await (await inView('artPaintRepair')).findByText('重试')
  closeView('artPaintRepair')
  // The form behind the list keeps what was typed, but submitting it now brings the warning
  // instead of the usual question.
  expect(screen.getAllByPlaceholderText('输入面积')[0]).toHaveProperty('value', '2')
  await tap('提交')
  await answer(/可能已经生成/, 'dismissed')

  await fillIn()
  // Answering no leads to the list, which loads this time. Now that the user could look for the
  // repair, the next form asks the usual question again.
  await answer(/可能已经生成/, 'no')
  await (await inView('artPaintRepair')).findAllByRole('article')
  closeView('artPaintRepair')
  await fillIn()
  await answer(/是否正确/, 'dismissed')
  // Of the four submissions only the first one reached the server.
  expect(sent(path)).toHaveLength(1)
})

test('a part is paid, the rest left to finance, taken back and left again', async () => {
  const { openRepair, repairIn, user, sent, world } = await start()
  const repair = repairIn('SUBMIT')
  const { screen, tap, tapAndReadToast } = await openRepair('seller', repair)
  const amount = await screen.findByLabelText('付款金额（元）')
  expect(amount).toHaveProperty('value', '300')
  expect(await tapAndReadToast('去支付')).toBe('请选择支付方式！')
  await tap('客户经理预存款')
  // An emptied field stays empty. The rest fills in only while the user has entered nothing, so
  // the app asks for an amount instead of paying 300 unasked.
  await user.clear(amount)
  expect(await tapAndReadToast('去支付')).toBe('请输入付款金额！')
  await user.type(amount, '100')
  expect(await tapAndReadToast('去支付')).toBe('支付成功')
  await screen.findByText('已付：¥100')
  expect(sent('/app/artLacquer/repairPayCredit')).toMatchObject([
    { payAmount: '100', payType: 'SELLER_PREPAY', advOrderNo: repair.order.number },
  ])

  await tap('财务代收款')
  // The prepared answer serves one request: the first tap shows the server's refusal in its own
  // words, and the second one goes through.
  world.answer('/app/artLacquer/repairFinance', { body: { code: 0, message: '财务正在核对！' } })
  expect(await tapAndReadToast('去支付')).toBe('财务正在核对！')
  expect(await tapAndReadToast('去支付')).toBe('提交成功')
  expect(await tapAndReadToast('取消本次支付')).toBe('操作成功！')
  // If a payment gets no answer, the app loads the repair again before the user can retry.
  world.answer('/app/artLacquer/repairFinance', { status: 500 })
  await tap('去支付')
  const loads = () => sent('/app/artLacquer/getFwRepairInfo').length
  // Counted before the alert is answered, so the one extra load is the one that follows the
  // answer.
  const before = loads()
  expect(await readAlert()).toMatch('没有收到支付结果')
  await vi.waitFor(() => expect(loads()).toBe(before + 1))
  expect(await tapAndReadToast('去支付')).toBe('提交成功')
  await screen.findByText('取消本次支付')
  // Both entries are the 200 left after paying 100 of 300. Neither the refused request nor the one
  // that failed with 500 left a record.
  expect(repair.left.map(({ amount: left, status }) => [left, status])).toEqual([
    [200, 'CANCELED'],
    [200, 'UNPAID'],
  ])
})

test('what was paid on another phone, or waits for its channel, is not paid again', async () => {
  const { openRepair, repairIn, sent, user } = await start()
  const repair = repairIn('SUBMIT')
  const { screen, tap, tapAndReadToast } = await openRepair('seller', repair)
  await tap('微信')
  // Stands for a payment from another phone: the server has it, the open screen doesn't. The app
  // notices before it pays and shows the new state instead.
  repair.payments.push({ payType: 'WECHAT', amount: 100, time: 0 })
  expect(await tapAndReadToast('去支付')).toBe('修补单已变更，请核对后再操作！')
  await screen.findByText('已付：¥100')

  // WeChat reports success, but the server gets no payment. This is the state between paying and
  // the arrival of the money.
  vi.spyOn(simulated.weChat, 'sendPaymentRequest').mockResolvedValue()
  await user.clear(await screen.findByLabelText('付款金额（元）'))
  await user.type(screen.getByLabelText('付款金额（元）'), '50')
  expect(await tapAndReadToast('去支付')).toBe('支付成功')
  await tap('客户经理预存款')
  await tap('去支付')
  // The question names the payment that has not arrived and what was due when it was made: 300
  // less 100 is 200. Going back must not pay.
  await vi.waitFor(() => expect(questions[0]?.text).toMatch(/^微信 ¥50\.00（.+已支付.+当时待付 ¥200/))
  pressBack()
  expect(sent('/app/artLacquer/repairPayCredit')).toEqual([])
  // The first payment has arrived. The rest can be paid, even though the price has risen.
  repair.payments.push({ payType: 'WECHAT', amount: 50, time: 0 })
  repair.lines[0]!.totalPrice = 400
  // The first tap only brings the new price and payment to the screen. The second one pays,
  // without a question about the 50 that has arrived.
  expect(await tapAndReadToast('去支付')).toBe('修补单已变更，请核对后再操作！')
  await screen.findByText('已付：¥150')
  expect(await tapAndReadToast('去支付')).toBe('支付成功')
})

test('too much that was paid for finished work comes back through finance', async () => {
  const { openRepair, repairIn, sent } = await start()
  const { screen, tapAndReadToast } = await openRepair('seller', repairIn('COMPLETED', 450))
  await screen.findByText('财务代收款')
  expect(screen.queryByText('支付宝')).toBeNull()
  expect(await tapAndReadToast('提交退款')).toBe('提交成功')
  // No way to pay was tapped: a refund is fixed to finance, and its amount is the rest, 300 less
  // 450, sent as negative text.
  expect(sent('/app/artLacquer/repairFinance')).toMatchObject([{ payAmount: '-150' }])
})

test('a repair that is renewed keeps its form, without a word, when the order behind it does not come', async () => {
  const { openRepair, repairIn, sent, world } = await start()
  const repair = repairIn('SUBMIT')
  const { screen } = await openRepair('artcentre', repair)
  await screen.findByPlaceholderText('选择施工人员')
  world.answer('/app/artLacquer/getAppArtLacquerOrderDetailInfo', { status: 502 })
  tellChangeByOthers('repair', repair.number)
  // The second load proves that the repair was renewed. Only after everything has settled does it
  // mean something that the form is still there and no toast was shown.
  await vi.waitFor(() => expect(sent('/app/artLacquer/getFwRepairInfo')).toHaveLength(2))
  await waitUntilSettled()
  screen.getByPlaceholderText('选择施工人员')
  expect(toasts).toEqual([])
})

test('the centre sends workers, then others, and these report the repair done', async () => {
  const { openRepair, repairIn, user, sent } = await start()
  const repair = repairIn('SUBMIT')
  const centre = await openRepair('artcentre', repair)
  expect(await centre.tapAndReadToast('修补派工')).toBe('请选择施工人员！')
  await centre.chooseWorkers('选择施工人员', '秦师傅')
  await centre.pickToday('选择预计完工日期')
  await centre.tap('修补派工')
  await centre.screen.findByText('修补改派工')
  expect(centre.screen.getByPlaceholderText('选择施工人员')).toHaveProperty('value', '涂装一组：秦师傅')
  // Replaces 秦师傅 by 方师傅.
  await centre.chooseWorkers('选择施工人员', ['秦师傅', '方师傅'])
  await centre.pickToday('选择预计完工日期')
  await centre.tap('修补改派工')
  await centre.screen.findByText('（修改修补派工）', { exact: false })

  const painter = await openRepair('painter', repair)
  // The painter can confirm because the change of workers sent him last. He still has to tick the
  // work as done, which becomes `constructionStatus` 1 below.
  expect(await painter.tapAndReadToast('确认完工')).toBe('请选择艺术漆施工状态！')
  await user.click(painter.screen.getByRole('checkbox'))
  await painter.tap('确认完工')
  await painter.screen.findByText('（修补完工）', { exact: false })
  expect(repair.status).toBe('COMPLETED')
  const works = sent('/app/artLacquer/addArtRepairWorkerInfo').map(
    ({ repairWorkerInfo }) => JSON.parse(repairWorkerInfo!) as object[],
  )
  // `fwOrderNo` carries the number of the repair here, not that of its order. The second request
  // names only the new worker, 121, and no longer 1511.
  expect(works).toMatchObject([
    [{ fwOrderNo: repair.number, workType: 'REPAIR_WORKER', constructionEmpIds: '1511' }],
    [{ workType: 'CHANGE_REPAIR_WORKER', constructionEmpIds: '121' }],
    [{ workType: 'REPAIR_CONSTRUCTION', constructionStatus: '1', feeDetails: '[]' }],
  ])
})
