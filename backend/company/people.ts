import type { OrderPlacer } from '../../src/company/people/people'
import type { SellerType } from '../../src/core/user/codes'
import type { Hotline, User } from '../../src/core/user'
import { records, refuse, type Area, type Call, type World } from '../world'
import { companyFields, storeFields, findStore } from './company'

// Everyone who can sign in. Staff have an account name, members only their phone; the password of all is demo1234.

export interface Person {
  /** The person's record, as the login returns it. */
  user: User
  /** The staff account's name. */
  account?: string
  /** The name by which `signInAs` in the tests finds a person without an account name. */
  alias?: string
  /** The person's role, for people who try the app. */
  who?: string
  password: string
  /** The WeChat id. Empty if no WeChat account is linked. */
  openId: string
  /** The person's store was closed, so the login is refused. */
  storeClosed?: boolean
  /** The record before a tester changed it. */
  original?: User
}

const seller = { type: 0, sellerType: 'SELLER', postType: 'SALES_POST_STORE', buyingCoupons: true } as const
const guide = { salesConsultId: 100, salesConsultName: '林晓', salesConsultPhone: '13900000100' }
/**
 * Returns the fields that all staff of a decoration company have. The company buys through the store of its customer
 * manager.
 */
export function firmStaffFields(storeId: number, manager = guide) {
  const { name, type, address } = findStore(storeId)!
  return {
    isPermitManagePay: true,
    fitCompayType: 'CASH',
    buyingCoupons: true,
    ...manager,
    salesConsultStoreId: storeId,
    salesConsultStoreType: type,
    salesConsultStoreName: name,
    storeAddress: address,
  } as const
}
const firm = firmStaffFields(301)
const artWorker = { type: 8, postType: 'DELIVERY_CENTER', positionType: 'GZ' } as const
/** The positions in which users file and approve expenses. */
const positions = {
  operations: { positionId: 2, position: '运营经理' },
  supervisor: { positionId: 3, position: '区域主管' },
  region: { positionId: 4, position: '区域经理' },
  finance: { positionId: 6, position: '财务经理' },
}

export const people = records((): Person[] => [
  staff('seller', 100, 301, '林晓', {
    who: 'customer manager',
    ...seller,
    empStructureList: [positions.supervisor],
  }),
  { ...member(weChat('member'), 600, 301, '13800000006', '李业主'), alias: 'member', who: 'member' },
  // Visitors, one for each province. They share one user id, and differ in their WeChat id.
  {
    ...member('20260101chengdu', 1, 301, '', '游客'),
    alias: 'visitor',
    who: 'looks around without an account',
  },
  member('20260101zhengzhou', 1, 71, '', '游客'),
  member('20260101chongqing', 1, 20041, '', '游客'),
  member('20260101guiyang', 1, 20051, '', '游客'),
  member('20260101xian', 1, 20061, '', '游客'),

  staff('driver', 101, 301, '赵师傅', { who: 'delivery', type: 1 }),
  staff('foreman', 102, 30001, '周工长', {
    who: 'a decoration firm’s project manager',
    type: 2,
    sellerType: 'COMPANY_BOSS',
    ...firm,
  }),
  staff('worker', 103, 30001, '吴师傅', {
    who: 'a decoration firm’s worker',
    type: 3,
    sellerType: 'WORKING_GROUP',
    ...firm,
  }),
  // This person has not linked a WeChat account.
  {
    ...staff('head', 104, 301, '陈店长', { who: 'store head', ...seller, type: 4, sellerType: 'SUPERVISOR' }),
    openId: '',
  },
  staff('manager', 105, 301, '何经理', {
    who: 'manager, passes bulk contracts, sends designs',
    ...seller,
    type: 5,
    sellerType: 'MANAGER',
  }),
  staff('admin', 107, 301, '管理员', { who: 'administrator', type: 7 }),
  staff('artcentre', 108, 301, '孙调度', {
    who: 'dispatcher of the art-paint centre',
    type: 8,
    postType: 'DELIVERY_CENTER',
    positionType: 'JFZX_DDY',
  }),
  staff('finance', 110, 301, '郑会计', {
    who: 'finance manager, approves expenses after region',
    type: 0,
    sellerType: 'FINANCE_MANAGER',
    postType: 'FUNCTIONAL_POSITION',
    positionType: 'CWJL',
    empStructureList: [positions.finance],
  }),
  staff('operations', 111, 301, '冯运营', {
    who: 'operations manager: all art-paint orders, sample boards, prospects, budgets of activities',
    type: 0,
    sellerType: 'OPERATION_MANAGER',
    postType: 'FUNCTIONAL_POSITION',
    positionType: 'YYJL',
    empStructureList: [positions.operations, positions.finance],
  }),
  staff('channel', 112, 20051, '蒋渠道', {
    who: 'channel sales in Guiyang: prospects, and the orders of any store there',
    ...seller,
    postType: 'SALES_POST_RETAIL',
  }),
  staff('franchise', 113, 20011, '沈老板', {
    who: 'owner of a franchise store',
    ...seller,
    type: 4,
    sellerType: 'SUPERVISOR',
    openKeepAccounts: true,
  }),
  staff('expired', 114, 301, '韩久', {
    who: 'has to change the password',
    ...seller,
    info: '您的密码已超过6个月未修改，为了账号安全，请修改密码！',
  }),
  staff('subsidy', 116, 297, '唐悦', {
    who: 'customer manager of store 297: subsidy, price change, store delivery, other fee',
    ...seller,
  }),
  staff('guizhou', 117, 20051, '罗贵', {
    who: 'customer manager of store 20051: negative balance, online recharges six and eight days old',
    ...seller,
  }),
  staff('westvale', 118, 11289, '顾岚', {
    who: 'customer manager of store 11289: whole-house trial, price changes, intent budget, rebates',
    ...seller,
    isMemberRebate: true,
  }),
  staff('boss', 119, 20011, '钟老板', {
    who: 'customer manager and SUPERVISOR of store 20011: leaves payments to the boss, himself',
    ...seller,
    sellerType: 'SUPERVISOR',
  }),
  staff('interior', 120, 20021, '许家装', {
    who: 'customer manager of store 20021, with a firm’s credit',
    ...seller,
  }),
  staff('painter', 121, 301, '方师傅', {
    who: 'worker of the delivery centre, with a line of his own',
    ...artWorker,
  }),
  staff('muralist', 122, 301, '柳画师', {
    who: 'worker of the delivery centre, with a line of his own',
    ...artWorker,
  }),
  staff('region', 123, 301, '秦区域', {
    who: '区域经理, REGION_MANAGER with MANAGEMENT_POST, in charge of several companies',
    type: 0,
    sellerType: 'REGION_MANAGER',
    postType: 'MANAGEMENT_POST',
    empStructureList: [positions.region],
  }),
  staff('norwell', 124, 20071, '邓老板', {
    who: 'head of a franchise store of NWC001, with a colleague',
    ...seller,
    type: 4,
    sellerType: 'SUPERVISOR',
  }),
  staff('zhengzhou', 125, 71, '郑航', { who: 'seller of store 71, ZZC001, with service records', ...seller }),
  staff('novalith', 126, 20081, '宋屿', {
    who: 'customer manager of NVL001, with renovation sites',
    ...seller,
  }),
  staff('monthly', 300020, 30002, '刘经理', {
    who: 'purchaser of 宏景装饰集团, which pays by monthly bill',
    type: 2,
    sellerType: 'SUPERVISOR',
    ...firm,
    fitCompayType: findStore(30002)!.pays,
    mobile: '13700300020',
  }),
  staff('stranger', 115, 301, '外部人员', { who: 'may not use the app', type: 9 }),

  {
    ...member(weChat('closed'), 601, 20012, '13800000007', '钱业主'),
    alias: 'closed',
    who: 'member whose store was closed',
    storeClosed: true,
  },
])

function weChat(name: string) {
  return `oTest0000000000000000000${name}`
}

function staff(
  account: string,
  userId: number,
  storeId: number,
  name: string,
  { who, ...role }: Partial<User> & { who: string },
): Person {
  const user = { userId, userName: name, name, mobile: `13900000${userId}`, ...storeFields(storeId), ...role }
  return { account, who, password: 'demo1234', openId: weChat(account), user }
}

function member(openId: string, userId: number, storeId: number, mobile: string, name: string): Person {
  const user = {
    userId,
    name,
    mobile,
    isExist: true,
    attendIntegral: true,
    buyingCoupons: true,
    ...storeFields(storeId),
    ...guide,
  }
  return { password: 'demo1234', openId, user }
}

const placerTypes: Partial<Record<OrderPlacer['orderPeopleType'], SellerType>> = {
  老板: 'COMPANY_BOSS',
  采购: 'SUPERVISOR',
}

/** Adds an account for a person who orders for a decoration company. The phone number is also the account name. */
export function addOrderPlacer(
  world: World,
  placer: OrderPlacer,
  company: Partial<User>,
  userId = world.nextId(),
) {
  const { orderPeopleName: name, orderPeopleMobile: mobile, orderPeopleType } = placer
  const role = { type: 2, sellerType: placerTypes[orderPeopleType] } as const
  const user = { ...company, ...role, userId, userName: name, name, mobile }
  people(world).push({ account: mobile, password: 'demo1234', openId: '', user })
}

export const main: Area = server => {
  /** Lists the people who can sign in, for the page that shows the app on a computer. */
  server.app.get('/people', context =>
    context.json(
      people(server.world).flatMap(({ account, alias = account, who, user: { userId, name, mobile } }) =>
        who ? { id: userId, alias, name, who: account ? who : [who, mobile].filter(Boolean).join(', ') } : [],
      ),
    ),
  )

  /** Changes the record of a person, so that a tester can see the screens of other users. */
  server.route('/people/change', { takes: 'json', open: true }, ({ world, json }) => {
    const { login, fields } = json as { login: { name?: string; openId?: string }; fields: Partial<User> }
    const person =
      people(world).find(one => (login.name ? one.account === login.name : one.openId === login.openId)) ??
      refuse('没有这个账号')
    const { original = person.user } = person
    const store = fields.storeId && storeFields(fields.storeId)
    const company = fields.number && companyFields(fields.number)
    Object.assign(person, { original, user: { ...original, ...store, ...company, ...fields } })
  })
}

export const findUser = (
  world: World,
  { userId, identityType }: Record<'userId' | 'identityType', number | string>,
) =>
  people(world).find(
    ({ user }) => user.userId === Number(userId) && (user.type ?? 6) === Number(identityType),
  )

export const callerOf = ({ world, session }: Call) =>
  people(world).find(({ openId, user }) => user.userId === 1 && openId === session.openId) ??
  findUser(world, session) ??
  refuse('用户不存在！')

/** Phone numbers for help and complaints. The app shows them with the user's own store. */
export const hotlines: Hotline[] = [
  { name: '成都客服', supportHotline: '028-80000001', type: '1' },
  { name: '投诉建议', supportHotline: '028-80000002', type: '2' },
]
