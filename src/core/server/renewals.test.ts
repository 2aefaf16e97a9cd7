/*
 * Drives the running app through refunds on a seller's account screen, to pin down what happens
 * when the reload after a change fails or is slow. The tests credit the same seller, send a
 * refund, disturb the reload, and then tap refund again or return to the app. They show how
 * `useRenewals`, which remembers that a screen is outdated, works together with `mustHold`, which
 * settles that before the next step.
 */
import { expect, test, vi } from 'vitest'
import { changeBalance } from '../../../backend/wallet/balances'
import { screen, startTestApp } from '../../../test/app'
import { breakLineAfter } from '../../../test/lost-answer'
import { comeBack, leaveApp } from '../../../test/phone'
import { signInAs } from '../../../test/sign-in'
import { isAppCovered, toasts } from '@/platform/dialogs'

const path = '/app/employee/preDeposit/onlinePay/withdraw'

test('a success is the last word when the line breaks after it, and who goes on sees the new state first', async () => {
  const { world, open, user, sent } = await startTestApp()
  await signInAs('guizhou')
  changeBalance(world, 'seller 117', 2000, { type: '充值', payType: 'CASH' })
  const account = await open({ view: 'page/guide/sellerPreDepositb' })
  const startRefund = async () => user.click(await account.findByText('退款'))
  async function refund() {
    await startRefund()
    await user.type(await screen.findByPlaceholderText('退款金额'), '100')
    await user.click(screen.getByText('确定'))
    await vi.waitFor(() => expect(toasts[0]?.text).toBe('退款成功!'))
  }

  const reconnect = breakLineAfter(path)
  await refund()
  await account.findByText('加载失败，点击重试')
  expect(isAppCovered.value).toBe(false)
  expect(toasts[0]?.text).toBe('退款成功!')
  expect(account.queryByText(/已退金额/)).toBeNull()

  // The user reads why a second refund can't start, and later sees the first one.
  await startRefund()
  // `mustHold` loads the outdated account again. The user waits for it now, so he reads the
  // failure, and the step ends before a dialog opens.
  await screen.findByText('网络连接中断，请重试！')
  reconnect()
  await startRefund()
  // The load succeeds now, but the line differs from what the user saw at his tap, so this step
  // ends too.
  await screen.findByText('内容已更新，请核对后再操作！')
  await account.findByText('（已退金额：¥100.00）')
  expect(screen.queryByPlaceholderText('退款金额')).toBeNull()
  expect(sent(path)).toHaveLength(1)

  // The new state also appears if the user leaves the app and comes back, without another tap.
  const reconnectAgain = breakLineAfter(path)
  await refund()
  await account.findByText('加载失败，点击重试')
  reconnectAgain()
  // No tap follows here: the failed renewal is asked for again through `onResume`.
  leaveApp()
  comeBack()
  await account.findByText('（已退金额：¥200.00）')
})

test('a step with the record just changed waits for the new state, and goes on with that', async () => {
  const { world, open, user, sent } = await startTestApp()
  await signInAs('guizhou')
  changeBalance(world, 'seller 117', 2000, { type: '充值', payType: 'CASH' })
  const account = await open({ view: 'page/guide/sellerPreDepositb' })
  const startRefund = async () => user.click(await account.findByText('退款'))
  await startRefund()
  await user.type(await screen.findByPlaceholderText('退款金额'), '100')
  // Holds the account's reload back until `show()` is called, so the next tap falls between the
  // change and the new state.
  const show = world.answer('/app/employee/preDeposit/log', { delay: Infinity })
  await user.click(screen.getByText('确定'))
  await screen.findByText('退款成功!')
  await startRefund()
  expect(screen.queryByPlaceholderText('退款金额')).toBeNull()
  show()
  // After the refund of 100 from 2000, 1900 is left. 1901 is too much for the new state but not
  // for the old one, so a second request would betray stale figures.
  await user.type(await screen.findByPlaceholderText('退款金额'), '1901')
  await user.click(screen.getByText('确定'))
  expect(sent(path)).toHaveLength(1)
})

test('what was done with one line holds up no step with another', async () => {
  const { world, open, user } = await startTestApp()
  await signInAs('guizhou')
  changeBalance(world, 'seller 117', 2000, { type: '充值', payType: 'WE_CHAT', orderNumber: 'CZ1' })
  const account = await open({ view: 'page/guide/sellerPreDepositb' })
  const startRefund = async (line: number) => user.click((await account.findAllByText('退款'))[line]!)
  const reconnect = breakLineAfter(path)
  await startRefund(0)
  await user.type(await screen.findByPlaceholderText('退款金额'), '100')
  await user.click(screen.getByText('确定'))
  await account.findByText('加载失败，点击重试')
  reconnect()
  await startRefund(1)
  await screen.findByPlaceholderText('退款金额')
  account.getByText('（已退金额：¥100.00）')
})
