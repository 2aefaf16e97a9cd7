import type { Session } from '../world'

// Example orders that customers have placed themselves. Their sellers' lists of orders don't show them.

/** `goods` has the quantity for each id. */
export type ExamplePurchase = [buyer: Session, daysAgo: number, goods: Record<number, number>]

const purchasesBy = (userId: number, orders: Record<number, Record<number, number>>, identityType = 6) =>
  Object.entries(orders).map(([daysAgo, goods]): ExamplePurchase => [
    { userId, identityType },
    Number(daysAgo),
    goods,
  ])

/** More goods of other brands than one page of the customer centre shows. */
const wholeFlat = Object.fromEntries(Array.from({ length: 14 }, (_, index) => [3001 + index, 4 + index]))

/** The goods of one order each month. */
const monthly = Object.fromEntries(
  Array.from({ length: 17 }, (_, index) => [25 + index * 30, { 1014: 10, 2005: 20 + index }]),
)

export const examplePurchases = [
  ...purchasesBy(4002, { 20: { 1001: 2 }, 60: { 1003: 1, 2005: 10 }, 95: wholeFlat, 150: { 1005: 1 } }),
  ...purchasesBy(4004, monthly),
  ...purchasesBy(4005, { 40: { 1003: 2, 2008: 12 }, 130: { 1001: 1, 3001: 6 } }),
  ...purchasesBy(4006, { 420: { 1004: 3, 1005: 2 }, 610: { 2005: 30 } }),
  ...purchasesBy(4011, { 100: { 1003: 4, 1005: 1 } }),
  ...purchasesBy(4021, { 80: { 1001: 5 } }),
  ...purchasesBy(4031, { 45: { 1004: 6, 2005: 40 } }),
  ...purchasesBy(4033, { 15: { 1003: 2 }, 200: { 1001: 4, 2008: 25 } }),
  ...purchasesBy(4041, { 60: { 1004: 8 } }),
  ...purchasesBy(4042, { 70: { 2005: 60 } }),
  ...purchasesBy(300210, { 50: { 1001: 10, 2005: 80 } }, 2),
  ...purchasesBy(300310, { 30: { 1004: 20 } }, 2),
]
