import { withPlainSigns } from '../texts/plain-signs'

// Numbers as people enter them: with a Chinese keyboard in full-width mode, by voice, or pasted from a chat.
// A text is either understood or refused: it must never become a wrong number.

export interface NumberForm {
  decimals?: number
  signed?: boolean
  /** The field is for a quantity or an area, so prices in a text are ignored. */
  counts?: boolean
  /** Longer numbers are refused. */
  maxlength?: number | string
}

/** The text of a field, before and after the caret. */
export interface FieldText {
  before: string
  after: string
}

const plain = (text: string) =>
  withPlainSigns(text)
    .replace(/。/g, '.')
    .replace(/[-−–—]+/g, '-')
    .trim()
    .replace(/^(\d*)点(\d*)$/, '$1.$2')

/** Finds numbers with thousands separators: "12,345" or "12 345". Any other comma separates two numbers. */
const grouped = /(^|[^\d.,])(\d{1,3}([,\s])\d{3}(?:\3\d{3})*)(?!\d|,\d)/g

/** Writes "3元5", "3块5" and "3元5角2分" as decimals. "3元5桶" stays, because it contains two numbers. */
const withDecimals = (text: string) =>
  text
    .replace(/(\d)块钱?(?=\d\d?(?:[角毛分]|(?![\d.]|\s*\p{L})))/gu, '$1元')
    .replace(/(^|[^.\d])(\d+)元(\d\d?)(?![\d.]|\s*\p{L})/gu, '$1$2.$3元')
    .replace(
      /(^|[^.\d])(\d+)\s*元\s*(?:(\d)\s*[角毛])?\s*(?:(\d)\s*分)?/g,
      (all, start: string, yuan: string, tenth?: string, rest = '') =>
        tenth || rest ? `${start}${yuan}.${tenth ?? 0}${rest}元` : all,
    )

/** Writes all signs for "times" as "×", and all words for "to" as "~". */
const withSameSigns = (text: string) =>
  text
    .replace(/(^|[^a-z])\s*[x×*]\s*(?=[¥￥\d])/gi, '$1×')
    .replace(/([\d元])\s*[到至~]\s*(?=[¥￥\d])/g, '$1~')

/** Finds digits with the signs that join them to others, as in a date, a size, a range or the number of a colour. */
const figures = /(-?[¥￥]\s*)?([\w.,:/×+~-]*\d[\w.,:/×+~-]*)\s*([元角毛十百千万亿])?/g

/** Finds an amount that is only a part of a calculation: "3桶×1250元", "1250元/桶×3", "1250元+300". */
const unfinished = /元(?:\/\p{L}+)?×|元[+~-]?[¥￥]?\d+(?![\d.]|\s*\p{L})|\d\p{L}{0,4}×(?:[¥￥]|[\d.]+\s*元)/u

/** Matches a number, alone or with its unit. Not "1.2w", which means 12,000, and not "18L3", which is two numbers. */
const measure = /^[,:/×+~]*(-?(?:\d+(?:\.\d+)?|\.\d+))(?![kw]$)(?:[a-z]+|[a-z]?m[23])?[.,:/~-]*$/i

/**
 * Returns the number that a text is about, or an empty text. Of several numbers, it takes the one with "¥" or
 * "元"; for a quantity, the one without.
 */
function numberIn(text: string, counts?: boolean) {
  const joined = withSameSigns(
    withDecimals(
      text.replace(grouped, (_, start: string, number: string) => start + number.replace(/\D/g, '')),
    ),
  )
  const numbers = Array.from(joined.matchAll(figures), ([, mark = '', figure = '', unit = '']) => {
    const number = unit && unit !== '元' ? '' : (measure.exec(figure)?.[1] ?? '')
    return { isMoney: Boolean(mark) || unit === '元', number: number && mark.replace(/[^-]/g, '') + number }
  })
  const money = numbers.filter(({ isMoney }) => isMoney)
  if (!counts && money.length && unfinished.test(joined)) return ''
  const [one, other] = counts ? numbers.filter(({ isMoney }) => !isMoney) : money.length ? money : numbers
  return other ? '' : (one?.number ?? '')
}

/**
 * Tells whether a text only explains the number before it. Voice keyboards send "1250元（2桶）" in pieces, and
 * the second piece must not replace the number.
 */
const isAddition = (text: string, counts?: boolean) =>
  /^[(,.]/.test(text) || (!counts && !/[¥￥元]/.test(text) && /\d\s*\p{L}/u.test(text))

/** Tells whether a text continues the number before it, as "块5" does after "12", or "加200" and "x4". */
const isContinuation = (text: string) =>
  /^(?:[元块]|(?:再?[加减乘除][上去以]?|[到至或和x×*+/~-])\s*[¥￥]?\d)/i.test(text)

/** Tells whether a text is a number, or can become one when the user types on. */
function canBeNumber(text: string, { decimals = 2, signed, maxlength = Infinity }: NumberForm = {}) {
  const [, sign, fraction = ''] = /^(-?)\d*(?:\.(\d*))?$/.exec(text) ?? []
  if (sign === undefined || (sign && !signed)) return false
  return fraction.length <= decimals && text.length <= Number(maxlength)
}

/** Cuts off the decimals that are too many, without rounding. */
function cutDecimals(text: string, decimals = 2) {
  const [whole = '', fraction] = text.split('.')
  return fraction && decimals ? `${whole}.${fraction.slice(0, decimals)}` : whole
}

const withoutZeros = (text: string) => text.replace(/^(-?)0+(?=\d)/, '$1')

/** Returns what a number field shows for a text that replaces its whole content. */
export const numberFromText = (text: string, form?: NumberForm) =>
  canBeNumber(text, form)
    ? text
    : (numberFieldAfterInput({ before: '', after: '' }, text, form)?.before ?? '')

/** Removes leading zeros and a point at the end. Call this when the user has left the field. */
export const tidyNumber = (number: string) => withoutZeros(number).replace(/(\d)\.$/, '$1')

/**
 * Returns the new content of a number field after the user has entered a text, or `undefined` if the text
 * doesn't fit. A single character must fit into the number. A longer text can also contain a number that
 * replaces the old one.
 */
export function numberFieldAfterInput(
  { before, after }: FieldText,
  entered: string,
  form: NumberForm = {},
): FieldText | undefined {
  const text = plain(entered)
  const part = /^-?[\d ]*\.?\d*$/.test(text) ? text.replace(/ /g, '') : text
  const joined = before + part + after
  if (canBeNumber(joined, form))
    return after ? { before: before + part, after } : { before: withoutZeros(joined), after }
  if (entered.length < 2) return undefined
  const isWhole = canBeNumber(joined, { ...form, decimals: Infinity })
  const goesOn = before !== '' && isContinuation(text)
  if (!isWhole && !goesOn && before + after && isAddition(text, form.counts)) return undefined
  const number = isWhole ? joined : numberIn(goesOn ? joined : text, form.counts)
  const fitting = cutDecimals(form.signed ? number : number.replace('-', ''), form.decimals)
  return fitting && canBeNumber(fitting, form) ? { before: fitting, after: '' } : undefined
}
