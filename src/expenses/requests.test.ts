/*
 * Runs the expense requests against a test app, so that the rules for budgets, approvals and
 * claimed money are checked through whole flows. The helpers build a record from what the server
 * offers: first the choices, then the accounts, then the save. Requests act for the account that
 * signed in last, so a test has to switch accounts before it reads a list or decides as someone
 * else. Budget checks compare with what was left at the start of the test, not with a fixed sum.
 */
import { beforeEach, expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { findInOutbox, signInAs } from '../../test/sign-in'
import { formatMoment } from '@/core/texts/dates'
import { post, type ListPage } from '@/core/server/request'
import { savePictureInApp } from '@/platform/files'
import type { ExpenseKind, StateCode } from './kinds'
import * as ask from './requests'
import type { ExpenseScope } from './requests'
import { claimLinesRequestFields, filingLinesRequestFields, totalRemainingMoney } from './subjects'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => (app = await startTestApp()))

const today = formatMoment()
/**
 * Spread into questions and records alike: the code and the id select the choices, while the names
 * matter just for the saved record.
 */
const place = {
  structureCode: 'ASC001',
  structureName: 'Ashcombe分公司',
  regionId: 801,
  regionName: '城南区域',
}
const photo = () => savePictureInApp(new Blob(['photo'], { type: 'image/jpeg' }))

/** Saves a filing with one line: the first budget and its first account. */
async function saveFiling(money: string, how: { submits: boolean; draftId?: number; type?: '特殊申请' }) {
  const { budgets, stores } = await ask.findFilingChoices({ ...place, startTime: today })
  const [budget] = budgets
  const year = today.slice(0, 4)
  // If no account can be added, this call throws a refusal, so `account` is set whenever the
  // helper gets past it.
  const [account] = await ask.findFilingAccounts({ regionId: 801, year, taken: [], budget: budget!.firSubId })
  const filing = {
    ...place,
    ...filingLinesRequestFields([{ budget, account, rebateType: '货款', money }]),
    activityName: '周末促销',
    businessType: how.type ?? ('市场活动' as const),
    activityStartTime: today,
    activityEndTime: today,
    activityContent: '促销',
    storeIds: stores.slice(0, 2).map(({ storeId }) => storeId!),
    year,
  }
  // `how` may also carry `type`, which the save ignores: it travels as `businessType` in the
  // filing. With a `draftId`, the draft is overwritten instead of a new record being created.
  await ask.saveExpenseRecord('filing', filing, { ...how, pictures: [await photo()] })
}

async function saveClaim(activityId: number, ...amounts: string[]) {
  const { customers, budgets } = await ask.findCustomersAndBudgets(activityId)
  const [account] = await ask.findClaimAccounts(activityId, budgets[0]!.firSubId)
  // Amounts go to customers by position: '900' and '50' would go to the first and the second one.
  // Amounts beyond the number of customers are dropped.
  const paid = customers.slice(0, amounts.length).map((one, at) => ({ ...one, money: amounts[at]! }))
  const claim = {
    ...place,
    ...claimLinesRequestFields([{ budget: budgets[0], account, customers: paid }]),
    reimbursementName: '场地费',
    reimbursementType: '活动报销',
    activityId,
    activityName: '周末促销',
    reimbursementContent: '场地',
    receivableObject: 'BENREN' as const,
  }
  await ask.saveExpenseRecord('claim', claim, { submits: true, pictures: [await photo()] })
}

/**
 * Asks for the first page of 10 records. An answer without a list counts as empty, so
 * destructuring the first id then gives undefined.
 */
async function findIds(kind: ExpenseKind, scope: ExpenseScope, ...states: StateCode[]) {
  const { path, fields, size } = ask.expenseListRequest(kind, scope, states)
  const { list = [] } = await post<ListPage<{ id: number }>>(path, { ...fields, page: 1, size })
  return list.map(({ id }) => id)
}

/**
 * Reads the first budget, the same one that `saveFiling` spends from. The two must keep choosing
 * alike, or the comparisons mean nothing.
 */
const findRemainingBudget = async () =>
  (await ask.findFilingChoices({ ...place, startTime: today })).budgets[0]?.useableBudgetMoney

/** Signs in with one account after the other, and approves the record with each. */
async function approveAs(kind: ExpenseKind, id: number, ...accounts: string[]) {
  // This can't run in parallel, because signing in changes the user of the requests that follow.
  // The last account stays signed in afterwards.
  for (const account of accounts) {
    await signInAs(account)
    await ask.approveOrReject(kind, id, true, '')
  }
}

test('a draft takes no money; submitted once, it takes its budget until it is rejected', async () => {
  await signInAs('seller')
  const before = Number(await findRemainingBudget())
  await saveFiling('1000', { submits: false })
  expect(await findRemainingBudget()).toBe(before)
  const [id] = await findIds('filing', 'own', 'DRAFT')
  // One more than the whole budget is refused, and the draft survives: the next line submits the
  // same id.
  await expect(saveFiling(`${before + 1}`, { submits: true, draftId: id })).rejects.toThrow('预算不足')
  await saveFiling('1000', { submits: true, draftId: id })
  // A repeated submission must not take the money twice: the budget below is `before - 1000`, not
  // `before - 2000`.
  await expect(saveFiling('1000', { submits: true, draftId: id })).rejects.toThrow('请勿重复提交')
  expect(await findRemainingBudget()).toBe(before - 1000)
  expect(await ask.findExpenseRecord('filing', id!)).toMatchObject({
    name: '周末促销',
    status: '待审核',
    pictures: [expect.any(String)],
    customers: [{ storeId: 301 }, { storeId: 297 }],
    levels: [{ positionName: '区域经理', status: '待审核' }, { positionName: '财务经理' }],
  })

  // The levels approve one after the other.
  await signInAs('operations')
  // The region level hasn't decided yet, so the second level neither sees the record in its list
  // nor may decide on it.
  expect(await findIds('filing', 'audits', 'AUDIT_WAIT')).not.toContain(id)
  await expect(ask.approveOrReject('filing', id!, true, '')).rejects.toThrow('还没有轮到您')
  await approveAs('filing', id!, 'region')
  await signInAs('operations')
  expect(await findIds('filing', 'audits', 'AUDIT_WAIT')).toContain(id)
  await ask.approveOrReject('filing', id!, false, '太贵')
  // The rejection is final: a later approval can't revive the record, and the budget below is
  // whole again.
  await expect(ask.approveOrReject('filing', id!, true, '')).rejects.toThrow('状态已变更')
  await signInAs('seller')
  expect(await findRemainingBudget()).toBe(before)
})

test('claims take what is left of an activity, until one is cancelled or the activity is closed', async () => {
  await signInAs('seller')
  const activity = 8104
  const left = totalRemainingMoney((await ask.findExpenseRecord('filing', activity))!.subjects)
  // The two amounts add up to `left - 50`, so 50 can still be claimed and the next claim of 50.01
  // is too much by 0.01.
  await saveClaim(activity, `${left - 100}`, '50')
  const [claim] = await findIds('claim', 'own', 'AUDIT_WAIT')
  await expect(saveClaim(activity, '50.01')).rejects.toThrow('可报预算不足')
  // Cancelling gives `left - 50` back, so the same 50.01 now fits.
  await ask.cancelExpenseRecord('claim', claim!)
  await saveClaim(activity, '50.01')

  await signInAs('operations')
  // The claim of 50.01 is still waiting for approval, which blocks the closing.
  await expect(ask.mustBeClosableActivity(activity)).rejects.toThrow('审批中')
  // The scope `own` follows the signed-in user. The waiting claim is the seller's, so it isn't
  // found here and the seller has to cancel it.
  const [next] = await findIds('claim', 'own', 'AUDIT_WAIT')
  expect(next).toBeUndefined()
  await signInAs('seller')
  for (const id of await findIds('claim', 'own', 'AUDIT_WAIT')) await ask.cancelExpenseRecord('claim', id)
  await signInAs('operations')
  await ask.closeActivity(activity)
  await signInAs('seller')
  const { activities } = await ask.findClaimableActivities('ASC001', 801)
  // Closing removes 8104 from the choices, and claiming for it by its id is refused too.
  expect(activities.map(({ id }) => id)).toEqual([8105])
  await expect(saveClaim(activity, '1')).rejects.toThrow('不能报销')
})

test('nobody approves his own; a reminder brings the message that opens the record', async () => {
  await signInAs('seller')
  await expect(saveFiling('10', { submits: true, type: '特殊申请' })).rejects.toThrow('您不能申请')
  await signInAs('operations')
  await saveFiling('10', { submits: true, type: '特殊申请' })
  const [id] = await findIds('filing', 'own', 'AUDIT_WAIT')
  await approveAs('filing', id!, 'region')
  await signInAs('operations')
  // The region level is done and the next one is due, yet the submitter can't fill it.
  await expect(ask.approveOrReject('filing', id!, true, '')).rejects.toThrow('还没有轮到您')
  await ask.remindApprovers('filing', id!, 'APP')
  // `slice(1)` drops the whole match and keeps the two groups, the approver's name and the
  // record's id, which is a text here.
  expect((await findInOutbox(/推送：提醒(.+?)审批.*activityDetails&amp;true&amp;(\d+)/)).slice(1)).toEqual([
    '郑会计',
    String(id),
  ])
  await approveAs('filing', id!, 'finance')
  expect(await ask.findExpenseRecord('filing', id!)).toMatchObject({ status: '通过' })
})

test('budgets that another item of a claim may take are those of its flow with a free account', async () => {
  await signInAs('seller')
  const taken = [{ firSubId: 8011, secSubId: 80111 }]
  // Budget 8011 is still offered although its account 80111 is taken, since another of its
  // accounts is free.
  expect(await ask.findAddableBudgetIds(8105, 501, taken)).toEqual([8011, 8012])
  expect(await ask.findAddableBudgetIds(8104, 501, taken)).toEqual([])
  expect(app.sent('/reimbursement/apply/isAppendBudget')[0]).toMatchObject({ subject: taken })
})

test('invoices that are called alike are those of their own claims', async () => {
  await signInAs('region')
  const claims = await Promise.all([8201, 8202].map(id => ask.findExpenseRecord('claim', id)))
  // `Promise.all` keeps the order, so the file of 8201 comes first. A claim that isn't found adds
  // no address, and the next check fails.
  const addresses = claims.flatMap(claim => claim?.files ?? [])
  expect(addresses.map(address => address.split('/').at(-1))).toEqual(['invoice.pdf', 'invoice.pdf'])
  // The file names are equal, so the contents have to show which claim each address belongs to.
  const texts = await Promise.all(addresses.map(address => fetch(address).then(answer => answer.text())))
  expect(texts).toEqual([expect.stringContaining('(8201 '), expect.stringContaining('(8202 ')])
})
