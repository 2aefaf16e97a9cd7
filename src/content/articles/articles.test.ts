/*
 * Checks which articles can be found, read and shared, from the built-in table up to the opened
 * page. The first test calls the lookup functions directly, and the others open pages in a test
 * app and look at the view stack, where a share sheet or a web page appears as the last entry.
 * Articles of the content server get their answers from `world.answer`, which must be set before
 * the page or the retry asks for them.
 */
import { expect, test, vi } from 'vitest'
import { store } from '@/platform/store'
import { goBack, viewStack } from '@/platform/views'
import { inView, pressBack, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { articlesInList, findArticle, type Article } from '../articles'
import { loadArticleHtml } from '../bodies'

const viewer = 'page/tradeSchoolInfo'

test('every article has a text or an address, and its list and its number lead to it', async () => {
  const ids = (articles: Article[]) => articles.map(({ id }) => id)
  expect(ids(articlesInList('products'))).toEqual(['58', '3'])
  expect(ids(articlesInList('school'))).toEqual(['65', '64', '63', '62', '61', '60', '57', '55'])

  const numbers = Array.from({ length: 100 }, (_, number) => number)
  // Tries the numbers 0 to 99 in rising order, so an article with a higher number would escape
  // this test. `?? []` makes `flatMap` drop numbers without an article. For example, 74 is only
  // known to the page, and 53 only to the app.
  const known = (place: 'app' | 'page') => numbers.flatMap(number => findArticle(number, place) ?? [])
  expect(ids(known('app')).join()).toBe('3,53,54,55,57,58,60,61,62,63,64,65,72,73')
  expect(ids(known('page')).join()).toBe('3,7,15,55,57,58,60,61,62,63,64,65,72,73,74')
  // An article without an address needs a file with at least one picture. If the file is missing,
  // `loadArticleHtml` returns an empty text, which matches neither pattern, and the failure names
  // the article's number.
  for (const article of [...known('app'), ...known('page')])
    expect(article.url ?? (await loadArticleHtml(article)), article.id).toMatch(/^http|<img/)
})

test('product introductions can be shared, the business school can not, whatever leads there', async () => {
  const { open, user } = await startTestApp()
  await signInAs('seller')
  const products = await open({ view: 'page/tradeList' })
  const link = expect.stringMatching(/\/qdrTradeSchoolInfo\?dataInfo={"qdrId":"3","qdrTitle":"退货说明"}$/)
  const sheet = { id: 'shareSheet', extras: { title: '退货说明', text: '', link } }
  // The second button belongs to article 3, as the list shows 58 before it.
  await user.click((await products.findAllByRole('button', { name: '分享' }))[1]!)
  expect(viewStack.at(-1)).toMatchObject(sheet)
  pressBack()
  await user.click(products.getByText('退货说明'))
  const notice = await inView('tradeSchoolInfo')
  await notice.findByText('二、不能退的商品')
  await user.click(notice.getByRole('button', { name: '分享' }))
  expect(viewStack.at(-1)).toMatchObject(sheet)

  const school = await open({ view: 'page/schoolList' })
  await user.click(await school.findByText('先找平，再刷漆'))
  // Three ways to a confidential article: from the list of the school, by the number 64 alone, and
  // with `tipsInfo`, which makes even the product article 58 confidential.
  const confidential = [
    await inView('tradeSchoolInfo'),
    await open({ view: viewer, extrasobj: { tradeId: 64 } }),
    await open({ view: viewer, extrasobj: { tradeId: 58, tipsInfo: '仅限门店' } }),
  ]
  for (const article of [school, ...confidential]) {
    // Waiting for the note comes first, since a page that is still loading has no share button
    // either.
    await article.findByText('机密文档，仅内部使用，请勿外传')
    expect(article.queryByRole('button', { name: '分享' })).toBeNull()
  }
})

test('whoever reads of the channels is shown three times how to share that, and can follow them', async () => {
  const { open, user } = await startTestApp()
  await signInAs('member')
  const openArticle = (id: string) => open({ view: viewer, id, extrasobj: { tradeId: '73' } })

  await openArticle('first')
  const guide = await inView('qdrGuideView')
  const hand = await guide.findByRole('button', { name: '分享' })
  goBack()
  // The guide has already been told to close when its button is clicked, and the share sheet must
  // still end up on top.
  await user.click(hand)
  await vi.waitFor(() => expect(viewStack.at(-1)).toMatchObject({ id: 'shareSheet' }))
  for (const id of ['second', 'third']) {
    // Empties the stack, so that the views of the last round can't be mistaken for those of the
    // next.
    viewStack.splice(0)
    await openArticle(id)
    await user.click(await (await inView('qdrGuideView')).findByText('我知道了'))
  }
  viewStack.splice(0)
  const article = await openArticle('fourth')
  await user.click(await article.findByText('Harlund微博主页'))
  const extras = { title: '微博-Harlund', apiUrl: expect.stringMatching(/^https:/) }
  // `toMatchObject` also compares the length of arrays, so this proves that the fourth reading
  // opened no guide between the article and the web page.
  expect(viewStack).toMatchObject([{ id: 'fourth' }, { id: 'qdrWeb', extras }])
  expect(store.get('lookWXAndDYCount')).toBe('3')
})

test('colour articles come from the content server, with their pictures or a web page in their place', async () => {
  const { open, user, world } = await startTestApp()
  const path = '/index.php/ApiCms/postSchoolInfo'
  const openArticle = (id: string) =>
    open({ view: viewer, id, extrasobj: { tradeId: '58', fromView: 'color' } })
  // The number 58 also belongs to a built-in article, but with another title. `isPublicArticle`
  // compares both, so this one doesn't count as public.
  const answerWith = (content: string) =>
    world.answer(path, { body: { code: 0, content: { id: 58, title: '灰色也有冷暖', content } } })

  world.answer(path, { status: 500 })
  const article = await openArticle('text')
  answerWith('<p>早晚各看一次。</p><img src="/upload/58.jpg" alt="色卡">')
  await user.click(await article.findByRole('button', { name: /重试|重新/ }))
  const picture = await article.findByAltText<HTMLImageElement>('色卡')
  expect(picture.src).toMatch(/\/servers\/content\/upload\/58\.jpg$/)
  // This article can't be shared: the page for people outside the app has another article with its number.
  expect(article.queryByRole('button', { name: '分享' })).toBeNull()

  // A text that starts with `webView|` stands for a web page. The address is HTML, so `&amp;` must
  // become `&` before the frame loads it.
  answerWith('<p>webView|https://colours.example/8?a=1&amp;b=2</p>')
  const outside = await (await openArticle('page')).findByTitle<HTMLIFrameElement>('网页')
  expect(outside.src).toBe('https://colours.example/8?a=1&b=2')

  // With the same number and the same title as the built-in article, the article can be shared.
  world.answer(path, {
    body: { code: 0, content: { id: 58, title: findArticle(58)!.title, content: '配方' } },
  })
  await user.click(await (await openArticle('same')).findByRole('button', { name: '分享' }))
  expect(viewStack.at(-1)).toMatchObject({ extras: { link: expect.stringContaining('"qdrId":"58"') } })
  pressBack()

  answerWith('')
  await (await openArticle('nothing')).findByText('没有相关信息哦！')
})

test.each([
  [1, '礼品可以到门店领取，也可以快递到家。'],
  [2, '礼品请到郑州各门店领取。'],
])('the rules of points are those of the city %i', async (cityId, rule) => {
  const { open } = await startTestApp()
  store.set('userInfo', { userId: 7, cityId })
  const rules = await open({ view: 'page/personal/integralLevelInfo' })
  await rules.findByText(rule, { exact: false })
  // The pattern would also match 会员积分政策-郑州, the title of article 54. Comparing the whole texts
  // makes sure that both places show the title without the city.
  expect(rules.getAllByText(/^会员积分政策/).map(({ textContent }) => textContent)).toEqual(
    Array(2).fill('会员积分政策'),
  )
})
