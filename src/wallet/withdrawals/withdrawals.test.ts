/*
 * Plays withdrawals through in a started test app, against a simulated back-end whose answers a
 * test can replace. `fillForm` starts the app, signs in and fills in the form; it sets `app` and
 * `heard`, so it has to run before the other helpers. The tests then tap on visible texts and
 * check alerts, toasts, balances and the requests that were sent. Several of them leave an
 * application without an answer, after which the form must not simply send another one.
 */
import { expect, test, vi } from 'vitest'
import { balanceOf } from '../../../backend/wallet/balances'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { openEmptyScreen } from '../../../test/opener'
import { decide, signInAs } from '../../../test/sign-in'
import { isShown } from '@/core/app/hidden'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, findView, goBack } from '@/platform/views'
import type { AccountExtras } from '../account'

let app: Awaited<ReturnType<typeof startTestApp>>
let heard: ReturnType<typeof openEmptyScreen>['heard']

/** Signs the user in, and fills in the form for a withdrawal. */
async function fillForm(who: string, extras: AccountExtras, amount = '300') {
  // A second call within a test starts a new app, which serves as a restart or as a change of
  // user.
  app = await startTestApp()
  await signInAs(who)
  ;({ heard } = openEmptyScreen(extras.fromView ?? 'wallet', 'changed'))
  await fillNewForm(extras, amount)
}

async function fillNewForm(extras: AccountExtras = {}, amount = '300') {
  await app.open({ view: 'page/withdrawDeposit', extrasobj: extras })
  // The form fills in the phone number by itself, so the number's appearance shows that typing can
  // begin.
  await screen.findByDisplayValue(/^1\d{10}$/)
  await app.user.type(screen.getByPlaceholderText('请输入申请人姓名'), '李业主')
  await app.user.type(screen.getByPlaceholderText('请输入支付宝账号'), 'li@example.com')
  await app.user.type(screen.getByPlaceholderText('请输入提现金额'), amount)
}

const tap = async (text: string) => app.user.click(await screen.findByText(text))
const submitted = '申请已经提交，工作人员会在1-2个工作日内进行处理，财务打款后系统会以短信的方式进行通知用户'

// The head comes from a view other than `sellerPreDepositb`, so `accountKind` chooses the store
// and the owner is `stId`. The seller comes from that view and gets his own account, under
// `empId`.
test.each([
  ['member', { myBalance: 1280.5 }, 'member 600', '/app/user/cus/apply', { cusId: '600' }],
  ['foreman', { myBalance: 5200 }, 'firm 30001', '/app/user/st/apply', { stId: '102' }],
  [
    'seller',
    { myBalance: 600, storeBalance: 0, fromView: 'sellerPreDepositb' },
    'seller 100',
    '/app/employee/preDeposit/apply',
    { empId: '100' },
  ],
  [
    'head',
    { myBalance: 0, storeBalance: 20000, fromView: 'storePreDepositb' },
    'store 301',
    '/app/user/st/apply',
    { stId: '104' },
  ],
] as const)('%s withdraws from %j and cancels', async (who, extras, account, path, owner) => {
  await fillForm(who, extras)
  const before = balanceOf(app.world, account)
  await tap('提交申请')
  expect(await readAlert()).toBe(submitted)
  const list = await inView('withdrawList')
  const title = who === 'head' ? '门店预存款申请列表' : '我的申请列表'
  await list.findByText(title)
  await list.findByText(/^李业主 1\d{10}$/)
  // After a confirmed application the form is closed. Without an answer it stays open beneath the
  // list, as a later test shows.
  expect(findView('withdrawDeposit')).toBeUndefined()
  expect(balanceOf(app.world, account)).toBe(before - 300)

  await app.user.click(list.getByText('取消申请'))
  await tap('确定')
  await list.findByText('暂无数据')
  expect(balanceOf(app.world, account)).toBe(before)
  await vi.waitFor(() => expect(heard).toHaveLength(2))
  // The application carries the user's id as plain `id`, whereas the list and the cancellation
  // send it under the owner's field name.
  expect(app.sent(`${path}/withdraw`)).toEqual([
    expect.objectContaining({ id: Object.values(owner)[0], accountType: 'ALIPAY', amount: '300' }),
  ])
  expect(app.sent(`${path}/list`)[0]).toMatchObject({ ...owner, status: '0', page: '1', size: '6' })
  expect(app.sent(`${path}/cancel`)).toEqual([expect.objectContaining(owner)])
})

test('the form refuses what can’t be paid out, at most the known balance', async () => {
  // The amount is 0.01 above the balance, so `minus(amount, most)` is just greater than 0 and the
  // limit is named.
  await fillForm('member', { myBalance: 1280.5 }, '1280.51')
  const submit = async (reason: string) => {
    await tap('提交申请')
    await vi.waitFor(() => expect(toasts[0]?.text).toBe(reason))
  }
  await submit('最多提现1280.5元')
  const change = async (hint: string, text?: string) => {
    const field = screen.getByPlaceholderText(hint)
    await app.user.clear(field)
    if (text) await app.user.type(field, text)
  }
  // The fields are spoilt in the reverse order of the checks in `withdrawalProblem`. The amount
  // stays '.' from here on, yet the next messages are about the account, the phone and the name,
  // because the first failing check wins.
  await change('请输入提现金额', '.')
  await submit('请输入提现金额')
  await change('请输入支付宝账号')
  await submit('请输入支付宝账号')
  await change('请输入手机号', '23800000006')
  await submit('请输入正确的手机号')
  await change('请输入申请人姓名')
  await submit('请输入申请人姓名')
  expect(app.sent('/app/user/cus/apply/withdraw')).toEqual([])
})

test('an application without an answer shows the list and what is left before the user can try again', async () => {
  await fillForm('member', { myBalance: 1580.5 })
  // This answer serves one request: the second attempt below is accepted.
  app.world.answer('/app/user/cus/apply/withdraw', { status: 502 })
  await tap('提交申请')
  expect(await readAlert()).toBe('没有收到服务器的确认，操作可能已经成功，请核对后再试！')
  await (await inView('withdrawList')).findByText('暂无数据')
  await vi.waitFor(() => expect(heard).not.toEqual([]))

  goBack()
  // The form was opened with 1580.5. The member's balance on the server is 1,280.50, so the
  // outdated amount has been replaced.
  await screen.findByText('¥1,280.50')
  expect(screen.getByDisplayValue('li@example.com')).toBeTruthy()
  await tap('提交申请')
  await tap('再次提交')
  expect(await readAlert()).toBe(submitted)
  await (await inView('withdrawList')).findByText('取消申请')
})

test('who leaves the form after an application without an answer is asked at the next one, until he has seen the list', async () => {
  const path = '/app/user/cus/apply/withdraw'
  await fillForm('member', {})
  app.world.answer(path, { status: 502 })
  // The list of applications can't be loaded, so the user can't see whether the application has arrived.
  app.world.answer('/app/user/cus/apply/list', { status: 502 })
  await tap('提交申请')
  await readAlert()
  await inView('withdrawList')
  closeView('withdrawList')
  closeView('withdrawDeposit')

  // The app keeps running but the old form is gone, so the reminder must come from something kept
  // outside the form.
  await fillNewForm()
  await tap('提交申请')
  await screen.findByText('上一次提现申请没有收到确认，可能已经提交，请先核对【申请记录】！')
  // The form has its own 申请记录, so the search is limited to the dialog.
  await app.user.click(await screen.findByText('申请记录', { selector: '.van-dialog *' }))
  await (await inView('withdrawList')).findByText('暂无数据')
  expect(app.sent(path)).toHaveLength(1)
  goBack()
  // The list has now loaded and shown that nothing arrived, so this application goes out without a
  // question.
  await tap('提交申请')
  expect(await readAlert()).toBe(submitted)
})

test('who cancels an application that has been paid out meanwhile no longer finds it waiting', async () => {
  await fillForm('member', {})
  await tap('提交申请')
  await readAlert()
  const list = await inView('withdrawList')
  const cancel = await list.findByText('取消申请')
  // The payout comes after the list was drawn, so the user still taps a button that was right a
  // moment ago.
  await decide('打款')
  await app.user.click(cancel)
  await tap('确定')
  await list.findByText('暂无数据')
  expect(toasts.at(-1)?.text).toBe('该申请已处理！')
})

test('once the choice of accounts is shown, who runs a store changes between them', async () => {
  isShown.accountChoice = true
  const extras = { myBalance: 600, storeBalance: 0, fromView: 'sellerPreDepositb' } as const
  await fillForm('seller', extras)
  // Both users get the same extras, so whether the choice appears depends on who has signed in.
  expect(screen.queryByText('门店账户')).toBeNull()

  await fillForm('head', extras)
  await screen.findByText('¥600.00')
  await tap('门店账户')
  // The extras say 0 for the store, so this amount must have been loaded on the change of account.
  await screen.findByText('¥20,000.00')
  await tap('申请记录')
  const list = await inView('withdrawList')
  await list.findByText('门店预存款申请列表')
  await app.user.click(list.getByText('我的账户'))
  await vi.waitFor(() => expect(app.sent('/app/employee/preDeposit/apply/list')).toHaveLength(1))
})

test('who ends the app before the answer to an application is there is asked at the next one, and not after a refusal', async () => {
  const path = '/app/user/cus/apply/withdraw'
  await fillForm('member', {})
  // The request stays open for good, as when the app ends while it waits.
  app.world.answer(path, { delay: Infinity })
  await tap('提交申请')
  await vi.waitFor(() => expect(app.sent(path)).toHaveLength(1))
  // Only the phone's store survives a restart.
  const stored = store.list('unanswered')
  await fillForm('member', {})
  // The form is already open here, so it must look for unanswered applications when the user
  // submits, not just when it opens.
  store.set('unanswered', stored)
  await tap('提交申请')
  app.world.answer(path, { body: { code: -1, message: '余额不足' } })
  await tap('再次提交')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('余额不足'))
  // The user sees the current balance before the next try.
  await screen.findByText('¥1,280.50')
  // A refusal is a clear answer: nothing is left in doubt, so no 再次提交 is needed this time.
  await tap('提交申请')
  expect(await readAlert()).toBe(submitted)
})
