/*
 * Checks how typed filing and claim lines become either a message for the user or the fields of a
 * request. Small builders make lines whose budget, flow and amounts default to values that fit
 * together, so a test states just what differs. Two tables run the checks on whole records, and
 * the other tests cover a single amount, the request fields and the adding of an account. Nothing
 * is mocked, since the functions work on the lines they are given.
 */
import { expect, test } from 'vitest'
import {
  claimLinesRequestFields,
  claimLinesProblem,
  filingLinesRequestFields,
  filingAmountProblem,
  filingLinesProblem,
  accountAdditionProblem,
  type ClaimLine,
  type FilingLine,
} from './subjects'

/** Returns a line of a filing. Its budget has 1000 yuan left, unless `more` has another budget. */
const filingLine = (money: string, secSubId: number, more: Partial<FilingLine> = {}): FilingLine => ({
  budget: { firSubId: 1, useableBudgetMoney: 1000 },
  account: { secSubId, secSubjectName: `项目${secSubId}`, auditId: 50 },
  rebateType: '货款',
  money,
  ...more,
})
const otherBudget = { budget: { firSubId: 2, useableBudgetMoney: 1000 } }
/**
 * Replaces the whole account, not just its flow, so the id has to be passed in again.
 */
const otherFlow = (secSubId: number) => ({ account: { secSubId, auditId: 51 } })

// Lines with the same `firSubId` are summed before the comparison: 600 + 400 equals 1000 and
// passes, while 600.1 + 400.2 = 1000.3 is reported under the first line. A budget of 0 counts as
// known, so even 1 yuan exceeds it. Incomplete lines are dropped first, which is why an empty
// amount in another flow does no harm.
test.each<[what: string, lines: FilingLine[], problem: string | undefined]>([
  ['all of a budget', [filingLine('600', 11), filingLine('400', 12)], undefined],
  ['several budgets', [filingLine('600', 11), filingLine('1000', 21, otherBudget)], undefined],
  [
    'two lines that spend one budget twice',
    [filingLine('600.1', 11), filingLine('400.2', 12)],
    '“项目11”申请金额1000.3元，大于预算金额1000元，请重新填写申请金额！',
  ],
  [
    'a budget that is used up',
    [filingLine('1', 11, { budget: { firSubId: 1, useableBudgetMoney: 0 } })],
    '“项目11”申请金额1元，大于预算金额0元，请重新填写申请金额！',
  ],
  [
    'two flows',
    [filingLine('1', 11), filingLine('1', 12, otherFlow(12))],
    '活动项目审核流程不一致，请核对并重写编辑！',
  ],
  ['an unfinished line of another flow', [filingLine('1', 11), filingLine('', 12, otherFlow(12))], undefined],
  ['no attribution', [filingLine('1', 11, { rebateType: undefined })], '请选择活动项目中的指定账户！'],
  ['no amount', [filingLine('', 11), filingLine('0', 12)], '请完善项目信息！'],
])('a filing with %s', (_, lines, problem) => expect(filingLinesProblem(lines)?.text).toBe(problem))

test('an amount is held against what the other lines leave of its budget', () => {
  const [first, second] = [filingLine('600', 11), filingLine('500', 12)]
  // 600 + 500 = 1100 exceeds the budget. The message names the whole 1000, not the 400 that the
  // first line leaves.
  expect(filingAmountProblem(second, [first, second])).toBe(
    '“项目12”申请金额不能大于可用预算1000元，请重新输入申请金额！',
  )
  // The changed line must stand in the list too, because the sum is taken from the list and not
  // from the first argument.
  expect(
    filingAmountProblem({ ...second, money: '400' }, [first, { ...second, money: '400' }]),
  ).toBeUndefined()
  expect(filingAmountProblem(first, [first, filingLine('900', 21, otherBudget)])).toBeUndefined()
})

test('a filing sends its complete lines, with their sum and their flow', () => {
  // The line of 7 has no account, so it is missing from both the entries and the sum. Plain
  // addition of 0.1 and 0.2 would give 0.30000000000000004.
  const lines = [filingLine('7', 10, { account: undefined }), filingLine('0.1', 11), filingLine('0.2', 12)]
  const { activitySubjectDOList, ...rest } = filingLinesRequestFields(lines)
  expect(activitySubjectDOList.map(({ secSubId }) => secSubId)).toEqual([11, 12])
  expect(rest).toEqual({ totalMoney: '0.30', auditId: 50 })
})

const store = (storeId: number, money: string) => ({
  storeId,
  storeCode: `MD${storeId}`,
  storeName: '',
  money,
})
/** Returns a line of a claim. Its account has 500 yuan left. */
const claimLine = (secSubId: number, ...amounts: string[]): ClaimLine => ({
  budget: { firSubId: 1 },
  account: {
    secSubId,
    secSubjectName: `项目${secSubId}`,
    auditId: 50,
    activityMoney: '800.00',
    usedReimbursementMoney: 300,
  },
  customers: amounts.map((money, at) => store(at + 1, money)),
})

// Each account has 800 - 300 = 500 left, and each line is held against its own account. 500.01 is
// too much on submitting but passes in a draft. An empty text and "0" give different messages,
// because "0" is a non-empty text and gets past the first check.
test.each<[what: string, lines: ClaimLine[], saved?: string, submitted?: string]>([
  ['all that is left', [claimLine(11, '300', '200'), claimLine(12, '500')]],
  ['a cent more', [claimLine(11, '300', '200.01')], undefined, '报销金额不能大于可报预算500元'],
  ['no amount', [claimLine(11, '', '')], '请输入报销金额！', '请输入报销金额！'],
  ['nothing but 0', [claimLine(11, '0')], '请完善项目信息！', '请完善项目信息！'],
  [
    'an amount for no subject',
    [{ ...claimLine(11, '5'), account: undefined }],
    '请完善项目信息！',
    '请完善项目信息！',
  ],
])('a claim with %s', (_, lines, saved, submitted) => {
  expect(claimLinesProblem(lines, false)?.text).toBe(saved)
  expect(claimLinesProblem(lines, true)?.text).toBe(submitted)
})

test('a claim sends an entry for each store with an amount, and their sum', () => {
  const unfinished = { ...claimLine(13, '9'), account: undefined }
  const sent = claimLinesRequestFields([unfinished, claimLine(11, '0.1', '', '0.2'), claimLine(12, '0')])
  expect(sent.reimbursementSubjectDOList.map(({ storeId }) => storeId)).toEqual([1, 3])
  expect(sent).toMatchObject({ totalMoney: '0.30', auditId: 50 })
})

test('an account stands in a record once, and in a claim only beside others of its flow', () => {
  const others = [claimLine(11, '1')]
  const other = { secSubId: 12, auditId: 51 }
  // The same `secSubId` is enough for a refusal, and this is tested before the flows are compared.
  expect(accountAdditionProblem('claim', { secSubId: 11, secSubjectName: '物料' }, others)).toBe(
    '"物料"已添加到报销项目中，不能添加相同的二级项目！',
  )
  expect(accountAdditionProblem('claim', other, others)).toBe(
    '与已选的项目“项目11”审核流程不一致，请重新选则项目！',
  )
  // Without other lines there is no flow to differ from.
  expect(accountAdditionProblem('claim', other, [])).toBeUndefined()
  expect(accountAdditionProblem('filing', other, others)).toBeUndefined()
})
