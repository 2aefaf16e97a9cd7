/*
 * Checks which titles the personal centre shows to different users, and in which blocks. For each
 * row, `blockTitles` puts the user into the store, builds the blocks with the given rights and
 * returns the visible titles. The first table compares the whole centre under the usual switches.
 * The second turns every switch of `isShown` on and lists only what is added. That object is
 * shared by all rows, so its values have to be put back each time.
 */
import { expect, test } from 'vitest'
import type { ArtRights } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { store } from '@/platform/store'
import { personalCentreBlocks } from './blocks'

/**
 * The users below hold only the fields that the menu's conditions look at. Rows spread them and
 * replace single fields, so each row shows what makes its user different.
 */
const seller = { type: 0, postType: 'SALES_POST_STORE', sellerType: 'SELLER', storeType: 'ZY' } as const
const finance = {
  ...seller,
  sellerType: 'FINANCE_MANAGER',
  postType: 'FUNCTIONAL_POSITION',
  positionType: 'CWJL',
} as const
/**
 * MONTHLY makes this a large firm in the menu's terms. The boss of a small one is made from it
 * with CASH.
 */
const manager = { type: 2, sellerType: 'DESIGNER', fitCompayType: 'MONTHLY' } as const
const director = { type: 8, postType: 'DELIVERY_CENTER', positionType: 'JFZX_ZJ' } as const

/**
 * An answer without any rights, which is not the same as no answer: with this the record exists,
 * while `refused` and `waiting` both leave it undefined.
 */
const none: ArtRights = {}
// Replaces the rights if the server refuses to send them.
const refused = 'refused'
// Replaces the rights while the server hasn't answered.
const waiting = 'waiting'

/** Returns the titles of the entries that this user sees, by block. */
function blockTitles(user: Partial<User>, rights: ArtRights | 'refused' | 'waiting') {
  // The user has to be in the store before the blocks are built, since the conditions ask for the
  // current user and not for a parameter.
  store.set('userInfo', { userId: 7, ...user })
  store.set('$userId', '7')
  // A user without a type becomes a member, so the rows for members leave the type out.
  store.set('$identityType', { identityType: user.type ?? '6' })
  const { icons, orders, account, groups } = personalCentreBlocks({
    isAnswered: rights !== waiting,
    record: typeof rights === 'string' ? undefined : rights,
  })
  // Blocks without entries are dropped, so the expected texts need no empty place between two
  // bars.
  const shown = [icons, orders, account, ...groups].filter(rows => rows.length)
  return shown.map(rows => rows.map(({ title }) => title))
}

// In the last column, a bar separates blocks and white space separates titles. The order counts in
// both cases.
test.each<[string, Partial<User>, ArtRights | 'refused' | 'waiting', string]>([
  [
    'a customer manager',
    { ...seller, number: 'ZZC001', cityId: 1, empStructureList: [{ positionId: 1, position: '' }] },
    none,
    `二维码 消息 设置 | 所有订单 待付款 待收货 待评价 退货 | 客户拜访记录 |
     效果收退款订单 效果订单 效果打样单 效果修补单 效果单班表 效果单技师打卡统计 |
     大宗销售合同管理 专供客户代付款清单 专供客户已付款清单 | 装饰公司帐号申请书 会员服务记录 |
     预算费用 信用额度 我的预存款 欠款查询 欠款审核 | 拍照下单 商品收藏 把Quendry推荐给朋友 调色板 浏览记录`,
  ],
  [
    'the head of a franchise store, with all rights',
    { ...seller, type: 4, sellerType: 'SUPERVISOR', storeType: 'JM', number: 'PCC001', cityId: 2 },
    { 'XIAOGUO-DJ': '7', companyFlag: 'MV', showJmsData: true },
    `二维码 消息 设置 | 所有订单 待付款 待收货 待评价 退货 | 客户拜访记录 |
     效果订单 效果打样单 效果修补单 效果意向单 效果设计单 效果单技师打卡统计 |
     要货单 出货单 专供客户代付款清单 专供客户已付款清单 |
     门店预存款 我的预存款 | 拍照下单 商品收藏 把Quendry推荐给朋友 调色板 浏览记录`,
  ],
  [
    'finance staff, before their rights are known',
    { ...finance, number: 'ASC001' },
    waiting,
    `二维码 消息 设置 | 所有订单 待付款 待收货 待评价 退货 | 客户拜访记录 |
     效果订单 效果单班表 效果单技师打卡统计 |
     大宗销售合同管理 要货单 出货单 专供客户代付款清单 专供客户已付款清单 | 装饰公司帐号申请书 |
     信用额度 欠款查询 欠款审核 | 拍照下单 商品收藏 把Quendry推荐给朋友 调色板 浏览记录`,
  ],
  [
    'finance staff, after a refusal',
    { ...finance, number: 'ASC001' },
    refused,
    `消息 设置 | 客户拜访记录 | 效果收退款订单 效果单技师打卡统计 |
     商品收藏 把Quendry推荐给朋友 调色板 浏览记录`,
  ],
  [
    'finance staff who dispatch',
    { ...finance, number: 'NWC001' },
    { dispatch_MV: true, 'XIAOGUO-DJ': '7' },
    `消息 设置 | 客户拜访记录 | 效果打样单 效果单技师打卡统计 | 商品收藏 把Quendry推荐给朋友 调色板 浏览记录`,
  ],
  [
    'a member who collects no points',
    { storeType: 'JM', attendIntegral: false },
    none,
    `消息 设置 | 所有订单 待付款 待收货 待评价 退货 | 我的账户 优惠券 产品券 账户余额 |
     商品收藏 拍照下单 调色板 浏览记录 | 把Quendry推荐给朋友`,
  ],
  [
    'a designer of a large decoration firm',
    manager,
    none,
    `消息 设置 | 所有订单 待付款 待收货 待评价 退货 | 效果订单 效果单技师打卡统计 | 我的产品券 |
     商品收藏 料单审核 工人 拍照下单 | 调色板 浏览记录 把Quendry推荐给朋友`,
  ],
  [
    'the boss of a small decoration firm',
    { ...manager, sellerType: 'COMPANY_BOSS', fitCompayType: 'CASH' },
    none,
    `消息 设置 | 所有订单 待付款 待收货 待评价 退货 | 效果订单 效果单技师打卡统计 大宗销售合同管理 |
     我的产品券 我的优惠券 我的积分 我的会员等级 我的账户 信用金记录 |
     商品收藏 料单审核 工人 拍照下单 | 调色板 浏览记录 把Quendry推荐给朋友`,
  ],
  [
    'a director of the art-paint centre who follows no orders',
    director,
    none,
    `设置 | 效果打样单 效果单班表 效果单技师打卡统计 | Quendry一站式家装服务号 把Quendry推荐给朋友`,
  ],
  [
    'a dispatcher',
    { ...director, positionType: 'JFZX_DDY' },
    none,
    `设置 | 效果收退款订单 效果订单 效果打样单 效果修补单 效果单班表 效果单技师打卡统计 |
     Quendry一站式家装服务号 把Quendry推荐给朋友`,
  ],
  ['a delivery man', { type: 1 }, none, '消息 设置'],
])('the centre of %s', (_, user, rights, expected) => {
  // The expected texts run over several lines. Each run of white space, line breaks included,
  // becomes one space before the comparison.
  expect(blockTitles(user, rights).map(titles => titles.join(' '))).toEqual(
    expected.split('|').map(rows => rows.trim().replaceAll(/\s+/g, ' ')),
  )
})

// The last column holds only the added titles, in the order of the menu and without bars. A
// designer of a monthly firm gains no bills, but the boss does, because he buys for the firm.
test.each<[string, Partial<User>, ArtRights | 'refused', string]>([
  ['a customer manager', seller, none, '我的名片 我的工单 日会流程表 信用额度管理 工序包 我的视频'],
  [
    'the head of a franchise store',
    { ...seller, type: 4, sellerType: 'SUPERVISOR', storeType: 'JM' },
    none,
    '我的名片 我的工单 退货单 日会流程表 信用额度管理 工序包 我的视频',
  ],
  ['finance staff', finance, refused, '我的名片 信用额度管理 工序包 我的视频'],
  ['a member', {}, none, '我的Quencoin 签到记录 我的二维码 我的视频'],
  ['a designer of a large decoration firm', manager, none, '我的工单 我的视频'],
  [
    'the boss of a large decoration firm',
    { ...manager, sellerType: 'COMPANY_BOSS' },
    none,
    '我的工单 本期账单及还款 查看历史账单 我的视频',
  ],
  ['a director of the art-paint centre', director, none, '我的名片 我的视频'],
])('what %s finds besides when all is switched on', (_, user, rights, expected) => {
  // A copy of the values, as the loop below changes the shared object itself. The usual titles
  // have to be collected before that loop.
  const switches = { ...isShown }
  const usual = blockTitles(user, rights).flat()
  for (const name of Object.keys(switches) as (keyof typeof switches)[]) isShown[name] = true
  const all = blockTitles(user, rights).flat()
  // Comes before the expectation: if that fails, the next rows still start with the usual
  // switches.
  Object.assign(isShown, switches)
  expect(all.filter(title => !usual.includes(title)).join(' ')).toBe(expected)
})
