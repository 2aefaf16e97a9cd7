/*
 * Checks what leaves the app when the user shares something. The tests open the share sheet or the
 * popup `qdrShareView` in a running test app, tap a button, and then look at the arguments of the
 * mocked `share`, the toast and whether the view has closed. Which other apps the phone has is set
 * with `installApps`. The server address kept in the store decides how links and mini program
 * cards are built, so some tests set it before they share.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { sharedOrderTitle } from '@/core/trade/constants'
import { settings } from '@/core/app/settings'
import { toasts } from '@/platform/dialogs'
import { share, installedShareApps } from '@/platform/sharing'
import { store } from '@/platform/store'
import { findView, openView } from '@/platform/views'
import { openShareSheet, sendMemberInvitation } from './sharing'
import type { ShareOffer } from './sharing/offers'

// Replaces the platform's module for the whole file, so that no tap starts another app.
vi.mock('@/platform/sharing')
// `void` matters: the chain returns the mock, which is a function, and Vitest would call a
// function returned from `beforeEach` as a cleanup after the test. Only `share` is prepared here,
// so a test that depends on installed apps calls `installApps` itself.
beforeEach(() => void vi.mocked(share).mockClear().mockResolvedValue(true))
const installApps = (...services: ('weixin' | 'qq')[]) =>
  vi.mocked(installedShareApps).mockResolvedValue(services)
const tap = (text: string) => screen.findByText(text).then(element => element.click())
const findToast = (text: string) => vi.waitFor(() => expect(toasts[0]?.text).toBe(text))
const waitUntilClosed = (id: string) => vi.waitFor(() => expect(findView(id)).toBeUndefined())

/**
 * Waits for the button that each tested menu has, then reads the whole grid in document order. The
 * tests therefore also notice a button that is added or moved.
 */
const findShareWays = async () => {
  await screen.findByText('微信好友')
  return Array.from(document.querySelectorAll('.van-grid-item'), item => item.textContent)
}

// An ordinary title offers all three ways. The other two titles limit the sheet to WeChat friends.
test.each([
  { title: '文章', ways: ['微信好友', '朋友圈', 'QQ(空间)'] },
  { title: 'Quendry服务号', ways: ['微信好友'] },
  { title: sharedOrderTitle, ways: ['微信好友'] },
])('$title goes to $ways', async ({ title, ways }) => {
  await startTestApp()
  openShareSheet({ title, link: 'https://pages.test/a' })
  expect(await findShareWays()).toEqual(ways)
})

test('a link goes out encoded, and from the release server to its own pages', async () => {
  await startTestApp()
  vi.stubEnv('VITE_BACKSTAGE_TEST', 'https://test.pages')
  installApps('weixin', 'qq')
  // The link already contains `%20`. `encodeURI` also encodes the percent sign, so `%2520` is
  // expected at the end.
  const link = 'https://test.pages/a?t=油漆%20'
  openShareSheet({ title: '文章', text: '简介', link })
  await tap('朋友圈')
  await findToast('分享成功')
  expect(findView('shareSheet')).toBeUndefined()
  expect(share).toHaveBeenLastCalledWith(
    'weixin',
    expect.objectContaining({
      title: '文章',
      content: '简介',
      href: encodeURI(link).replace('test.pages', new URL(settings.backOfficeUrl).host),
      scene: 'WXSceneTimeline',
    }),
  )

  // With the test server set, the link keeps its host, so the expectation below has no `replace`.
  store.set('SURL', settings.testServerUrl)
  // Only the next call fails. This takes `shareAndToastResult` into its `catch`.
  vi.mocked(share).mockRejectedValueOnce(new Error())
  openShareSheet({ link })
  await tap('QQ(空间)')
  await findToast('分享失败')
  expect(share).toHaveBeenLastCalledWith('qq', expect.objectContaining({ href: encodeURI(link) }))
})

test('without WeChat nothing is sent through another app', async () => {
  await startTestApp()
  // One app is installed, but not the one that the tapped button needs. The sheet stays open, so
  // the user can still choose another way.
  installApps('qq')
  openShareSheet({ title: '文章', link: 'https://pages.test/a' })
  await tap('朋友圈')
  await findToast('无效的分享服务，请安装对应软件客户端！')
  expect(findView('shareSheet')).toBeDefined()
  expect(share).not.toHaveBeenCalled()
})

test('whoever asks a friend to pay goes on once the sheet is closed, and gets the link without WeChat', async () => {
  const app = await startTestApp()
  // The promise settles when the sheet closes, after a cancel as well as after a choice. Both
  // awaits below would hang if one of these paths left it open.
  const ask = () => openShareSheet({ title: sharedOrderTitle, link: 'https://pages.test/付款' })
  const cancelled = ask()
  await app.user.click(await (await inView('shareSheet')).findByText('取消'))
  await cancelled

  installApps('qq')
  const copied = ask()
  await app.user.click(await (await inView('shareSheet')).findByText('微信好友'))
  await copied
  expect(toasts[0]?.text).toBe('复制成功')
  // The copied link is the plain one: unlike a link passed to `share`, its Chinese characters
  // aren't encoded.
  expect(await navigator.clipboard.readText()).toBe('https://pages.test/付款')
  expect(share).not.toHaveBeenCalled()
})

// The title contains both "主题墙绘" and "空间用色". `toShareMessage` takes the first match in its list of
// pictures, which is "主题墙绘", so the card for `colours` gets `wall-painting`. Reordering that list
// would change the result.
test.each([
  {
    offer: 'link',
    ways: ['微信好友', '朋友圈', '复制链接'],
    sent: { href: 'a?b=1', title: '空间用色主题墙绘' },
  },
  { offer: 'linkWithGuide', ways: ['微信好友', '朋友圈', '复制链接', '使用指南'], sent: { href: 'a?b=1' } },
  {
    offer: 'colours',
    ways: ['微信好友'],
    sent: {
      title: 'QuendryTintora',
      content: '空间用色主题墙绘',
      thumbs: [expect.stringContaining('wall-painting')],
      miniProgram: expect.objectContaining({ id: settings.colourMiniProgramId, path: 'a?b=1', type: 2 }),
    },
  },
] as const)('the sheet for $offer offers $ways', async ({ offer, ways, sent }) => {
  await startTestApp()
  // The cards depend on the server: away from the release server, `miniProgramCard` sets `type` to
  // 2, as the case for `colours` expects.
  store.set('SURL', settings.testServerUrl)
  installApps('weixin')
  openView({
    view: 'qdrShareView',
    extrasobj: { titleName: '空间用色主题墙绘', shareUrl: 'a?b=1', offer },
  })
  expect(await findShareWays()).toEqual(ways)
  await tap('微信好友')
  await waitUntilClosed('qdrShareView')
  expect(share).toHaveBeenLastCalledWith(
    'weixin',
    expect.objectContaining({ scene: 'WXSceneSession', ...sent }),
  )
})

test('the satisfaction survey goes out as a card or as its code; without a code the card is left', async () => {
  const app = await startTestApp()
  await signInAs('artcentre')
  installApps('weixin')
  const open = (offer: ShareOffer, shareUrl: string) =>
    openView({ view: 'qdrShareView', extrasobj: { shareUrl, offer }, reOpen: true })

  open('survey', 'pages/survey?number=XG1')
  await screen.findByText('满意度评价')
  await vi.waitFor(() => expect(document.querySelector('.van-image')).not.toBeNull())
  // The order number comes from the `number` parameter of the shared path, here `XG1`.
  expect(app.sent('/qdr/applets/get/code')).toEqual([{ orderNum: 'XG1' }])
  await tap('分享二维码')
  await waitUntilClosed('qdrShareView')
  expect(share).toHaveBeenLastCalledWith(
    'weixin',
    expect.objectContaining({ pictures: [expect.stringMatching(/^http/)] }),
  )

  // This path has no `number`. The button for the code disappears, and the card can still be sent.
  open('deliveryRecord', 'pages/record')
  await screen.findByText('交付中心记录')
  await vi.waitFor(() => expect(screen.queryByText('分享二维码')).toBeNull())
  await tap('微信好友')
  await waitUntilClosed('qdrShareView')
  expect(share).toHaveBeenLastCalledWith(
    'weixin',
    expect.objectContaining({ miniProgram: expect.objectContaining({ id: settings.serviceMiniProgramId }) }),
  )
  expect(toasts[0]?.text).toBe('分享成功')
})

test('a customer who is invited to become a member comes to the seller’s store', async () => {
  await startTestApp()
  await signInAs('seller')
  installApps('qq')
  await sendMemberInvitation()
  expect(toasts[0]?.text).toBe('不支持分享微信，请检查或安装微信App！')
  installApps('weixin')
  await sendMemberInvitation()
  // Exactly one call also proves that the first attempt, without WeChat, sent nothing. `sellerId`
  // is the signed-in user's id, 100.
  expect(share).toHaveBeenCalledExactlyOnceWith(
    'weixin',
    expect.objectContaining({
      content: '【林晓】邀请您注册为Harlund漆VIP客户。打开小程序后，授权并提交信息。',
      miniProgram: expect.objectContaining({ path: expect.stringMatching(/\?storeId=\d+&sellerId=100$/) }),
    }),
  )
})
