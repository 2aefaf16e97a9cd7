/*
 * Puts made-up users into the store and checks what the rules then answer. The rules take no user
 * as an argument but read the one who is signed in, so each case must call `signIn` before it
 * asks. The stored user stays until the next `signIn` writes over it. The last test signs nobody
 * in and works on the open questions of the dialogs instead.
 */
import { expect, test } from 'vitest'
import { dismissDialog, questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import * as rules from './rules'
import type { User } from './user'

/**
 * Builds the whole record anew, so a case must name each field its rule depends on. Even `{}`
 * gives a signed-in user, with id 7.
 */
function signIn(user: Partial<User>) {
  store.setJson('userInfo', { userId: 7, ...user })
  // `??` keeps a type of 0, which `||` would replace with '6'. A missing or undefined type does
  // become '6'.
  store.setJson('$identityType', { identityType: user.type ?? '6' })
}

/**
 * Collects the names of exports that can be called without arguments and return a boolean. The
 * others, such as `payChoices` with its object, map to `never` and drop out of the union.
 */
type Rule = {
  [Name in keyof typeof rules]: (typeof rules)[Name] extends () => boolean ? Name : never
}[keyof typeof rules]

const ashcombe = { type: 0, number: 'ASC001', storeType: 'ZY' } as const

test.each<[Rule, Partial<User>, boolean]>([
  ['isSupportStoreDelivery', { ...ashcombe, storeId: 510 }, true],
  ['isSupportStoreDelivery', { ...ashcombe, storeId: 69 }, false],
  ['isSupportStoreDelivery', { ...ashcombe, type: 2, storeId: 297 }, false],
  ['isSupportStoreWithChangePrice', { ...ashcombe, storeId: 69 }, true],
  ['isSupportStoreWithChangePrice', { ...ashcombe, storeId: 510 }, false],
  ['isSupportStoreWithChangePrice', { type: '4', number: 'NWC001' }, true],
  ['isSupportStoreWithNotOilChangePrice', { ...ashcombe, storeId: 13869 }, true],
  ['isSupportStoreWithNotOilChangePrice', { ...ashcombe, storeId: 14499 }, false],
  ['isCheckStoreGoodsInfo', { type: 4, storeType: 'JM', openKeepAccounts: true }, true],
  ['isCheckStoreGoodsInfo', { type: 4, storeType: 'JM', openKeepAccounts: true, number: 'PCC001' }, false],
  ['isCheckStoreGoodsInfo', { type: 4, storeType: 'JM' }, false],
  ['isVerifiWarrantCode', { type: 4, number: 'PCC001', storeId: 70 }, true],
  ['isVerifiWarrantCode', { type: 4, number: 'PCC001', storeId: 69 }, false],
  ['isVerifiWarrantCode', { type: 0, number: 'QDRC01', storeId: 14198 }, true],
  ['isVerifiWarrantCode', { type: 0, number: 'QDRC01', storeId: 69 }, false],
  ['isVerifiWarrantCode', { ...ashcombe, type: undefined }, false],
  ['isOpenFinancePayAuth', { number: 'PCC001', storeType: 'FX' }, true],
  ['isOpenFinancePayAuth', { number: 'PCC001', storeType: 'ZY' }, false],
  ['isNeedSelctedServiceSeller', { number: 'WVSYB001', cityId: 1 }, true],
  ['isNeedSelctedServiceSeller', { number: 'WVSYB001', cityId: 2 }, false],
  ['isGetUseMoneyStatusWithCity', { type: 0, storeId: 71 }, false],
  ['isGetUseMoneyStatusWithCity', { type: 4, storeId: 71 }, true],
  ['isGetUseMoneyStatusWithCity', { type: 4, number: 'GZC001', storeType: 'JM' }, false],
  ['isGetUseMoneyStatusWithCity', { type: 4, number: 'GZC001', storeType: 'ZY' }, true],
])('%s for %j: %s', (rule, user, answer) => {
  signIn(user)
  expect(rules[rule]()).toBe(answer)
})

test('the boss of a franchise store pays only where the company lets him', () => {
  const boss = { storeType: 'JM', sellerType: 'SUPERVISOR' } as const
  signIn({ ...boss, number: 'GZC001' })
  expect(rules.isOpenBossPayAuth()).toEqual({ isOpenAuth: true, isBossPay: false, isBoss: true })
  signIn({ ...boss, number: 'ASC001' })
  expect(rules.isOpenBossPayAuth()).toEqual({ isOpenAuth: false, isBossPay: false, isBoss: true })
})

const everything = ['online', 'friend', 'creditFund', 'storeDeposit', 'sellerDeposit', 'customerDeposit']
/**
 * Advance receipts are kept apart because `payChoices` opens them only to sellers with store type
 * 'ZY'.
 */
const direct = [...everything, 'advanceReceipts']
const coupons = { coupons: true }

// The store id decides much here: 297 closes `online` and the deposits of store and seller for an
// order, but the same user keeps all seven ways on 'artPaint'. Store 69 loses nothing until the
// order buys coupons; then `onlyReceipts` switches off everything but `advanceReceipts`.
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
  const choices = Object.entries(rules.payChoices(sheet, options)).flatMap(([way, isOpen]) =>
    isOpen ? way : [],
  )
  expect(new Set(choices)).toEqual(new Set(open.filter(way => !closed.includes(way))))
})

test('closing the question about a missing choice submits nothing', async () => {
  // Not awaited yet, because the answer arrives only after `dismissDialog` below; waiting here
  // would hang the test.
  const answer = rules.checkAndAlertViewWithZZ('服务经理')
  expect(questions[0]).toMatchObject({
    text: '您还没有选择【服务经理】，是否继续提交？',
    yes: '去选择',
    no: '继续提交',
  })
  dismissDialog()
  // Closing must stay distinct from 'no', since that button means submitting without a choice.
  expect(await answer).toBe('dismissed')
})
