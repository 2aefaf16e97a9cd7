import Big from 'big.js'

// Calculate money only with `sum`, `minus` and `times`. In JavaScript, 3 * 19.9 is 59.699999999999996, which would be
// shown and sent as 59.69.
// The stand-in uses this file, too, so it must not import the app's settings.

/** An amount from the server or a field, or as the app shows it. Missing and unreadable amounts count as 0. */
export type Amount = number | string | undefined

function decimal(amount: Amount) {
  // Only the first 15 digits of a JavaScript number are exact.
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

/** Rounds to a number of decimals. A half is rounded up, also below zero: -2.5 becomes -2. */
export const roundTo = (value: Amount, digits = 2) => Math.round(times(value, 10 ** digits)) / 10 ** digits

/** Tells whether a value is a text like "700元", with which the app can't calculate. */
export const isNonNumeric = (value: Amount) =>
  typeof value === 'string' && value.trim() !== '' && Number.isNaN(Number(value.replaceAll(',', '')))

/**
 * Formats a number with thousands commas. With `isDecimal`, it gets exactly two decimals, and further ones are cut off.
 * A text that isn't a number stays as it is: nobody may take it for 0.
 */
export function numberWithCommas(value: Amount, isDecimal = false) {
  if (isNonNumeric(value)) return String(value)
  const ownDecimals = typeof value === 'string' ? (value.split('.')[1]?.length ?? 0) : undefined
  const text = decimal(value).toFixed(isDecimal ? 2 : ownDecimals, Big.roundDown)
  const [whole = '', decimals] = text.split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return decimals ? `${grouped}.${decimals}` : grouped
}

/** Formats an amount as "1,234.00". */
export const moneyText = (value: Amount) => numberWithCommas(value, true)

/** Formats an amount as "¥1,234.00". `write` can format the number in another way. */
export const yuan = (amount: Amount, write: (amount: Amount) => string = moneyText) => `¥${write(amount)}`

/** Formats an amount with its minus sign before the "¥". */
export const yuanWithLeadingMinus = (amount: number, write?: (amount: Amount) => string) =>
  `${amount < 0 ? '-' : ''}${yuan(Math.abs(amount), write)}`

/** Formats an amount as "1,234.00元". */
export const inYuan = (amount: Amount) => `${moneyText(amount)}元`

/** Formats an amount as requests and input fields have it: "1234.00". */
export const amountWithoutCommas = (amount: Amount) => roundTo(amount).toFixed(2)

/**
 * Tells whether the text of a field is an amount that can be sent. "." is no amount, and neither is 0 unless `min`
 * allows it.
 */
export function isAmount(text: string, { min = 0.01, decimals = 2 } = {}) {
  const fraction = text.split('.')[1] ?? ''
  return /^[\d.]+$/.test(text) && fraction.length <= decimals && Number(text) >= min
}
