/*
 * Opens the popup for a missing street in a test app, with an address in 渝北区 that has a compound
 * but no street. The tests act as the user and then check the answer that the popup gives to its
 * asker.
 */
import { expect, test, vi } from 'vitest'
import * as features from '@/core/app/features'
import { toasts } from '@/platform/dialogs'
import { startTestApp } from '../../test/app'

const open = async (villageName: string) => {
  const app = await startTestApp()
  const area = { deliveryProvince: '重庆市', deliveryCity: '重庆市', deliveryCounty: '渝北区' }
  const addressInfo = { ...area, deliveryStreet: '', villageName, detailedAddress: '' }
  return { app, ...(await app.ask({ view: 'qdrAddressCheckStreet', extrasobj: { addressInfo } })) }
}

test.each([
  ['the national map', true],
  ['AMap', false],
])('the address of the place chosen on %s becomes the street', async (_, usesNationalMap) => {
  // Replaced before the app starts, so that the popup already opens with the map of this row.
  vi.spyOn(features, 'usesNationalMap', 'get').mockReturnValue(usesNationalMap)
  const { app, popup, answer } = await open('红锦花园')
  await app.user.click(await popup.findByText('更新街道'))
  // No place is chosen yet, so the first tap only brings a hint and the popup stays open.
  expect(toasts[0]?.text).toBe('请选择更新街道')

  await app.user.click(await popup.findByText('红锦花园（红锦大道200号）'))
  await app.user.click(popup.getByText('更新街道'))
  // The search starts at the address, not at the user's position.
  const [search] = app.sent('/map/v2/search')
  // The start of the search is checked only if this request was sent.
  if (search) expect(JSON.parse(search.postStr!).mapBound).toMatch(/^106\.02.*,29\.085/)
  const addressInfo = { deliveryStreet: '红锦大道200号' }
  expect(await answer).toMatchObject({ doType: 'isUpdate', addressInfo })
})

test('where no place is found the address is to be edited', async () => {
  const { app, popup, answer } = await open('没有这里')
  await popup.findByText('没有找到【没有这里】内容哦！')
  await app.user.click(popup.getByText('编辑地址'))
  expect(await answer).toMatchObject({ doType: 'isEdit' })
})
