import Big from 'big.js'

// Money and other numbers. Binary arithmetic turns 3 × 19.9 into 59.699999999999996, which would be shown and sent as
// 59.69: whoever adds, subtracts or multiplies amounts does it with `sum`, `minus` and `times`. The stand-in
// does, too: this file needs no settings.

/** As the back-end sends it, a field holds it or the app shows it; what is missing or no number counts as 0. */
export type Amount = number | string | undefined

function decimal(amount: Amount) {
  // 15 digits of a number are certain, what follows is the error of binary arithmetic.
  const text = typeof amount === 'number' ? amount.toPrecision(15) : (amount ?? '').replaceAll(',', '')
  try {
    return new Big(text)
  } catch {
    return new Big(0)
  }
}

export const sum = (amounts: Amount[]) =>
  amounts.reduce<Big>((total, amount) => total.plus(decimal(amount)), new Big(0)).toNumber()

export const minus = (amount: Amount, less: Amount) => decimal(amount).minus(decimal(less)).toNumber()

export const times = (amount: Amount, factor: Amount) => decimal(amount).times(decimal(factor)).toNumber()

/** Rounds to a number of decimals; a half goes up, for negative numbers towards 0. */
export const roundTo = (value: Amount, digits = 2) => Math.round(times(value, 10 ** digits)) / 10 ** digits

/** Words in place of a number, like "700元": nobody can count with them. */
export const isText = (value: Amount) =>
  typeof value === 'string' && value.trim() !== '' && Number.isNaN(Number(value.replaceAll(',', '')))

/**
 * A number with thousands commas: with two decimals, the rest cut off, or with the decimals it has. What can't be read
 * stands as it came: nobody may take it for 0.
 */
export function numberText(value: Amount, isDecimal = false) {
  if (isText(value)) return String(value)
  const own = typeof value === 'string' ? (value.split('.')[1]?.length ?? 0) : undefined
  const text = decimal(value).toFixed(isDecimal ? 2 : own, Big.roundDown)
  const [whole = '', decimals] = text.split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return decimals ? `${grouped}.${decimals}` : grouped
}

export const moneyText = (value: Amount) => numberText(value, true)

/** An amount as the app shows it. Some screens write its number in a way of their own. */
export const yuan = (amount: Amount, write: (amount: Amount) => string = moneyText) => `¥${write(amount)}`

/** With the sign before the "¥". */
export const signedYuan = (amount: number, write?: (amount: Amount) => string) =>
  `${amount < 0 ? '-' : ''}${yuan(Math.abs(amount), write)}`

/** In words. */
export const inYuan = (amount: Amount) => `${moneyText(amount)}元`

/** An amount as requests carry it. */
export const sentMoney = (amount: Amount) => roundTo(amount).toFixed(2)

/** Whether the text of an amount field can be sent: "." and 0 are no amounts. */
export function isAmount(text: string, { min = 0.01, decimals = 2 } = {}) {
  const fraction = text.split('.')[1] ?? ''
  return /^[\d.]+$/.test(text) && fraction.length <= decimals && Number(text) >= min
}
