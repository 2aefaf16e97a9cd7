import { withPlainSigns } from './plain-signs'

export { withPlainSigns }

export const withoutSpaces = (text: string) => text.replace(/\s/g, '')

/** What was spoken: voice keyboards end with a full stop, also after a name. */
export const withoutFullStop = (text: string) => text.replace(/。\s*$/, '')
export const tidyName = (name: string) => withoutFullStop(withoutSpaces(name))

/** In place of what is taken out of a text: a mark where it has kept two of these signs apart, else nothing. */
const apart =
  (mark: string, before: RegExp, after = before) =>
  (taken: string, at: number, text: string) =>
    before.test(text.charAt(at - 1)) && after.test(text.charAt(at + taken.length)) ? mark : ''

/** With their punctuation: a list of 1, 500 is no 1,500. */
const latin = /[!-~０-９Ａ-Ｚａ-ｚ]/
const digit = /[\d０-９]/
/** Also at the end: what the user types next may be one. */
const digitToCome = /^[\d０-９]?$/

/** A remark on one line. Its lines stay apart: the colours of "8012 客厅" and "8013 卧室" under it must not be confused. */
export const withoutBreaks = (text: string) =>
  text.trim().replace(/\s*[\r\n]\s*/g, apart(' ', /[^，。；！？：、]/))
/** A remark without white space, but before numbers and Latin words, and between lines: "A1021 3桶 8012 5桶". */
export const tidyRemark = (text: string) =>
  withoutBreaks(text.replace(/[^\S\r\n]+/g, apart(' ', /[^]/, latin)))
/** An address without white space; "5 2 301" becomes "5-2-301". */
export const tidyAddress = (text: string) => text.replace(/\s+/g, apart('-', digit))

export const withoutQuotes = (text: string) => text.replace(/['"]+/g, apart(' ', latin, digitToCome))
export const onlyDigits = (text: string) => withPlainSigns(text).replace(/\D/g, '')

export const mobilePattern = /^1\d{10}$/
/** A phone number as it is typed, or found in contacts: without blanks, hyphens and the country. */
export const mobileNumber = (text: string) => onlyDigits(text).replace(/^(00)?86(?=1\d{10}$)/, '')

// "&", quotes and brackets; pictographs, keycaps, signs made emoji by a selector, and all arrows, signs, circled numbers
// and shapes.
const special =
  /(?:[&<>'"“”‘’()（）]|[\u{1F000}-\u{1FBFF}](?:\u200D|\uFE0F)?|[0-9*#]\uFE0F?\u20E3|[\u203C-\u3299]\uFE0F\u200D?|[\u2122-\u2B55\u3030\u303D©®])+/gu

/** A typed text without "&", quotes, brackets and emoji. "8012(18L)" is no "801218L". */
export const limitSpecialCharacter = (text: string) => text.replace(special, apart(' ', latin, digitToCome))

/** An address as map services and the names of places are searched by: without punctuation, joined by hyphens. */
export const checkString = (address = '') =>
  address
    .replace(/[#&]/g, '')
    .replace(/-+/g, '-')
    .replace(/[()（）]/g, '')
    .replace(/__|[_/]/g, '-')
    .replace(/[·.,;；，！!:：%*“”"、。？?]/g, '')
