import type { CompanyCode } from '../../src/core/user/codes'
import type { AccountNames, BudgetNames, Customer } from '../../src/expenses/records'
import type { Account as SentAccount } from '../../src/expenses/requests'
import { storeOf } from '../company/company'
import { byId, refuse } from '../world'

// Each region has budgets for a year, with accounts under them.

interface Region {
  id: number
  regionName: string
  company: CompanyCode
  storeIds: number[]
}

export const regions: Region[] = [
  { id: 801, regionName: '城南区域', company: 'ASC001', storeIds: [301, 297, 510, 13869, 69] },
  { id: 802, regionName: '城北区域', company: 'ASC001', storeIds: [299, 300, 14020, 14499] },
  { id: 803, regionName: '城郊区域', company: 'PCC001', storeIds: [20011, 20012] },
]

export const regionOf = (id: number | string | undefined) => byId(regions, id, '区域不存在！')

export function customerOf(storeId: number): Customer {
  const store = storeOf(storeId) ?? refuse('客户不存在！')
  return { id: store.id, storeId: store.id, storeCode: `MD${store.id}`, storeName: store.name }
}

/** The approval flows: what is approved by different ones can't stand in one record. */
const [usual, events] = [501, 502]

export interface Account extends Required<AccountNames & Pick<SentAccount, 'auditId'>> {
  money: number
  budget: Budget
}

export interface Budget extends Required<BudgetNames> {
  money: number
  regionId: number
}

type AccountLine = [
  name: string,
  money: number,
  rebateType: Account['rebateType'],
  inWords: string,
  auditId: number,
]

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

export const accounts: Account[] = regions.flatMap(({ id: regionId }) =>
  plan.flatMap(([firSubjectName, costType, money, lines], place) => {
    const firSubId = regionId * 10 + place + 1
    const budget = { firSubId, firSubjectNumber: `YS${firSubId}`, firSubjectName, costType, money, regionId }
    return lines.map(([secSubjectName, own, rebateType, subjectAttribute1, auditId], at): Account => {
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

export const accountOf = (secSubId: number | string) =>
  accounts.find(one => one.secSubId === Number(secSubId)) ?? refuse('二级项目不存在！')

export const budgetsOf = (some: Account[]) => [...new Set(some.map(({ budget }) => budget))]

export const namesOf = ({ firSubId, firSubjectNumber, firSubjectName, costType }: Budget): BudgetNames => ({
  firSubId,
  firSubjectNumber,
  firSubjectName,
  costType,
})

/** How both stand in records. */
export const subjectsOf = ({ budget, ...account }: Account): BudgetNames & AccountNames => ({
  ...namesOf(budget),
  secSubId: account.secSubId,
  secSubjectNumber: account.secSubjectNumber,
  secSubjectName: account.secSubjectName,
  subjectAttribute1: account.subjectAttribute1,
})
