import { mobileNumber, onlyDigits, withoutSpaces, withPlainSigns } from '../texts/text'
import type { FieldText } from './typed-numbers'

// Phone numbers, accounts and codes as people enter them: typed, spoken, or pasted from a chat with the text
// around them.

/** Finds mobile numbers in a text, written in one piece or in the usual three: "17栋301 138-0000 0006". */
const mobiles = /(?:^|\D)(?:0{0,2}86[^\d\p{L}]{0,2})?(1\d\d[^\d\p{L}]{0,2}\d{4}[^\d\p{L}]{0,2}\d{4})(?!\d)/gu

/** Finds other phone numbers, with their extensions. */
const landlines =
  /(?:^|\D)((?:0\d{2,3}|[48]00)[\s)-]{0,2}\d{3,4}[\s-]?\d{4}|\d{7,8})((?:\s*(?:转|转?\s*分机号?)[\s:]*|-)\d+)?(?!\d)/g

interface PhoneForm {
  /** Landline numbers are allowed, too. They keep their hyphens. */
  landline?: boolean
  /** The maximum length of a mobile number. */
  maxlength?: number
}

/** Cleans a text that contains only a phone number, or a part of one. */
export function cleanPhone(text: string, landline?: boolean) {
  const number = mobileNumber(text)
  return landline && !number.startsWith('1') ? withoutSpaces(withPlainSigns(text)) : number
}

/**
 * Returns the phone numbers in a text. Finds landline numbers only if the text also has words: digits alone
 * may be a part of a longer number.
 */
function phonesIn(entered: string, landline?: boolean) {
  const text = withPlainSigns(entered)
  const find = (pattern: RegExp) =>
    Array.from(text.matchAll(pattern), ([, number = '', extension = '']) =>
      // In a field that keeps only digits, an extension would look like a part of the phone number. So it counts as a
      // second number, and the text is refused.
      landline || !extension ? [cleanPhone(number + extension, landline)] : [number, extension],
    ).flat()
  const numbers = find(mobiles)
  return new Set(numbers.length || !/\p{L}/u.test(text) ? numbers : find(landlines))
}

/**
 * Returns the new content of a phone field after the user has entered a text, or `undefined` if the text
 * names no phone number, or several.
 */
export function phoneFieldAfterInput(
  { before, after }: FieldText,
  entered: string,
  { landline, maxlength = Infinity }: PhoneForm = {},
): FieldText | undefined {
  const [phone, other] = phonesIn(entered, landline)
  if (phone) return other ? undefined : { before: phone, after: '' }
  if (entered.length > 1 && /\p{L}/u.test(entered)) return undefined

  const number = cleanPhone(before + entered + after, landline)
  const isMobile = number.startsWith('1')
  // A number that is too long isn't cut: it would be somebody else's.
  if (isMobile && number.length > maxlength) return undefined
  const part = landline && !isMobile ? withoutSpaces(withPlainSigns(entered)) : onlyDigits(entered)
  return number === before + part + after ? { before: before + part, after } : { before: number, after: '' }
}

/**
 * Returns the new content of a field for a number of at most `maxDigits` digits, or `undefined` if the text doesn't
 * fit. From a text with several numbers, it takes the one with exactly `maxDigits` digits, like the code in
 * "5分钟内有效：123456".
 */
export function digitsFieldAfterInput(
  { before, after }: FieldText,
  entered: string,
  maxDigits: number,
): FieldText | undefined {
  const numbers = new Set(
    withPlainSigns(entered)
      .split(/[^\d\s.-]+/)
      .map(onlyDigits)
      .filter(Boolean),
  )
  const [part = '', other] = numbers
  if (part && !other && (before + part + after).length <= maxDigits) return { before: before + part, after }
  const [whole, another] = [...numbers].filter(({ length }) => length === maxDigits)
  return whole && !another && entered.length > 1 ? { before: whole, after: '' } : undefined
}
