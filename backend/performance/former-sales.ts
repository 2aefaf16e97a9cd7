import type { ExamplePurchase } from '../customers/earlier-purchases'

// Example sales of a year, by staff who have no account in the stand-in. They count only for the figures of their
// stores.

const sellers = [1201, 1202, 1301, 1501, 1601, 1611, 1621, 1631, 1641]

const baskets: Record<number, number>[] = [
  { 1002: 1, 1004: 1, 2005: 20, 1040: 1 },
  { 1006: 2, 1012: 1, 3001: 12 },
  { 1010: 1, 2008: 30, 1039: 2 },
  { 1015: 3, 4001: 4 },
  { 1003: 4, 1011: 1, 1027: 2 },
]

/** Each seller sells once a month, on another day than the others. */
export const formerSales = sellers.flatMap((userId, index) =>
  Array.from({ length: 12 }, (_, month): ExamplePurchase => {
    const basket = baskets[(index + month) % baskets.length]!
    return [{ userId, identityType: 0 }, month * 30 + 1 + index * 3, basket]
  }),
)
