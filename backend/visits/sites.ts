/*
 * Keeps the building sites with their status and its history. Making the example sites also adds
 * each one to the customer book and its earlier visits to the shared visits, and the customer id
 * from the book ties the three together. listSites joins the visits to each site again, and
 * changeStatus sets the current status and appends to the history.
 */
import type { StatusRecord } from '../../src/popups/customer/follow-up'
import { callerOf } from '../company/people'
import { addCustomer } from '../customers/book'
import { matchesFilter, pageOf, records, refuse, serverTimeText, type Area, type Call } from '../world'
import { visits, visitsTo } from './visits'

// Building sites: where customers renovate, and how the work goes on.

interface Site {
  /**
   * The id from the customer book, under which visitsTo finds the visits to this site.
   */
  cusId: number
  /** The address of the site, in place of the customer's name. */
  name: string
  nickName: string
  mobile: string
  /**
   * Decides who sees the site, unless the caller's position lets him see all.
   */
  sellerId: number
  sellerName: string
  followStatus: string
  /** The changes of the status, the oldest first. */
  statusDOS: StatusRecord[]
}

/** The possible states of a site. The first four are the most frequent among the example sites. */
const statuses = [
  '待基检',
  '需求延后单',
  '已基检未报价',
  '已基检已报价',
  '已签约',
  '签约失败',
  '订单取消',
  '无效单',
]

/**
 * The reasons that the app offers, in one text for each group, separated by vertical bars.
 */
const reasons = {
  attribute1: '价格高|已选其他品牌|服务不满意',
  attribute2: '装修计划取消|房屋出售',
  attribute3: '电话错误|重复登记||非装修需求',
}

/**
 * The callback reads exampleReasons, a constant declared further down, so it must not run while
 * this module is still loading.
 */
export const customerSites = records((world): Site[] =>
  Array.from({ length: 23 }, (_, index) => {
    // Every fifth site belongs to another seller, so a list that is limited to one's own sites
    // differs from the full one.
    const isOwn = index % 5 !== 4
    const [sellerId, sellerName] = isOwn ? [126, '宋屿'] : [1601, '柯南风']
    const name = `成都市金牛区交大路${183 + index * 4}号${1 + (index % 6)}栋${101 + index}`
    const mobile = `1580000${1100 + index}`
    const { cusId } = addCustomer(world, { name, mobile, customerType: 'MEMBER', empId: sellerId })
    // An index that isn't a multiple of 3 gives one of the first four states. The multiples from 0
    // to 21 give each of the eight states once: 6 gives 订单取消 and 12 gives 已签约. With fewer sites,
    // some states would have no example.
    const followStatus = statuses[index % 3 ? index % 4 : index % 8]!
    const change = {
      updateName: sellerName,
      updateTime: serverTimeText(world, 30 + index * 20),
      followStatus,
    }
    // The same seller made this entry 270 hours before the latest change.
    const first = { ...change, updateTime: serverTimeText(world, 300 + index * 20), followStatus: '待基检' }
    // Earlier visits that weren't recorded in the app. They belong to no employee.
    const target = { memberId: cusId, memberType: 'HY', memberName: name, memberPhone: mobile } as const
    const visit = { empId: 0, target, createName: sellerName, source: 'PC' }
    // The index decides how many visits are left: both at a remainder of 0, only the phone call at
    // 1 and none at 2. The call took place 70 hours before the visit to the site.
    const earlier = [2, 1].slice(index % 3).map(number => ({
      ...visit,
      id: 8000 + index * 10 + number,
      createTime: serverTimeText(world, 40 + index * 20),
      visitTime: serverTimeText(world, 40 + index * 20 + (2 - number) * 70),
      visitType: number === 2 ? '工地' : '电话',
      remarks: number === 2 ? '现场量房' : '约定上门时间',
    }))
    visits(world).push(...earlier)
    return {
      cusId,
      name,
      nickName: `${'赵钱孙李周吴郑王冯陈'[index % 10]}${index % 2 ? '先生' : '女士'}`,
      mobile,
      sellerId,
      sellerName,
      followStatus,
      statusDOS:
        followStatus === '待基检'
          ? []
          : [first, { ...change, followReason: exampleReasons[followStatus] ?? '' }],
    }
  }),
)

/**
 * The keys also serve as a rule: changeStatus demands a reason for exactly these states. Removing
 * an entry here would let that state through without one.
 */
const exampleReasons: Record<string, string> = {
  签约失败: '价格高',
  订单取消: '房屋出售',
  无效单: '电话错误',
}

function listSites(call: Call) {
  const { world, fields } = call
  const { followStatus, keywords = '' } = fields
  const { userId, positionType = '' } = callerOf(call).user
  // These two position types see the sites of all sellers; everyone else sees only his own.
  const seesAll = ['YYJL', 'YYZG'].includes(positionType)
  // The seller's name is searched only for those who see all sites. For a seller, his own name
  // would otherwise match his whole list.
  const found = customerSites(world)
    .filter(site => seesAll || site.sellerId === userId)
    .filter(site => matchesFilter(followStatus, site.followStatus))
    .filter(({ name, nickName, mobile, sellerName }) =>
      [name, nickName, mobile, seesAll ? sellerName : ''].some(text => text.includes(keywords)),
    )
    .map(site => ({ ...site, detailsrDOS: visitsTo(world, { memberId: site.cusId, memberType: 'HY' }) }))
  return pageOf(found, fields, 'pages', 'total')
}

function changeStatus(call: Call) {
  const { cusId, followStatus = '', followReason = '' } = call.fields
  const site = customerSites(call.world).find(one => one.cusId === Number(cusId)) ?? refuse('工地不存在！')
  // All checks come before the first change, so a refused request leaves both the status and its
  // history as they were.
  if (!statuses.includes(followStatus)) refuse('状态错误！')
  if (followStatus in exampleReasons && !followReason) refuse('请选择状态变更原因！')
  site.followStatus = followStatus
  const updateName = callerOf(call).user.userName ?? ''
  // Appended at the end, because the history runs from the oldest to the newest.
  site.statusDOS.push({ updateName, updateTime: serverTimeText(call.world), followStatus, followReason })
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const filters = ['page', 'size', 'followStatus', 'keywords']
  const change = ['cusId', 'followStatus', 'followReason?']
  server.route('/app/employee/findCustomerMap', { fields: [...who, ...filters] }, listSites)
  server.route('/app/employee/updateCustomerStatus', { fields: [...who, ...change] }, changeStatus)
  // Only the id '3', compared as text, has an answer here.
  server.route('/app/parameters/getParametersInfo', { fields: ['id'] }, ({ fields }) =>
    fields.id === '3' ? reasons : refuse('参数不存在！'),
  )
}
