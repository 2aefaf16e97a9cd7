import { expect, test } from 'vitest'
import {
  claimedSubjects,
  claimProblem,
  filedSubjects,
  filedTooMuch,
  filingProblem,
  refusalOf,
  type ClaimLine,
  type FiledLine,
} from './subjects'

/** A line of budget 1, of which 1000 are left, unless said otherwise. */
const filed = (money: string, secSubId: number, more: Partial<FiledLine> = {}): FiledLine => ({
  budget: { firSubId: 1, useableBudgetMoney: 1000 },
  account: { secSubId, secSubjectName: `项目${secSubId}`, auditId: 50 },
  rebateType: '货款',
  money,
  ...more,
})
const otherBudget = { budget: { firSubId: 2, useableBudgetMoney: 1000 } }
const otherFlow = (secSubId: number) => ({ account: { secSubId, auditId: 51 } })

test.each<[what: string, lines: FiledLine[], problem: string | undefined]>([
  ['all of a budget', [filed('600', 11), filed('400', 12)], undefined],
  ['several budgets', [filed('600', 11), filed('1000', 21, otherBudget)], undefined],
  [
    'two lines that spend one budget twice',
    [filed('600.1', 11), filed('400.2', 12)],
    '“项目11”申请金额1000.3元，大于预算金额1000元，请重新填写申请金额！',
  ],
  [
    'a budget that is used up',
    [filed('1', 11, { budget: { firSubId: 1, useableBudgetMoney: 0 } })],
    '“项目11”申请金额1元，大于预算金额0元，请重新填写申请金额！',
  ],
  [
    'two flows',
    [filed('1', 11), filed('1', 12, otherFlow(12))],
    '活动项目审核流程不一致，请核对并重写编辑！',
  ],
  ['an unfinished line of another flow', [filed('1', 11), filed('', 12, otherFlow(12))], undefined],
  ['no attribution', [filed('1', 11, { rebateType: undefined })], '请选择活动项目中的指定账户！'],
  ['no amount', [filed('', 11), filed('0', 12)], '请完善项目信息！'],
])('a filing with %s', (_, lines, problem) => expect(filingProblem(lines)?.text).toBe(problem))

test('an amount is held against what the other lines leave of its budget', () => {
  const [first, second] = [filed('600', 11), filed('500', 12)]
  expect(filedTooMuch(second, [first, second])).toBe(
    '“项目12”申请金额不能大于可用预算1000元，请重新输入申请金额！',
  )
  expect(filedTooMuch({ ...second, money: '400' }, [first, { ...second, money: '400' }])).toBeUndefined()
  expect(filedTooMuch(first, [first, filed('900', 21, otherBudget)])).toBeUndefined()
})

test('a filing sends its complete lines, with their sum and their flow', () => {
  const lines = [filed('7', 10, { account: undefined }), filed('0.1', 11), filed('0.2', 12)]
  const { activitySubjectDOList, ...rest } = filedSubjects(lines)
  expect(activitySubjectDOList.map(({ secSubId }) => secSubId)).toEqual([11, 12])
  expect(rest).toEqual({ totalMoney: '0.30', auditId: 50 })
})

const store = (storeId: number, money: string) => ({
  storeId,
  storeCode: `MD${storeId}`,
  storeName: '',
  money,
})
/** 500 are left of its account. */
const claimed = (secSubId: number, ...amounts: string[]): ClaimLine => ({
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

test.each<[what: string, lines: ClaimLine[], saved?: string, submitted?: string]>([
  ['all that is left', [claimed(11, '300', '200'), claimed(12, '500')]],
  ['a cent more', [claimed(11, '300', '200.01')], undefined, '报销金额不能大于可报预算500元'],
  ['no amount', [claimed(11, '', '')], '请输入报销金额！', '请输入报销金额！'],
  ['nothing but 0', [claimed(11, '0')], '请完善项目信息！', '请完善项目信息！'],
  [
    'an amount for no subject',
    [{ ...claimed(11, '5'), account: undefined }],
    '请完善项目信息！',
    '请完善项目信息！',
  ],
])('a claim with %s', (_, lines, saved, submitted) => {
  expect(claimProblem(lines, false)?.text).toBe(saved)
  expect(claimProblem(lines, true)?.text).toBe(submitted)
})

test('a claim sends an entry for each store with an amount, and their sum', () => {
  const unfinished = { ...claimed(13, '9'), account: undefined }
  const sent = claimedSubjects([unfinished, claimed(11, '0.1', '', '0.2'), claimed(12, '0')])
  expect(sent.reimbursementSubjectDOList.map(({ storeId }) => storeId)).toEqual([1, 3])
  expect(sent).toMatchObject({ totalMoney: '0.30', auditId: 50 })
})

test('an account stands in a record once, and in a claim only beside others of its flow', () => {
  const others = [claimed(11, '1')]
  const other = { secSubId: 12, auditId: 51 }
  expect(refusalOf('claim', { secSubId: 11, secSubjectName: '物料' }, others)).toBe(
    '"物料"已添加到报销项目中，不能添加相同的二级项目！',
  )
  expect(refusalOf('claim', other, others)).toBe('与已选的项目“项目11”审核流程不一致，请重新选则项目！')
  expect(refusalOf('claim', other, [])).toBeUndefined()
  expect(refusalOf('filing', other, others)).toBeUndefined()
})
