/*
 * Checks which problem `findOrderProblem` reports first, and which sales numbers
 * `validSalesNumber` accepts. The cases of the first table change a valid home delivery just
 * enough to raise one problem, or to show that something missing is allowed. The second table asks
 * both functions about the same draft, because the number that is sent and the message that is
 * shown must agree.
 */
import { expect, test } from 'vitest'
import { makeDraft, type DraftChanges } from '../../../test/draft'
import type { User } from '@/core/user'
import { findOrderProblem, validSalesNumber } from './problems'

/**
 * Changes nothing about the user that `makeDraft` sets up.
 */
const member = {}
const seller = { type: 0, number: 'PCC001', storeId: 510, storeType: 'ZY' } as const
const franchise = { ...seller, storeId: 20011, storeType: 'JM' } as const
const largeFirms = { type: 2, fitCompayType: 'MONTHLY', storeId: 30002 } as const
/**
 * Differs from `largeFirms` only by its store. The case without a contract number needs
 * `hasCorvaleRules` to hold for this user.
 */
const corvale = { ...largeFirms, storeId: 581 } as const

const address = { person: '李业主', phone: '13800000006', contractNo: 'HT1' }
const validHomeDelivery = {
  way: 'HOUSE_DELIVERY',
  address,
  warehouse: { wareHouseNo: 1 },
  time: '07月26日(周二) 08:00-13:00',
}
/**
 * Takes away address and time but keeps the warehouse. With SELF_TAKE the warehouse doesn't help,
 * because that way needs a store, so the missing store is reported.
 */
const deliveryBy = (way: string) => ({ ...validHomeDelivery, way, address: undefined, time: '' })

// The last column is the message, "storeOwes", or undefined if the order can be placed. A debt of
// -1 blocks coupons: they have no way of delivery and don't count as collected goods. The same
// debt doesn't block SELF_TAKE.
test.each<[string, Partial<User>, DraftChanges, string | undefined]>([
  ['nothing', member, {}, undefined],
  ['a subsidy without its receipt', seller, { subsidy: '参加' }, '请勾选国补预收款充值金额！'],
  [
    'a subsidy without a proof of payment',
    seller,
    { subsidy: '参加', receipt: { advOrderNo: 'YS1' } },
    '会员参加了国补政策，请上传付款凭证！',
  ],
  ['a store in debt', franchise, { order: { storePreDeposit: -1 } }, 'storeOwes'],
  [
    'a store in debt whose customer collects the goods',
    franchise,
    { order: { storePreDeposit: -1 }, delivery: { ...deliveryBy('SELF_TAKE'), store: { storeId: 1 } } },
    undefined,
  ],
  [
    'a store in debt that buys coupons',
    franchise,
    { order: { storePreDeposit: -1 }, extras: { orderType: 'COUPON' }, delivery: deliveryBy('') },
    'storeOwes',
  ],
  ['freight that is being asked for', member, { delivery: { problem: '获取运费中...' } }, '获取运费中...'],
  ['no way of delivery', member, { delivery: { way: undefined } }, '请先选择配送方式哦！'],
  ['no address', member, { delivery: { address: undefined } }, '还未选择收货地址哦！'],
  ['no time', member, { delivery: { time: '' } }, '还未选择配送日期哦！'],
  [
    'no warehouse',
    member,
    { delivery: { warehouse: undefined } },
    '仓库信息没找到，请重新选择配送方式或仓库哦！',
  ],
  ['no store', member, { delivery: deliveryBy('SELF_TAKE') }, '您还未选择门店哦！'],
  [
    'goods collected at a warehouse, without an address',
    member,
    { delivery: deliveryBy('STOREHOUSE_SELF') },
    undefined,
  ],
  [
    'a recipient without a phone',
    member,
    { delivery: { ...deliveryBy('STOREHOUSE_LOGISTICS'), recipient: { name: '王师傅' } } },
    '请填写收货人电话！',
  ],
  [
    'a forwarder for a large firm, which chooses an address',
    largeFirms,
    { delivery: deliveryBy('STOREHOUSE_LOGISTICS') },
    '还未选择收货地址哦！',
  ],
  [
    'a project without a contract number',
    corvale,
    { delivery: { address: { ...address, contractNo: '' } } },
    '该地址没有合同号，请编辑地址（添加合同号）或更换地址或联系客服人员！',
  ],
  [
    'coupons, which are not delivered',
    member,
    { extras: { orderType: 'COUPON' }, delivery: deliveryBy('') },
    undefined,
  ],
  [
    'high-end coupons for nobody',
    { ...seller, storeId: 297 },
    { order: { isGaoduan: true }, extras: { orderType: 'COUPON' }, delivery: deliveryBy('') },
    '下单高端产品时，请选择收货地址哦！',
  ],
  [
    'high-end goods that a forwarder brings to whom the user writes down',
    { ...seller, storeId: 297 },
    {
      order: { isGaoduan: true },
      delivery: {
        ...deliveryBy('STOREHOUSE_LOGISTICS'),
        recipient: { name: '王师傅', phone: '1', address: '1' },
      },
    },
    undefined,
  ],
  [
    'high-end goods collected at a franchise store',
    { ...franchise, storeId: 13869 },
    {
      order: { isGaoduan: true, isSpecialSelfTake: true },
      delivery: { ...deliveryBy('SELF_TAKE'), store: { storeId: 1 } },
    },
    undefined,
  ],
  [
    'another fee above 200 yuan',
    { ...seller, number: 'ASC001', storeId: 297 },
    { amounts: { otherFee: '200.01' } },
    '辅料/其他运费/调色费不能超过200元哦！',
  ],
])('what speaks against an order: %s', (_, user, settled, text) => {
  // An explicit undefined in a case overwrites the valid value, which is how a case removes the
  // address or the way.
  const delivery = { ...validHomeDelivery, ...settled.delivery }
  const problem = findOrderProblem(makeDraft(user, { ...settled, delivery }))
  // Compares only the text of a message, not its field or whether it is an alert.
  expect(typeof problem === 'object' ? problem.text : problem).toBe(text)
})

// City 12 demands a number, so a blank one is a problem there. In city 1 a blank one is fine, but
// "XS-2026" is refused, because only letters and digits count. Full-width signs are turned into
// plain ones first.
test.each([
  [12, 'XS2026 ', 'XS2026', undefined],
  [12, ' ', '', '请填写正确的纸质销货单号'],
  [1, 'XS-2026', '', '请填写正确的纸质销货单号'],
  [1, 'ＸＳ２０２６', 'XS2026', undefined],
  [1, ' ', '', undefined],
])('in city %i the sales note "%s" counts as "%s"', (cityId, salesNumber, counted, text) => {
  // Without `isShowNumber` every number would count as empty. The delivery must be valid, because
  // its problems are found before those of the sales number.
  const settled = { order: { isShowNumber: true }, salesNumber, delivery: validHomeDelivery }
  const draft = makeDraft({ ...member, cityId }, settled)
  expect(validSalesNumber(draft)).toBe(counted)
  expect(findOrderProblem(draft)).toEqual(text && { text, field: 'salesNumber' })
})
