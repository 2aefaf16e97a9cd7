import { companies, type CompanyCode } from '../user/codes'
import {
  isCodeOfCompany,
  isAtStore,
  isFranchiseStaff,
  isInChengdu,
  isInZhengzhou,
  userBelongsTo,
  isHomeDecorationUser,
  isWestvaleUser,
  userHas,
} from '../user/company'
import { settings } from '../app/settings'
import { currentUser } from '../user'

// Orders of art paint: who serves, brings and pays them, and what they cost.

/** Some replies contain only the name of the branch. */
export function zhengzhouCodeByName(name?: string): CompanyCode | undefined {
  if (name === '郑州分公司') return companies.zhengzhou
  return name === '郑州家装事业部' ? companies.zhengzhouDecoration : undefined
}

// The showroom of Zhengzhou, which serves the customers of other stores

export const showroomId = 13643
export const isShowroomUser = () => isAtStore(showroomId)
export const isShowroomOrder = (storeId?: number | string) => Number(storeId) === showroomId

/**
 * Tells whether the sellers of the showroom serve the orders of a company. They are also designers, and several of them
 * can share an order.
 */
export const isServedByShowroom = (company?: string) =>
  isCodeOfCompany(company, 'zhengzhou', 'zhengzhouDecoration')
export const isUserServedByShowroom = () => isServedByShowroom(currentUser()?.number)

/**
 * Tells whether an order can name a seller of the showroom as the person who has brought the customer or closed the
 * deal.
 */
export const canDealSellerBeFromShowroom = () => userBelongsTo('zhengzhouDecoration')

// Westvale and Tarnwick

export const isChengduWestvale = (storeId?: number | string) => Number(storeId) === 11289
/** Tells whether the user's store sets the deposit of intent orders itself. */
export const hasOwnIntentDeposit = () => isChengduWestvale(currentUser()?.storeId)

export const isWestvaleUserInChengdu = () => isWestvaleUser() && isInChengdu()

export const isTarnwickUser = () => userBelongsTo('tarnwick')
export const sellsOnlyToLargeFirms = () => isTarnwickUser() && userHas('postType', 'SALES_POST_HOME')

// People

export const needsArtOrderServiceManager = () => isWestvaleUserInChengdu() || userBelongsTo('zhengzhou')

/** Tells whether an order names the person who recommended the customer. */
export const asksForArtOrderReferrer = () => userBelongsTo('ashcombe')

// Prices

/**
 * Tells whether goods show their level. With a company and a city, this is the answer for an order, otherwise for the
 * signed-in user.
 */
export const showsGoodsLevels = (company?: string, cityName = '') =>
  company
    ? hasLevels(company) && /成都|郑州/.test(cityName)
    : hasLevels(currentUser()?.number) && (isInChengdu() || isInZhengzhou())

const hasLevels = (company?: string) =>
  isCodeOfCompany(
    company,
    'ashcombe',
    'eastmere',
    'sichuanHall',
    'chengduDecoration',
    'zhengzhou',
    'zhengzhouDecoration',
  )

/** Returns the surcharges of the user's branch, by their codes, where they differ from the usual ones. */
export function branchSurchargePriceOverrides(): Partial<Record<string, number>> {
  if (isWestvaleUser()) return { COLOR_SEPARATION: 100 }
  if (userBelongsTo('shaanxi', 'zhengzhou')) return { REPAIR_FEE: 300, LONG_RANGE: 1 }
  return hasBranchSurchargeRules() ? { REPAIR_FEE: 300 } : {}
}

export const hasBranchSurchargeRules = () =>
  userBelongsTo('shaanxi', 'zhengzhou', 'chongqing', 'ashcombe', 'eastmere', 'sichuanHall')

// Payment

/**
 * Returns who pays the art-paint orders of a franchise store. `isOpenAuth`: sellers can leave payments to other people.
 * `isBossPay`: the store's boss can be one of these people. `isBoss`: the user is the boss.
 */
export function franchiseArtPayerRules() {
  const isFranchise = isFranchiseStaff()
  const isBossPay = isFranchise && userBelongsTo('eastmere', 'zhengzhou', 'sichuanHall')
  return {
    isOpenAuth: isBossPay || (isFranchise && userBelongsTo('guizhou', 'shaanxi')),
    isBossPay,
    isBoss: isFranchise && userHas('sellerType', 'SUPERVISOR'),
  }
}

/** Tells whether payments of art-paint orders can be left to the finance department. */
export const canLeaveArtPaymentsToFinance = () =>
  userBelongsTo('ashcombe', 'zhengzhou', 'shaanxi', 'guizhou', 'chongqing') ||
  isWestvaleUser() ||
  isHomeDecorationUser() ||
  franchiseArtPayerRules().isOpenAuth

/**
 * Tells whether dispatchers may change the effects in the orders of a store, and their prices. Only one store allows
 * this.
 */
export const mayDispatchersChangeEffects = (storeName?: string) => storeName === settings.priceEditStoreName

/** Tells whether the user is a dispatcher who may pay an order like the person who created it. */
export const mayPayAsDispatcher = () => userHas('positionType', 'JFZX_DDY') && userBelongsTo('zhengzhou')

/** Tells whether the credit of a decoration company can pay an art-paint order of a customer of this type. */
export const mayFirmCreditPayArtOrder = (customerType?: string) =>
  userBelongsTo('zhengzhou') && (customerType === 'COMPANY-DZ' || customerType === 'DZ')
