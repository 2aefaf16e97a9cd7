import { expect, test } from 'vitest'
import { handleAddressInfo } from './municipalities'

test.each([
  ['重庆市重庆市渝北区红锦大道5号', '重庆市渝北区红锦大道5号'],
  ['重庆重庆渝北区红锦大道5号', '重庆市渝北区红锦大道5号'],
  ['北京市北京朝阳区建国路1号', '北京市朝阳区建国路1号'],
  // Places named after their city
  ['重庆市重庆大学城北路3号', '重庆市重庆大学城北路3号'],
  ['天津市天津开发区第一大街', '天津市天津开发区第一大街'],
  ['四川省成都市武侯区', '四川省成都市武侯区'],
  ['', ''],
])('%s is shown as %s', (address, shown) => expect(handleAddressInfo(address)).toBe(shown))
