/*
 * Feeds incomplete regions to `completeRegion`: a municipality fills province and city from each
 * other, elsewhere an empty city takes the county's name, but only under a known province.
 */
import { expect, test } from 'vitest'
import { completeRegion } from './cities'

test.each([
  [
    ['重庆市', '', '渝北区'],
    ['重庆市', '重庆市', '渝北区'],
  ],
  [
    ['', '重庆市', '渝北区'],
    ['重庆市', '重庆市', '渝北区'],
  ],
  [
    ['河南省', '', '济源市'],
    ['河南省', '济源市', '济源市'],
  ],
  [
    ['四川省', '成都市', '武侯区'],
    ['四川省', '成都市', '武侯区'],
  ],
  [
    ['', '', '武侯区'],
    ['', '', '武侯区'],
  ],
])('the region %j is %j', ([province = '', city = '', county = ''], whole) =>
  expect(Object.values(completeRegion({ province, city, county }))).toEqual(whole),
)
