/*
 * Checks the address that `describe` writes for a place near by. Each test sets the map service's
 * answer first, then calls the finder directly without opening a screen.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../../test/app'
import { placeFinders } from './nearby'

const point = { longitude: 104.06, latitude: 30.57 }
const area = { province: '四川省', city: '成都市', county: '武侯区' }
const nearest = { address: '天府大道88号', poi: '旗舰店' }
const whole = '成都市武侯区天府大道88号旗舰店'

// The province always stays. City and county are added only if there is an address that doesn't
// name them already: "武侯区天府大道200号" gets 成都市 but no second 武侯区, and an empty address leaves 四川省 and
// the name. If the name equals the service's `poi`, the service's own address replaces the given
// one, so "后门" disappears.
test.each([
  ['by its own address', area, '天府大道200号', '花园', '四川省成都市武侯区天府大道200号花园'],
  [
    'without what its address names',
    area,
    '武侯区天府大道200号',
    '花园',
    '四川省成都市武侯区天府大道200号花园',
  ],
  ['without an address by its name', area, '', '花园', '四川省花园'],
  ['as the service does when it is the nearest building', area, '后门', '旗舰店', `四川省${whole}`],
  [
    'with one name for a municipality',
    { province: '重庆市', county: '渝中区' },
    '1号',
    '花园',
    '重庆市渝中区1号花园',
  ],
])('a place near by is written %s', async (_, component, address, name, addresses) => {
  const { world } = await startTestApp()
  const result = { formatted_address: whole, addressComponent: { ...component, ...nearest } }
  world.answer('/map/geocoder', { body: { status: '0', result } })
  expect(await placeFinders.national.describe({ name, address, point })).toMatchObject({
    ...point,
    poi: name,
    addresses,
  })
})

test('abroad there is no place', async () => {
  const { world } = await startTestApp()
  world.answer('/map/geocoder', { body: { status: '0', result: { addressComponent: {} } } })
  const place = { name: '海', address: '', point }
  expect(await placeFinders.national.describe(place)).toBeUndefined()
  world.answer('/amap/v3/geocode/regeo', { body: { status: '1', regeocode: {} } })
  await expect(placeFinders.amap.describe(place)).rejects.toThrow('选择的信息不全，请重试！')
})
