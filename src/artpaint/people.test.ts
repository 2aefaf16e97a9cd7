/*
 * Checks how the people, address and remark of an order are worded, and what is hidden from the
 * signed-in user. `signIn` puts that user into the shared store, so it has to run before a text
 * that depends on the user is built. The cases about people lay their own fields over a base
 * order, which passes through `orderParties` and then `peopleFacts`.
 */
import { expect, test } from 'vitest'
import type { User } from '@/core/user'
import { store } from '@/platform/store'
import type { ArtPaintOrder, OrderOpener } from './order'
import { orderParties, peopleFacts, maskOrder, remarkText, siteAddressLine } from './people'

/**
 * The three sellers have different names, so a result shows whether `empName`, `sellerName` or
 * `gempName` was read.
 */
const order: ArtPaintOrder = {
  fwOrderNo: 'FW1',
  status: 'DISTRIBUTION',
  creatorId: 100,
  storeName: '高新店',
  empName: '林晓',
  sellerName: '周服务',
  gstoreName: '锦江店',
  gempName: '陈归属',
}
const firm = { zsStoreName: '晨光装饰', zsEmpName: '郑经理' }

function signIn(user: Partial<User>) {
  store.set('userInfo', user)
  store.set('$userId', String(user.userId ?? 1))
}

/** Returns the labels and names of the people, with their phone numbers. */
const peopleText = (one: Partial<ArtPaintOrder>) =>
  peopleFacts(orderParties({ ...order, ...one }))
    .map(({ label, value, phone = '' }) => `${label} ${value}${phone}`)
    .join('，')

// For the showroom the stores change places: the customer's own store comes first, and the service
// manager is `sellerName`, not `empName`. For `DZ` the stores are left out and only their managers
// stay.
test.each<[string, Partial<ArtPaintOrder>, string]>([
  ['of any store', {}, '门店名称 高新店，客户经理 林晓，归属门店 锦江店，归属经理 陈归属'],
  [
    'of Zhengzhou',
    { structureCode: 'ZZC001' },
    '门店名称 高新店，客户经理 林晓，服务门店 锦江店，服务经理/方案设计师 陈归属',
  ],
  ['of Westvale', { storeId: '11289' }, '门店名称 高新店，客户经理 林晓，服务经理 陈归属'],
  [
    'of the showroom',
    { storeId: 13643 },
    '门店名称 锦江店，客户经理 陈归属，服务门店 高新店，服务经理 周服务',
  ],
  [
    'of a large firm',
    { cusType: 'DZ', ...firm },
    '客户经理 林晓，归属经理 陈归属，装饰公司 晨光装饰，项目经理 郑经理',
  ],
])('an order %s names who serves the customer', (_, one, expected) => {
  signIn({ storeId: 299 })
  expect(peopleText(one)).toBe(expected)
})

test("the showroom's own staff read its orders like those of any store", () => {
  signIn({ storeId: 13643 })
  expect(peopleText({ storeId: 13643 })).toContain('门店名称 高新店，客户经理 林晓')
})

test('retail customers have a designer beside them; who recommended them needs a phone', () => {
  signIn({})
  const one = {
    empName: '',
    storeName: '',
    gempName: '',
    gstoreName: '',
    customerName: '王女士',
    designerName: '张设计',
  }
  // 赵 has no `referrerPhone`, so the result leaves him out.
  const people = { recommender: '李', recommenderPhone: '139', referrer: '赵' }
  expect(peopleText({ ...one, ...people, cusType: 'LS' })).toBe(
    '会员姓名 王女士，设计师 张设计，推荐人 李139',
  )
  expect(peopleText({ ...one, cusType: 'HY' })).toBe('设计师 王女士')
})

test('whoever pays for others learns in part who the people are', () => {
  const one = { ...order, ownerName: '王女士', ownerPhone: '13800004001', contactPhone: '8800123' }
  const pays: OrderOpener = { configArtInfo: { unpaidinfo: true } }
  const seenBy = (userId: number, opener: OrderOpener) => {
    signIn({ userId, number: 'ASC001' })
    const { ownerName, ownerPhone, contactPhone } = maskOrder(one, opener)
    return [ownerName, ownerPhone, contactPhone]
  }
  expect(seenBy(7, pays)).toEqual(['**士', '138****4001', '8800123'])
  expect(seenBy(100, pays)).toEqual(['王女士', '13800004001', '8800123'])
  // Without `unpaidinfo` nothing is masked, even for user 7, who did not create the order.
  expect(seenBy(7, {})).toEqual(['王女士', '13800004001', '8800123'])
})

test('an address names city and compound once; remarks are free of what an old version left there', () => {
  const site = { deliveryProvince: '重庆市', deliveryCity: '重庆市', residenceName: '东湖花园' }
  expect(siteAddressLine({ ...order, ...site, detailedAddress: '东湖花园6栋' })).toBe('重庆市东湖花园6栋')
  expect(siteAddressLine({ ...order, ...site, detailedAddress: '6栋' })).toBe('重庆市东湖花园6栋')
  expect(siteAddressLine({ ...site, deliveryStreet: '城区' })).toBe('重庆市东湖花园')
  // The second remark is empty, and an empty remark reads 无.
  expect([{ remark: '先电话undefined' }, { remark: '' }].map(remarkText)).toEqual(['先电话', '无'])
})
