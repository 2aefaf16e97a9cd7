import type { PastPayment } from '../../src/artpaint/finance/payment'
import type { CreatedOrder } from '../../src/payment/payable'
import { yuan } from '../company/catalogue'
import { findStore } from '../company/company'
import { companyOfProjectManager } from '../company/decoration-companies'
import type { Person } from '../company/people'
import { records, refuse, type World } from '../world'
import { chargeCredit, creditAccountsOf } from './credit-accounts'
import { earlierChanges } from './earlier-changes'
import { prepareReceiptUse } from './receipts'

// The balances of people, stores and companies: money that they have paid in, and credit.

/** The name of an account, such as `member 600`: its kind, and the id of its owner. */
export type BalanceAccount = `${AccountKind} ${number}`
/**
 * `member`, `firm` (decoration company), `store` and `seller` are pre-deposits. `deposit` is what a member paid in for
 * a promotion, `gift` what the company added. `limit` is the credit of a customer manager, `fund` that of a decoration
 * company. `rebate` is money that a decoration company gets back, `goods` a store's rebate in goods.
 */
type AccountKind =
  'member' | 'deposit' | 'gift' | 'firm' | 'store' | 'seller' | 'limit' | 'fund' | 'rebate' | 'goods'

const spent = ['订单消费', '取消订单返还', '退单返还', '拒签退货返还', '账单还款'] as const

/** For each log of an account, the kinds of changes that it shows. */
const logs = {
  recharge: ['充值', '充值退款', '余额转出', '转出退回'],
  consumption: spent,
  /**
   * The app doesn't show the kind of a change in the logs `paidIn` and `paidOut`. So `paidIn` has only top-ups, and
   * `paidOut` all other changes.
   */
  paidIn: ['充值', '充值退款'],
  paidOut: [...spent, '余额转出', '转出退回'],
  rebate: ['经销差价'],
  reimbursement: ['费用报销'],
  goods: ['货返', '货返抵扣'],
  limit: ['固定额度调整', '临时额度调整', '信用还款'],
  /** Credit funds and rebates of decoration companies. */
  firm: ['签约额度增加', '账单还款', '现金返利'],
} as const

export type Log = keyof typeof logs

export interface ChangeFacts {
  type: (typeof logs)[Log][number]
  /**
   * The number of the order, return, top-up or withdrawal that caused the change. The payments of an order are found by
   * this number.
   */
  orderNumber?: string
  /** How a top-up was paid, such as `T_WE_CHAT`. */
  payType?: string
  /** The promotion to which a deposit or gift belongs. */
  promotionId?: number
  customerName?: string
  remarks?: string
  /** Milliseconds. If missing, the change happens at this moment. */
  time?: number
  /** The details of a franchise store's payment for a requisition. */
  requisition?: {
    changeOrderType: 'JMS'
    isView?: boolean
    beneficiaryBank?: string
    posNumber?: string
    photoUrl?: string
  }
}

export interface BalanceChange extends ChangeFacts {
  id: number
  account: BalanceAccount
  time: number
  /** Negative for money that leaves the account. */
  money: number
}

/** All changes of all balances, the oldest first. A balance is the sum of its changes. */
const changes = records((world): BalanceChange[] =>
  earlierChanges.map(([account, hoursAgo, money, facts]) => ({
    id: world.nextId(),
    account,
    time: world.now().getTime() - hoursAgo * 3_600_000,
    money,
    type: '充值',
    ...facts,
  })),
)

/**
 * Changes a balance and adds a line to the account's log. Nothing else may change a balance. The caller must check first
 * that the balance is large enough.
 *
 *     changeBalance(world, 'seller 100', 500, { type: '充值', payType: 'T_ALIPAY', orderNumber })
 *     changeBalance(world, 'store 301', -120, { type: '订单消费', orderNumber })
 *     changeBalance(world, 'deposit 600', 1000, { type: '充值', promotionId: 11 })
 */
export function changeBalance(world: World, account: BalanceAccount, money: number, facts: ChangeFacts) {
  changes(world).push({ id: world.nextId(), account, time: world.now().getTime(), money, ...facts })
}

/** Returns the changes of an account, the newest first: all, or those of one log. */
export const balanceChanges = (world: World, account: BalanceAccount, log?: Log) =>
  changes(world)
    .filter(one => one.account === account && (!log || (logs[log] as readonly string[]).includes(one.type)))
    .toSorted((one, other) => other.time - one.time)

/** For deposits and gifts, `promotionId` limits the balance to one promotion. */
export const balanceOf = (world: World, account: BalanceAccount, promotionId?: number) =>
  yuan(
    changes(world).reduce(
      (sum, one) =>
        one.account === account && (!promotionId || one.promotionId === promotionId) ? sum + one.money : sum,
      0,
    ),
  )

/** The customer for whom store staff order. */
interface Customer {
  customerId?: number | string
}

/** Returns the account from which each way to pay takes the money. */
function paymentAccounts(world: World, { user }: Person, { customerId = 0 }: Customer) {
  const isFirms = user.type === 2
  const firm = (isFirms ? user.storeId : companyOfProjectManager(world, customerId)?.storeId) ?? 0
  const member = user.type === undefined ? user.userId : Number(customerId)
  return {
    EMP_CREDIT: `limit ${user.userId}`,
    STORE_CREDIT_MONEY: `fund ${firm}`,
    ST_PREPAY: `${isFirms ? 'firm' : 'store'} ${user.storeId ?? 0}`,
    CUS_PREPAY: firm ? `firm ${firm}` : `member ${member}`,
    CASH_COMPANY_PREPAY: `firm ${firm}`,
    SELLER_PREPAY: `seller ${user.userId}`,
    REBATE: `rebate ${firm}`,
  } as const satisfies Record<string, BalanceAccount>
}

export function payerBalances(world: World, payer: Person, customer: Customer = {}) {
  const accounts = paymentAccounts(world, payer, customer)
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
    creditLimitDOList: creditAccountsOf(world, payer.user.storeId),
  } satisfies CreatedOrder
}

export interface BalancePayment {
  payType?: string
  /** The number of the advance receipt. */
  advOrderNo?: string
  /** The code of the credit account, if the store has several. */
  accountType?: string
}

/** The reason for a refund. For returned goods, `orderNumber` is the number of the return. */
type Refund =
  { type: '取消订单返还' | '拒签退货返还' | '信用还款' } | { type: '退单返还'; orderNumber: string }

export interface StoredPayment {
  payType: string
  amount: number
  /** Milliseconds. */
  time: number
  /** The part that was refunded for returned goods. */
  returned?: number
  /**
   * The id of a large decoration company that repays this credit with its monthly bill. Such a payment is no debt of
   * the order.
   */
  billedTo?: number
  /** The details that finance has recorded. */
  receipt?: Required<Pick<PastPayment, 'bankCode' | 'replyCode' | 'remarks' | 'voucherPicture'>>
  /** Refunds a part to the account that paid. Missing for online payments, which the payment channel refunds. */
  giveBack?: (part: number, why: Refund) => void
}

/** Pays for an order from an account. A negative amount goes back to the account. */
export function payFromAccount(
  world: World,
  account: BalanceAccount,
  paid: Omit<StoredPayment, 'time'>,
  { time = world.now().getTime(), ...order }: Omit<ChangeFacts, 'type'>,
): StoredPayment {
  changeBalance(world, account, -paid.amount, {
    ...order,
    time,
    type: paid.amount < 0 ? '取消订单返还' : '订单消费',
  })
  const [owner, id = ''] = account.split(' ')
  return {
    ...paid,
    time,
    billedTo: owner === 'fund' && findStore(id)?.pays === 'MONTHLY' ? Number(id) : undefined,
    giveBack: (part, why) => changeBalance(world, account, part, { ...order, ...why }),
  }
}

/** Refuses an amount that the chosen balance can't pay. Returns the function that takes the amount for an order. */
export function preparePaymentFromBalance(
  world: World,
  payer: Person,
  customer: Customer,
  { payType = '', advOrderNo, accountType }: BalancePayment,
  amount: number,
): (orderNumber: string) => StoredPayment {
  const taken = (change: (part: number) => void): StoredPayment => {
    change(-amount)
    return { payType, amount, time: world.now().getTime(), giveBack: change }
  }
  if (payType === 'ADVORDER') {
    const use = prepareReceiptUse(world, advOrderNo, payer.user.storeId, customer.customerId, amount)
    return orderNumber => taken(use(orderNumber))
  }
  if (payType === 'STCREDITLIMIT') {
    const accounts = creditAccountsOf(world, payer.user.storeId) ?? []
    // A store with only one account need not name it.
    const account =
      accounts.find(one => !accountType || one.accountType === accountType) ?? refuse('额度账户不存在！')
    if (account.creditLimitAvailable < amount) refuse('额度不足，请选择其他支付方式！')
    return orderNumber => taken(part => chargeCredit(world, account, part, orderNumber))
  }
  const accounts: Partial<Record<string, BalanceAccount>> = paymentAccounts(world, payer, customer)
  const account = accounts[payType] ?? refuse('不支持的支付方式！')
  if (balanceOf(world, account) < amount) refuse('余额不足，请选择其他支付方式！')
  return orderNumber => payFromAccount(world, account, { payType, amount }, { orderNumber })
}
