/*
 * Checks which menu entries and home shortcuts a user gets, by putting a user, an identity type
 * and art-paint rights into the store and reading back the titles. The menu takes no user as an
 * argument, so these stored values are the state that the tests share.
 */
import { beforeEach, expect, test } from 'vitest'
import { store } from '@/platform/store'
import { visibleMenuItems, menuSections, type MenuSection } from './menu'
import type { User } from '../user'

function signIn(type: number | string, user: Partial<User> = {}) {
  store.set('userInfo', { userId: 7, ...user })
  store.set('$identityType', { identityType: type })
}
const titles = (section: MenuSection | '首页应用') => visibleMenuItems(section).map(item => item.title)

// Without this, rights that one test stores would add entries in the next one.
beforeEach(() => store.remove('userInfo', '$identityType', 'configArtInfo'))

test.each<[string, number | string, Partial<User>, string[]]>([
  ['a member', '6', {}, ['产品券', '商品收藏', '待收货']],
  [
    'a decoration company’s boss',
    2,
    { sellerType: 'COMPANY_BOSS', attendIntegral: true },
    ['我的工人', '产品券', '商品收藏', '待收货', '积分兑换', '积分等级', '我的预存款', '地址管理'],
  ],
  ['a worker', 3, { fitCompayType: 'CASH' }, ['商品收藏', '拍照下单', '地址管理', '邀请下单人']],
  ['a worker of a large company', 3, { fitCompayType: 'MONTHLY' }, ['商品收藏', '拍照下单', '地址管理']],
  ['a delivery man', 1, {}, []],
])('%s has the home shortcuts of his role', (_, type, user, shortcuts) => {
  signIn(type, user)
  // The delivery man has an empty list here, so his case shows that "更多" appears even without
  // shortcuts.
  expect(titles('首页应用')).toEqual([...shortcuts, '更多'])
})

test('a home shortcut names the section that lists it', () => {
  signIn(0)
  const shortcuts = visibleMenuItems('首页应用').filter(item => item.title !== '更多')
  const listed = menuSections.flatMap(visibleMenuItems)
  // A shortcut whose title is in no section would have no `oldType`, and would match nothing here.
  for (const { title, oldType } of shortcuts)
    expect(listed).toContainEqual(expect.objectContaining({ title, type: oldType }))
})

test('art-paint entries follow the user’s rights and position', () => {
  signIn(4)
  const basic = ['效果订单', '效果收退款', '打样申请', '我的工单', '效果单班表', '技师打卡统计']
  expect(titles('效果单信息')).toEqual(basic)
  store.set('configArtInfo', { companyFlag: 'MV', showJmsData: true, 'XIAOGUO-DJ': '8812' })
  // The two new entries come third and fourth because the result follows the order of the table.
  expect(titles('效果单信息')).toEqual([...basic.slice(0, 2), '效果设计单', '效果意向单', ...basic.slice(2)])
  // `signIn` leaves the art-paint rights in the store, so the dispatcher still sees 效果设计单; 效果意向单
  // goes because its row names sellers alone.
  signIn(8, { positionType: 'JFZX_DDY' })
  expect(titles('效果单信息')).toEqual(['效果收退款', '效果设计单', '我的工单', '效果单班表', '技师打卡统计'])
})

test.each<[Partial<User>, boolean]>([
  [{ storeType: 'JM', sellerType: 'SUPERVISOR' }, true],
  [{ storeType: 'JM', sellerType: 'SELLER', postType: 'SALES_POST_STORE' }, false],
  [{ postType: 'FUNCTIONAL_POSITION', positionType: 'DDZY' }, true],
  [{ postType: 'FUNCTIONAL_POSITION', positionType: 'CWJL' }, false],
])('wholesale orders for %j: %s', (user, seen) => {
  signIn(0, user)
  expect(titles('批发单信息')).toEqual(seen ? ['要货单', '出货单'] : [])
})
