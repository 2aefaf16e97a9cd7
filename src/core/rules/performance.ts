import { isAmong, isAtStore } from '../user/company'

// Sales figures.

/** The performance screen's button to its assessment version. */
export const showsAssessment: boolean = false

export interface CompanyChoice {
  /** Quendry's own stores are left out, too. */
  withoutOwn?: boolean
}

/** Whether a company is one of those whose figures are looked at. */
export const hasFigures = (company: number | string, { withoutOwn }: CompanyChoice = {}) =>
  !isAmong(String(company), 'ravelstone', 'tarnwick', 'formerQuendry', 'sichuan', 'solenne', 'novalith') &&
  !(withoutOwn && isAmong(String(company), 'quendry'))

/** Whether the user's store sells Westvale. */
export const isWestvaleStore = () => isAtStore(11289, 12563)
