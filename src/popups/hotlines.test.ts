/*
 * Checks the dialog `consultTel`: which hotlines it lists, what a tap on one does, and when the
 * server is asked for them. `showHotlines` sends a request unless it is given hotlines; an answer
 * without any leads to a hint instead of an error message.
 */
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { showLowStoreBalance, showHotlines } from './hotlines'

const path = '/app/customer/supportHotline'
const tapped = (text: string) => screen.findByText(text).then(element => element.click())

test('the user’s own hotlines are listed once each, to be dialled, and stores to copy their address', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  store.set('permissionPhone', '1')
  const service = { name: '成都客服', supportHotline: '028-1', type: '1' }
  const content = [
    service,
    { name: '高新店', supportHotline: '', type: '3' },
    { ...service, supportHotline: '028-2' },
    { ...service },
    { name: '', supportHotline: '' },
  ]
  app.world.answer(path, { body: { code: 0, content } })
  showHotlines()

  await tapped('028-2')
  await screen.findByText('模拟拨打电话')
  expect(screen.getAllByText('成都客服')).toHaveLength(2)
  // Three of the five entries remain. The repeated 028-1 and the entry without name and number
  // drop out, while 028-2 stays although it shares its name with 028-1.
  expect(document.querySelectorAll('[data-view=consultTel] .van-cell')).toHaveLength(3)
  // This store has neither a number nor an address, so the tap can only explain what is missing.
  await tapped('高新店')
  expect(toasts[0]?.text).toBe('暂无门店地址，请联系客户经理！')
  expect(app.sent(path)).toEqual([{ userId: '100', identityType: '0' }])
})

test('an expired login is renewed before anybody hears that there is no hotline', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  // The server forgets the session while the app still holds its login, so the first request is
  // turned down.
  app.world.sessions.clear()
  showHotlines()
  await vi.waitFor(() => expect(document.querySelector('[data-view=consultTel] .van-cell')).not.toBeNull())
})

test.each([
  { status: 500 },
  { body: { code: -1, message: '系统繁忙' } },
  { body: { code: 0, content: null } },
])('an answer %j counts as no hotline', async answer => {
  const app = await startTestApp()
  app.world.answer(path, answer)
  showHotlines([], '请联系客服')
  await screen.findByText('没有服务信息哦!')
  screen.getByText('请联系客服')
  // The failure stays silent: the user sees the hint in the dialog, but no toast.
  expect(toasts).toEqual([])
})

test('given hotlines and the notice about the store’s balance need no request', async () => {
  const app = await startTestApp()
  showHotlines([{ name: '投诉', supportHotline: '028-3' }])
  await screen.findByText('028-3')
  showLowStoreBalance({ itemType: 'storePreDeposit' })
  await screen.findByText('门店账户余额')
  await vi.waitFor(() => expect(screen.queryByText('服务时间:早8:30 - 晚9:00')).toBeNull())
  expect(app.sent(path)).toEqual([])

  // A tap beside the dialog closes it.
  await app.user.click(screen.getByRole('dialog').parentElement!)
  await vi.waitFor(() => expect(findView('consultTel')).toBeUndefined())
})
