/*
 * Checks that promotions show the right goods and that quantities agree wherever the goods appear.
 * The first two tests begin with `openList`, which opens the list under the id `quicklyOrder`, the
 * name that events for it must use. The last one opens a single promotion from an answer of its
 * own.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { store } from '@/platform/store'
import { sendEvent } from '@/platform/views'
import { inView, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'

const path = '/app/act/list'
const add = { name: '加入下料清单' }

async function openList() {
  const app = await startTestApp()
  await signInAs('seller')
  return { ...app, list: await app.open({ view: 'promotion', id: 'quicklyOrder' }) }
}

test('goods of a promotion have one quantity in its list, on its own page and in the material list', async () => {
  const { list, open, user } = await openList()
  await list.findByText('净味漆买三送一')
  const before = Number(store.get('cartNums') ?? 0)
  const listed = within(list.getAllByRole('article')[0]!)
  await user.click(listed.getByRole('button', add))
  // The count in the store rises once the goods are added. The promotion's page is opened after
  // that, so it has to start with the quantity 1.
  await vi.waitFor(() => expect(Number(store.get('cartNums'))).toBeGreaterThan(before))

  await user.click(list.getByText('净味漆买三送一'))
  const page = await inView('promotionInfo')
  const [row] = await page.findAllByRole('article')
  expect(page.getAllByRole('article').length).toBeGreaterThan(3)
  const quantity = within(row!).getByRole<HTMLInputElement>('spinbutton')
  expect(quantity.value).toBe('1')
  await user.click(row!.querySelector('.van-stepper__plus')!)
  // The list now lies under the promotion's page, and `hidden` lets the query find its field all
  // the same.
  expect(listed.getByRole('spinbutton', { hidden: true })).toMatchObject({ value: '2' })

  const name = within(row!).getByRole('heading').textContent.trim()
  const line = (await (await open({ view: 'cart' })).findByText(name)).closest('article, .van-swipe-cell')
  await vi.waitFor(() => expect(line!.querySelector('input[role=spinbutton]')).toMatchObject({ value: '2' }))
})

test('a firm that is served has promotions of its own, and the former ones are gone at once', async () => {
  const { list, world, sent } = await openList()
  await list.findByText('净味漆买三送一')
  store.set('customerInfo', { cusId: 102, identityType: '2', storeName: '远景装饰' })
  store.set('isUpdateDataGoodsInfo', '1')
  // The answer is held back until `release` is called. In between, the former promotions must
  // already be gone, although nothing has come to replace them.
  const release = world.answer(path, { delay: Infinity, body: { code: 0, content: null } })
  sendEvent('quicklyOrder', 'refreshGoodsInfo')
  await vi.waitFor(() => expect(list.queryByText('净味漆买三送一')).toBeNull())
  release()
  await list.findByText('暂无活动促销')
  // The request has the ids of the firm and not those of the seller. The number 102 is sent as
  // text.
  expect(sent(path).at(-1)).toEqual({ userId: '102', identityType: '2' })
})

test('a promotion is found by its number, also as text; of two the later one counts', async () => {
  const { open, world } = await startTestApp()
  // This seller can look at other price lists. The page must have the button for the shopping cart all the same.
  await signInAs('seller', { postType: 'MANAGEMENT_POST' })
  const promotion = (promotionId: number, skuName: string) => ({
    promotionId,
    goodsList: [{ goodsId: promotionId, skuName, markPrice: 9 }],
  })
  // The page is opened with the text 12, while the promotions have numbers. Of these three, only
  // 新漆 may appear: 旧漆 has the same number but comes earlier, and 别的漆 belongs to 13.
  const content = [promotion(12, '旧漆'), promotion(12, '新漆'), promotion(13, '别的漆')]
  world.answer(path, { body: { code: 0, content } })
  const page = await open({ view: 'promotionInfo', extrasobj: { listId: '12', listname: '春季促销' } })
  await page.findByText('新漆')
  expect(page.getAllByRole('article')).toHaveLength(1)
  page.getByText('春季促销')
  // `getByRole` throws if there is no such button, so the call alone is the check.
  page.getByRole('button', add)
})
