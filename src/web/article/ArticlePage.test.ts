/*
 * Opens the article page with data as JSON in its address, and checks the three outcomes: the
 * article's text, a departure to the official account, or a failure with a button that reloads.
 */
import { expect, test, vi } from 'vitest'
import { openWebPage } from '../../../test/web-page'
import ArticlePage from './ArticlePage.vue'

const open = (data?: object) =>
  openWebPage(ArticlePage, `/productPromotion/qdrTradeSchoolInfo?dataInfo=${JSON.stringify(data)}`)

test('an article shows its text under its own title, and its buttons are links', async () => {
  // The link carries an outdated title, and the page must show the article's own instead.
  const page = open({ qdrId: 73, qdrTitle: '旧标题' })
  const link = await page.findByRole<HTMLAnchorElement>('link', { name: 'Harlund微博主页' })
  expect(link.href).toBe('https://s.weibo.com/weibo?q=Harlund')
  expect(document.title).toBe('关注Harlund公众号和抖音')
  page.getByText('用QuendryApp打开')
})

test.each(['72', '74'])('article %s leads to the official account', async qdrId => {
  const { leaveFor } = open({ qdrId })
  const address = expect.stringMatching(`^http.*/${qdrId}.html$`)
  await vi.waitFor(() => expect(leaveFor).toHaveBeenCalledExactlyOnceWith(address))
})

// `undefined` gets into the address as a bare word, which isn't JSON. '073' must not pass for
// article 73.
test.each([[undefined], [{}], [{ qdrId: 0 }], [{ qdrId: '073', qdrTitle: '别的文章' }], [{ qdrId: '54' }]])(
  'without an article for %o it says so, and asks for a newer page',
  async data => {
    const reload = vi.spyOn(location, 'reload').mockReturnValue()
    const page = open(data)
    page.getByText('获取信息失败！')
    page.getByRole('button', { name: /刷\s+新/ }).click()
    expect(reload).toHaveBeenCalledOnce()
  },
)
