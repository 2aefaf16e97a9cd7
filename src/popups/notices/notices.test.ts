/*
 * Checks which notices a screen lists and which text a key gives for different users. The
 * signed-in user is shared state in the store, so a case signs its user in before it calls the
 * code under test. The first table compares the joined keys, the second looks for terms inside an
 * agreement, and the last test covers the fallback messages and an unknown key.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import { noticesOfScreen } from './notices'
import { findNoticeText } from './texts'

const signIn = (user: object) => store.set('userInfo', user)

// The patterns are anchored at both ends, so they fix the first and last notice and the order. The
// `.*` leaves the keys in between open.
test.each([
  ['goodsDetails', 'isDelegate-Goods', '', {}, /^logistics1 .* money goods4$/],
  ['order', 'isDelegate-Goods', '', {}, /^logistics1 .* money goods4 coupons$/],
  ['order', 'isDelegate-TaxRate', '', {}, /^taxRate$/],
  ['artPaintStore', 'isDelegate', 'SN,MV,', {}, /^art-MV art-SN goods4$/],
  ['artPaintStore', 'isDelegate', 'XX', {}, /^goods4$/],
  ['artPaintSureOrder', 'isDelegate-ArtPaint', '', {}, /^art-MV art-SN art-YJ art-ZP goods4$/],
  ['artPaintStore', 'isDelegate', '', { storeId: 13643 }, /^art-MV art-QDR art-SN art-YJ art-ZP goods4$/],
  ['artPaintStore', 'isDelegate', '', { number: 'ZZWV001' }, /^art-ALL goods4$/],
] as const)('%s %s "%s" of %j shows %s', (fromView, type, artType, user, keys) => {
  signIn(user)
  const notices = noticesOfScreen(fromView, type, artType)
  expect(notices.map(({ key }) => key).join(' ')).toMatch(keys)
})

// City ids occur as text and as numbers, and both forms must find the terms of the city.
test.each([
  ['ASC001', '1', 'art-MV', ['3500元', '每单600元', '80%', '一次付清全款', '服务订单']],
  ['ASC001', 2, 'art-MV', ['15平方米起做', '80%']],
  ['ASC001', 1, 'art-QDR', ['300平方米起做']],
  ['ASC001', 1, 'art-YJ', ['2567元', '每件600元', '不收首付款', '定制产品']],
  ['ZOD001', 2, 'art-MV', ['3500元', '60%']],
  ['ZZWV001', 5, 'art-MV', ['12平方米起做', '每单1000元', '优惠和定金在尾款中结算']],
  ['ZZWV001', 5, 'art-WV', ['10平方米起做', '订单中单价最高', '7）优惠在尾款中结算']],
  ['WVSYB001', 1, 'art-SN', ['20平方米起做', '每单500元', '80%']],
  ['WVSYB001', 1, 'art-ALL', ['30平方米']],
])('the agreement of %s in city %s for %s', (number, cityId, key, terms) => {
  signIn({ number, cityId })
  const { tipsArray } = findNoticeText(key)
  expect(tipsArray).toHaveLength(9)
  for (const term of terms) expect(tipsArray.join('\n')).toContain(term)
})

test('companies without an agreement for a product line say so', () => {
  const only = (key: string) => findNoticeText(key).tipsArray.join('\n')
  signIn({ number: 'TWK001', structureName: '塔威克' })
  expect(only('art-MV')).toMatch(/^Corvale.*1200元/)
  expect(only('art-SN')).toBe('塔威克还没有主题墙绘相关协议！')
  signIn({ number: 'CQC001', structureName: '重庆' })
  expect(only('art-YJ')).toBe('重庆还没有原浆相关协议！')
  // Without a number, or with an unknown one, no agreement is found. A null name must leave the
  // message without a prefix, not print "null".
  for (const user of [{ structureName: '无编号' }, { number: 'NEW001', structureName: null }]) {
    signIn(user)
    expect(only('art-MV')).toBe('还没有艺术漆相关协议！')
  }
  store.remove('userInfo')
  expect(only('art-ZP')).toBe('还没有效果单找平相关协议！')
  // Keys are case-sensitive: `goods1` exists, `Goods1` doesn't.
  expect(findNoticeText('Goods1')).toEqual({ title: '', subTitle: '', tipsArray: [] })
})
