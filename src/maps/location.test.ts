/*
 * Checks how the phone's position gets its address, and how an address gets its point, with a
 * position set by hand and single service answers replaced where a test needs it. Each test starts
 * its own app first, then sets the position or the answer, and only then begins the search.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { storePosition, setPosition } from '../../test/position'
import { questions, toasts } from '@/platform/dialogs'
import { locateUser, locateUserOnAmap } from './location'
import { findPointOfAddress } from './national-map'

/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory uses must be hoisted
 * too.
 */
const { open } = vi.hoisted(() => ({ open: vi.fn() }))
vi.mock('capacitor-native-settings', async load => ({
  ...(await load<object>()),
  NativeSettings: { open },
}))

test.each([
  [{}, '四川省', '成都市', '四川省成都市武侯区天府大道中段88号高新旗舰店'],
  [{ longitude: 106.52, latitude: 29.585 }, '重庆市', '重庆市', '重庆市渝北区红锦大道5号渝北店'],
])('the place of the phone has an address: %j', async (position, province, city, addresses) => {
  await startTestApp()
  setPosition(position)
  await expect(locateUser()).resolves.toMatchObject({ ...position, province, city, addresses })
})

test('a position without an address does not keep the last one', async () => {
  const { world } = await startTestApp()
  setPosition(storePosition)
  await locateUser()
  // The service succeeds but knows nothing here. Every part falls back to an empty text, and
  // nothing of the first search may remain.
  world.answer('/map/geocoder', { body: { status: '0', result: {} } })
  await expect(locateUser()).resolves.toMatchObject({ ...storePosition, province: '', addresses: '' })
})

// Only a refusal by the service has a message for the user. A reply that can't be read ends the
// search without a toast.
test.each([
  ['<html>', undefined],
  [{ status: '1', msg: '今日次数已用完' }, '今日次数已用完'],
])('without an answer there is no place: %j', async (body, text) => {
  const { world } = await startTestApp()
  setPosition(storePosition)
  world.answer('/map/geocoder', { body })
  await expect(locateUser()).resolves.toBeUndefined()
  expect(toasts[0]?.text).toBe(text)
})

test.each([
  ['refused the position', 1, '您还没有开启定位权限', 'application_details'],
  ['has switched it off', 'OS-PLUG-GLOC-0007', '请检查手机定位（GPS）是否开启', 'location'],
])('who %s is led to the settings, and found once he is back', async (_, code, question, page) => {
  await startTestApp()
  setPosition({ code })
  // Not awaited yet: the search can't end until the question below has its answer.
  const place = locateUser()
  await vi.waitFor(() => expect(questions[0]?.text).toBe(question))
  // Must be in place before the answer is "yes", because the second, quiet search runs as soon as
  // the settings have been offered.
  open.mockImplementationOnce(async () => setPosition(storePosition))
  questions[0]!.answer('yes')
  await expect(place).resolves.toMatchObject(storePosition)
  expect(open).toHaveBeenLastCalledWith({ optionAndroid: page, optionIOS: 'app' })
})

test('an address names a county outside the cities once', async () => {
  const { world } = await startTestApp()
  setPosition(storePosition)
  const streetNumber = { street: '沔阳大道', number: '1号' }
  // AMap sends an empty list for the missing city, which must not end up in the address.
  const addressComponent = { province: '湖北省', city: [], district: '仙桃市', streetNumber }
  world.answer('/amap/v3/geocode/regeo', { body: { status: '1', regeocode: { addressComponent } } })
  await expect(locateUserOnAmap()).resolves.toMatchObject({ addresses: '湖北省仙桃市沔阳大道1号' })
})

test('an address has a point, whatever blanks are in it', async () => {
  await startTestApp()
  const point = { longitude: 104.06, latitude: 30.57 }
  await expect(findPointOfAddress('成都市 武侯区　天府大道\n中段88号')).resolves.toEqual(point)
  // The message is the service's own, not the general one that `findPointOfAddress` falls back to.
  await expect(findPointOfAddress('月球')).rejects.toThrow('无数据')
})
