import type { AccountInfo, BudgetInfo, Claim, Filing } from '../records'
import type { CompanyBranch, CompanyRegion } from '../requests'
import type { LineProblem } from '../subjects'

/** What the user enters for both a filing and a claim. Each form adds its own fields. */
export interface ExpenseEntry {
  company?: CompanyBranch
  region?: CompanyRegion
  name: string
  content: string
  pictures: string[]
}

/** Without a record, the fields are empty. */
export function commonEntryFields(record?: Filing | Claim): ExpenseEntry {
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

/**
 * Returns the entry with ids in place of budgets and accounts. The money left in a budget changes without the user, so
 * it must not count as an entry.
 */
export const comparableEntry = <Line extends AnyLine>(entry: ExpenseEntry & { lines: Line[] }) => ({
  ...entry,
  lines: entry.lines.map(line => ({
    ...line,
    budget: line.budget?.firSubId,
    account: line.account?.secSubId,
    accounts: undefined,
  })),
})

/** Returns the branch and the region for a save request, without the other fields that the server sends with them. */
export const placeRequestFields = ({ company, region }: ExpenseEntry): CompanyBranch & CompanyRegion => ({
  structureCode: company!.structureCode,
  structureName: company!.structureName,
  regionId: region!.regionId,
  regionName: region!.regionName,
})

let lastKey = 0
export const nextLineKey = () => ++lastKey

/** Splits a line of a saved record into its budget and its account. */
export const splitBudgetAndAccount = (subject: BudgetInfo & AccountInfo) => ({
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

/** What the user must correct before the form can be saved. */
export interface FormProblem extends Omit<LineProblem, 'line'> {
  /** The field to go to: its name, or the `data-field` of an element. */
  field?: string
}

export const firstMissingEntryProblem = (
  required: [value: unknown, text: string, field?: string][],
): FormProblem | undefined => {
  const [, text, field] = required.find(([value]) => !value) ?? []
  return text ? { text, field } : undefined
}

/** Returns the checks for the branch and the region. All other choices depend on these two. */
export const placeChecks = ({ company, region }: Pick<ExpenseEntry, 'company' | 'region'>) =>
  [
    [company, '请选择分公司！', 'company'],
    [region, '请选择区域！', 'region'],
  ] satisfies Parameters<typeof firstMissingEntryProblem>[0]

/** Converts a problem with a line into one that names the field to go to: the wrong amount, or the lines as a whole. */
export const formProblemOfLine = <Line>(
  { line, ...problem }: LineProblem<Line>,
  fieldOf: (line: Line) => string,
): FormProblem => ({
  ...problem,
  field: line ? fieldOf(line) : 'lines',
})
