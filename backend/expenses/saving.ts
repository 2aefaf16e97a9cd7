/*
 * Answers the forms for filings and claims with the choices that are still open, then checks and
 * stores what they send. Both save functions parse the lines, check them, build a complete record
 * and hand it to saveRecord, the one place here that changes the list of expenses. A failed check
 * ends the call through `refuse`, so the list stays as it was. Remaining money is calculated from
 * the stored records each time, which means that a submitted record reduces what the next form
 * offers.
 */
import { minus, sum } from '../../src/core/money/amounts'
import type { CompanyCode } from '../../src/core/user/codes'
import type { ClaimedActivity, FilingType, GrantedMoney, RebateType } from '../../src/expenses/records'
import type {
  BudgetAccount as SentAccount,
  ClaimableParts,
  Budget as SentBudget,
  ClaimChoices,
  ClaimAccount,
  ClaimBudget,
  ClaimRegion,
  CompanyBranch,
  FilingChoices,
  CompanyRegion,
} from '../../src/expenses/requests'
import { callerOf } from '../company/people'
import { visibleBranchCompanies } from '../company/price-lists'
import { saveUploadedPicture } from '../drawings'
import { newNumber } from '../numbers'
import { addToOutbox } from '../outbox'
import { checkFields, dayText, refuse, serverTimeText, type Area, type Call, type World } from '../world'
import {
  findExpenseAccount,
  expenseAccounts,
  distinctBudgets,
  activityCustomer,
  budgetFields,
  findExpenseRegion,
  expenseRegions,
  accountFields,
} from './budgets'
import type { ExpenseAccount, Budget } from './budgets'
import { expenseFilePath } from './files'
import {
  claimedAmount,
  expenses,
  allFilings,
  approvalLevels,
  findExpenseRecord,
  spentAmount,
} from './records'
import type { Claim, ExpenseRecord, Filing } from './records'

// The choices in the forms for filings and claims, and how the records are saved.

const userBranches = (call: Call) =>
  visibleBranchCompanies(callerOf(call).user).map(({ number, name }): CompanyBranch => ({
    structureCode: number,
    structureName: name,
  }))

/**
 * Compares budgets by identity, so pass the object that the accounts refer to, not a copy such as
 * the one budgetRecord makes.
 */
const spentFromBudget = (world: World, budget: Budget, year: string) =>
  sum(
    expenseAccounts
      .filter(one => one.budget === budget)
      .map(({ secSubId }) => spentAmount(world, secSubId, year)),
  )

/**
 * Takes the world and year first so that the returned function can be given straight to `map`.
 */
const budgetRecord =
  (world: World, year: string) =>
  (budget: Budget): SentBudget => ({
    ...budgetFields(budget),
    useableBudgetMoney: minus(budget.money, spentFromBudget(world, budget, year)),
  })

/**
 * The comparison is strict and ids from a form are text, so callers first look up the region and
 * pass its numeric id.
 */
const regionAccounts = (regionId: number) =>
  expenseAccounts.filter(({ budget }) => budget.regionId === regionId)

/** Returns whether a year has budgets: only the present and the next year do. */
const isPlanned = ({ now }: World, year: string) =>
  [0, 1].some(more => String(now().getFullYear() + more) === year)

/**
 * Returns the choices that follow from what the user has chosen. If there is only one company or region, it counts as
 * chosen.
 */
function filingChoices(call: Call): FilingChoices {
  const { world, fields } = call
  const { structureCode, regionId, startTime = '' } = fields
  const companies = userBranches(call)
  // An empty text counts as not chosen, like a missing field. With several companies and no choice
  // the company stays undefined, and then no region matches either.
  const company = structureCode || (companies.length === 1 ? companies[0]!.structureCode : undefined)
  const own = expenseRegions.filter(region => region.company === company)
  // An id that isn't among the company's regions is treated like no choice, for example after the
  // user has switched to another company.
  const region = own.find(({ id }) => String(id) === regionId) ?? (own.length === 1 ? own[0] : undefined)
  const year = startTime.slice(0, 4)
  // Budgets need both a region and a planned year, while the stores below need just the region.
  // Without a start date the year is an empty text, which isPlanned rejects, so the list is empty.
  const planned = region && isPlanned(world, year) ? distinctBudgets(regionAccounts(region.id)) : []
  return {
    employeeStructureListe: companies,
    regionList: own.map(({ id, regionName }): CompanyRegion => ({ regionId: id, regionName })),
    storeList: (region?.storeIds ?? []).map(activityCustomer),
    firstLevelSubjectList: planned.map(budgetRecord(world, year)),
  }
}

/**
 * Finds the accounts that a line of the filing can still use. With type `add` the accounts of all
 * budgets in the region qualify, otherwise those of the chosen budget. An empty `auditId` sets no
 * limit; once it is set, only accounts with the same approval flow remain.
 */
function filingAccounts({ world, fields }: Call) {
  const { regionId, firstLevelId, secondLevelIdList = '', auditId, type, year = '' } = fields
  // For example, '80111,80112' leaves out these two accounts. An empty list becomes one empty
  // text, which equals no id and so leaves out nothing.
  const taken = secondLevelIdList.split(',')
  const found = regionAccounts(findExpenseRegion(regionId).id).filter(
    account =>
      isPlanned(world, year) &&
      (type === 'add' || String(account.budget.firSubId) === firstLevelId) &&
      !taken.includes(String(account.secSubId)) &&
      (!auditId || String(account.auditId) === auditId),
  )
  return found.map((one): SentAccount => {
    // The whole budget object and the account's own total are taken out of the answer, which gets
    // the remaining money instead.
    const { budget: _, money, ...account } = one
    return { ...account, useableBudgetMoney: minus(money, spentAmount(world, account.secSubId, year)) }
  })
}

// Claims

const filedAccounts = (filing: Filing) => filing.subjects.map(({ secSubId }) => findExpenseAccount(secSubId))

/**
 * One route serves three steps of the form, told apart by what is already chosen: first the
 * companies, then the regions of the company, then the activities of the region.
 */
function claimChoices(call: Call): ClaimChoices {
  const { structureCode, regionId } = call.fields
  if (!structureCode) return { employeeStructureList: userBranches(call) }
  if (!regionId)
    return {
      simpleRegionInfos: expenseRegions
        .filter(({ company }) => company === structureCode)
        .map(({ id, regionName }): ClaimRegion => ({ id, regionName })),
    }
  // A claim can be submitted just for an approved filing, so others aren't offered. The start date
  // isn't tested until saveClaim, so an activity that lies ahead can be in this list.
  return {
    bcActivityFilingInfoDOList: allFilings(call.world)
      .filter(filing => filing.status === 'AUDIT_PASSED' && String(filing.regionId) === regionId)
      .map(({ id, number, name, startTime, endTime }): ClaimedActivity => ({
        id,
        activityNumber: number,
        activityName: name,
        startTime,
        endTime,
      })),
  }
}

function claimableParts({ world, fields }: Call): ClaimableParts {
  const filing = findExpenseRecord(world, 'filing', fields.activityId)
  // Adds up what the filing grants for some of its accounts and what claims have taken from them.
  // In the examples, account 80111 of filing 8105 gives 2500 granted and 900 used.
  const filed = (some: ExpenseAccount[]): GrantedMoney => {
    const own = filing.subjects.filter(({ secSubId }) => some.some(one => one.secSubId === secSubId))
    const claimed = sum(own.map(({ secSubId }) => claimedAmount(world, filing.id, secSubId)))
    // The server sends no value until something was claimed.
    return { activityMoney: sum(own.map(({ money }) => money)), usedReimbursementMoney: claimed || undefined }
  }
  const all = filedAccounts(filing)
  // Without a budget the answer has the stores and the budgets of the activity; with one, it has
  // the filed accounts of that budget. The money of a budget covers the filed accounts, not
  // everything the budget holds.
  if (!fields.firSubId)
    return {
      bcActivityCustomerDOList: filing.storeIds.map(activityCustomer),
      firBcActivitySubjectDOList: distinctBudgets(all).map((budget): ClaimBudget => ({
        ...budgetFields(budget),
        ...filed(all.filter(account => account.budget === budget)),
      })),
    }
  return {
    secBcActivitySubjectDOList: all
      .filter(({ budget }) => String(budget.firSubId) === fields.firSubId)
      .map((account): ClaimAccount => ({
        ...accountFields(account),
        rebateType: filing.subjects.find(({ secSubId }) => secSubId === account.secSubId)?.rebateType,
        auditId: account.auditId,
        ...filed([account]),
      })),
  }
}

/**
 * An empty `auditId` sets no limit yet. A line whose account isn't chosen has null as its id,
 * which excludes no account.
 */
interface AppendQuestion {
  activityId: number
  auditId: number | ''
  subject: { firSubId: number | null; secSubId: number | null }[]
}

/**
 * Returns the ids of the budgets that still have accounts for the claim. All accounts of a claim must have the same
 * approval flow (`auditId`).
 */
function addableBudgetIds({ world, json }: Call) {
  // The cast below checks nothing at run time, so the names of the fields are checked before they
  // are read.
  checkFields('isAppendBudget', json as object, [
    'userId',
    'identityType',
    'activityId',
    'auditId',
    'subject',
  ])
  const { activityId, auditId, subject } = json as AppendQuestion
  // With filing 8105 and a claim that already has 80111, accounts 80112 and 80121 are left, as far
  // as their approval flow fits. Two free accounts of one budget give its id once.
  const free = filedAccounts(findExpenseRecord(world, 'filing', activityId)).filter(
    account =>
      !subject.some(({ secSubId }) => secSubId === account.secSubId) &&
      (!auditId || account.auditId === Number(auditId)),
  )
  return distinctBudgets(free).map(({ firSubId }) => firSubId)
}

// Saving

const parseLines = <Line extends object>(call: Call, name: string, fields: string[]) => {
  // The lines come as JSON inside a form field. `Line` is a promise of the caller, not a check:
  // amounts arrive as text, and the callers turn them into numbers.
  const lines = JSON.parse(call.fields[name]!) as Line[]
  for (const line of lines) checkFields(name, line, fields)
  return lines
}

/** Refuses records that were already submitted. */
function findOwnDraft<Kind extends ExpenseRecord['kind']>(call: Call, kind: Kind) {
  // saveRecord later searches the list for this very object, so it has to be the stored record and
  // not a copy.
  const record = findExpenseRecord(call.world, kind, call.fields.id)
  if (record.creatorId !== callerOf(call).user.userId) refuse('您不能修改该单据！')
  if (record.status !== 'DRAFT') refuse('该单据已提交，请勿重复提交！')
  return record
}

function headerFields(call: Call, name: string | undefined, content: string | undefined) {
  const { world, fields, files } = call
  const { user } = callerOf(call)
  const region = findExpenseRegion(fields.regionId)
  // The text from the form is trusted as a code only for the type; the test below is what ties it
  // to a branch of the user and to the region.
  const company = fields.structureCode as CompanyCode
  if (
    !userBranches(call).some(({ structureCode }) => structureCode === company) ||
    region.company !== company
  )
    refuse('您不能为该区域申请费用！')
  // The content may be empty here because drafts allow that. The pictures are those sent with this
  // request, so saving a draft again replaces its earlier pictures, whereas its files are carried
  // over by the callers.
  return {
    name: name || refuse('请输入名称！'),
    content: content ?? '',
    company,
    regionId: region.id,
    creatorId: user.userId,
    creatorName: user.userName!,
    createTime: serverTimeText(world),
    pictures: Object.values(files).map(file => saveUploadedPicture(world, file)),
  }
}

function checkTotal(call: Call, subjects: { secSubId: number; money: number }[]) {
  // Written as `!(money > 0)` so that it also catches NaN, which Number gives for text that isn't
  // a number. A test for `money <= 0` would let that through.
  if (!subjects.length || subjects.some(({ money }) => !(money > 0))) refuse('请完善项目信息！')
  if (sum(subjects.map(({ money }) => money)) !== Number(call.fields.totalMoney)) refuse('合计金额错误！')
  // One record goes through one approval flow, so the accounts of all lines must have the
  // `auditId` that the form names.
  if (subjects.some(({ secSubId }) => String(findExpenseAccount(secSubId).auditId) !== call.fields.auditId))
    refuse('项目审核流程不一致！')
}

/** Saves the record as a draft, or submits it to its first approvers. */
function saveRecord(call: Call, record: ExpenseRecord, draft?: ExpenseRecord) {
  const { world, fields } = call
  // This has to be the list itself, since the steps below take the draft out of it and put the
  // record in.
  const all = expenses(world)
  const submits = fields.submitType === 'submit'
  if (!submits && fields.submitType !== 'save') refuse('提交类型错误！')
  // A draft is overwritten in place, so references to it stay valid. Object.assign also copies
  // undefined values, which is how a claim loses its old payee when the money now goes to
  // `BENREN`.
  const kept = Object.assign(draft ?? record, record)
  kept.status = submits ? 'AUDIT_WAIT' : 'DRAFT'
  // The levels are made at submission, so they name the people who hold the positions at that
  // time. A draft has none.
  kept.levels = submits ? approvalLevels(world, record.creatorId) : []
  // Without this the draft would be in the list twice and its money would count double. Saving
  // also moves it to the front.
  if (draft) all.splice(all.indexOf(draft), 1)
  all.unshift(kept)
  addToOutbox(world, `“${kept.name}”已${submits ? '提交' : '保存'}`, {
    上传附件: () => void kept.files.push(expenseFilePath(kept.id, 'invoice.pdf')),
  })
}

const subjectFields = ['firSubId', 'firSubjectName', 'costType', 'secSubId', 'secSubjectName', 'rebateType']

function saveFiling(call: Call, draft?: Filing) {
  const { world, fields } = call
  const { user } = callerOf(call)
  const { activityStartTime: startTime = '', activityEndTime: endTime = '', year = '' } = fields
  const more = ['firSubjectNumber', 'secSubjectNumber', 'activityMoney']
  const subjects = parseLines<{ secSubId: number; rebateType: RebateType; activityMoney: string }>(
    call,
    'activitySubjectDOList',
    [...subjectFields, ...more],
  ).map(({ secSubId, rebateType, activityMoney }) => ({ secSubId, rebateType, money: Number(activityMoney) }))
  checkTotal(call, subjects)
  // Dates are compared as text, which works because they start with the year. A missing end is an
  // empty text, sorts before the start and is refused as well.
  if (!startTime || endTime < startTime || !startTime.startsWith(year)) refuse('活动日期错误！')

  // The status and the levels are placeholders that saveRecord sets. An edited draft keeps its id,
  // number and files.
  const filing: Filing = {
    kind: 'filing',
    id: draft?.id ?? world.nextId(),
    number: draft?.number ?? newNumber(world, 'HD'),
    status: 'DRAFT',
    files: draft?.files ?? [],
    levels: [],
    ...headerFields(call, fields.activityName, fields.activityContent),
    type: fields.businessType as FilingType,
    startTime,
    endTime,
    storeIds: JSON.parse(fields.storeIds!) as number[],
    subjects,
  }
  const { storeIds } = findExpenseRegion(filing.regionId)
  if (!filing.storeIds.length || filing.storeIds.some(id => !storeIds.includes(id))) refuse('参与客户错误！')
  if (subjects.some(({ secSubId }) => findExpenseAccount(secSubId).budget.regionId !== filing.regionId))
    refuse('活动项目不属于该区域！')
  const isSpecial = filing.type === '特殊申请'
  // Gives undefined for a user without a list of positions, which counts as not holding any, so
  // such a user can't file either type.
  const holds = (name: string) => user.empStructureList?.some(({ position }) => position === name)
  if (isSpecial ? !holds('财务经理') : !['运营经理', '区域主管', '区域经理'].some(holds))
    refuse(`您不能申请${filing.type}！`)

  // A draft may lack content or exceed the budget; these rules apply at submission.
  if (fields.submitType === 'submit') {
    if (!filing.content) refuse('请填写活动内容！')
    if (isSpecial && !filing.pictures.length && !filing.files.length) refuse('请选择至少一张图片')
    for (const budget of distinctBudgets(subjects.map(({ secSubId }) => findExpenseAccount(secSubId)))) {
      const own = subjects.filter(({ secSubId }) => findExpenseAccount(secSubId).budget === budget)
      // The limit is that of the whole budget, so its lines are added up across accounts. With
      // 7000 of 10000 spent, lines of 2000 and 1000 just fit, and one more yuan is refused. An
      // edited draft isn't counted twice, as drafts hold no money.
      const wanted = sum([spentFromBudget(world, budget, year), ...own.map(({ money }) => money)])
      if (!isPlanned(world, year) || wanted > budget.money) refuse(`“${budget.firSubjectName}”预算不足！`)
    }
  }
  saveRecord(call, filing, draft)
}

function saveClaim(call: Call, draft?: Claim) {
  const { world, fields } = call
  const more = ['storeId', 'storeCode', 'storeName', 'reimbursementMoney']
  const subjects = parseLines<{ secSubId: number; storeId: number; reimbursementMoney: string }>(
    call,
    'reimbursementSubjectDOList',
    [...subjectFields, ...more],
  ).map(({ secSubId, storeId, reimbursementMoney }) => ({
    secSubId,
    storeId,
    money: Number(reimbursementMoney),
  }))
  checkTotal(call, subjects)
  const { receivableObject, receivablePeople = '', receivableBank = '', receivableAccount = '' } = fields
  // Looked up for drafts too, so even an unfinished claim must name an existing filing.
  const activity = findExpenseRecord(world, 'filing', fields.activityId)
  const claim: Claim = {
    kind: 'claim',
    id: draft?.id ?? world.nextId(),
    number: draft?.number ?? newNumber(world, 'BX'),
    status: 'DRAFT',
    files: draft?.files ?? [],
    levels: [],
    ...headerFields(call, fields.reimbursementName, fields.reimbursementContent),
    activityId: activity.id,
    subjects,
    payee:
      receivableObject !== 'BENREN'
        ? { receivablePeople, receivableBank, receivableAccount, remark: fields.remark ?? '' }
        : undefined,
  }
  // The payee must be complete in a draft as well; just the remark may be missing.
  if (claim.payee && !(receivablePeople && receivableBank && receivableAccount)) refuse('请完善收款信息！')
  if (subjects.some(({ storeId }) => !activity.storeIds.includes(storeId))) refuse('报销客户错误！')

  if (fields.submitType === 'submit') {
    if (activity.status !== 'AUDIT_PASSED') refuse('该活动不能报销，请更换报销活动！')
    // Both are texts for days, so an activity that starts today can already be claimed.
    if (activity.startTime > dayText(world.now().getTime())) refuse('活动还没有开始，暂不能报销！')
    if (!claim.content || !claim.pictures.length) refuse('请填写报销内容并上传图片！')
    // Lines for several stores count together against the money filed for their account. With 2500
    // filed and 900 claimed, 1000 + 600 fits exactly, while 1000 + 700 is refused. Accounts that
    // this claim doesn't use are passed over.
    for (const { secSubId, money } of activity.subjects) {
      const own = subjects.filter(subject => subject.secSubId === secSubId)
      const wanted = sum([claimedAmount(world, activity.id, secSubId), ...own.map(one => one.money)])
      if (own.length && wanted > money)
        refuse(`“${findExpenseAccount(secSubId).secSubjectName}”可报预算不足！`)
    }
    const isFiled = ({ secSubId }: { secSubId: number }) =>
      activity.subjects.some(subject => subject.secSubId === secSubId)
    // The loop above visits the filed accounts alone, so an account outside the filing would slip
    // past it without this test.
    if (!subjects.every(isFiled)) refuse('活动没有该报销项目！')
  }
  saveRecord(call, claim, draft)
}

export const main: Area = server => {
  // The requests name the user's id in two ways, so each route must take the list that fits its
  // form.
  const who = ['userId', 'identityType']
  const employee = ['empId', 'identityType']

  server.route(
    '/activity/filing/jump/activity',
    { fields: [...employee, 'structureCode', 'regionId', 'startTime'] },
    filingChoices,
  )
  const narrowing = ['firstLevelId', 'secondLevelId', 'secondLevelIdList', 'auditId', 'type', 'year']
  server.route(
    '/activity/filing/get/second',
    { fields: [...employee, 'regionId', ...narrowing] },
    filingAccounts,
  )
  server.route(
    '/activity/filing/getActFilingInfo',
    { fields: [...who, 'structureCode', 'regionId'] },
    claimChoices,
  )
  server.route(
    '/reimbursement/apply/getActivityCustomerAndSubjectInfo',
    { fields: [...who, 'activityId', 'firSubId'] },
    claimableParts,
  )
  server.route('/reimbursement/apply/isAppendBudget', { takes: 'json' }, addableBudgetIds)

  const common = [...employee, 'structureCode', 'structureName', 'regionId', 'regionName']
  const ends = ['totalMoney', 'auditId', 'submitType']
  const filing = [
    ...common,
    'activityName',
    'businessType',
    'activityStartTime',
    'activityEndTime',
    'activityContent',
    'activitySubjectDOList',
    'storeIds',
    'year',
    ...ends,
  ]
  server.route('/activity/filing/add/activity', { fields: filing, takes: 'upload' }, call => saveFiling(call))
  // The draft is looked up and checked as an argument, so a wrong owner or status is refused
  // before saveFiling reads any other field.
  server.route('/activity/filing/updateActivity', { fields: [...filing, 'id'], takes: 'upload' }, call =>
    saveFiling(call, findOwnDraft(call, 'filing')),
  )
  const payee = ['receivablePeople', 'receivableBank', 'receivableAccount', 'remark']
  // A function, because the expected fields depend on what was sent: the payee fields belong to
  // the form unless the receiver is `BENREN`.
  const claim = ({ receivableObject }: Record<string, string>) => [
    ...common,
    'receivableObject',
    'reimbursementName',
    'reimbursementType',
    'reimbursementContent',
    'activityId',
    'activityName',
    'reimbursementSubjectDOList',
    ...(receivableObject === 'BENREN' ? [] : payee),
    ...ends,
  ]
  server.route('/reimbursement/apply/addReimbursementApplyInfo', { fields: claim, takes: 'upload' }, call =>
    saveClaim(call),
  )
  server.route(
    '/reimbursement/apply/updateReimbursementApplyInfo',
    { fields: sent => [...claim(sent), 'id'], takes: 'upload' },
    call => saveClaim(call, findOwnDraft(call, 'claim')),
  )
}
