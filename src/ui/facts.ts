/** A value with its label, as `FactList.vue` shows it. */
export interface Fact<Link extends string = never> {
  label: string
  value: string
  /** Shown in large bold type: the user recognises the record by this value. */
  leads?: boolean
  /** A second short fact in the same line. */
  beside?: {
    label: string
    value: string
    /** Highlights the value: the user has to decide about it. */
    decides?: boolean
  }
  /** A short text at the right edge, after the value. */
  badge?: string
  /** Shows the badge in red, as a warning. */
  warns?: boolean
  /** A phone number that a tap dials. If some digits are hidden, it is only shown. */
  phone?: string
  /** Shown in place of the phone number. */
  shownPhone?: string
  /** Lets a tap dial the phone number even if some of its digits are hidden. */
  isAlwaysDialled?: boolean
  /** What a tap on the value opens. */
  link?: Link
  /** Shows the link without an arrow, for users who rarely need it. */
  isQuiet?: boolean
  copy?: boolean
  /**
   * `true` shows the value in red. `contrary` shows it in blue, for money that flows the other way than usual, such as
   * a refund.
   */
  marked?: boolean | 'contrary'
}

/** Returns a fact. If the value is missing, empty or 0, the user reads `none`. */
export const fact = (label: string, value?: string | number, none = '--') => ({
  label,
  value: `${value || none}`,
})

/** Tells whether a text like "--" or "无" stands for a missing value. */
export const isPlaceholder = (value: string) => /^(-{1,2}|无|无备注)$/.test(value)

/** Returns the facts without the missing ones: `facts([isPaid && fact('已付', amount)])`. */
export const facts = <Link extends string = never>(list: (Fact<Link> | false | undefined | '' | 0)[]) =>
  list.filter(fact => typeof fact === 'object')
