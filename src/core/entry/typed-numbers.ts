import { withPlainSigns } from '../texts/plain-signs'

// Numbers as people enter them: with a Chinese keyboard left in full-width mode, by voice, or pasted from a chat. What is
// entered is understood or refused, and never becomes another number.

export interface NumberForm {
  decimals?: number
  /** It can be below zero. */
  signed?: boolean
  /** Of goods or an area: what a text costs is another number. */
  counts?: boolean
  /** A longer one is refused. */
  maxlength?: number | string
}

/** The text of a field, on both sides of the caret. */
export interface Around {
  before: string
  after: string
}

const plain = (text: string) =>
  withPlainSigns(text)
    .replace(/。/g, '.')
    .replace(/[-−–—]+/g, '-')
    .trim()
    .replace(/^(\d*)点(\d*)$/, '$1.$2')

/** "12,345" or "12 345". Any other comma stands between two numbers. */
const grouped = /(^|[^\d.,])(\d{1,3}([,\s])\d{3}(?:\3\d{3})*)(?!\d|,\d)/g

/** "3元5", "3块5" and "3元5角2分" in decimals; "3元5桶" are two numbers. */
const withDecimals = (text: string) =>
  text
    .replace(/(\d)块钱?(?=\d\d?(?:[角毛分]|(?![\d.]|\s*\p{L})))/gu, '$1元')
    .replace(/(^|[^.\d])(\d+)元(\d\d?)(?![\d.]|\s*\p{L})/gu, '$1$2.$3元')
    .replace(
      /(^|[^.\d])(\d+)\s*元\s*(?:(\d)\s*[角毛])?\s*(?:(\d)\s*分)?/g,
      (all, start: string, yuan: string, tenth?: string, rest = '') =>
        tenth || rest ? `${start}${yuan}.${tenth ?? 0}${rest}元` : all,
    )

/** All ways to write a product, and a range, as one. */
const withOneSign = (text: string) =>
  text
    .replace(/(^|[^a-z])\s*[x×*]\s*(?=[¥￥\d])/gi, '$1×')
    .replace(/([\d元])\s*[到至~]\s*(?=[¥￥\d])/g, '$1~')

/** Digits with all that ties them to others, as in a day, a size, a range or the number of a colour. */
const figures = /(-?[¥￥]\s*)?([\w.,:/×+~-]*\d[\w.,:/×+~-]*)\s*([元角毛十百千万亿])?/g

/** An amount that is still to be counted with: "3桶×1250元", "1250元/桶×3", "1250元+300". */
const unfinished = /元(?:\/\p{L}+)?×|元[+~-]?[¥￥]?\d+(?![\d.]|\s*\p{L})|\d\p{L}{0,4}×(?:[¥￥]|[\d.]+\s*元)/u

/** A number alone, or with its unit. "1.2w" stands for 12,000, and "18L3" for two numbers. */
const measure = /^[,:/×+~]*(-?(?:\d+(?:\.\d+)?|\.\d+))(?![kw]$)(?:[a-z]+|[a-z]?m[23])?[.,:/~-]*$/i

/** The number that a text is about: of several the one at "¥" or "元", unless something is counted. */
function numberIn(text: string, counts?: boolean) {
  const joined = withOneSign(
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

/** Voice keyboards send "1250元（2桶）" in pieces: the later ones add to a number, and are none by themselves. */
const isAddition = (text: string, counts?: boolean) =>
  /^[(,.]/.test(text) || (!counts && !/[¥￥元]/.test(text) && /\d\s*\p{L}/u.test(text))

/** What goes on with the number before it, as "块5" after "12" does, or "加200" and "x4". */
const isContinuation = (text: string) =>
  /^(?:[元块]|(?:再?[加减乘除][上去以]?|[到至或和x×*+/~-])\s*[¥￥]?\d)/i.test(text)

/** A number, or what can still become one. */
function isBegun(text: string, { decimals = 2, signed, maxlength = Infinity }: NumberForm = {}) {
  const [, sign, fraction = ''] = /^(-?)\d*(?:\.(\d*))?$/.exec(text) ?? []
  if (sign === undefined || (sign && !signed)) return false
  return fraction.length <= decimals && text.length <= Number(maxlength)
}

/** Without the decimals that are too many. */
function cut(text: string, decimals = 2) {
  const [whole = '', fraction] = text.split('.')
  return fraction && decimals ? `${whole}.${fraction.slice(0, decimals)}` : whole
}

const withoutZeros = (text: string) => text.replace(/^(-?)0+(?=\d)/, '$1')

/** A whole text as a number field holds it. */
export const asNumber = (text: string, form?: NumberForm) =>
  isBegun(text, form) ? text : (enterNumber({ before: '', after: '' }, text, form)?.before ?? '')

/** Once the user has left the field. */
export const asFinished = (number: string) => withoutZeros(number).replace(/(\d)\.$/, '$1')

/**
 * What a number field holds once something has come in, or nothing if that can't be a number. A single sign is typed, and
 * fits in or not. More of them at once can also be a text about a number, which takes the place of the one before.
 */
export function enterNumber(
  { before, after }: Around,
  entered: string,
  form: NumberForm = {},
): Around | undefined {
  const text = plain(entered)
  const part = /^-?[\d ]*\.?\d*$/.test(text) ? text.replace(/ /g, '') : text
  const joined = before + part + after
  if (isBegun(joined, form))
    return after ? { before: before + part, after } : { before: withoutZeros(joined), after }
  if (entered.length < 2) return undefined
  const isWhole = isBegun(joined, { ...form, decimals: Infinity })
  const goesOn = before !== '' && isContinuation(text)
  if (!isWhole && !goesOn && before + after && isAddition(text, form.counts)) return undefined
  const number = isWhole ? joined : numberIn(goesOn ? joined : text, form.counts)
  const fitting = cut(form.signed ? number : number.replace('-', ''), form.decimals)
  return fitting && isBegun(fitting, form) ? { before: fitting, after: '' } : undefined
}
