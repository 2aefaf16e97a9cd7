/*
 * Checks how a picked search result is joined with the address of its point.
 */
import { expect, test } from 'vitest'
import { pickedNationalPlace } from './picked-place'

const point = { longitude: 104.06, latitude: 30.57 }
const found = {
  id: '1',
  name: '天府花园',
  address: '天府大道200号',
  province: '',
  city: '',
  county: '',
  point,
}
const area = { province: '四川省', city: '成都市', county: '武侯区', road: '天府大道' }

// In the first case 88号 becomes 200号 and then the building's name is replaced. In the second the
// names match, so the service's 88号 stays. In the third there is no part to replace, so the full
// address stays as it is.
test.each([
  [
    'another building is the nearest',
    { address: '天府大道88号', poi: '高新旗舰店', addresses: '四川省成都市武侯区天府大道88号高新旗舰店' },
    { address: '天府大道200号', poi: '天府花园', addresses: '四川省成都市武侯区天府大道200号天府花园' },
  ],
  [
    'it is the nearest building itself',
    { address: '天府大道88号', poi: '天府花园', addresses: '四川省成都市武侯区天府大道88号天府花园' },
    { address: '天府大道88号', poi: '天府花园', addresses: '四川省成都市武侯区天府大道88号天府花园' },
  ],
  [
    'the service knows no building there',
    { address: '', poi: '', addresses: '四川省成都市武侯区' },
    { address: '天府大道200号', poi: '天府花园', addresses: '四川省成都市武侯区' },
  ],
])('the place chosen keeps its name and address when %s', (_, place, record) => {
  expect(pickedNationalPlace(found, { ...area, ...place })).toMatchObject({
    district: '武侯区',
    latitude: 30.57,
    ...record,
  })
})
