import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { changeableLines, limitBroken } from './price-change'
import type { InvoiceLine } from './invoice'
import type { PricedLine } from './priced-order'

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
const coupon = line(1, '内墙漆', { goodsLineType: 'PRODUCT_COUPON', materialListType: 'COUPON_TRANSFORM' })
const gift = line(3, '滚筒', { goodsLineType: 'PRESENT' })
const order = { totalGoodsInfo: [paint, plaster, coupon, gift], totalQty: 12, totalPrice: 900 }

async function openAs(storeId: number, view: string, extrasobj: object) {
  const app = await startTestApp()
  store.setJson('userInfo', { ...(await signInAs('seller')), storeId })
  const opener = openOpener('order', 'updateData', 'updateInvoice')
  const sheet = await app.open({ view, extrasobj: { orderInfo: JSON.stringify(order), ...extrasobj } })
  await sheet.findAllByText(/内墙漆|没有/)
  const tap = async (name: string) => app.user.click(await sheet.findByRole('button', { name }))
  const answer = async <Detail>() => {
    const [[, detail] = []] = await opener.answered(view.split('/').at(-1)!)
    return detail as Detail
  }
  return { ...app, sheet, tap, answer }
}

async function readAlert(text: string) {
  await screen.findByText(text)
  screen.getByRole('button', { name: /知道了|确定/, hidden: false }).click()
}

test.each<[string, Partial<PricedLine>, 'vipPrice' | 'retailPrice', string, string]>([
  ['the lower limit is no new price', {}, 'vipPrice', '80', '必须大于最低价80元哦'],
  ['somebody who is no member pays more', {}, 'retailPrice', '85', '必须大于最低价90元哦'],
  ['the list price is', {}, 'vipPrice', '100', ''],
  ['nothing is above it', {}, 'vipPrice', '100.01', '不能大于最高价100元哦'],
  ['the retail price stands in for it', { markPrice: null }, 'vipPrice', '91', '不能大于最高价90元哦'],
  ['only paint has an upper limit', { goodsType: '2' }, 'vipPrice', '5000', ''],
  ['a lonely point is no price', {}, 'vipPrice', '.', '必须大于最低价80元哦'],
])('limits of a new price: %s', async (_, traits, usual, purchasePrice, fault) => {
  await startTestApp()
  store.setJson('userInfo', { ...(await signInAs('seller')), storeId: 297 })
  const [changeable] = changeableLines({ totalGoodsInfo: [{ ...paint, ...traits }] }, usual)
  expect(limitBroken({ ...changeable!, purchasePrice })).toBe(fault)
})
