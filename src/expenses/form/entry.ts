import type { AccountNames, BudgetNames, Claim, Filing } from '../records'
import type { Company, Region } from '../requests'
import type { Problem } from '../subjects'

/** What the user enters for a filing as for a claim; both forms add to it. */
export interface Entry {
  company?: Company
  region?: Region
  name: string
  content: string
  pictures: string[]
}

/** As it stands in a record; empty for a new one. */
export function enteredIn(record?: Filing | Claim): Entry {
  const { structureCode, structureName = '', regionId, regionName = '' } = record ?? {}
  return {
    company: structureCode ? { structureCode, structureName } : undefined,
    region: regionId ? { regionId, regionName } : undefined,
    name: record?.name ?? '',
    content: record?.content ?? '',
    pictures: record?.pictures ?? [],
  }
}

interface AnyLine {
  budget?: { firSubId: number }
  account?: { secSubId: number }
  accounts?: unknown
}

/** All that the user has entered. What is left of budgets and accounts changes without him. */
export const withoutFigures = <Line extends AnyLine>(entry: Entry & { lines: Line[] }) => ({
  ...entry,
  lines: entry.lines.map(line => ({
    ...line,
    budget: line.budget?.firSubId,
    account: line.account?.secSubId,
    accounts: undefined,
  })),
})

/** As a save names it: the records that were chosen from may hold more. */
export const savedPlace = ({ company, region }: Entry): Company & Region => ({
  structureCode: company!.structureCode,
  structureName: company!.structureName,
  regionId: region!.regionId,
  regionName: region!.regionName,
})

let lastKey = 0
/** Tells the lines of a form apart. */
export const newKey = () => ++lastKey

/** The budget and the account that a record names in one. */
export const chosenIn = (subject: BudgetNames & AccountNames) => ({
  budget: {
    firSubId: subject.firSubId,
    firSubjectNumber: subject.firSubjectNumber,
    firSubjectName: subject.firSubjectName,
    costType: subject.costType,
  },
  account: {
    secSubId: subject.secSubId,
    secSubjectNumber: subject.secSubjectNumber,
    secSubjectName: subject.secSubjectName,
    rebateType: subject.rebateType,
    subjectAttribute1: subject.subjectAttribute1,
  },
})

/** What he still has to see to before he can save. */
export interface Gap extends Omit<Problem, 'line'> {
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

/** Leads to the amount that is wrong, or to the lines. */
export const gapIn = <Line>({ line, ...problem }: Problem<Line>, fieldOf: (line: Line) => string): Gap => ({
  ...problem,
  field: line ? fieldOf(line) : 'lines',
})
