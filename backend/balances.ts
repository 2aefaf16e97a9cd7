import type { AdvanceReceipt, CreditAccount } from '../src/payment/receipts'
import { activities } from './activities'
import { yuan } from './catalogue'
import { companyOfManager } from './decoration-companies'
import type { Person } from './people'
import { records, refuse, timeText, type World } from './world'

// Money that people, stores and firms hold with the company, and what they may owe it.

/** The pre-deposits of members, firms, stores and customer managers; credit limits, credit funds and rebates. */
type Account = `${'member' | 'firm' | 'store' | 'seller' | 'limit' | 'fund' | 'rebate'} ${number}`

export const balances = records(
  () =>
    new Map<Account, number>([
      ['member 600', 1280.5],
      ['member 4001', 350],
      ['member 4003', 2400],
      ['firm 30001', 5200],
      ['fund 30001', 3000],
      ['rebate 30001', 460],
      ['store 297', 12000],
      ['store 301', 20000],
      ['store 20011', 8000],
      ['seller 100', 600],
      ['limit 100', 2000],
      ['limit 116', 3000],
    ]),
)

export const balanceOf = (world: World, account: Account) => balances(world).get(account) ?? 0

/** What customers have paid in at a store. */
export const receipts = records((world): (AdvanceReceipt & { storeId: number })[] => {
  const member = { customerId: 600, customerName: '李业主', customerPhone: '13800000006' }
  const firm = { customerId: 102, customerName: '周工长', customerPhone: '13900000102' }
  const walkIn = { customerId: 4001, customerName: '王女士', customerPhone: '13800004001' }
  const [activity] = activities(world)
  const receipt = (id: number, storeId: number, payAmount: number, fields: Partial<AdvanceReceipt>) => ({
    id,
    storeId,
    advOrderNo: `YS2026${id}`,
    payAmount,
    payUpTime: timeText(world, id % 100),
    ...fields,
  })
  return [
    receipt(5101, 301, 3000, member),
    receipt(5102, 301, 12000, firm),
    receipt(5103, 301, 5000, { ...member, actNumber: activity!.actNumber, actTitle: activity!.title }),
    receipt(5104, 297, 6000, { ...walkIn, guobuAmount: 900 }),
    receipt(5105, 297, 200, { ...walkIn, guobuAmount: 30 }),
  ]
})

/** The receipts that can still pay for something. */
export const receiptsOf = (world: World, store: number | undefined): AdvanceReceipt[] =>
  receipts(world).flatMap(({ storeId, ...receipt }) =>
    storeId === store && receipt.payAmount > 0 ? [receipt] : [],
  )

/** What franchise stores may order on credit. */
export const creditAccounts = records(
  () =>
    new Map<number | undefined, (CreditAccount & { accountType: string; accountTypeDesc: string })[]>([
      [
        20011,
        [
          {
            status: true,
            accountType: 'UNIVERSAL',
            accountTypeDesc: '通用额度',
            creditLimitAvailable: 30000,
          },
          { status: true, accountType: 'ACTIVITY', accountTypeDesc: '活动额度', creditLimitAvailable: 50 },
        ],
      ],
    ]),
)

/** The customer for whom store staff order. */
interface Customer {
  customerId?: number | string
}

/** The account behind each kind of payment. */
function accountsOf(world: World, { user }: Person, { customerId = 0 }: Customer) {
  const isFirms = user.type === 2
  const firm = (isFirms ? user.storeId : companyOfManager(world, customerId)?.storeId) ?? 0
  return {
    EMP_CREDIT: `limit ${user.userId}`,
    STORE_CREDIT_MONEY: `fund ${firm}`,
    ST_PREPAY: `${isFirms ? 'firm' : 'store'} ${user.storeId ?? 0}`,
    CUS_PREPAY: `member ${user.type === undefined ? user.userId : Number(customerId)}`,
    CASH_COMPANY_PREPAY: `firm ${firm}`,
    SELLER_PREPAY: `seller ${user.userId}`,
    REBATE: `rebate ${firm}`,
  } as const satisfies Record<string, Account>
}

/** What somebody can pay an order from, as the answer to its creation and the lists of orders say it. */
export function fundsOf(world: World, payer: Person, customer: Customer = {}) {
  const accounts = accountsOf(world, payer, customer)
  const balance = (kind: keyof typeof accounts) => balanceOf(world, accounts[kind])
  return {
    creditMoney: balance('EMP_CREDIT'),
    stCreditMoney: balance('STORE_CREDIT_MONEY'),
    stPreDeposit: balance('ST_PREPAY'),
    preDeposit: balance('CUS_PREPAY'),
    companyStorePreDeposit: balance('CASH_COMPANY_PREPAY'),
    sellerPreDeposit: balance('SELLER_PREPAY'),
    /** These customers let their customer manager pay from their pre-deposit. */
    payWarrant: [600, 102].includes(Number(customer.customerId)),
    creditLimitDOList: creditAccounts(world).get(payer.user.storeId),
  }
}

export interface BalancePayment {
  payType?: string
  /** The receipt, or the credit account. */
  advOrderNo?: string
  accountType?: string
}

/** Refuses what the chosen balance can't pay. The function that comes back takes the amount from it. */
export function preparePayment(
  world: World,
  payer: Person,
  customer: Customer,
  { payType = '', advOrderNo, accountType }: BalancePayment,
  amount: number,
): () => void {
  if (payType === 'ADVORDER') {
    const receipt =
      receipts(world).find(one => one.advOrderNo === advOrderNo && one.storeId === payer.user.storeId) ??
      refuse('预收款不存在！')
    if (receipt.payAmount < amount) refuse('预收款金额不足，请选择其他支付方式！')
    return () => void (receipt.payAmount = yuan(receipt.payAmount - amount))
  }
  if (payType === 'STCREDITLIMIT') {
    const accounts = creditAccounts(world).get(payer.user.storeId) ?? []
    const account = accounts.find(one => one.accountType === accountType) ?? refuse('额度账户不存在！')
    if (account.creditLimitAvailable < amount) refuse('额度不足，请选择其他支付方式！')
    return () => void (account.creditLimitAvailable = yuan(account.creditLimitAvailable - amount))
  }
  const accounts: Partial<Record<string, Account>> = accountsOf(world, payer, customer)
  const account = accounts[payType] ?? refuse('不支持的支付方式！')
  const left = yuan(balanceOf(world, account) - amount)
  if (left < 0) refuse('余额不足，请选择其他支付方式！')
  return () => void balances(world).set(account, left)
}
