/*
 * Drives the cart of a contract through the screen of a started test app. Each test opens the cart
 * with goods of its own, changes ticks and quantities as a seller would, and then reads the extras
 * that reached the next view. While a rule or a question holds the shipment back, that view isn't
 * open and `confirmation()` is undefined.
 */
import { expect, test, vi } from 'vitest'
import { findView } from '@/platform/views'
import { readAlert, screen, startTestApp } from '../../test/app'
import { registerEmptyScreens } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { prepareContract, type SentContract } from './contract'

registerEmptyScreens('page/contractmanager/contractSureOrder')

const paint = { gid: 11, skuName: '面漆', retailPrice: 10.999, remainQty: 500, isDelist: true }
const presale = { gid: 12, skuName: '预售石膏', remainQty: 30, isDelist: true, isSellingForMining: true }
/**
 * goodsStatus 0 keeps these goods out, although `isDelist` is true and 90 are left.
 */
const invalid = { gid: 13, skuName: '旧腻子', remainQty: 90, isDelist: true, goodsStatus: 0 }
const finished = { gid: 14, skuName: '底漆', remainQty: 0, isDelist: true }

async function openCart(fields: SentContract) {
  const app = await startTestApp()
  await signInAs('seller')
  // With these defaults a shipment needs 50 pieces and is the last one. A test can replace them
  // through `fields`.
  const sent = { minQty: 50, cusId: 600, deliverer: '李业主', surplusSelfTakeNum: 1, ...fields }
  const extrasobj = { contractId: 7, contractDetail: prepareContract(sent) }
  const cart = await app.open({ view: 'page/contractmanager/contractCart', extrasobj })
  const box = (name: string) => cart.findByRole<HTMLElement>('checkbox', { name })
  const row = async (name: string) => (await box(`选择${name}`)).closest('article')!
  return {
    ...app,
    cart,
    box,
    row,
    tick: async (name: string) => app.user.click(await box(name)),
    tap: async () => app.user.click(await cart.findByRole('button', { name: /下一步/ })),
    async type(name: string, quantity: string) {
      const field = (await row(name)).querySelector('input')!
      await app.user.clear(field)
      await app.user.type(field, quantity)
    },
  }
}

const confirmation = () => findView('contractSureOrder')?.extras

test('only goods that can be shipped go into a shipment, and what is left is asked about', async () => {
  const { cart, row, tick, type, tap, user } = await openCart({
    contractGoodsResponseList: [paint, presale, invalid, finished],
  })
  // Paint and presale goods are open and so begin ticked. That is why 全选 clears both below.
  await cart.findByRole('button', { name: '下一步(2)' })
  expect((await row('旧腻子')).querySelector('input')).toBeNull()
  await tick('全选')
  await cart.findByRole('button', { name: '下一步(0)' })
  await tick('选择面漆')
  // 400 of 500 would leave 100 behind after the last shipment, so the cart asks first.
  await type('面漆', '400')
  await tap()
  await user.click(await screen.findByRole('button', { name: '修改数量' }))
  expect(confirmation()).toBeUndefined()
  await type('面漆', '600')
  await tap()
  // The cart reduces 600 to the 500 that are left.
  await vi.waitFor(() => expect(confirmation()).toBeTruthy())
  // 500 × 10.999 = 5499.5. A price rounded to 11.00 before multiplying would give 5,500.00.
  expect(cart.getByText('5,499.50')).toBeTruthy()
  expect(confirmation()).toMatchObject({
    contractId: 7,
    goodsList: [{ id: '11', qty: '500' }],
    notContractGoodsList: [],
    isSellingForMiningList: [],
    addressDic: { deliveryName: '李业主' },
    cusDic: { cusId: 600 },
  })
})

test('the last presale goods go all at once: the cart puts them in, the user ticks them', async () => {
  const more = { ...presale, gid: 15, skuName: '预售砂浆', remainQty: 10 }
  const { cart, row, tick, type, tap } = await openCart({ contractGoodsResponseList: [presale, more] })
  // Both goods begin ticked, so this click takes one out and only 20 pieces are shipped. In all 40
  // are left, fewer than the minimum of 50, so 20 is refused.
  await tick('选择预售砂浆')
  await type('预售石膏', '20')
  await type('预售砂浆', '5')
  await tap()
  expect(await readAlert()).toContain('剩余的找平商品总数40')
  await vi.waitFor(async () => expect((await row('预售砂浆')).querySelector('input')!.value).toBe('10'))
  // Filling in the rest, 30 and 10, changes no ticks: the count is still 1.
  await cart.findByRole('button', { name: '下一步(1)' })
  await tick('选择预售砂浆')
  await tap()
  // Now 30 + 10 = 40 covers all that is left. This text is only a notice, and the shipment goes on
  // after it.
  expect(await readAlert()).toBe('“预售石膏,预售砂浆”为预售商品，预计2～4天发货！')
  await vi.waitFor(() => expect(confirmation()).toBeTruthy())
  expect(confirmation()).toMatchObject({
    goodsList: [
      { id: '12', qty: '30' },
      { id: '15', qty: '10' },
    ],
    isSellingForMiningList: ['预售石膏', '预售砂浆'],
  })
})
