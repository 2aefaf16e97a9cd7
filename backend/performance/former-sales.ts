import type { EarlierPurchase } from '../customers/earlier-purchases'

// A year of sales by staff who have no accounts here. They stand in the figures of their stores, and in nobody's own lists.

const sellers = [1201, 1202, 1301, 1501, 1601, 1611, 1621, 1631, 1641]

const baskets: Record<number, number>[] = [
  { 1002: 1, 1004: 1, 2005: 20, 1040: 1 },
  { 1006: 2, 1012: 1, 3001: 12 },
  { 1010: 1, 2008: 30, 1039: 2 },
  { 1015: 3, 4001: 4 },
  { 1003: 4, 1011: 1, 1027: 2 },
]

/** Each of them sells once a month, on a day of his own. */
export const formerSales = sellers.flatMap((userId, index) =>
  Array.from({ length: 12 }, (_, month): EarlierPurchase => {
    const basket = baskets[(index + month) % baskets.length]!
    return [{ userId, identityType: 0 }, month * 30 + 1 + index * 3, basket]
  }),
)
