import { mobileNumber, mobilePattern, withoutFullStop, withPlainSigns } from '../texts/text'

// Characters that iPhones copy along with a phone number. Nobody sees them.
const invisible = /[\u200B-\u200F\u202A-\u202E\u2066-\u2069\uFEFF]/g

/**
 * Letters and digits from a keyboard in full-width mode. Full-width brackets stay, because names contain
 * them: "锁扣（锁母）".
 */
const wideLetters = /[０-９Ａ-Ｚａ-ｚ]+/g

/** Returns the text to search for. Hyphens and spaces are removed only if the text is a phone number. */
export function cleanSearchText(typed: string) {
  const text = withoutFullStop(typed.replace(invisible, '')).replace(wideLetters, letters =>
    withPlainSigns(letters),
  )
  const phone = mobileNumber(text)
  const isAlone = /^[-+().\d\s\u2010-\u2014]+$/.test(withPlainSigns(text))
  return isAlone && mobilePattern.test(phone) ? phone : text
}

// A text of a record in a list that is searched on the phone. It can be missing, and a code can be a number.

type Text = string | number | undefined

const plain = (text: Text) => String(text ?? '')

export const matchesSearch = (texts: Text[], words: string) => texts.some(text => plain(text).includes(words))

export const matchesSearchInAnyCase = (texts: Text[], words: string) =>
  texts.some(text => plain(text).toLowerCase().includes(words.toLowerCase()))
