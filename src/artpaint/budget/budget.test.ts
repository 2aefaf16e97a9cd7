import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, readAlert, startTestApp } from '../../../test/app'
import { openOpener, standInFor } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'

standInFor('page/artPaint/artPaintSureOrder', 'page/artPaint/artPaintDetail')

const trialPath = '/app/artLacquer/trialArtOrderInfo'

async function openStore({ as = 'seller', extras = {}, opener = '' } = {}) {
  const app = await startTestApp()
  await signInAs(as)
  if (opener) openOpener(opener)
  const path = 'page/artPaint/artPaintStoreNew'
  const shop = await app.open({ view: path, id: 'artPaintStore', extrasobj: extras }, opener)
  const tap = async (view: typeof shop, name: string | RegExp) =>
    app.user.click((await view.findAllByRole('button', { name }))[0]!)
  async function enter(view: typeof shop, effect: string, values: Record<string, string>) {
    const [title] = await view.findAllByRole('heading', { name: effect })
    for (const [label, text] of Object.entries(values)) {
      const field = within(title!.closest('article')!).getByLabelText(new RegExp(label))
      await app.user.clear(field)
      await app.user.type(field, text)
      await app.user.tab()
    }
  }
  return { ...app, shop, tap, enter }
}

const priced = (app: { sent: (path: string) => Record<string, string>[] }) =>
  JSON.parse(app.sent(trialPath).at(-1)!.goodsInfo!) as { sku: string; materialQty: number | string }[]

test('effects of several lines become a budget, which the choice of the customer gets with its prices', async () => {
  const app = await openStore()
  const { shop, tap, enter, user } = app
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1', 预估面积: '12' })
  await tap(shop, '复制一下')
  expect(toasts[0]?.text).toBe('请输入色号！')
  await user.click(await shop.findByText('主题墙绘'))
  await user.click(await shop.findByRole('checkbox', { name: '定制墙绘' }))
  await tap(shop, '预算单')

  const budget = await inView('artPaintPreBuyList')
  await budget.findByText('墙绘图案定制费')
  await budget.findByText(/定制数量：1.00/)
  expect(priced(app).map(({ sku, materialQty }) => [sku, materialQty])).toEqual([
    ['MV1001', '12'],
    ['SNXG-DZ', '1'],
    ['SNXG-DZF', 1],
  ])
  await tap(budget, '下一步')
  expect(toasts[0]?.text).toBe('请选择【定制墙绘】配色方案！')
  await user.click(budget.getByRole('checkbox', { name: '定制墙绘' }))
  await vi.waitFor(() => expect(priced(app)).toHaveLength(1))
  await budget.findByText(/合计金额：2,616.00/)
  await tap(budget, '下一步')
  expect(await readAlert()).toMatch('【流沙绒艺术漆】,没有样版编号')
  await user.click(budget.getAllByRole('checkbox', { name: '无样板说明' })[0]!)
  await tap(budget, '下一步')
  await inView('chooseCustom')
  const { goodsList, mvCartList, trialInfo } = findView('chooseCustom')!.extras
  expect(goodsList).toMatchObject([{ sku: 'MV1001', colorNumber: 'A1', materialQty: '12' }])
  expect(mvCartList).toEqual(goodsList)
  expect(trialInfo).toMatchObject({ totalMarkPrice: 2616 })
})

test('no budget goes on before the server has priced the lines as they stand', async () => {
  const app = await openStore()
  const { shop, tap, enter, world } = app
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1' })
  await tap(shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  await budget.findByText(/合计金额/)

  const end = world.answer(trialPath, { delay: Infinity })
  await enter(budget, '流沙绒艺术漆', { 预估面积: '30' })
  await tap(budget, '下一步')
  expect(toasts[0]?.text).toBe('预算信息获取中，请稍后再试！')
  world.answer(trialPath, { body: { code: 1, message: '价格未维护' } })
  await enter(budget, '流沙绒艺术漆', { 预估面积: '40' })
  await tap(budget, '重试')
  await budget.findByText(/输入面积：40.00/)
  end()
  await new Promise(resolve => setTimeout(resolve, 20))
  budget.getByText(/输入面积：40.00/)
})

const line = {
  id: '7001',
  companyFlag: 'MV',
  sku: 'MV1001',
  goodsName: '流沙绒艺术漆',
  colorNumber: 'A1',
  materialQty: 20,
}
const order = { goodsList: [{ ...line, lineId: 9 }], orderInfo: { creatorId: 100, creatorIdentityType: 0 } }

test('changed effects of an order go back to its detail, and leave the own budget alone', async () => {
  const { shop, tap, enter, user } = await openStore({
    extras: { ...order, depositOrderNo: 'FW1' },
    opener: 'artPaintDetail',
  })
  const heard = vi.fn()
  findView('artPaintDetail')!.on('updateSNData', heard)
  await enter(shop, '流沙绒艺术漆', { 预估面积: '25' })
  await tap(shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  await budget.findByText(/输入面积：25.00/)
  await user.click(budget.getByRole('checkbox', { name: '无样板说明' }))
  await tap(budget, '确定')
  await vi.waitFor(() => expect(heard).toHaveBeenCalledOnce())
  expect(heard).toHaveBeenCalledWith({
    goodsList: [expect.objectContaining({ lineId: 9, materialQty: '25' })],
  })
  expect(store.get('sureCommitUpdateGoods')).toBe('1')
  expect(findView('artPaintStore')).toBeUndefined()
  expect(store.get('artPaintGoodsInfo')).toBeUndefined()
})

test('members look at a budget and read whom to call; turning back keeps it for the store', async () => {
  const { shop, tap, enter, user } = await openStore({ as: 'member' })
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1' })
  await tap(shop, '预算单')
  await user.click(await (await inView('consultTel')).findByRole('button', { name: '关闭' }))
  const budget = await inView('artPaintPreBuyList')
  await enter(budget, '流沙绒艺术漆', { 色号: 'B2' })
  expect(budget.queryByRole('button', { name: '下一步' })).toBeNull()
  goBack()
  await vi.waitFor(() => expect(shop.getByDisplayValue('B2')).toBeTruthy())
})
