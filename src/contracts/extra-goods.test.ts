/*
 * Covers goods that are shipped along with a contract but aren't part of it. The cart has two
 * tabs: 选择商品 finds such goods by category, filter or search, and 出货商品 shows what can be shipped.
 * Quantities set in the first tab appear in the second, and the two kinds of goods reach the next
 * view in separate lists. `openCart` begins with one item of the contract.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { readAlert, startTestApp } from '../../test/app'
import { registerEmptyScreens } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { serveCustomer } from '@/core/user/staff'
import { questions } from '@/platform/dialogs'
import { topView } from '@/platform/views'
import { prepareContract, type ContractGoods } from './contract'

registerEmptyScreens('page/contractmanager/contractSureOrder')

const filter = '/app/goods/filter'

async function openCart(goods: ContractGoods) {
  const app = await startTestApp()
  await signInAs('seller')
  // The seller serves customer 102 with identityType 2 here. The requests for goods must still
  // carry 100 and 0, for the price that everybody gets.
  serveCustomer({ cusId: 102, identityType: '2', cusName: '张工', cusPhone: '', storeId: 30001 })
  // Three shipments are left, so no question about the last one appears. Without a minQty the
  // contract goods begin at max(1, min(0, 9)) = 1.
  const sent = {
    surplusDeliveryNum: 3,
    contractGoodsResponseList: [{ remainQty: 9, isDelist: true, ...goods }],
  }
  const cart = await app.open({
    view: 'page/contractmanager/contractCart',
    extrasobj: { contractId: 7, contractDetail: prepareContract(sent) },
  })
  const row = async (name: string) => (await cart.findByText(name)).closest('article')!
  return {
    ...app,
    cart,
    row,
    last: (path = filter) => app.sent(path).at(-1),
    /**
     * Taps these texts one after the other. If a text is shown several times, this taps the last one, which is in the
     * open menu.
     */
    async tap(...texts: string[]) {
      for (const text of texts) await app.user.click((await cart.findAllByText(text)).at(-1)!)
    },
    press: async (name: string, button: 'plus' | 'minus') =>
      app.user.click((await row(name)).querySelector(`.van-stepper__${button}`)!),
    quantity: async (name: string) => (await row(name)).querySelector('input')!.value,
  }
}

test('goods besides the contract are found by filters and by a search, at the price for everybody', async () => {
  const { cart, tap, last, press, quantity, user, row } = await openCart({ gid: 11, skuName: '面漆' })
  await tap('选择商品', '木', '品牌', 'Harlund')
  const own = { userId: '100', identityType: '0' }
  // toEqual also checks the empty fields: choosing a brand must leave type and specification open.
  await vi.waitFor(() =>
    expect(last()).toEqual({
      ...own,
      firstCategoryCode: 'wood',
      categoryId: '',
      brandId: '11',
      typeId: '',
      specification: '',
      sortType: '2',
      page: '1',
      size: '5',
    }),
  )
  expect(last('/app/goods/type/list')).toMatchObject({ ...own, goodsBrand: 'Harlund' })

  const field = cart.getByPlaceholderText('请输入商品关键字搜索')
  await user.type(field, '白 漆 4kg')
  // Typing alone shows no results, and the goods of the category are hidden meanwhile.
  expect(cart.queryByRole('article')).toBeNull()
  await user.type(field, '{Enter}')
  const name = 'Westvale 双组份白漆'
  within(await row(name)).getByText('¥286')
  expect(last('/app/goods/search')).toEqual({ ...own, keywords: '白漆4kg' })
  // Goods outside the contract begin at 0, so two clicks make 2.
  await press(name, 'plus')
  await press(name, 'plus')
  await user.click(await row(name))
  expect(topView.value).toMatchObject({ id: 'goodsDetails', extras: { isContract: true } })

  // When the user ends the search, the list shows its category again, but without the chosen filters.
  await tap('取消')
  await vi.waitFor(() => expect(last()).toMatchObject({ firstCategoryCode: 'wood', brandId: '' }))
  await tap('出货商品')
  await cart.findByText('非合同商品信息')
  expect(await quantity(name)).toBe('2')
  await tap('选择商品')
  await cart.findAllByText('Norbeck 杉木芯板')
  // The line of the contract and the extra one, which was ticked when it was added, make 2.
  await tap('出货商品', '下一步(2)')
  const extras = { goodsList: [{ id: '11', qty: '1' }], notContractGoodsList: [{ id: '1025', qty: '2' }] }
  await vi.waitFor(() => expect(topView.value).toMatchObject({ id: 'contractSureOrder', extras }))
})

test('goods are taken out again only after a question, and the list shows what the cart keeps', async () => {
  const { cart, tap, press, quantity, row, user } = await openCart({ gid: 11, skuName: '面漆' })
  const name = 'Harlund 弹性拉毛外墙漆'
  await tap('选择商品')
  await press(name, 'plus')
  const field = (await row(name)).querySelector('input')!
  const type = async (typed: string) => {
    await user.clear(field)
    await user.type(field, `${typed}{Enter}`)
  }
  await type('7')
  await type('0')
  // vi.waitFor tries again only if the callback throws or rejects. A plain undefined would end the
  // wait at once.
  const { text, answer } = await vi.waitFor(() => questions[0] ?? Promise.reject(new Error('No question')))
  expect(text).toBe('狠心不要了咩？')
  answer('no')
  await vi.waitFor(async () => expect(await quantity(name)).toBe('7'))
  await type('0')
  await readAlert()
  await tap('出货商品')
  // Once this text is there, the tab has changed, so the check for the missing goods looks at the
  // right list.
  await cart.findByText('面漆')
  expect(cart.queryByText(name)).toBeNull()
})

test('presale goods keep others out of the shipment', async () => {
  const { cart, tap, sent } = await openCart({ gid: 12, skuName: '石膏', isSellingForMining: true })
  await tap('选择商品')
  expect(await readAlert()).toContain('只能单独出货')
  expect(sent(filter)).toEqual([])
  expect(cart.getByRole('tab', { selected: true }).textContent).toBe('出货商品')
  // The only line begins ticked, so 全选 clears it. With no presale goods in the shipment, the other
  // tab opens and loads its goods.
  await tap('全选', '选择商品')
  await vi.waitFor(() => expect(sent(filter)).not.toEqual([]))
})
