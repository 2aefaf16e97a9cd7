import { mobileNumber, mobilePattern, withoutFullStop, withPlainSigns } from '../texts/text'

// iPhones copy them along with a phone number, and nobody sees them.
const invisible = /[\u200B-\u200F\u202A-\u202E\u2066-\u2069\uFEFF]/g

/** Of a keyboard in full-width mode. No name is written with them, but brackets are: "锁扣（锁母）". */
const wideLetters = /[０-９Ａ-Ｚａ-ｚ]+/g

/** What somebody searches by, typed, pasted or spoken. Of signs only a phone number is freed. */
export function searchText(typed: string) {
  const text = withoutFullStop(typed.replace(invisible, '')).replace(wideLetters, letters =>
    withPlainSigns(letters),
  )
  const phone = mobileNumber(text)
  const isAlone = /^[-+().\d\s\u2010-\u2014]+$/.test(withPlainSigns(text))
  return isAlone && mobilePattern.test(phone) ? phone : text
}

// What a search finds in a list that is there. A record can lack any of its texts, and a code can have come as a number.

type Text = string | number | undefined

const plain = (text: Text) => String(text ?? '')

export const holds = (texts: Text[], words: string) => texts.some(text => plain(text).includes(words))

/** For goods, which are found whatever the capitals. */
export const holdsInAnyCase = (texts: Text[], words: string) =>
  texts.some(text => plain(text).toLowerCase().includes(words.toLowerCase()))
