import { expect, test } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { store } from '@/platform/store'

const id = 'qdrTipsAndDelegate'

async function show(extrasobj: object, opener = 'artPaintSureOrder') {
  const app = await startTestApp()
  const { answered } = openOpener(opener, opener, 'lookGoodsInfo')
  const popup = await app.open({ view: id, extrasobj })
  const dialog = await popup.findByRole('dialog')
  return { tap: app.user.click, popup, dialog, answered: () => answered(id) }
}

test('only who has acknowledged an agreement answers the opener', async () => {
  const agreement = { fromView: 'artPaintSureOrder', type: 'isDelegate-ArtPaint' }
  const first = await show(agreement)
  await first.popup.findByText('Morvane艺术漆销售流程及协议')
  await first.tap(screen.getByText('知道了'))
  expect(await first.answered()).toEqual([['artPaintSureOrder', { status: '1' }]])

  const second = await show(agreement)
  await second.tap(second.dialog.parentElement!)
  expect(await second.answered()).toEqual([])
})

test('the gifts of the first promotion', async () => {
  const row = { beginTime: '2026-12-01', endTime: '2026-12-31', desc: '买3送1' }
  const rows = [
    { ...row, actCode: 'A', title: '买三送一', giftTitle: '滚筒', giftSku: '110022' },
    { ...row, actCode: 'B', title: '满减', giftTitle: '砂纸' },
    { ...row, actCode: 'A', title: '买三送一', giftTitle: '毛刷' },
  ]
  const gifts = { fromView: 'goodsDetails', type: 'isGift' }
  const { popup } = await show({ ...gifts, tempDic: { actAppBaseAllVOS: rows } })
  popup.getByText('优惠信息 - 买三送一')
  popup.getByText('优惠有效期 2026-12-01～ 2026-12-31')
  popup.getByText('商品编码 --')
  expect(popup.queryByText('砂纸')).toBeNull()

  const withoutCode = rows.map(({ actCode, ...rest }) => ({
    ...rest,
    actCode: actCode === 'A' ? '' : actCode,
  }))
  const single = await show({ ...gifts, tempDic: { actAppBaseAllVOS: withoutCode } })
  expect(single.popup.queryByText('毛刷')).toBeNull()

  const none = await show(gifts)
  none.popup.getByText('Quendry商品无优惠信息！')
})

test('a chosen project manager is left for the customer centre', async () => {
  const employeeVOList = [{ id: 3, name: '周工长', mobile: '13900000102' }]
  const choice = { fromView: 'customerHomeInfo', type: 'isCustomerList' }
  const tempDic = [{ storeName: '宏达装饰', employeeVOList }, { storeName: '其他' }]
  const { tap, popup, answered } = await show({ ...choice, tempDic }, 'customerHomeInfo')
  popup.getByText('请选择【宏达装饰】项目经理')
  expect(popup.queryByText('知道了')).toBeNull()
  await tap(popup.getByText('周工长'))
  expect(await answered()).toEqual([['lookGoodsInfo', undefined]])
  expect(store.json('lookGoodsInfo')).toEqual({ cusId: '3', cusName: '周工长' })

  const empty = await show({ ...choice, tempDic: [] }, 'customerHomeInfo')
  expect(store.get('lookGoodsInfo')).toBeUndefined()
  await empty.tap(empty.popup.getByText('知道了'))
  expect(await empty.answered()).toEqual([['customerHomeInfo', { status: '1' }]])
})
