import type { Session } from '../world'
import type { Shortfall } from './order'

// Example debts of customers: coupons bought for a deposit, orders paid from a credit limit, and deliveries for which
// the driver got too little.

/** An order that isn't completely paid. */
export interface EarlierDebt {
  buyer: Session
  /** The customer manager who ordered for the buyer. Missing if the buyer ordered. */
  seller?: Session
  hoursAgo: number
  /** The quantity of each of the goods, by id. */
  goods: Record<number, number>
  /** The goods are still on their way, so the debt can't be repaid yet. */
  isOnItsWay?: boolean
  /** The order buys product coupons. */
  buysCoupons?: boolean
  /** The amount that was paid at first. 0 if missing. */
  paid?: number
  /** The credit limit that paid the whole order. */
  limit?: 'EMP_CREDIT' | 'STORE_CREDIT_MONEY'
  /**
   * What the store has decided after the driver reported that the buyer paid too little. Missing without such a report.
   */
  reported?: Shortfall['state']
  /** What was repaid since, and when. */
  repaid?: [hoursAgo: number, payType: string, amount: number][]
}

const member = (userId: number): Session => ({ userId, identityType: 6 })
const manager = (userId: number): Session => ({ userId, identityType: 2 })
const seller: Session = { userId: 100, identityType: 0 }
const head: Session = { userId: 104, identityType: 4 }
const colleagues: Session[] = [1201, 1202].map(userId => ({ userId, identityType: 0 }))

export const earlierDebts: EarlierDebt[] = [
  // Customers of the account `seller`
  { buyer: member(4002), hoursAgo: 28, goods: { 1003: 3 }, reported: 'PENDING', paid: 500, isOnItsWay: true },
  // A customer of another customer manager
  {
    buyer: member(4011),
    seller,
    hoursAgo: 31,
    goods: { 1010: 2 },
    reported: 'PENDING',
    paid: 500,
    isOnItsWay: true,
  },
  { buyer: member(4002), hoursAgo: 190, goods: { 1021: 6 }, reported: 'PASSED', paid: 600 },
  {
    buyer: member(4004),
    hoursAgo: 260,
    goods: { 1001: 4, 2005: 10 },
    reported: 'PASSED',
    paid: 800,
    repaid: [[3, 'WECHAT', 200]],
  },
  { buyer: member(4004), hoursAgo: 280, goods: { 1005: 3 }, reported: 'REJECTED', paid: 100 },
  {
    buyer: member(4002),
    hoursAgo: 740,
    goods: { 1014: 5 },
    buysCoupons: true,
    paid: 400,
    repaid: [[400, 'ALIPAY', 300]],
  },
  { buyer: seller, seller, hoursAgo: 760, goods: { 1012: 2 }, buysCoupons: true, limit: 'EMP_CREDIT' },
  {
    buyer: member(4011),
    seller,
    hoursAgo: 745,
    goods: { 1019: 2 },
    limit: 'EMP_CREDIT',
    isOnItsWay: true,
  },
  { buyer: manager(102), hoursAgo: 780, goods: { 2005: 20 }, buysCoupons: true, limit: 'STORE_CREDIT_MONEY' },
  { buyer: manager(102), hoursAgo: 800, goods: { 2022: 30 }, buysCoupons: true, paid: 30 },

  // A large decoration company, which pays by the month
  ...[26, 60, 130, 400, 1000].map((hoursAgo, index): EarlierDebt => ({
    buyer: manager(300020),
    hoursAgo,
    goods: { 2005: 10 + index * 5, 2015: 2 },
    limit: 'STORE_CREDIT_MONEY',
  })),

  // Customers of colleagues of `seller`, and of the head of their store
  { buyer: member(4003), seller: head, hoursAgo: 150, goods: { 1007: 5 }, reported: 'PASSED', paid: 500 },
  { buyer: member(4003), seller: head, hoursAgo: 820, goods: { 1011: 2 }, buysCoupons: true, paid: 200 },
  ...[0, 1, 2, 3, 4, 5, 6].map((index): EarlierDebt => ({
    buyer: manager(300120 + index * 10),
    hoursAgo: 300 + index * 40,
    goods: { 1001: 2 + index },
    buysCoupons: true,
    paid: 100,
    repaid: index > 4 ? [[2 + index, 'ALIPAY', 150]] : [],
  })),
  {
    buyer: member(4001),
    seller: colleagues[1],
    hoursAgo: 350,
    goods: { 1018: 2 },
    reported: 'PASSED',
    paid: 900,
    repaid: [[4, 'WECHAT', 156]],
  },

  // Customers of the account `subsidy`
  { buyer: member(4011), hoursAgo: 90, goods: { 1003: 4 }, buysCoupons: true, paid: 300 },
  { buyer: member(4011), hoursAgo: 340, goods: { 1006: 2 }, reported: 'PASSED', paid: 1000 },
]
