/*
 * Opens the goods page with links as the app shares them, and checks both the request to the
 * back-end and what the reader then sees. Each test gets a fresh app, whose `world` holds the
 * back-end's answers and whose `sent` gives the fields of the requests to a path. An answer has to
 * be set before the page asks for it, so `openWithAnswer` does both in that order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { linkWithData } from '@/core/texts/web-address'
import { startTestApp } from '../../../test/app'
import { openWebPage } from '../../../test/web-page'
import GoodsPage from './GoodsPage.vue'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => void (app = await startTestApp()))

const address = '/productPromotion/qdrGoodsDetail'
const open = (data: object) => openWebPage(GoodsPage, linkWithData(address, data))

const [usual, forStaff] = ['/app/goods/get/goodsDetail', '/app/goods/seller/zg/goodsDetail']

/** Opens the page for goods. `content` is the back-end's answer, and `data` is added to the link. */
function openWithAnswer(content: object, data = {}) {
  app.world.answer(usual, { body: { code: 0, content } })
  return open({ goodsId: 1, ...data })
}

// `goodsRequestFromLink` takes the staff path only if `rankCode` isn't empty and `userType` is 0,
// as a number or a text. So user 100 with rank "A" gets it, and user 600 of type 6 with the same
// rank doesn't. The last link has no `userType`, which then counts as 0.
test.each([
  [{ userId: 100, userType: 0, rankCode: 'A' }, forStaff, { identityType: '0', rankCode: 'A' }],
  [{ userId: '100', userType: '0', rankCode: '' }, usual, { identityType: '0' }],
  [{ userId: 600, userType: 6, rankCode: 'A' }, usual, { identityType: '6', rankCode: 'A' }],
  [{ userId: 110, userType: 0, storeId: 71 }, usual, { identityType: '0', storeId: '71' }],
  [{ userId: 100 }, usual, { identityType: '0' }],
])('a link with %o asks %s for the price', async (sharer, path, fields) => {
  const page = open({ goodsId: 1001, ...sharer })
  await page.findByRole('heading', { level: 1 })
  expect(app.sent(path)).toEqual([{ goodsId: '1001', userId: String(sharer.userId), ...fields }])
  expect(app.world.log[0]?.token).toBeUndefined()
})

test('a link that names no goods shows what the back-end says, and lets the reader try again', async () => {
  const page = openWebPage(GoodsPage, address)
  await page.findByText('商品不存在')
  // Without any data in the link, `userType` becomes an empty text and not 0, so `identityType` is
  // empty too.
  expect(app.sent(usual)).toEqual([{ goodsId: '', userId: '', identityType: '' }])
  app.world.answer(usual, { body: { code: 0, content: { skuName: '漆' } } })
  page.getByRole('button', { name: /刷\s+新/ }).click()
  await page.findByRole('heading', { name: '漆' })
})

test('what is not known of goods is named all the same', async () => {
  const page = await openWithAnswer({ id: 1, markPrice: 0, goodsStatus: 0, rotationImageUriList: [''] })
  for (const text of ['¥-', '- 桶/月', '无商品图片', '已失效', '没有更多商品详情哦！'])
    await page.findByText(text)
  // The texts awaited above show that the answer has arrived. Before that, these two checks would
  // pass on an empty page.
  expect(page.queryByText('施工面积')).toBeNull()
  expect(page.queryByText('优惠')).toBeNull()
})

test('all promotions stand in the list that one with gifts opens, and a tap anywhere closes it', async () => {
  const period = { beginTime: '2026-01-01 00:00:00.0', endTime: '2026-12-31 23:59:59' }
  const gift = { actCode: 'A', title: '买三送一', promotionType: '送商品', ...period }
  const other = { actCode: 'B', title: '九五折', promotionType: '打折', beginTime: period.beginTime }
  // Two entries share the `actCode` "A" and have `other` between them. The list must show them as
  // one promotion with two gifts, before "九五折".
  const gifts = [{ ...gift, giftTitle: '滚筒刷' }, other, { ...gift, giftTitle: '羊毛刷', giftSku: '8' }]
  const page = openWithAnswer({ actAppBaseAllVOS: gifts })
  await app.user.click(await page.findByText('买三送一'))
  const list = await page.findByRole('dialog')
  expect(list.innerText).toMatch(
    /买三送一\s*优惠有效期 2026-01-01 ～ 2026-12-31 23:59:59\s*滚筒刷[^]*羊毛刷\s*商品编码 8\s*九五折\s*知道了/,
  )
  await app.user.click(page.getByText('九五折'))
  await vi.waitFor(() => expect(page.queryByRole('dialog')).toBeNull())

  const discounted = openWithAnswer({ actAppBaseAllVOS: [other, ...gifts] })
  await app.user.click(await discounted.findByText('九五折'))
  expect(discounted.queryByRole('dialog')).toBeNull()
})

// These fields go into the link, not into the answer. `hasService` is true for `SN`, so that link
// leads to the same kind of terms as `isArtPaint`.
test.each([
  [
    {},
    '配送 • 退货 • 退款',
    /物流配送协议[^]*退换货条件及流程：[^]*退款注意事项：[^]*商品价格条件：\s*商品标价/,
  ],
  [{ isArtPaint: true }, '服务单下单协议', /效果单流程及协议\s*请咨询.*\s*商品价格条件：\s*商品标价/],
  [{ goodsType: 'SN' }, '服务单下单协议', /效果单流程及协议/],
])('goods with %o are sold on the terms "%s"', async (data, title, terms) => {
  const page = openWithAnswer({ skuName: '漆' }, data)
  await app.user.click(await page.findByText(title))
  await vi.waitFor(() => expect(page.getByRole('dialog').innerText).toMatch(terms))
})

test('links and 3D buttons of a description lead to web pages by themselves', async () => {
  // The button carries its address inside its class, behind other text. `next.html` would be
  // resolved against the address of the goods page itself, so that link must lose its `href`.
  const goodsDetail = `<p>漆</p><a href="https://a.example/1">色卡</a><a href="next.html">下一页</a>
    <p class="3DButton 漆3D效果https://colours.example/7">查看3D效果</p>`
  const page = openWithAnswer({ goodsDetail })
  await page.findByText('下一页')
  const links = page.getAllByRole('link').map(link => (link as HTMLAnchorElement).href)
  expect(links.slice(0, 2)).toEqual(['https://a.example/1', 'https://colours.example/7'])
  expect(page.getByText('下一页').getAttribute('href')).toBeNull()
})
