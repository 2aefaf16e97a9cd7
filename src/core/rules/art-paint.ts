import { companies, type CompanyCode } from '../user/codes'
import {
  isAmong,
  isAtStore,
  isFranchiseStaff,
  isInChengdu,
  isInZhengzhou,
  isOf,
  isOfHomeDecoration,
  isOfWestvale,
  userHas,
} from '../user/company'
import { settings } from '../app/settings'
import { currentUser } from '../user'

// Orders of art paint: who serves, brings and pays them, and what they cost.

/** Some replies know a branch by its name alone. */
export function companyNamed(name?: string): CompanyCode | undefined {
  if (name === '郑州分公司') return companies.zhengzhou
  return name === '郑州家装事业部' ? companies.zhengzhouDecoration : undefined
}

// The showroom of Zhengzhou, which serves the customers of other stores

export const showroomId = 13643
export const isShowroom = () => isAtStore(showroomId)
export const isShowroomOrder = (storeId?: number | string) => Number(storeId) === showroomId

/** Whether its sellers serve the orders of a company: they are designers, too, and several can share an order. */
export const hasShowroom = (company?: string) => isAmong(company, 'zhengzhou', 'zhengzhouDecoration')
export const usesShowroom = () => hasShowroom(currentUser()?.number)

/** Whether they also bring the customers and close the deals. */
export const sellsThroughShowroom = () => isOf('zhengzhouDecoration')

// Westvale and Tarnwick

/** The Westvale store of Chengdu, by the store of an order. */
export const isChengduWestvale = (storeId?: number | string) => Number(storeId) === 11289
/** That store sets the deposit of an intent order itself. */
export const setsIntentDeposit = () => isChengduWestvale(currentUser()?.storeId)

export const isOfWestvaleInChengdu = () => isOfWestvale() && isInChengdu()

export const isTarnwick = () => isOf('tarnwick')
/** Whether the user sells to large decoration firms, and to nobody else. */
export const sellsToLargeFirms = () => isTarnwick() && userHas('postType', 'SALES_POST_HOME')

// People

/** Whether an order names a service manager. */
export const needsServiceManager = () => isOfWestvaleInChengdu() || isOf('zhengzhou')

/** Whether an order names who recommended the customer. */
export const asksForReferrer = () => isOf('ashcombe')

// Prices

/** Whether goods show their level: to the signed-in user, or in an order of this company and city. */
export const showsGoodsLevels = (company?: string, cityName = '') =>
  company
    ? sellsByLevel(company) && /成都|郑州/.test(cityName)
    : sellsByLevel(currentUser()?.number) && (isInChengdu() || isInZhengzhou())

const sellsByLevel = (company?: string) =>
  isAmong(
    company,
    'ashcombe',
    'eastmere',
    'sichuanHall',
    'chengduDecoration',
    'zhengzhou',
    'zhengzhouDecoration',
  )

/** What the user's branch takes for surcharges, by their codes, where it isn't the usual price. */
export function surchargePrices(): Partial<Record<string, number>> {
  if (isOfWestvale()) return { COLOR_SEPARATION: 100 }
  if (isOf('shaanxi', 'zhengzhou')) return { REPAIR_FEE: 300, LONG_RANGE: 1 }
  return hasSurchargeRules() ? { REPAIR_FEE: 300 } : {}
}

/** Whether the user's branch has rules of its own for them. */
export const hasSurchargeRules = () =>
  isOf('shaanxi', 'zhengzhou', 'chongqing', 'ashcombe', 'eastmere', 'sichuanHall')

// Payment

/** Whether the boss of a franchise store pays its art-paint orders. */
export function bossPayRights() {
  const isFranchise = isFranchiseStaff()
  const isBossPay = isFranchise && isOf('eastmere', 'zhengzhou', 'sichuanHall')
  return {
    isOpenAuth: isBossPay || (isFranchise && isOf('guizhou', 'shaanxi')),
    isBossPay,
    isBoss: isFranchise && userHas('sellerType', 'SUPERVISOR'),
  }
}

/** Whether payments of art-paint orders can be left to finance. */
export const canLeaveToFinance = () =>
  isOf('ashcombe', 'zhengzhou', 'shaanxi', 'guizhou', 'chongqing') ||
  isOfWestvale() ||
  isOfHomeDecoration() ||
  bossPayRights().isOpenAuth

/** Whether dispatchers change the effects of a store's orders, and their prices: one store leaves both to them. */
export const dispatchersChangeEffects = (storeName?: string) => storeName === settings.priceEditStoreName

/** Dispatchers who may pay as an order's creator does. */
export const isPayingDispatcher = () => userHas('positionType', 'JFZX_DDY') && isOf('zhengzhou')

export const paysFromFirmsCredit = (customerType?: string) =>
  isOf('zhengzhou') && (customerType === 'COMPANY-DZ' || customerType === 'DZ')
