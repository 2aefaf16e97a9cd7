/*
 * Checks that regionCode and regionByCode undo each other for districts in the area list, and what
 * regionCode returns when a name can't be found there.
 */
import { expect, test } from 'vitest'
import { regionCode, regionByCode } from './regions'

test.each([
  ['四川省', '成都市', '武侯区', '510107'],
  // Two cities of this province have a district with this name.
  ['四川省', '乐山市', '市中区', '511102'],
  ['重庆市', '重庆市', '忠县', '500233'],
  ['河南省', '济源市', '济源市', '419001'],
])('%s%s%s has the code %s', (province, city, county, code) => {
  expect(regionCode({ province, city, county })).toBe(code)
  expect(regionByCode(code)).toEqual({ province, city, county })
})

test('an unknown district leads to its city, an unknown province nowhere', () => {
  // No county matches, neither under 5101 nor in all of 51, so the city's code is left.
  expect(regionCode({ province: '四川省', city: '成都市', county: '天府新区' })).toBe('510100')
  expect(regionCode({ province: '', city: '成都市', county: '武侯区' })).toBe('')
})
