/*
 * Opens one popup with three kinds of content: an agreement to acknowledge, the gifts of a
 * promotion, or project managers to choose from. What is passed in extrasobj decides which
 * appears. openPopup waits for the dialog, so the tests can then look up most texts without
 * waiting.
 */
import { expect, test } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { firstPromotionGifts } from './notices/gifts'

async function openPopup(extrasobj: object) {
  const app = await startTestApp()
  const { popup, answer } = await app.ask({ view: 'qdrTipsAndDelegate', extrasobj })
  const dialog = await popup.findByRole('dialog')
  return { tap: app.user.click, popup, dialog, answer }
}

test('only who has acknowledged an agreement answers', async () => {
  const agreement = { fromView: 'artPaintSureOrder', type: 'isDelegate-ArtPaint' }
  const first = await openPopup(agreement)
  await first.popup.findByText('Morvane艺术漆销售流程及协议')
  await first.tap(screen.getByText('知道了'))
  expect(await first.answer).toBe(true)

  const second = await openPopup(agreement)
  // The parent element is the area around the dialog. A tap there closes it without an
  // acknowledgement, so the answer is undefined.
  await second.tap(second.dialog.parentElement!)
  expect(await second.answer).toBeUndefined()
})

test('the gifts of the first promotion', async () => {
  const row = { beginTime: '2026-12-01', endTime: '2026-12-31', desc: '买3送1' }
  const rows = [
    { ...row, actCode: 'A', title: '买三送一', giftTitle: '滚筒', giftSku: '110022' },
    { ...row, actCode: 'B', title: '满减', giftTitle: '砂纸' },
    { ...row, actCode: 'A', title: '买三送一', giftTitle: '毛刷' },
  ]
  // The first row sets the promotion, and other rows join by its actCode. The third row is
  // therefore included although B stands between, and 砂纸 is left out. 毛刷 has no giftSku and shows
  // hyphens instead.
  const { popup } = await openPopup({ gifts: firstPromotionGifts(rows) })
  popup.getByText('优惠信息 - 买三送一')
  popup.getByText('优惠有效期 2026-12-01～ 2026-12-31')
  popup.getByText('商品编码 --')
  popup.getByText('毛刷')
  expect(popup.queryByText('砂纸')).toBeNull()

  const withoutCode = rows.map(row => ({ ...row, actCode: '' }))
  // Rows without a code can't be matched to each other, so the first stands alone.
  expect(firstPromotionGifts(withoutCode)).toHaveLength(1)

  const none = await openPopup({ gifts: [] })
  none.popup.getByText('Quendry商品无优惠信息！')
})

test('one of a decoration company’s project managers is chosen', async () => {
  const manager = { id: 3, name: '周工长', mobile: '13900000102' }
  const company = { storeName: '宏达装饰', employeeVOList: [manager] }
  const { tap, popup, answer } = await openPopup({ company })
  popup.getByText('请选择【宏达装饰】项目经理')
  // There is nothing to acknowledge here: tapping a manager is the answer.
  expect(popup.queryByText('知道了')).toBeNull()
  await tap(popup.getByText('周工长'))
  expect(await answer).toEqual(manager)
})
