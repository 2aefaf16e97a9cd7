import { expect, test } from 'vitest'
import { withoutDoubledCity } from './municipalities'

test.each([
  ['重庆市重庆市渝北区红锦大道5号', '重庆市渝北区红锦大道5号'],
  ['重庆重庆渝北区红锦大道5号', '重庆市渝北区红锦大道5号'],
  ['北京市北京朝阳区建国路1号', '北京市朝阳区建国路1号'],
  ['重庆市重庆大学城北路3号', '重庆市大学城北路3号'],
  ['四川省成都市武侯区', '四川省成都市武侯区'],
  // An order has no address if the customer collects the goods.
  [undefined, ''],
])('%s is shown as %s', (address, shown) => expect(withoutDoubledCity(address)).toBe(shown))
