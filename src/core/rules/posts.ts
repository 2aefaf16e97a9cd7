import { isAtStore, isFranchiseStaff, userBelongsTo, isOperationsStaff, userHas } from '../user/company'
import { is, isStoreStaff } from '../user'

// Rules about the company and post of the user. Those that the home page needs are in `company.ts`.

export const leadsFranchiseStore = () => isFranchiseStaff() && userHas('sellerType', 'SUPERVISOR', 'MANAGER')

/** Tells whether the user works in channel sales of Guizhou. These users see the orders of all stores. */
export const isChannelSalesStaff = () => userBelongsTo('guizhou') && userHas('postType', 'SALES_POST_RETAIL')

export const isFinanceUser = () => userHas('positionType', 'CWJL', 'CWZG', 'KJ', 'KJZG', 'CN', 'SY')

export const keepsStoreBooks = () =>
  isOperationsStaff() || (isStoreStaff() && userHas('openKeepAccounts', true))

export const isLargeFirmManager = () => is('projectManager') && userHas('fitCompayType', 'MONTHLY')

/** Tells whether the user works for the partner company Corvale, which orders for its building projects. */
export const isCorvaleUser = () => isAtStore(581)
