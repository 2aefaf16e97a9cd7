/*
 * Opens web pages, banners and the maintenance notice, and checks what the frame may do and where
 * links lead. A page is loaded in a sandboxed iframe whose permissions depend on the address, and
 * an address that isn't a web address gets no frame. openBannerLink and links in the notice add
 * views to the stack, so several tests look at its last entry.
 */
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView, viewStack } from '@/platform/views'
import { openBannerLink } from './web/banner-link'

const frame = () => document.querySelector('iframe')

test('a web page stands in a frame that can’t reach the app, and can be shared', async () => {
  const app = await startTestApp()
  const apiUrl = 'https://mp.example.com/s/1?a=b'
  const page = await app.open({ view: 'qdrWeb', extrasobj: { apiUrl, title: '色彩潮搭' } })
  await page.findByText('【色彩潮搭】正在打开，请您耐心等待...')
  expect(frame()?.src).toBe(apiUrl)
  // The page keeps its own origin, which it needs for its cookies and storage. Without a
  // top-navigation permission it can't replace the app in the window.
  expect(frame()?.getAttribute('sandbox')).toMatch(/allow-same-origin/)
  expect(frame()?.getAttribute('sandbox')).not.toMatch(/top-navigation/)

  await app.user.click(page.getByRole('button', { name: '分享' }))
  expect(findView('qdrShareView')?.extras).toMatchObject({
    titleName: '色彩潮搭',
    shareUrl: apiUrl,
    offer: 'link',
  })
})

test('a page from the app’s own server gets no access to the app', async () => {
  const app = await startTestApp()
  const apiUrl = `${location.origin}/policy.html`
  const page = await app.open({ view: 'qdrWeb', extrasobj: { apiUrl, title: '隐私政策' } })
  await page.findByText(/正在打开/)
  // This page has the same origin as the app. With allow-same-origin it could get at the app's
  // document and storage, so the permission is left out.
  expect(frame()?.getAttribute('sandbox')).not.toMatch(/allow-same-origin/)
  expect(page.queryByRole('button', { name: '分享' })).toBeNull()
})

// The first three contain http and would pass a search for that word. What counts is that the link
// is a complete web address.
test.each(['javascript:alert(1)//http', 'file:///etc/hosts?http', 'http', ''])(
  'the link "%s" is not opened',
  async apiUrl => {
    const app = await startTestApp()
    const page = await app.open({ view: 'qdrWeb', extrasobj: { apiUrl } })
    // No title was passed either, so the view shows its default one.
    await page.findByText('链接地址无效，无法打开！')
    page.getByText('Durelle色卡查询')
    expect(frame()).toBeNull()
  },
)

test('an activity can also be shared with QQ', async () => {
  const app = await startTestApp()
  const extrasobj = { bannerUrl: 'https://example.com/act', bannerName: '活动' }
  const page = await app.open({ view: 'bannerTpl', extrasobj })
  await app.user.click(await page.findByRole('button', { name: '分享' }))
  await screen.findByText('QQ(空间)')
  expect(viewStack.at(-1)?.extras).toEqual({ title: '活动', link: 'https://example.com/act' })
})

test('a banner leads to a web page or to a screen', async () => {
  await startTestApp()
  // The scheme is recognised in capitals, and the & in a web address belongs to the query. In
  // page/hotGoods&7 it separates the path from the goodsId instead.
  openBannerLink('HTTPS://example.com/act?a=1&b=2', '活动')
  expect(viewStack.at(-1)).toMatchObject({
    id: 'bannerTpl',
    extras: { bannerUrl: 'HTTPS://example.com/act?a=1&b=2', bannerName: '活动' },
  })
  openBannerLink('page/hotGoods&7')
  expect(viewStack.at(-1)).toMatchObject({ path: 'page/hotGoods', extras: { goodsId: '7', userId: -1 } })

  const open = viewStack.length
  // A text that is neither a web address nor a path opens nothing.
  openBannerLink('关于我们')
  expect(viewStack).toHaveLength(open)
  // Nobody is signed in, so this screen is answered with a request to sign in.
  openBannerLink('page/tickets&1')
  expect(toasts[0]?.text).toBe('请登录')
})

test('the maintenance notice counts as read once it is closed, not when a link in it is followed', async () => {
  const app = await startTestApp()
  const content = '<p>今晚维护，<a href="https://example.com/news">详情</a></p>'
  // The notice arrives wrapped: the extra is a JSON text, and the HTML is in its content field.
  await app.open({ view: 'qdrStopService', extrasobj: { content: JSON.stringify({ content }) } })
  await app.user.click(await screen.findByText('详情'))
  expect(viewStack.at(-1)).toMatchObject({
    id: 'qdrWeb',
    extras: { apiUrl: 'https://example.com/news', title: '详情' },
  })
  // Following the link puts the page on top and leaves the notice open below, so it isn't marked
  // as read yet.
  expect(store.get('isSeeStopServiceNotice')).toBeUndefined()

  await app.user.click(screen.getByText(/今晚维护/))
  await vi.waitFor(() => expect(findView('qdrStopService')).toBeUndefined())
  expect(store.get('isSeeStopServiceNotice')).toBe('ISeeNotice')
})
