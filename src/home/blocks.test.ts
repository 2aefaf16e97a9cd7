/*
 * Checks which entries the home page offers to different kinds of users. No view is opened:
 * `homeTexts` writes a user to the store, calls `homeBlocksForUser`, which reads it from there,
 * and turns the entries into short texts. The tables compare these texts, so a change in the
 * order, the title or the closed state of an entry shows up as a different string.
 */
import { expect, test } from 'vitest'
import type { MenuEntry } from '@/core/app/entries'
import type { User } from '@/core/user'
import { store } from '@/platform/store'
import { homeBlocksForUser } from './blocks'

/** Returns the titles of the entries. Those that the user can't open are in brackets. */
const titlesOf = (entries: MenuEntry[]) =>
  entries.map(({ title, closed }) => (closed ? `(${title})` : title)).join(' ')

/**
 * Fields that a row leaves out come from a user with the id 7 in city 1. The three store keys are
 * written before the blocks are asked for, and replaced as a whole, so no field of the row before
 * remains.
 */
function homeTexts(user: Partial<User>) {
  store.set('userInfo', { userId: 7, cityId: 1, ...user })
  store.set('$userId', '7')
  // `??` replaces only a missing type. Store staff have the type 0, which `||` would turn into the
  // member type 6.
  store.set('$identityType', { identityType: user.type ?? '6' })
  // Blocks that aren't lists of entries, such as `recommends` and `learns`, pass through unchanged
  // in `flags`.
  const { header, products, offers, tiles, prospects, requisitions, ...flags } = homeBlocksForUser()
  return {
    header: titlesOf(header),
    products: titlesOf(products),
    offers: titlesOf(offers),
    tiles: titlesOf(tiles),
    prospects: titlesOf(prospects),
    requisitions: titlesOf(requisitions),
    ...flags,
  }
}

/**
 * The rows start from these users and change one or two fields, so neighbouring rows show what a
 * field does. For example, MONTHLY instead of CASH puts brackets around the foreman's 预存款.
 */
const seller = { type: 0, sellerType: 'SELLER', postType: 'SALES_POST_STORE', storeType: 'ZY' } as const
const clerk = { ...seller, storeType: 'JM' } as const
const foreman = { type: 2, sellerType: 'COMPANY_BOSS', fitCompayType: 'CASH' } as const
const official = { ...seller, postType: 'FUNCTIONAL_POSITION' } as const

// The text holds all tiles in their order. An empty text means that the user has no tiles at all,
// as with the types 8 and 9.
test.each<[Partial<User>, tiles: string]>([
  [{}, '产品券 我的收藏 待收货 积分兑换 我的账户 地址管理'],
  [{ attendIntegral: false }, '产品券 我的收藏 待收货 (积分兑换) 我的账户 地址管理'],
  [foreman, '料单审核 我的工人 产品券 我的收藏 待收货 积分兑换 预存款 地址管理'],
  [
    { ...foreman, sellerType: 'SELLER', fitCompayType: 'MONTHLY' },
    '料单审核 我的工人 产品券 我的收藏 待收货 浏览记录 (预存款) 地址管理',
  ],
  [{ type: 3 }, '料单申请 我的收藏 拍照下单 工序包 (待收货) 地址管理'],
  [{ type: 3, number: 'ZZWV001' }, '料单申请 我的收藏 (待收货) 地址管理'],
  [{ type: 7 }, '(快捷下单) 工序包 产品券 我的收藏 物流 积分兑换 我的账户 地址管理'],
  [{ type: 8 }, ''],
  [{ type: 9 }, ''],
  [seller, '我的顾客 拍照下单 地址管理 待收货 未提货 信用额度 欠款查询 欠款审核'],
  [{ ...seller, type: 4 }, '(我的顾客) (拍照下单) 地址管理 待收货 未提货 信用额度 欠款查询 欠款审核'],
  [{ ...seller, number: 'WVSYB001' }, '我的顾客 效果订单 地址管理 待收货 未提货 信用额度 欠款查询 欠款审核'],
  [{ ...seller, number: 'ZOD001' }, '我的顾客 拍照下单 地址管理 待收货 未提货 班表'],
  // Only store staff of this company have "工地管理".
  [{ ...seller, number: 'NVL001' }, '我的顾客 拍照下单 地址管理 工地管理 未提货 待收货 欠款查询 欠款审核'],
  [{ type: 3, number: 'NVL001' }, '料单申请 我的收藏 拍照下单 工序包 (待收货) 地址管理'],
  [{ ...clerk, number: 'NWC001' }, '我的顾客 地址管理 拍照下单 待付款'],
  [{ ...clerk, number: 'GZC001' }, '我的顾客 地址管理 拍照下单 待付款 待收货 未提货'],
  [
    { ...clerk, type: 4, storeType: 'FX', sellerType: 'SUPERVISOR' },
    '我的顾客 地址管理 待收货 未提货 要货单 出货单',
  ],
  [{ ...seller, postType: 'SALES_POST_RETAIL' }, '(我的顾客) (新增要货) 要货单 出货单'],
])('the tiles of %j', (user, tiles) => {
  expect(homeTexts(user).tiles).toBe(tiles)
})

test('who has no role is a member only until he signs in', () => {
  // With all three keys gone, neither a user nor a role is known, and the visitor gets the six
  // tiles of a member. A user id without a role then gives none.
  store.remove('userInfo', '$userId', '$identityType')
  expect(homeBlocksForUser().tiles).toHaveLength(6)
  store.set('$userId', '7')
  expect(homeBlocksForUser().tiles).toEqual([])
})

// Only the blocks named in a row are compared. The rank needs both fields: `rankCode` A without
// `isRank` offers no special supply.
test.each<[Partial<User>, Partial<ReturnType<typeof homeTexts>>]>([
  [{}, { header: '消息 客服热线', offers: '', recommends: true, learns: false }],
  [{ isRank: 'yes', rankCode: 'A' }, { offers: '专供商品' }],
  [{ rankCode: 'A' }, { offers: '' }],
  [{ cityId: 2 }, { products: '涂料 效果 找平 (辅料)' }],
  [
    { ...foreman, isRank: 'yes' },
    { header: '消息 邀请下单人 客服热线', offers: '专供商品 拍照下单', recommends: false },
  ],
  [{ ...foreman, fitCompayType: 'MONTHLY' }, { header: '客服热线' }],
  [
    seller,
    {
      header: '消息 注册会员 客服热线',
      offers: '专供商品 业绩查看',
      prospects: '',
      requisitions: '',
      learns: true,
    },
  ],
  [{ ...seller, type: 5 }, { header: '' }],
  [
    { ...seller, postType: 'SALES_POST_RETAIL' },
    { header: '消息 客服热线', prospects: '外部客户 外部客户拜访' },
  ],
  [{ ...seller, number: 'ZOD001' }, { offers: '专供商品 (业绩查看)' }],
  [{ ...seller, number: 'ZOD001', sellerType: 'MANAGER' }, { offers: '专供商品 业绩查看' }],
  [
    { ...official, positionType: 'KJ' },
    { offers: '专供商品 (业绩查看)', requisitions: '' },
  ],
  [
    { ...official, positionType: 'YYJL' },
    { offers: '专供商品 业绩查看', prospects: '外部客户 外部客户拜访', requisitions: '要货单 出货单' },
  ],
  [
    { ...seller, number: 'ZZWV001' },
    { products: '', offers: 'Westvale 业绩查看', recommends: false, learns: false },
  ],
  [clerk, { learns: false }],
])('the blocks of %j', (user, blocks) => {
  expect(homeTexts(user)).toMatchObject(blocks)
})

// In city 2, 辅料 is closed for a known user. Here no user is stored, so the city is unknown and
// must not close anything.
test('no goods are closed while the first visitor is still being signed in', () => {
  expect(titlesOf(homeBlocksForUser().products)).toBe('涂料 效果 找平 辅料')
})
