import type { Session } from '../world'

// What customers of the book ordered for themselves before the start. Their sellers' own lists don't show it.

/** The quantities stand under the ids of the goods. */
export type EarlierPurchase = [buyer: Session, daysAgo: number, goods: Record<number, number>]

const by = (userId: number, orders: Record<number, Record<number, number>>, identityType = 6) =>
  Object.entries(orders).map(([daysAgo, goods]): EarlierPurchase => [
    { userId, identityType },
    Number(daysAgo),
    goods,
  ])

/** More goods of other brands than a page of the customer centre shows. */
const wholeFlat = Object.fromEntries(Array.from({ length: 14 }, (_, index) => [3001 + index, 4 + index]))

/** He buys once a month. */
const monthly = Object.fromEntries(
  Array.from({ length: 17 }, (_, index) => [25 + index * 30, { 1014: 10, 2005: 20 + index }]),
)

export const earlierPurchases = [
  ...by(4002, { 20: { 1001: 2 }, 60: { 1003: 1, 2005: 10 }, 95: wholeFlat, 150: { 1005: 1 } }),
  ...by(4004, monthly),
  ...by(4005, { 40: { 1003: 2, 2008: 12 }, 130: { 1001: 1, 3001: 6 } }),
  ...by(4006, { 420: { 1004: 3, 1005: 2 }, 610: { 2005: 30 } }),
  ...by(4011, { 100: { 1003: 4, 1005: 1 } }),
  ...by(4021, { 80: { 1001: 5 } }),
  ...by(4031, { 45: { 1004: 6, 2005: 40 } }),
  ...by(4033, { 15: { 1003: 2 }, 200: { 1001: 4, 2008: 25 } }),
  ...by(4041, { 60: { 1004: 8 } }),
  ...by(4042, { 70: { 2005: 60 } }),
  ...by(300210, { 50: { 1001: 10, 2005: 80 } }, 2),
  ...by(300310, { 30: { 1004: 20 } }, 2),
]
