/*
 * Checks whom a step names as having a share in an order: the seller and designer rows on screen,
 * the designer rebate, and the ids among the order's fields. Both tables combine a user, extras
 * and entries into one step. The store matters as much as the entries, so the same retail customer
 * gives different rows in different stores.
 */
import { expect, test } from 'vitest'
import { makePaymentStep } from '../../../test/art-step'
import type { ServedCustomer } from '@/core/user/staff'
import type { User } from '@/core/user'
import { designerRow, hasDesignerRebate, designerAndSellerFields, sellerRow } from './people'
import type { PaymentStep, StepExtras } from './step'

const customer: ServedCustomer = { cusId: 7, cusName: '王女士', cusPhone: '138', customerType: 'MEMBER' }
/**
 * The customerType stays MEMBER, but the added memberType makes these cases count as retail.
 */
const retail = { customer: { ...customer, memberType: 'RETAIL' } }
const deposit: StepExtras = { orderType: 'DEPOSIT_ORDER' }
const later: StepExtras = { orderType: 'TAIL_ORDER', cusDic: { customerId: 7, customerType: 'RETAIL' } }
/**
 * For the same user, an intent order with orderInfo has both rows, and one without it has neither.
 */
const update: StepExtras = { orderType: 'INTENT_ORDER', orderInfo: { cusType: 'LS' } }
const designer = { designerId: 3, designerName: '张设计', designerPhone: '139' }
const ordered = { settlement: { designerName: '张设计', designerPhone: '139' } }

const westvale = { number: 'ZZWV001', cityId: 1, isMemberRebate: true } as const
const zhengzhou = { number: 'ZZC001' } as const
const showroom = { ...zhengzhou, storeId: 13643 }

// The expected values are the seller row's title, the designer row's text and the rebate flag. An
// empty text means that the row exists but names nobody, while undefined means no row or no text.
test.each<[string, Partial<User>, StepExtras, Partial<PaymentStep>, (string | boolean | undefined)[]]>([
  ['a retail customer', { number: 'ASC001' }, deposit, retail, [undefined, '', false]],
  ['a member, who has brought himself', westvale, deposit, { customer }, ['服务经理', undefined, false]],
  ['Westvale pays designers back', westvale, deposit, retail, ['服务经理', '', true]],
  ['not all do', { ...westvale, isMemberRebate: false }, deposit, retail, ['服务经理', undefined, false]],
  ['an intent order', westvale, { orderType: 'INTENT_ORDER' }, retail, [undefined, undefined, false]],
  ['its effects', westvale, update, {}, ['服务经理', '', true]],
  [
    'effects that a designer has chosen',
    { sellerType: 'DESIGNER' },
    update,
    {},
    [undefined, undefined, false],
  ],
  ['an order that names its designer', westvale, later, ordered, [undefined, '张设计 139', true]],
  ['an order without one', westvale, later, {}, [undefined, undefined, false]],
  ['Zhengzhou', zhengzhou, deposit, retail, ['服务经理/方案设计师', '', false]],
  [
    'its home-decoration unit',
    { number: 'ZZJZC001' },
    deposit,
    retail,
    ['服务经理/方案设计师', undefined, false],
  ],
])('who has a share in an order: %s', (_, user, extras, entries, shown) => {
  const step = makePaymentStep(user, extras, entries)
  expect([sellerRow(step)?.title, designerRow(step)?.text, hasDesignerRebate(step)]).toEqual(shown)
})

/**
 * Several sellers share one text per field, with a comma after each, and the ids reach the order
 * in that form: '1,2,'.
 */
const seller = { assistEmpId: '1,2,', assistEmpName: '甲,乙,', assistEmpPhone: '131,132,' }
const own = { assistEmpId: 5, assistEmpName: '丙', assistEmpPhone: '133' }

// A member's customer id 7 becomes the designer id, and the seller stays empty. The designer's
// seller 5 counts with the showroom's storeId, but the same designer without that storeId gives
// ''. A designer with an id but no name or phone is dropped whole, so both ids come out empty.
test.each<[string, Partial<User>, StepExtras, Partial<PaymentStep>, designer: unknown, seller: unknown]>([
  ['a member has brought himself', zhengzhou, deposit, { customer }, 7, ''],
  ['several sellers are one', zhengzhou, deposit, { ...retail, seller }, '', '1,2,'],
  [
    'whoever is asked at the end',
    { number: 'ZZJZC001', type: 4 },
    deposit,
    { ...retail, seller: own },
    '',
    5,
  ],
  ['a designer’s own seller counts', showroom, deposit, { designer: { ...designer, ...own } }, 3, 5],
  ['only in the showroom', zhengzhou, deposit, { designer: { ...designer, ...own } }, 3, ''],
  ['nobody is named in part', showroom, deposit, { designer: { designerId: 3, assistEmpId: 5 } }, '', ''],
  [
    'an intent order knows both',
    showroom,
    {
      ...update,
      orderInfo: { cusType: 'HY', customerId: 7, customerName: '王', customerPhone: '138', ...own },
    },
    {},
    7,
    5,
  ],
])('whom an order names: %s', (_, user, extras, entries, designerId, assistEmpId) => {
  expect(designerAndSellerFields(makePaymentStep(user, extras, entries))).toMatchObject({
    designerId,
    assistEmpId,
  })
})
