/*
 * Answers the requests with which staff list, read, approve, cancel and close expense records.
 * Filings and claims share the same handlers: `main` finds the record, and the handlers look at
 * its kind only where the two differ. They change records in place, so the next request sees the
 * result. `waitingLevel` decides who may act, which makes approval go level by level. A claim
 * points to its filing by `activityId`, and the related claims, the remaining money and the check
 * before closing all follow that link.
 */
import { minus, sum } from '../../src/core/money/amounts'
import type { ExpenseKind, StateCode } from '../../src/expenses/kinds'
import type {
  ClaimedSubject,
  FiledSubject,
  RelatedClaim,
  ClaimAnswer,
  FilingAnswer,
} from '../../src/expenses/records'
import type { WaitingCounts } from '../../src/expenses/requests'
import { findBranchCompany } from '../company/company'
import { callerOf } from '../company/people'
import { fullUrl } from '../drawings'
import { addToOutbox } from '../outbox'
import { matchesFilter, pageOf, refuse, type Area, type Call, type World } from '../world'
import { findExpenseAccount, activityCustomer, findExpenseRegion, accountFields } from './budgets'
import { claimedAmount, allClaims, decideLevel, expenses, findExpenseRecord, waitingLevel } from './records'
import type { Claim, ExpenseRecord, Filing } from './records'

// Lists, details and approval of filings (planned activities) and claims (their expenses).

const labels: Record<StateCode, string> = {
  DRAFT: '草稿',
  AUDIT_WAIT: '待审核',
  AUDITING: '审核中',
  AUDIT_PASSED: '通过',
  AUDIT_NO_PASSED: '不通过',
  AUTO_CANCEL: '自动作废',
  CANCEL: '作废',
  COMPLETE: '完结',
}

/**
 * `join` without an argument puts commas between the URLs, so the app gets one text and not a
 * list.
 */
const joinedUrls = (all: string[]) => all.map(fullUrl).join()

/**
 * Adds up the subjects each time, so the total can't differ from them. The cast gives the subjects
 * of both kinds one shape, since only `money` matters here.
 */
const recordTotal = ({ subjects }: ExpenseRecord) =>
  sum((subjects as { money: number }[]).map(({ money }) => money))

/**
 * `satisfies` checks these fields against both answers but keeps their exact type. The status goes
 * out as its Chinese label, not as the code that the handlers compare.
 */
const commonFields = (record: ExpenseRecord) =>
  ({
    id: record.id,
    structureCode: record.company,
    structureName: findBranchCompany(record.company).name,
    regionId: record.regionId,
    regionName: findExpenseRegion(record.regionId).regionName,
    totalMoney: recordTotal(record),
    status: labels[record.status],
    createTime: record.createTime,
  }) satisfies FilingAnswer & ClaimAnswer

const listedFiling = (filing: Filing): FilingAnswer => ({
  ...commonFields(filing),
  activityNumber: filing.number,
  activityName: filing.name,
  filingType: filing.type,
  startTime: filing.startTime,
  endTime: filing.endTime,
})

/**
 * A claim without a payee is paid to the person who made it. `isPaid` becomes true only through
 * the outbox action that `approveOrReject` adds.
 */
const listedClaim = (claim: Claim): ClaimAnswer => ({
  ...commonFields(claim),
  reimbursementNumber: claim.number,
  reimbursementName: claim.name,
  reimbursementType: '活动报销',
  receivableObject: claim.payee ? '其他' : '本人',
  remittanceFlag: claim.isPaid ? '已打款' : '未打款',
})

const listed = (record: ExpenseRecord) =>
  record.kind === 'filing' ? listedFiling(record) : listedClaim(record)

/**
 * The approval flow is read from the first subject alone, which is enough because all accounts in
 * a record share one flow. A record without subjects has no `auditId`. The related claims leave
 * out drafts and the record itself.
 */
const detailFields = (world: World, record: ExpenseRecord) =>
  ({
    auditId: record.subjects[0] && findExpenseAccount(record.subjects[0].secSubId).auditId,
    creatorName: record.creatorName,
    pictures: joinedUrls(record.pictures),
    files: joinedUrls(record.files),
    relevantApplyInfo: allClaims(world)
      .filter(({ activityId, status, id }) => {
        // A filing is the activity itself, while a claim names it. Claims therefore list the other
        // claims of the same activity.
        const activity = record.kind === 'filing' ? record.id : record.activityId
        return activityId === activity && status !== 'DRAFT' && id !== record.id
      })
      .map((claim): RelatedClaim => ({
        id: claim.id,
        reimbursementName: claim.name,
        totalMoney: recordTotal(claim),
        createTime: claim.createTime,
        auditTime: claim.status === 'AUDIT_PASSED' ? claim.levels.at(-1)?.auditTime : undefined,
      })),
  }) satisfies FilingAnswer & ClaimAnswer

const sentLevels = ({ levels }: ExpenseRecord) =>
  levels.map(level => {
    // Takes out the ids of the approvers, so the answer tells the rest of each level without them.
    const { auditorIds: _, auditorId: __, ...told } = level
    return told
  })

/**
 * Extends the listed form, so list and detail agree. If nothing has been claimed for a subject,
 * `usedReimbursementMoney` is left undefined and not sent as 0.
 */
const filingDetail = (world: World, filing: Filing): FilingAnswer => ({
  ...listedFiling(filing),
  ...detailFields(world, filing),
  activityContent: filing.content,
  activityCustomerDOList: filing.storeIds.map(activityCustomer),
  activitySubjectDOList: filing.subjects.map(({ secSubId, rebateType, money }): FiledSubject => ({
    ...accountFields(findExpenseAccount(secSubId)),
    rebateType,
    activityMoney: money,
    usedReimbursementMoney: claimedAmount(world, filing.id, secSubId) || undefined,
  })),
  activityAuditDetailsList: sentLevels(filing),
})

function claimDetail(world: World, claim: Claim): ClaimAnswer {
  const activity = findExpenseRecord(world, 'filing', claim.activityId)
  return {
    ...listedClaim(claim),
    ...detailFields(world, claim),
    ...claim.payee,
    reimbursementContent: claim.content,
    activityFilingInfoResponse: { ...listedFiling(activity), id: activity.id },
    subjectDOList: claim.subjects.map(({ secSubId, storeId, money }): ClaimedSubject => {
      // Undefined if the filing has no such account, in which case the rebate type and the filed
      // amount are missing from the answer. Otherwise the usable money is what was filed less what
      // was claimed: 1000 filed and 300 claimed leave 700.
      const filed = activity.subjects.find(subject => subject.secSubId === secSubId)
      // Nothing is lost without `id`, because `storeId` has the same value.
      const { id: _, ...customer } = activityCustomer(storeId)
      return {
        ...accountFields(findExpenseAccount(secSubId)),
        ...customer,
        rebateType: filed?.rebateType,
        reimbursementMoney: money,
        activityMoney: filed?.money,
        useableBudgetMoney: minus(filed?.money, claimedAmount(world, activity.id, secSubId)),
      }
    }),
    auditDetailsResponses: sentLevels(claim),
  }
}

/** Refuses the request if the user has no position in the approval of expenses. */
function mustHavePosition(call: Call) {
  // A missing list and an empty one are both refused. Callers take the user's id and role from the
  // result.
  const { user } = callerOf(call)
  return user.empStructureList?.length ? user : refuse('您没有预算费用的权限！')
}

/**
 * False if no level is waiting, and also for approvers of a later level until their turn comes.
 */
const isWaitingFor = (record: ExpenseRecord, userId: number) =>
  waitingLevel(record)?.auditorIds.includes(userId) ?? false

function list(kind: ExpenseKind, call: Call) {
  const { type, status = '', keywords = '' } = call.fields
  const { userId } = mustHavePosition(call)
  // Scopes 1 and 3 use this filter. Scope 2 reads the status in its own way.
  const isIn = (record: ExpenseRecord) => matchesFilter(status, record.status)
  // The request's `type` picks the scope: 1 for the user's own records, 2 for those the user
  // approves, 3 for everybody's.
  const scopes: Record<string, (record: ExpenseRecord) => boolean> = {
    1: record => record.creatorId === userId && isIn(record),
    // With the status `AUDIT_WAIT`, finds the records that wait for the user's decision. Otherwise finds those that the
    // user has decided, even if the next approver has not.
    2: record =>
      status === 'AUDIT_WAIT'
        ? isWaitingFor(record, userId)
        : record.levels.some(({ auditorId }) => auditorId === userId),
    // Drafts stay hidden here even if the request asks for the status `DRAFT`. Their creators find
    // them in scope 1.
    3: record => record.status !== 'DRAFT' && isIn(record),
  }
  const isWanted = scopes[type!] ?? refuse('列表类型错误！')
  const found = expenses(call.world).filter(record => {
    // Keywords can match the number, the name or the region. The spaces keep the end of one from
    // running into the start of the next.
    const text = [record.number, record.name, findExpenseRegion(record.regionId).regionName].join(' ')
    return record.kind === kind && isWanted(record) && text.includes(keywords)
  })
  return pageOf(found.map(listed), call.fields, 'pages')
}

function detail(call: Call, record: ExpenseRecord) {
  const { userId } = mustHavePosition(call)
  // The same rule as in the lists: only the creator sees a draft.
  if (record.status === 'DRAFT' && record.creatorId !== userId) refuse('您没有查看该草稿的权限！')
  return record.kind === 'filing' ? filingDetail(call.world, record) : claimDetail(call.world, record)
}

function approveOrReject(call: Call, record: ExpenseRecord) {
  const { world, fields } = call
  const { userId } = mustHavePosition(call)
  const { status, remarks = '' } = fields
  // Comes before the check of the user, so that a record without a waiting level gives the message
  // to refresh and not the one about waiting for a turn.
  if (!waitingLevel(record)) refuse('单据状态已变更，请刷新重试！')
  if (!isWaitingFor(record, userId)) refuse('还没有轮到您审批！')
  const passes = status === 'AUDIT_PASSED'
  if (!passes && status !== 'AUDIT_NO_PASSED') refuse('审批结果错误！')
  // A rejection needs a reason, while an approval may come without remarks.
  if (!passes && !remarks) refuse('请输入审批不通过原因!')
  decideLevel(world, record, passes, remarks, userId)
  // Must follow `decideLevel`, which can change the status. One approval isn't enough to test for,
  // because further levels may still be waiting. The payment is then left as an action in the
  // outbox, and running it marks the claim as paid.
  if (record.kind === 'claim' && record.status === 'AUDIT_PASSED')
    addToOutbox(world, `报销“${record.name}”已通过`, { 打款: () => void (record.isPaid = true) })
}

/** Cancels a submitted record. If the request has no status, deletes a draft instead. */
function cancel(call: Call, record: ExpenseRecord) {
  if (record.creatorId !== mustHavePosition(call).userId) refuse('您不能作废该单据！')
  // The request has no other sign of a deletion than the missing status.
  const isDraft = call.fields.status === undefined
  // A submitted record can be cancelled only while it is `AUDIT_WAIT`. With `AUDITING` or any
  // later status the request is refused.
  if (record.status !== (isDraft ? 'DRAFT' : 'AUDIT_WAIT')) refuse('单据状态已变更，请刷新重试！')
  record.status = 'CANCEL'
  const all = expenses(call.world)
  // `splice` changes the array itself, where a filter would only make a new one.
  if (isDraft) all.splice(all.indexOf(record), 1)
}

/**
 * Refuses if no level is waiting, since there is nobody to remind. Only the push message carries
 * the `banner` with the screen and id of the record; a text message has the words alone.
 */
function remindApprover({ world, fields }: Call, record: ExpenseRecord) {
  const { auditorName } = waitingLevel(record) ?? refuse('单据状态已变更，请刷新重试！')
  const text = `提醒${auditorName}审批“${record.name}”`
  const screen = record.kind === 'filing' ? 'activityDetails' : 'reimbursementDetails'
  const push = JSON.stringify({ banner: `page/Audit/${screen}&true&${record.id}` })
  addToOutbox(world, fields.type === 'SMS' ? `短信：${text}` : `推送：${text} ${push}`)
}

/**
 * Serves both the question whether a filing can be closed and the closing itself, so the two
 * follow the same rules.
 */
function findClosableFiling(call: Call) {
  const { world, fields } = call
  const { userId, sellerType } = mustHavePosition(call)
  const filing = findExpenseRecord(world, 'filing', fields.activityId)
  // An operation manager may close filings of other people too.
  if (filing.creatorId !== userId && sellerType !== 'OPERATION_MANAGER') refuse('您不能关闭该活动！')
  if (filing.status !== 'AUDIT_PASSED') refuse('活动状态已变更，请刷新重试！')
  // A claim in approval still depends on the filing, so it blocks the closing until it is decided.
  if (allClaims(world).some(claim => claim.activityId === filing.id && waitingLevel(claim)))
    refuse('该活动还有报销单在审批中，不能关闭！')
  return filing
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const listFields = [...who, 'page', 'size', 'type', 'status', 'keywords?']

  const filing = (call: Call) => findExpenseRecord(call.world, 'filing', call.fields.activityId)
  server.route('/activity/filing/list', { fields: listFields }, call => list('filing', call))
  server.route('/activity/filing/detail', { fields: [...who, 'activityId'] }, call =>
    detail(call, filing(call)),
  )
  server.route(
    '/activity/filing/auditActivityFilling',
    { fields: [...who, 'activityId', 'remarks', 'status'] },
    call => approveOrReject(call, filing(call)),
  )
  server.route('/activity/filing/obsoleteActivit', { fields: [...who, 'activityId', 'status?'] }, call =>
    cancel(call, filing(call)),
  )
  server.route('/activity/filing/send/news', { fields: [...who, 'activityId', 'type'] }, call =>
    remindApprover(call, filing(call)),
  )
  // `void` drops the filing, so the answer has no content. Not being refused is the whole message.
  server.route(
    '/activity/filing/canClose/activit',
    { fields: [...who, 'activityId'] },
    call => void findClosableFiling(call),
  )
  server.route('/activity/filing/complete/activit', { fields: [...who, 'activityId'] }, call => {
    // Checks again, because the filing may have changed since the app asked whether it can be
    // closed.
    findClosableFiling(call).status = 'COMPLETE'
  })

  // The routes for claims name the id in two ways, and each request has one of them.
  const claim = (call: Call) => {
    const { reimbursementId, reimbursementApplyId } = call.fields
    return findExpenseRecord(call.world, 'claim', reimbursementId ?? reimbursementApplyId)
  }
  server.route('/reimbursement/apply/list', { fields: listFields }, call => list('claim', call))
  server.route('/reimbursement/apply/detail', { fields: [...who, 'reimbursementId'] }, call =>
    detail(call, claim(call)),
  )
  server.route(
    '/reimbursement/apply/auditReimbursementApply',
    { fields: [...who, 'reimbursementApplyId', 'remarks', 'status'] },
    call => approveOrReject(call, claim(call)),
  )
  server.route(
    '/reimbursement/apply/obsoleteReimbursement',
    { fields: [...who, 'reimbursementId', 'status?'] },
    call => cancel(call, claim(call)),
  )
  server.route('/reimbursement/apply/send/news', { fields: [...who, 'reimbursementApplyId', 'type'] }, call =>
    remindApprover(call, claim(call)),
  )

  server.route('/reimbursement/apply/countAuditWaitNumber', { fields: who }, (call): WaitingCounts => {
    const { userId } = mustHavePosition(call)
    const waiting = expenses(call.world).filter(record => isWaitingFor(record, userId))
    // Claims are simply the rest: with 5 records waiting, 2 of them filings, the answer is 2 and
    // 3.
    const activityNumber = waiting.filter(({ kind }) => kind === 'filing').length
    return { activityNumber, reimbursementNumber: waiting.length - activityNumber }
  })
}
