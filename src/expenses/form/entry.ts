import type { Company, Region } from '../requests'

/** What the user enters for a filing as for a claim; both forms add to it. */
export interface Entry {
  company?: Company
  region?: Region
  name: string
  content: string
  pictures: string[]
}

/** What he still has to see to before he can save. */
export interface Gap {
  text: string
  /** He has to close it, and not only to see it pass. */
  isAlert?: boolean
  /** Where: the name of a field, or what is marked with it as `data-field`. */
  field?: string
}

/** The first of several that has no value. */
export const findGap = (required: [value: unknown, text: string, field?: string][]): Gap | undefined => {
  const [, text, field] = required.find(([value]) => !value) ?? []
  return text ? { text, field } : undefined
}

/** What everything else depends on. */
export const placeGaps = ({ company, region }: Pick<Entry, 'company' | 'region'>) =>
  [
    [company, '请选择分公司！', 'company'],
    [region, '请选择区域！', 'region'],
  ] satisfies Parameters<typeof findGap>[0]
