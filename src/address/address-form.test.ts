/*
 * Checks the pure functions behind the address form, without starting the app: the first mistake
 * that is reported, the fields taken from a pasted text, and the details after a place was chosen
 * on the map. Each table changes one thing in valid data, so a failing row points to one rule.
 */
import { expect, test } from 'vitest'
import {
  addressFormProblem,
  toAddressForm,
  fieldsFromPastedText,
  tidyAddressForm,
  mapPlaceWithHouseNumber,
  type AddressForm,
  type AddressFormKind,
} from './address-form'

/**
 * The values lie on the limits: the name has 8 characters once its space is gone, and the details
 * have 40.
 */
const good: Partial<AddressForm> = {
  deliveryName: '欧阳 晓明一二三四',
  deliveryPhone: '13800001001',
  deliveryProvince: '四川省',
  deliveryCity: '成都市',
  deliveryCounty: '武侯区',
  detailedAddress: '栋'.repeat(40),
}

// The order of the checks matters: in the older form the valid name of 8 characters already fails
// at the limit of 5, so the row on the compound needs a shorter name.
test.each<[change: Partial<AddressForm>, problem: string | undefined, kind?: AddressFormKind]>([
  [{}, undefined],
  [{ deliveryName: ' ' }, '收货人不能为空!'],
  [{ deliveryName: '九'.repeat(9) }, '收货人最多输入8个字'],
  [{}, '收货人最多输入5个汉字', { older: true }],
  [{ deliveryPhone: '02880001004' }, '请输入正确的手机号码 !'],
  [{ ownerName: '何女士' }, '请输入业主手机号码 !'],
  [{ ownerPhone: '13800001001' }, '请输入业主姓名 !'],
  [{ ownerName: '何女士', ownerPhone: '1380000' }, '请输入业主正确的手机号码 !'],
  [{}, '请先填写业主信息 !', { needsOwner: true }],
  [{ deliveryCounty: '' }, '所在省市区不能为空!'],
  [{ deliveryName: '陈' }, '所在小区不能为空!', { older: true }],
  [{ detailedAddress: ' 栋 单元 号' }, '还未填写详细地址!', { isNew: true }],
  [{ detailedAddress: '栋单元号' }, undefined],
  [{ detailedAddress: '  ' }, '详细地址不能为空!'],
  [{ detailedAddress: '栋'.repeat(41) }, '详细地址超过了40个字，请重新编辑 !'],
])('with %j the form says %s', (change, problem, kind = {}) => {
  expect(addressFormProblem(tidyAddressForm({ ...toAddressForm(good, kind), ...change }), kind)?.[0]).toBe(
    problem,
  )
})

const nothing = { name: '', phone: '', province: '', city: '', county: '', street: '', detail: '' }
const before = {
  deliveryProvince: '河南省',
  deliveryCity: '郑州市',
  deliveryCounty: '金水区',
  deliveryStreet: '商务街道',
  detailedAddress: '商务家园1栋',
}

// A phone number alone leaves the place untouched. A county alone empties province, city, street
// and details, and new details alone keep the region but drop the street.
test.each([
  [{ phone: '13800001001' }, ['河南省', '郑州市', '金水区', '商务街道', '商务家园1栋']],
  [{ county: '武侯区' }, ['', '', '武侯区', '', '']],
  [{ detail: '天府花园3栋' }, ['河南省', '郑州市', '金水区', '', '天府花园3栋']],
])('a text that holds only %j never mixes two places', (found, address) => {
  const form = { ...before, ...fieldsFromPastedText({ ...nothing, ...found }) }
  expect(Object.keys(before).map(name => form[name as keyof typeof form])).toEqual(address)
})

// A typed text is kept only if it begins like a house number or with the place itself. In
// 二环路东三段14号 the 二 could begin a number, but 环 can't follow it, so the place replaces the text.
// Behind E2 a hyphen keeps 1305 from reading as E21305.
test.each([
  ['3栋2单元501', '天府花园3栋2单元501'],
  ['A座 1201', '天府花园A座1201'],
  ['1-2-501', '天府花园1-2-501'],
  ['天府花园3栋', '天府花园3栋'],
  ['益州名邸8栋1201', '天府花园'],
  ['二环路东三段14号', '天府花园'],
  ['', '天府花园'],
  ['1305', '环球中心E2-1305', '环球中心E2'],
])('with %s typed before, a place found on the map gives %s', (typed, detail, place = '天府花园') =>
  expect(mapPlaceWithHouseNumber(typed, place)).toBe(detail),
)
