/*
 * Keeps the visits of a world in one list and answers the requests to add, list, view and correct
 * them. A visit stores its own copy of the visited person, and visits belong to the same person if
 * personKey gives the same text for both. Totals and the last visit are not stored but calculated
 * from the list at each request. New visits go to the front, and the readers take the first match
 * for a person as the one to show.
 */
import type { FoundCustomer } from '../../src/visits/log/customers'
import type { MemberType, VisitedPerson, VisitTarget } from '../../src/visits/targets'
import type { Visit, VisitHistory } from '../../src/visits/visit'
import { callerOf } from '../company/people'
import { allCustomers } from '../customers/book'
import { saveUploadedPicture, drawingUrl, fullUrls } from '../drawings'
import { findById, checkFields, momentText, pageOf, records, refuse, serverTimeText } from '../world'
import type { Area, Call, Fields, World } from '../world'
import { prospects } from './prospects'

// The visits that sales staff pay to customers, prospects and building sites.

type Target = Required<VisitedPerson>

interface StoredVisit extends Visit {
  empId: number
  target: Target
  visitTime: string
  createTime: string
}

/** The newest first. */
export const visits = records((world): StoredVisit[] => {
  // Copies the person out of the customer book. The id must exist there, because destructuring a
  // missing customer would throw while the list is being built.
  const target = (cusId: number): Target => {
    const {
      name: memberName,
      mobile: memberPhone,
      type,
    } = allCustomers(world).find(one => one.cusId === cusId)!
    return { memberId: cusId, memberType: typeOf[type], memberName, memberPhone }
  }
  // The empty memberId makes personKey fall back to name and phone, so this entry covers visits to
  // somebody who is no customer.
  const stranger: Target = { memberId: '', memberType: '', memberName: '罗先生', memberPhone: '13600008888' }
  // Ordered by rising hoursAgo, since the position also decides the id: the first visit gets 9100,
  // the next 9099.
  const bySeller: [target: Target, hoursAgo: number, visit: Partial<Visit>][] = [
    [target(4001), 2, { ...spot('到店', '门店'), ...counts('零售', 2, 1, 0), remarks: '看了外墙漆' }],
    [target(600), 5, { ...spot('工地', '客厅', '厨房'), ...counts('VIP客户', 1, 0, 3) }],
    [target(30001), 26, { visitType: '电话', ...counts('普通客户', 0, 2, 0), remarks: '确认下月用量' }],
    [stranger, 27, { ...spot('上门', '小区'), ...counts('新开客户', 1, 0, 0), source: 'PC' }],
    [target(600), 75, { visitType: '微信', remarks: '发了色卡' }],
    [target(30002), 76, { ...spot('上门', '前台'), ...counts('VIP客户', 0, 4, 1) }],
  ]
  // Prospects at index 0, 4, 8 and so on get two visits each, 3 and 12 days ago; the others stay
  // unvisited.
  const toProspects = prospects(world).flatMap(({ id, fields, creatorId, creatorName }, index) => {
    const { memberName = '', memberPhone = '' } = fields
    const visited: Target = { memberId: id, memberType: 'YX', memberName, memberPhone }
    const said = { remarks: '介绍了新品', attribute1: '价格可以接受', attribute2: '带样板再访' }
    // Two ids are reserved per prospect, and the later visit gets the higher one. At index 4, the
    // visit 3 days ago has id 9509 and lies 3 * 24 + 4 = 76 hours back, and the one 12 days ago
    // has id 9508.
    const at = (days: number) => ({
      ...visitFacts(world, 9500 + index * 2 + (days > 9 ? 0 : 1), creatorId, creatorName, days * 24 + index),
      target: visited,
      ...said,
    })
    return index % 4 === 0
      ? [
          { ...at(3), ...spot('上门', '门头') },
          { ...at(12), visitType: '电话' },
        ]
      : []
  })
  const own = bySeller.map(([visited, hoursAgo, visit], index) => ({
    ...visitFacts(world, 9100 - index, 100, '林晓', hoursAgo),
    target: visited,
    ...visit,
  }))
  return [...own, ...toProspects]
})

/**
 * Translates the type codes of the customer book into those of visits. Prospects have no entry
 * here, because they come from their own list and get YX directly.
 */
const typeOf: Record<'6' | '2' | '21', MemberType> = { 6: 'HY', 2: 'ZS', 21: 'DZ' }

/**
 * The visit itself lies 0.2 hours, or 12 minutes, before its record. addVisit spreads the entered
 * details over these facts, so there the entered time replaces this one.
 */
const visitFacts = (world: World, id: number, empId: number, createName: string, hoursAgo: number) => ({
  id,
  empId,
  createName,
  source: 'APP',
  createTime: serverTimeText(world, hoursAgo),
  visitTime: serverTimeText(world, hoursAgo + 0.2),
})

/**
 * Several pictures share one string, separated by commas: the call with two rooms yields two
 * joined URLs.
 */
const spot = (visitType: string, ...pictures: string[]) => ({
  visitType,
  visitPosition: '四川省成都市武侯区天府大道中段88号',
  visitImgUrl: pictures.map(text => drawingUrl('card', '7a9a6b', text)).join(),
})

/**
 * Numbers are stored as text: 2, 1, 0 become '2', '1', '0' in attribute4 to attribute6.
 */
const counts = (attribute3: string, ...found: [owners: number, chances: number, referrals: number]) => {
  const [attribute4, attribute5, attribute6] = found.map(String)
  return { attribute3, attribute4, attribute5, attribute6 }
}

/** Returns a key for the visited person. Somebody who is no customer is identified by name and phone. */
const personKey = ({ memberId, memberType, memberName, memberPhone }: Partial<Target>) =>
  memberId ? [memberType, memberId].join() : [memberName, memberPhone].join()

/**
 * Returns copies with full picture URLs, so the stored visits keep their original ones. The keys
 * are text, so the ids 600 and '600' count as the same person if the type is equal too.
 */
export const visitsTo = (world: World, target: Partial<Target>) =>
  visits(world)
    .filter(visit => personKey(visit.target) === personKey(target))
    .map(visit => ({
      ...visit,
      visitImgUrl: visit.visitImgUrl && fullUrls(visit.visitImgUrl),
    }))

function visitHistory(world: World, target: Target): VisitHistory {
  const all = visitsTo(world, target)
  // The entered visit time can differ from the order in which visits were added, so the times are
  // sorted. Sorting them as text works because they start with the year and have a fixed width.
  // Without visits, the result is undefined.
  const lastVisitTime = all
    .map(({ visitTime }) => visitTime)
    .sort()
    .at(-1)
  return { ...target, totalVisitNumber: all.length, lastVisitTime }
}

/** The kinds of visits that need a position and a photo. */
const kindsWithPhoto = ['工地', '上门', '到店']

/**
 * Gives attribute1 to attribute6. addVisit accepts them all as optional, while corrections use
 * only the last three.
 */
const answers = [1, 2, 3, 4, 5, 6].map(number => `attribute${number}`)

/**
 * Stores one visit per target, all with the same details and picture. The checks come before the
 * picture is saved and the list is changed, so a refused request leaves nothing behind.
 */
function addVisit(call: Call) {
  const { world, fields, files } = call
  const path = '/app/user/add/member/visit'
  // Both parts arrive as JSON text beside the uploaded file, and are parsed before their fields
  // can be checked.
  const targets = JSON.parse(fields.clockHeaderList!) as (VisitTarget & Fields)[]
  const details = JSON.parse(fields.clockDetailsr!) as Partial<Visit>
  const known = ['visitTime', 'visitType', 'remarks', 'visitPosition', ...answers.map(name => `${name}?`)]
  checkFields(path, details, known)
  for (const target of targets)
    checkFields(path, target, ['empId', 'memberId', 'memberType', 'memberName', 'memberPhone', 'id?'])
  if (!targets.length || targets.some(({ memberName }) => !memberName)) refuse('请选择拜访对象！')
  const { visitType = '', visitPosition, visitTime = '' } = details
  // The time must come without seconds, because ':00' is appended when the visit is stored. That
  // assignment has to stay after the spread of the details, or the shorter text would win.
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(visitTime)) refuse('拜访日期错误！')
  // Compares whether the kind needs a photo with whether position and photo are both there. A
  // visit of kind '上门' without a photo is refused, and so is '电话' with both.
  if (kindsWithPhoto.includes(visitType) !== Boolean(visitPosition && files.file))
    refuse('拜访位置或照片错误！')
  const visitImgUrl = files.file && saveUploadedPicture(world, files.file)
  // The visit is credited to the caller, whatever empId the targets contain.
  const { userId, userName = '' } = callerOf(call).user
  for (const { memberId = '', memberType = '', memberName = '', memberPhone = '' } of targets)
    visits(world).unshift({
      ...visitFacts(world, world.nextId(), userId, userName, 0),
      ...details,
      visitTime: `${visitTime}:00`,
      visitImgUrl,
      target: { memberId, memberType, memberName, memberPhone },
    })
}

/**
 * Lists the people whom the caller has visited, or with `structureCode` all visited prospects of this branch company.
 */
function listVisitedPeople({ world, session, fields }: Call) {
  // The day is used as a prefix of createTime, so an empty one matches visits of all days.
  const { createTime: day = '', cusId, cusType, structureCode } = fields
  const ofBranch = prospects(world).filter(one => one.fields.structureCode === structureCode)
  // With a branch, the visits of all employees to its prospects count; without one, only those of
  // the caller. The id is converted because it may be text in a visit that was sent by a request.
  const isWanted = ({ empId, createTime, target }: StoredVisit) =>
    (structureCode
      ? target.memberType === 'YX' && ofBranch.some(({ id }) => id === Number(target.memberId))
      : empId === session.userId) &&
    createTime.startsWith(day) &&
    (!cusId || personKey(target) === personKey({ memberId: cusId, memberType: cusType as MemberType }))
  // Keeps one entry per person, in the order of the list, with the id of the first wanted visit.
  // The filter decides only who appears: the totals come from visitHistory, which counts all
  // visits to that person, also those by other employees or on other days.
  const found = new Map<string, object>()
  for (const visit of visits(world).filter(isWanted))
    if (!found.has(personKey(visit.target)))
      found.set(personKey(visit.target), {
        id: visit.id,
        ...visitHistory(world, visit.target),
        detailsrDOList: undefined,
      })
  return pageOf([...found.values()], fields, 'total')
}

/**
 * With a cusId, only type and id must match; name and phone are compared only if it is empty. The
 * answer is undefined if nobody has visited this person.
 */
function visitDetail({ world, fields }: Call): VisitHistory | undefined {
  const { cusId: memberId, cusName: memberName, cusPhone: memberPhone } = fields
  const asked = { memberId, memberType: fields.cusType as MemberType, memberName, memberPhone }
  const [first] = visits(world).filter(({ target }) => personKey(target) === personKey(asked))
  return first && { ...visitHistory(world, first.target), detailsrDOList: visitsTo(world, first.target) }
}

/** Corrects the results of a visit. This is possible for four hours. */
function correctResults({ world, fields }: Call) {
  const visit = findById(visits(world), fields.id, '拜访记录不存在！')
  // Both times are compared as text, so they need the same order of parts, the year first. The
  // extra minute still admits a visit recorded 4 hours and 30 seconds ago.
  if (visit.createTime < momentText(world.now().getTime() - 4 * 3_600_000 - 60_000))
    refuse('超过4小时，不能更新！')
  // All three results are replaced together in the stored visit, which is why the route doesn't
  // mark them as optional.
  const { attribute4, attribute5, attribute6 } = fields
  Object.assign(visit, { attribute4, attribute5, attribute6 })
}

/** Finds customers by name or phone. The phone of customer 4005 is missing, as an example. */
const findMembers = ({ world, fields: { keywords } }: Call) =>
  allCustomers(world)
    .filter(({ name, mobile }) => keywords && `${name} ${mobile}`.includes(keywords))
    .map(({ cusId, type, name, mobile }): FoundCustomer => ({
      cusId,
      type: typeOf[type],
      name,
      mobile: cusId === 4005 ? undefined : mobile,
    }))

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const visit = '/app/user/query/member/visit'
  const paging = ['page', 'size', 'createTime']
  const sent = [...who, 'clockHeaderList', 'clockDetailsr']
  server.route('/app/user/add/member/visit', { fields: sent, takes: 'upload' }, addVisit)
  server.route(
    visit,
    { fields: [...who, ...paging, 'cusId?', 'cusType?', 'structureCode?'] },
    listVisitedPeople,
  )
  server.route(
    '/app/user/query/member/visit/detailsr',
    { fields: [...who, 'cusId', 'cusType', 'cusName', 'cusPhone'] },
    visitDetail,
  )
  // The slice leaves attribute4 to attribute6, exactly the fields that correctResults writes.
  server.route(
    '/app/user/update/member/visit',
    { fields: [...who, 'id', ...answers.slice(3)] },
    correctResults,
  )
  server.route('/app/user/query/memberInfo', { fields: [...who, 'keywords'] }, findMembers)
}
