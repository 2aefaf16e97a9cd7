/*
 * Holds the fixed regions, budgets and accounts of expenses, with the lookups and field pickers
 * that read them. The accounts are built once, when the module loads, by applying one plan to each
 * region, so regions have equal budgets that differ only in their ids and region. Accounts of one
 * budget point to the same object. The lookups refuse an id they don't find, so callers needn't
 * check for a missing result.
 */
import type { CompanyCode } from '../../src/core/user/codes'
import type { AccountInfo, BudgetInfo, ActivityCustomer } from '../../src/expenses/records'
import type { BudgetAccount as SentAccount } from '../../src/expenses/requests'
import { findStore } from '../company/company'
import { findById, refuse } from '../world'

// Each region has budgets for a year, which are divided into accounts.

interface Region {
  id: number
  regionName: string
  company: CompanyCode
  storeIds: number[]
}

export const expenseRegions: Region[] = [
  { id: 801, regionName: '城南区域', company: 'ASC001', storeIds: [301, 297, 510, 13869, 69] },
  { id: 802, regionName: '城北区域', company: 'ASC001', storeIds: [299, 300, 14020, 14499] },
  { id: 803, regionName: '城郊区域', company: 'PCC001', storeIds: [20011, 20012] },
]

export const findExpenseRegion = (id: number | string | undefined) =>
  findById(expenseRegions, id, '区域不存在！')

export function activityCustomer(storeId: number): ActivityCustomer {
  const store = findStore(storeId) ?? refuse('客户不存在！')
  return { id: store.id, storeId: store.id, storeCode: `MD${store.id}`, storeName: store.name }
}

/** The ids of the approval flows. All accounts in a record must have the same flow. */
const [usual, events] = [501, 502]

export interface ExpenseAccount extends Required<AccountInfo & Pick<SentAccount, 'auditId'>> {
  money: number
  budget: Budget
}

export interface Budget extends Required<BudgetInfo> {
  money: number
  regionId: number
}

type AccountLine = [
  name: string,
  money: number,
  rebateType: ExpenseAccount['rebateType'],
  inWords: string,
  auditId: number,
]

/**
 * The first amount belongs to the whole budget, and those in the inner lists belong to its
 * accounts.
 */
const plan: [name: string, costType: string, money: number, accounts: AccountLine[]][] = [
  [
    '市场推广费',
    '变动费用',
    20000,
    [
      ['门店活动', 12000, '货款', '销售费用-业务宣传费', usual],
      ['户外广告', 8000, '货返', '销售费用-广告费', usual],
      ['设计师沙龙', 5000, '货款', '销售费用-会务费', events],
    ],
  ],
  ['客情维护费', '变动费用', 6000, [['客户礼品', 6000, '门店预存款', '销售费用-业务招待费', usual]]],
  [
    '门店形象费',
    '固定费用',
    9000,
    [
      ['门头更新', 6000, '货款', '销售费用-装修费', usual],
      ['样板陈列', 3000, '货返', '销售费用-样品费', usual],
    ],
  ],
]

/**
 * Ids grow by one digit per step: region 801 has 8011 as its first budget, whose third account is
 * 80113. An eleventh entry in a list would get an id that belongs to the next group.
 */
export const expenseAccounts: ExpenseAccount[] = expenseRegions.flatMap(({ id: regionId }) =>
  plan.flatMap(([firSubjectName, costType, money, lines], place) => {
    const firSubId = regionId * 10 + place + 1
    // Made outside the inner `map`, so that the accounts share one object. `distinctBudgets` needs
    // this.
    const budget = { firSubId, firSubjectNumber: `YS${firSubId}`, firSubjectName, costType, money, regionId }
    return lines.map(([secSubjectName, own, rebateType, subjectAttribute1, auditId], at): ExpenseAccount => {
      const secSubId = firSubId * 10 + at + 1
      const secSubjectNumber = `KM${secSubId}`
      return {
        secSubId,
        secSubjectNumber,
        secSubjectName,
        rebateType,
        subjectAttribute1,
        auditId,
        money: own,
        budget,
      }
    })
  }),
)

/**
 * Ids from requests may be text, so they are turned into numbers before the strict comparison.
 */
export const findExpenseAccount = (secSubId: number | string) =>
  expenseAccounts.find(one => one.secSubId === Number(secSubId)) ?? refuse('二级项目不存在！')

/**
 * The set compares objects by identity, not by content, and keeps the order in which the budgets
 * first appear.
 */
export const distinctBudgets = (some: ExpenseAccount[]) => [...new Set(some.map(({ budget }) => budget))]

export const budgetFields = ({
  firSubId,
  firSubjectNumber,
  firSubjectName,
  costType,
}: Budget): BudgetInfo => ({
  firSubId,
  firSubjectNumber,
  firSubjectName,
  costType,
})

/**
 * Names each field, so the account's money, rebate type and approval flow don't slip into answers.
 * Callers that need one of them add it themselves.
 */
export const accountFields = ({ budget, ...account }: ExpenseAccount): BudgetInfo & AccountInfo => ({
  ...budgetFields(budget),
  secSubId: account.secSubId,
  secSubjectNumber: account.secSubjectNumber,
  secSubjectName: account.secSubjectName,
  subjectAttribute1: account.subjectAttribute1,
})
