/*
 * Signs in one made-up user after another and compares what the rules answer with fixed results.
 * Users carry raw company codes while the rules ask for names such as 'zhengzhou', so the cases
 * also cover the mapping between the two. The rules read the user from the store, which makes
 * `signIn` the first step of each check.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import * as rules from '.'
import type { User } from '../user'

function signIn(user: Partial<User>) {
  store.set('userInfo', { userId: 7, ...user })
  // The row with `type: undefined` ends up as '6' here. That user isn't store staff, so
  // `needsCouponRedemptionCode` answers no before it looks at the company.
  store.set('$identityType', { identityType: user.type ?? '6' })
}

/**
 * A function whose parameters are all optional, such as `showsGoodsLevels`, also fits `() =>
 * boolean`. A constant such as `hasAssessmentButton` doesn't, so a row can't name it.
 */
type Rule = {
  [Name in keyof typeof rules]: (typeof rules)[Name] extends () => boolean ? Name : never
}[keyof typeof rules]

const ashcombe = { type: 0, number: 'ASC001', storeType: 'ZY' } as const

// Rows on the same rule show which fields count. At store 71 the pre-deposit is suspended for type
// 0 but not for type 4, because that check asks for `is('seller')` and not for store staff in
// general.
test.each<[Rule, Partial<User>, boolean]>([
  ['offersStoreDelivery', { ...ashcombe, storeId: 510 }, true],
  ['offersStoreDelivery', { ...ashcombe, storeId: 69 }, false],
  ['offersStoreDelivery', { ...ashcombe, type: 2, storeId: 297 }, false],
  ['mayChangePaintPrice', { ...ashcombe, storeId: 69 }, true],
  ['mayChangePaintPrice', { ...ashcombe, storeId: 510 }, false],
  ['mayChangePaintPrice', { type: '4', number: 'NWC001' }, true],
  ['mayChangeNonPaintPrices', { ...ashcombe, storeId: 13869 }, true],
  ['mayChangeNonPaintPrices', { ...ashcombe, storeId: 14499 }, false],
  ['isStoreStockChecked', { type: 4, storeType: 'JM', openKeepAccounts: true }, true],
  ['isStoreStockChecked', { type: 4, storeType: 'JM', openKeepAccounts: true, number: 'PCC001' }, false],
  ['isStoreStockChecked', { type: 4, storeType: 'JM' }, false],
  ['needsCouponRedemptionCode', { type: 4, number: 'PCC001', storeId: 70 }, true],
  ['needsCouponRedemptionCode', { type: 4, number: 'PCC001', storeId: 69 }, false],
  ['needsCouponRedemptionCode', { type: 0, number: 'QDRC01', storeId: 14198 }, true],
  ['needsCouponRedemptionCode', { type: 0, number: 'QDRC01', storeId: 69 }, false],
  ['needsCouponRedemptionCode', { ...ashcombe, type: undefined }, false],
  ['canLeaveArtPaymentsToFinance', { number: 'PCC001', storeType: 'FX' }, true],
  ['canLeaveArtPaymentsToFinance', { number: 'PCC001', storeType: 'ZY' }, false],
  ['needsArtOrderServiceManager', { number: 'WVSYB001', cityId: 1 }, true],
  ['needsArtOrderServiceManager', { number: 'WVSYB001', cityId: 2 }, false],
  ['canPayFromStorePreDeposit', { type: 0, storeId: 71 }, false],
  ['canPayFromStorePreDeposit', { type: 4, storeId: 71 }, true],
  ['canPayFromStorePreDeposit', { type: 4, number: 'GZC001', storeType: 'JM' }, false],
  ['canPayFromStorePreDeposit', { type: 4, number: 'GZC001', storeType: 'ZY' }, true],
])('%s for %j: %s', (rule, user, answer) => {
  signIn(user)
  expect(rules[rule]()).toBe(answer)
})

// `isOpenAuth` covers more companies than `isBossPay`: GZC001 opens the first without the second,
// and ASC001 opens neither. `isBoss` ignores the company, so it stays true for both.
test('the boss of a franchise store pays only where the company lets him', () => {
  const boss = { storeType: 'JM', sellerType: 'SUPERVISOR' } as const
  signIn({ ...boss, number: 'GZC001' })
  expect(rules.franchiseArtPayerRules()).toEqual({ isOpenAuth: true, isBossPay: false, isBoss: true })
  signIn({ ...boss, number: 'ASC001' })
  expect(rules.franchiseArtPayerRules()).toEqual({ isOpenAuth: false, isBossPay: false, isBoss: true })
})

test.each([
  ['ZZC001', '郑州市', 2, true],
  ['ZZC001', '重庆市', 3, false],
  ['CQC001', '成都市', 1, false],
] as const)(
  'goods of %s in %s (%i) show their level, in an order and before: %s',
  (number, city, cityId, answer) => {
    // This user differs from the order on purpose. In the rows that expect false, a rule that
    // looked at the user instead of the arguments would answer true.
    signIn({ number: 'ASC001', cityId: 1 })
    expect(rules.showsGoodsLevels(number, city)).toBe(answer)
    // Without arguments the rule takes the company and city from the user, so the row's own user
    // must be signed in first.
    signIn({ number, cityId })
    expect(rules.showsGoodsLevels()).toBe(answer)
  },
)

// The overrides are chosen from the top down: ZZWV001 stops at the Westvale prices, ZZC001 at the
// pair with LONG_RANGE, and CQC001 reaches the last line for REPAIR_FEE alone. ZZWV001 also shows
// that a branch can have its own prices while `hasBranchSurchargeRules` is false.
test.each([
  ['ZZC001', { REPAIR_FEE: 300, LONG_RANGE: 1 }, true],
  ['CQC001', { REPAIR_FEE: 300 }, true],
  ['ZZWV001', { COLOR_SEPARATION: 100 }, false],
  ['NWC001', {}, false],
] as const)('%s has surcharges of its own, %j, and rules for them: %s', (number, prices, hasRules) => {
  signIn({ number })
  expect(rules.branchSurchargePriceOverrides()).toEqual(prices)
  expect(rules.hasBranchSurchargeRules()).toBe(hasRules)
})

const everything = ['online', 'friend', 'creditFund', 'storeDeposit', 'sellerDeposit', 'customerDeposit']
const direct = [...everything, 'advanceReceipts']
const coupons = { coupons: true }

// `open` minus `closed` is the expected result. For sample boards ('proofing'), seven ways less
// three leave `online`, `friend`, `customerDeposit` and `advanceReceipts`. A user without a
// company loses `friend`, which is granted by company.
test.each<[Partial<User>, rules.PaySheet, { coupons?: boolean }, open: string[], closed: string[]]>([
  [{}, 'order', {}, everything, ['friend']],
  [{ type: 0, storeId: 71 }, 'order', {}, everything, ['friend', 'storeDeposit']],
  [{ ...ashcombe, storeType: 'JM' }, 'order', {}, everything, []],
  [ashcombe, 'order', coupons, direct, []],
  [ashcombe, 'arrears', {}, direct, ['friend']],
  [ashcombe, 'proofing', {}, direct, ['creditFund', 'storeDeposit', 'sellerDeposit']],
  [{ ...ashcombe, storeId: 297 }, 'order', {}, direct, ['online', 'storeDeposit', 'sellerDeposit']],
  [{ ...ashcombe, storeId: 297 }, 'bill', {}, direct, ['storeDeposit', 'sellerDeposit']],
  [{ ...ashcombe, storeId: 297 }, 'artPaint', {}, direct, []],
  [{ ...ashcombe, storeId: 69 }, 'order', {}, direct, []],
  [{ ...ashcombe, storeId: 69 }, 'order', coupons, ['advanceReceipts'], []],
])('%j on the pay sheet "%s" %j: %j without %j', (user, sheet, options, open, closed) => {
  signIn(user)
  const choices = Object.entries(rules.allowedPayWays(sheet, options)).flatMap(([way, isOpen]) =>
    isOpen ? way : [],
  )
  // Compared as sets, because the order in which `allowedPayWays` lists its ways doesn't matter.
  expect(new Set(choices)).toEqual(new Set(open.filter(way => !closed.includes(way))))
})
