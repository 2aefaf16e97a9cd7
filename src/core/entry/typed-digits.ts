import { mobileNumber, onlyDigits, withoutSpaces, withPlainSigns } from '../texts/text'
import type { Around } from './typed-numbers'

// Phone numbers, accounts and codes as people enter them: typed, spoken, or pasted with what stood around them in a chat.

/** By itself, in one piece or in its usual three: "17栋301 138-0000 0006". */
const mobiles = /(?:^|\D)(?:0{0,2}86[^\d\p{L}]{0,2})?(1\d\d[^\d\p{L}]{0,2}\d{4}[^\d\p{L}]{0,2}\d{4})(?!\d)/gu

/** Of any other phone, and its extension. */
const landlines =
  /(?:^|\D)((?:0\d{2,3}|[48]00)[\s)-]{0,2}\d{3,4}[\s-]?\d{4}|\d{7,8})((?:\s*(?:转|转?\s*分机号?)[\s:]*|-)\d+)?(?!\d)/g

interface PhoneForm {
  /** Other numbers than those of mobile phones are allowed too, and keep their hyphens. */
  landline?: boolean
  /** Of a mobile number. */
  maxlength?: number
}

/** A text that holds nothing but a phone number, or a part of it. */
export function asPhone(text: string, landline?: boolean) {
  const number = mobileNumber(text)
  return landline && !number.startsWith('1') ? withoutSpaces(withPlainSigns(text)) : number
}

/** The phone numbers in a text; none if it can be a part of one. */
function phonesIn(entered: string, landline?: boolean) {
  const text = withPlainSigns(entered)
  const find = (pattern: RegExp) =>
    Array.from(text.matchAll(pattern), ([, number = '', extension = '']) =>
      // Without its word an extension would pass for a part of the number.
      landline || !extension ? [asPhone(number + extension, landline)] : [number, extension],
    ).flat()
  const numbers = find(mobiles)
  return new Set(numbers.length || !/\p{L}/u.test(text) ? numbers : find(landlines))
}

/** What a phone field holds once something has come in, or nothing if that names no number, or several. */
export function enterPhone(
  { before, after }: Around,
  entered: string,
  { landline, maxlength = Infinity }: PhoneForm = {},
): Around | undefined {
  const [phone, other] = phonesIn(entered, landline)
  if (phone) return other ? undefined : { before: phone, after: '' }
  if (entered.length > 1 && /\p{L}/u.test(entered)) return undefined

  const number = asPhone(before + entered + after, landline)
  const isMobile = number.startsWith('1')
  // Cut, it would be somebody else's.
  if (isMobile && number.length > maxlength) return undefined
  const part = landline && !isMobile ? withoutSpaces(withPlainSigns(entered)) : onlyDigits(entered)
  return number === before + part + after ? { before: before + part, after } : { before: number, after: '' }
}

/**
 * The same for a number of at most so many digits. Of a text with several it takes the one that is whole, like the code in
 * "5分钟内有效：123456".
 */
export function enterDigits({ before, after }: Around, entered: string, most: number): Around | undefined {
  const numbers = new Set(
    withPlainSigns(entered)
      .split(/[^\d\s.-]+/)
      .map(onlyDigits)
      .filter(Boolean),
  )
  const [part = '', other] = numbers
  if (part && !other && (before + part + after).length <= most) return { before: before + part, after }
  const [whole, another] = [...numbers].filter(({ length }) => length === most)
  return whole && !another && entered.length > 1 ? { before: whole, after: '' } : undefined
}
