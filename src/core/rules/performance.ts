import { isCodeOfCompany, isAtStore } from '../user/company'

// Sales figures.

/** Whether the performance screen has a button that opens its assessment version. */
export const hasAssessmentButton: boolean = false

export interface CompanyChoice {
  /** Also leaves out the sales figures of Quendry's own stores. */
  withoutOwn?: boolean
}

export const hasSalesFigures = (company: number | string, { withoutOwn }: CompanyChoice = {}) =>
  !isCodeOfCompany(
    String(company),
    'ravelstone',
    'tarnwick',
    'formerQuendry',
    'sichuan',
    'solenne',
    'novalith',
  ) && !(withoutOwn && isCodeOfCompany(String(company), 'quendry'))

/** Tells whether the user's store sells Westvale. */
export const isAtWestvaleStore = () => isAtStore(11289, 12563)
