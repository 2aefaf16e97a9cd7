/** Something that is known, as `FactList.vue` shows it. */
export interface Fact<Link extends string = never> {
  label: string
  value: string
  /** By it the user tells the record from others: it is read first. */
  leads?: boolean
  /** A second one that is short, too: both stand in one line. */
  beside?: {
    label: string
    value: string
    /** What there is to decide is about this. */
    decides?: boolean
  }
  /** Stands behind the value, at the edge. */
  badge?: string
  /** The badge must not be overlooked. */
  warns?: boolean
  /** Dialled at a tap, unless it is hidden in part. */
  phone?: string
  /** What is shown of the phone that a tap dials. */
  shownPhone?: string
  /** The phone is dialled as it stands, whatever is hidden of it. */
  isAlwaysDialled?: boolean
  /** What a tap opens. */
  link?: Link
  /** The link is none of this user's concern, and doesn't stand out. */
  isQuiet?: boolean
  /** It can be copied. */
  copy?: boolean
  /** It must not be overlooked; blue, when it is money that goes the other way than usual there. */
  marked?: boolean | 'contrary'
}

/** One that may not be known. */
export const fact = (label: string, value?: string | number, none = '--') => ({
  label,
  value: `${value || none}`,
})

/** Whether a value only says that there is none. */
export const isNone = (value: string) => /^(-{1,2}|无|无备注)$/.test(value)

export const facts = <Link extends string = never>(list: (Fact<Link> | false | undefined | '' | 0)[]) =>
  list.filter(fact => typeof fact === 'object')
