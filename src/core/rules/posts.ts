import { isAtStore, isFranchiseStaff, isOf, isOfOperations, userHas } from '../user/company'
import { is, isStoreStaff } from '../user'

// For whom the user works, and as what; what the home page asks of it stands in `company.ts`.

export const leadsFranchiseStore = () => isFranchiseStaff() && userHas('sellerType', 'SUPERVISOR', 'MANAGER')

/** Channel sales of Guizhou, who look at the orders of any store. */
export const isChannelSales = () => isOf('guizhou') && userHas('postType', 'SALES_POST_RETAIL')

export const isFinanceUser = () => userHas('positionType', 'CWJL', 'CWZG', 'KJ', 'KJZG', 'CN', 'SY')

/** Whether the user keeps a store's books in the app. */
export const keepsStoreBooks = () => isOfOperations() || (isStoreStaff() && userHas('openKeepAccounts', true))

/** A large decoration firm's project manager. */
export const isOfLargeFirm = () => is('projectManager') && userHas('fitCompayType', 'MONTHLY')

/** The partner firm Corvale, whose people order for its building projects. */
export const isOfCorvale = () => isAtStore(581)
