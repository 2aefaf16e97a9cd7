import { withPlainSigns } from './plain-signs'

export { withPlainSigns }

export const withoutSpaces = (text: string) => text.replace(/\s/g, '')

/** Removes the full stop with which voice keyboards end every text, also a name. */
export const withoutFullStop = (text: string) => text.replace(/。\s*$/, '')
export const tidyName = (name: string) => withoutFullStop(withoutSpaces(name))

/**
 * Returns what replaces a part that is removed from a text: `mark` if the part separated two characters that must not
 * run together, or else nothing.
 */
const keepApart =
  (mark: string, before: RegExp, after = before) =>
  (taken: string, at: number, text: string) =>
    before.test(text.charAt(at - 1)) && after.test(text.charAt(at + taken.length)) ? mark : ''

/** Includes the comma: `1, 500` must not become `1,500`. */
const latin = /[!-~０-９Ａ-Ｚａ-ｚ]/
const digit = /[\d０-９]/
/** Also matches the end of the text, because the user may type a digit next. */
const digitToCome = /^[\d０-９]?$/

/**
 * Puts a remark on one line. A space stays between its lines, because the colours of "8012 客厅" and "8013 卧室" must not
 * be confused.
 */
export const withoutBreaks = (text: string) =>
  text.trim().replace(/\s*[\r\n]\s*/g, keepApart(' ', /[^，。；！？：、]/))
/**
 * Removes the white space from a remark, but not between its lines, and not before numbers and Latin words: "A1021 3桶
 * 8012 5桶".
 */
export const tidyRemark = (text: string) =>
  withoutBreaks(text.replace(/[^\S\r\n]+/g, keepApart(' ', /[^]/, latin)))
/** Removes the white space from an address. Between two numbers it becomes a hyphen: "5 2 301" becomes "5-2-301". */
export const tidyAddress = (text: string) => text.replace(/\s+/g, keepApart('-', digit))

export const withoutQuotes = (text: string) => text.replace(/['"]+/g, keepApart(' ', latin, digitToCome))
export const onlyDigits = (text: string) => withPlainSigns(text).replace(/\D/g, '')

export const mobilePattern = /^1\d{10}$/
/** Removes spaces, hyphens and the country code from a phone number that was typed or found in the contacts. */
export const mobileNumber = (text: string) => onlyDigits(text).replace(/^(00)?86(?=1\d{10}$)/, '')

// Emoji include keycaps, signs with an emoji selector, arrows, circled numbers and shapes.
const special =
  /(?:[&<>'"“”‘’()（）]|[\u{1F000}-\u{1FBFF}](?:\u200D|\uFE0F)?|[0-9*#]\uFE0F?\u20E3|[\u203C-\u3299]\uFE0F\u200D?|[\u2122-\u2B55\u3030\u303D©®])+/gu

/** Removes "&", quotes, brackets and emoji from a text. "8012(18L)" must not become "801218L". */
export const withoutSpecialCharacters = (text: string) =>
  text.replace(special, keepApart(' ', latin, digitToCome))

/**
 * Returns the text with which a map service or a list of places is searched for an address: without punctuation, joined
 * by hyphens.
 */
export const placeSearchText = (address = '') =>
  address
    .replace(/[#&]/g, '')
    .replace(/-+/g, '-')
    .replace(/[()（）]/g, '')
    .replace(/__|[_/]/g, '-')
    .replace(/[·.,;；，！!:：%*“”"、。？?]/g, '')
