/*
 * Follows unread messages through the running app: the marks on the icons of the home and the
 * centre, those on single rows, and the number on the app's icon. Each test signs in with its own
 * account and then opens views or taps through them. The counts arrive from the test server after
 * a view has opened, so checks on them often have to wait.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { badgeCount, setBadgeCount } from '@/platform/badge'
import { store } from '@/platform/store'
import { findView, goBack, addPermanentView } from '@/platform/views'
import { inView, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'

/**
 * The flag is stored before the sign-in, so it is already there when the first views open for the
 * user.
 */
async function startAs(account: string) {
  const app = await startTestApp()
  store.set('lauchFlag', 'true')
  await signInAs(account)
  return app
}

test('a member reads of his delivery: the marks go out on the home, in the centre and among the messages', async () => {
  const app = await startAs('member')
  // Both views stay open side by side, so one reading has to put out the marks in both.
  addPermanentView('index', 'index')
  addPermanentView('center', 'center.html')
  const icons = await Promise.all(
    ['index', 'center.html'].map(async id => (await inView(id)).findByText('消息')),
  )
  // Looks at the page anew on each call, so the same function serves before and after the reading.
  const marks = () => icons.map(icon => icon.querySelector('.van-badge') !== null)
  await vi.waitFor(() => expect(marks()).toEqual([true, true]))

  await app.user.click(icons[1]!)
  const messages = await inView('message')
  await app.user.click(await messages.findByRole('button', { name: '物流消息 1' }))
  const news = await (await inView('deliveryInform')).findByText(/^订单XS\d+/)
  // The marks go out before the message itself is tapped, because loading the list already counts
  // as reading.
  await vi.waitFor(() => expect(marks()).toEqual([false, false]))

  await app.user.click(news)
  expect(findView('myOrderWL')?.extras).toEqual({ orderNo: /XS\d+/.exec(news.textContent)![0] })
  goBack()
  goBack()
  // A name given as text has to match as a whole, so this finds the button only once its number 1
  // has gone.
  await messages.findByRole('button', { name: '物流消息' })
})

test('several messages of one order are read one by one', async () => {
  const app = await startAs('member')
  // The newest comes first, and all share one order. Their ids become "XS1 3", "XS1 2" and "XS1
  // 1", as each counts itself and the older ones.
  const news = [12, 11, 10].map(hour => ({ orderNo: 'XS1', createTime: `2026-03-05 ${hour}:30:00` }))
  app.world.answer('/app/delivery/message', { body: { code: 0, content: news } })
  // Two unread messages mark the first two rows, which are the newest.
  const list = await app.open({ view: 'page/personal/deliveryInform', extrasobj: { noReadNum: 2 } })
  const rows = await list.findAllByRole('button', { name: /XS1/ })
  const marked = () => rows.map(row => row.querySelector('.van-badge') !== null)
  expect(marked()).toEqual([true, true, false])
  // Only the middle row loses its mark. With the order number alone as the id, the rows couldn't
  // be told apart.
  await app.user.click(list.getByText(/2026-03-05 11:30/))
  expect(marked()).toEqual([true, false, false])
  expect(findView('myOrderWL')?.extras).toEqual({ orderNo: 'XS1' })
})

test('a notice opens with its picture, which fills the screen after a tap', async () => {
  const app = await startAs('seller')
  const list = await app.open({ view: 'page/personal/infoList', extrasobj: { noReadNum: 1 } })
  const titles = await list.findAllByRole('button', { name: /春季|仓库/ })
  const marked = () => titles.map(title => title.querySelector('.van-badge') !== null)
  expect(marked()).toEqual([true, false])
  await app.user.click(titles[0]!)
  expect(marked()).toEqual([false, false])

  const notice = await inView('infoDetail')
  await notice.findByText(/类型：活动通知/)
  await app.user.click(await notice.findByRole('img'))
  await vi.waitFor(() => expect(document.querySelector('.van-image-preview')).toBeTruthy())
  // The first step back closes only the picture; the notice stays open beneath it.
  goBack()
  await vi.waitFor(() => expect(document.querySelector('.van-image-preview')).toBeNull())
  expect(findView('infoDetail')).toBeTruthy()
})

test('an iPhone counts down the number on the app’s icon, Android begins anew', async () => {
  const app = await startAs('seller')
  await setBadgeCount(5)
  // Has to come before the view opens, since the system is looked up once, when the view is set
  // up.
  const system = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  const messages = await app.open({ view: 'page/personal/message' })
  const row = (await messages.findByText('应用图标上的未读数')).closest('.van-cell')
  expect(row?.textContent).toContain('未读数5')
  await app.user.click(await messages.findByRole('button', { name: '通知消息 2' }))
  goBack()
  // Two notices were unread, so 5 becomes 3.
  await vi.waitFor(() => expect(row?.textContent).toContain('未读数3'))
  await app.user.click(messages.getByRole('button', { name: '清除' }))
  await vi.waitFor(async () => expect(await badgeCount()).toBe(0))
  // The row is gone once the number is 0.
  expect(messages.queryByText('应用图标上的未读数')).toBeNull()

  system.mockReturnValue('web')
  await setBadgeCount(4)
  // The view has to be set up again to notice the other system. It then sets the number to 0
  // without any tap.
  await app.open({ view: 'page/personal/message', reOpen: true })
  await vi.waitFor(async () => expect(await badgeCount()).toBe(0))
})

test('a delivery man has no messages of deliveries', async () => {
  const messages = await (await startAs('driver')).open({ view: 'page/personal/message' })
  // Waits for the list to appear first. Otherwise the next check would also pass on a view that is
  // still empty.
  await messages.findByText('通知消息')
  expect(messages.queryByText('物流消息')).toBeNull()
})
