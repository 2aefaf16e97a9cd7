/*
 * Exercises the sheets for changing prices and for choosing invoices, and checks the price limits
 * without a sheet. `openWith` starts the app, signs in a seller and hands an order made of the
 * test's lines to an opener from `changePrices` or `invoice`. The opener returns the promise of
 * the sheet's answer, so a test works on the sheet and reads its alerts first, and awaits the
 * answer last.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { askPopup, topView } from '@/platform/views'
import type { InvoiceLine } from './invoice'
import { changeableLines, priceLimitProblem, type PriceExtras } from './price-change'
import type { PricedLine, PricedGoods } from './priced-order'

/**
 * The three prices differ, so a wrong limit shows up in the message: 80 for members, 90 at retail,
 * 100 on the list.
 */
const line = (id: number, goodsName: string, traits: Partial<PricedLine> = {}): PricedLine => ({
  id,
  goodsName,
  goodsType: '0',
  goodsLineType: 'GOODS',
  goodsQty: 3,
  markPrice: 100,
  retailPrice: 90,
  vipPrice: 80,
  ...traits,
})
const paint = line(1, '内墙漆')
const plaster = line(2, '找平石膏', { goodsType: '1' })
/**
 * Has the same id as `paint`, so lines that are told apart by id alone would get mixed up.
 */
const coupon = line(1, '券内墙漆', { goodsLineType: 'PRODUCT_COUPON', materialListType: 'COUPON_TRANSFORM' })
const gift = line(3, '滚筒', { goodsLineType: 'PRESENT' })
const service = line(4, '上门测量', { goodsType: undefined })

/**
 * `extras` comes last, so a test can replace `orderInfo` while `originOrderInfo` keeps the
 * original prices.
 */
const changePrices =
  (extras: Partial<PriceExtras> = {}) =>
  (order: PricedGoods) =>
    askPopup({
      view: 'page/order/changePriceList',
      extrasobj: { originOrderInfo: order, orderInfo: JSON.stringify(order), ...extras },
    })

const invoice = (invoiceGoodsList?: InvoiceLine[]) => (order: PricedGoods) =>
  askPopup({
    view: 'page/order/invoiceMaterialList',
    extrasobj: { orderInfo: JSON.stringify(order), invoiceGoodsList },
  })

/** Signs in as a seller who may change all prices, and opens a screen with these lines. */
async function openWith<Answer>(
  totalGoodsInfo: PricedLine[],
  open: (order: PricedGoods) => Promise<Answer | undefined>,
) {
  const app = await startTestApp()
  await signInAs('seller', { storeId: 297 })
  // Not awaited, because the sheet answers only after the user confirms. The promise is returned
  // inside an object, since an async function that returned it directly would wait for it.
  const answer = open({ totalGoodsInfo, totalQty: 9, totalPrice: 900 })
  const sheet = await inView(topView.value!.id)
  return {
    answer,
    sheet,
    tap: async (name: string) => app.user.click(await sheet.findByRole('button', { name })),
    async type(field: HTMLElement, text: string) {
      await app.user.clear(field)
      await app.user.type(field, text)
      // Leaves the field, so that the complete text is judged. On the way to "120", the texts "1"
      // and "12" are below the lower limit.
      await app.user.tab()
    },
  }
}

// The lower limit is the usual price and is itself refused, while the upper limit is allowed: 80
// fails, 100 passes, 100.01 fails.
test.each<[string, Partial<PricedLine>, 'vipPrice' | 'retailPrice', string, string]>([
  ['the lower limit is no new price', {}, 'vipPrice', '80', '必须大于最低价80元哦'],
  ['who is no member pays more', {}, 'retailPrice', '85', '必须大于最低价90元哦'],
  ['the upper limit is one', {}, 'vipPrice', '100', ''],
  ['nothing above it is', {}, 'vipPrice', '100.01', '不能大于最高价100元哦'],
  [
    'the retail price stands in for the list price',
    { markPrice: undefined },
    'vipPrice',
    '91',
    '不能大于最高价90元哦',
  ],
  ['only paint has an upper limit', { goodsType: '2' }, 'vipPrice', '5000', ''],
  ['a lonely point is no price', {}, 'vipPrice', '.', '必须大于最低价80元哦'],
])('limits of a new price: %s', (_, traits, usual, purchasePrice, fault) => {
  // No app is started here, so the test itself stores who the user is.
  store.set('$identityType', { identityType: 0 })
  store.set('userInfo', { number: 'ASC001', storeId: 297 })
  const [changeable] = changeableLines({ totalGoodsInfo: [{ ...paint, ...traits }] }, usual)
  expect(priceLimitProblem({ ...changeable!, purchasePrice })).toBe(fault)
})

test('new prices are checked, and answered with all lines that may have one', async () => {
  const { sheet, type, tap, answer } = await openWith([gift, paint, coupon, plaster, service], changePrices())
  // This is the field of the paint, although the gift comes first in the order: gifts get no new
  // price.
  const [price] = await sheet.findAllByPlaceholderText('新单价')
  await tap('确定')
  expect(toasts[0]?.text).toBe('你还没有改价哦！')

  await type(price!, '120')
  expect(await readAlert()).toBe('销售单价不能大于最高价100元哦！')
  await tap('确定')
  expect(await readAlert()).toBe('内墙漆改价金额不能大于最高价100元哦，请重新改价！')
  await vi.waitFor(() => expect(document.activeElement).toBe(price))

  await type(price!, '95.5')
  await tap('确定')
  // The plaster is in the answer without a new price, while gift, coupon and service are left out.
  // The paint and the plaster are at positions 1 and 3 of the order, and their `lineId`s are two
  // apart as well.
  expect(await answer).toMatchObject([
    { id: 1, goodsLineType: 'GOODS', lineId: 2025, purchasePrice: '95.5' },
    { id: 2, lineId: 2027, purchasePrice: undefined },
  ])
})

test('earlier prices come back, until they are reset', async () => {
  // The paint costs 95 here but 80 in the original order, and the plaster costs the same in both,
  // so one line counts as changed.
  const orderInfo = JSON.stringify({ totalGoodsInfo: [{ ...paint, vipPrice: 95 }, plaster] })
  const reopen = changePrices({ orderInfo, isExistChangePrice: true })
  const { sheet, tap } = await openWith([paint, plaster], reopen)
  await sheet.findByText('已改商品数量（1）')
  sheet.getByDisplayValue('95')
  await tap('重置')
  await sheet.findByText('已改商品数量（0）')
})

test('a subsidised line keeps its retail price: staff read it, and the order learns of the change', async () => {
  const { sheet, type, tap, answer } = await openWith(
    [{ ...paint, isGuobu: true }],
    changePrices({ isGovernmentSubsidies: '参加' }),
  )
  // 95 is above both 80 and 90 and below 100, so no alert about limits comes before the one about
  // the subsidy.
  await type(await sheet.findByPlaceholderText('新单价'), '95')
  await tap('确定')
  expect(await readAlert()).toMatch('【内墙漆】为国补商品，不用改价哦。')
  expect(await answer).toMatchObject([{ purchasePrice: '95' }])
})

test('sold goods are invoiced at rates up to 13 percent, and the choice comes back', async () => {
  const { sheet, type, tap, answer } = await openWith([paint, plaster, coupon], invoice())
  const all = await sheet.findByRole('checkbox', { name: '全选' })
  // The rate of 20 is cut to 13 percent: 100 becomes 113.00, and three pieces cost 339.00. The
  // coupon line gets no such price, hence two matches instead of three.
  await type(sheet.getByPlaceholderText('全部'), '20')
  all.click()
  await vi.waitFor(() => expect(sheet.getAllByText(/¥113.00/)).toHaveLength(2))
  expect(sheet.getAllByText(/总价¥339.00/)).toHaveLength(2)
  sheet.getByRole('checkbox', { name: '开票找平石膏' }).click()
  await tap('确定')
  const invoiced = await answer
  expect(invoiced).toEqual([
    {
      ...paint,
      invoiceStatus: true,
      invoice: '13',
      markPrice2: '113.00',
      vipPrice2: '90.40',
      retailPrice2: '101.70',
    },
    { ...plaster, invoiceStatus: false, invoice: '0', markPrice2: '', vipPrice2: '', retailPrice2: '' },
    coupon,
  ])

  // `findByText` fails on more than one match, so this also proves that the plaster is still not
  // invoiced.
  const again = await openWith([paint, plaster, coupon], invoice(invoiced))
  await again.sheet.findByText(/¥113.00/)
  await again.tap('确定')
  expect(await again.answer).toEqual(invoiced)
})
