/*
 * Checks which ways of delivery a user is offered, and when collecting goods needs a site address.
 * Each case first writes the user into the store through `signIn`, because the tested functions
 * get the user from there and not as an argument.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import { isPickupNeedingSiteAddress, deliveryWaysForOrder, type DeliveryWay } from './ways'

function signIn(identityType: number, record: object = {}) {
  store.set('$identityType', { identityType })
  // `record` is spread last, so a case can replace the default number, as `ashcombe` does.
  store.set('userInfo', { type: identityType, number: 'PCC001', ...record })
}

const home = ['HOUSE_DELIVERY', 'SELF_TAKE', 'STOREHOUSE_SELF', 'STOREHOUSE_LOGISTICS', 'DELIVERY_STORE']
const ashcombe = { number: 'ASC001', storeId: 510 }

// Offers follow the order of `deliveryWays`, not of the allowed list: DELIVERY_STORE is last in
// `home` but comes second. Without a list, only SELF_TAKE is allowed, and STORE_DELIVERY is added
// by its own rule.
test.each<[string, Parameters<typeof signIn>, string[] | undefined, DeliveryWay[]]>([
  [
    'the manager of a store has goods sent there',
    [0],
    home,
    ['HOUSE_DELIVERY', 'DELIVERY_STORE', 'SELF_TAKE', 'STOREHOUSE_SELF', 'STOREHOUSE_LOGISTICS'],
  ],
  ['its head does not', [4], ['DELIVERY_STORE', 'SELF_TAKE'], ['SELF_TAKE']],
  ['some stores deliver themselves', [4, ashcombe], undefined, ['SELF_TAKE', 'STORE_DELIVERY']],
  [
    'large firms collect at no store',
    [2, { fitCompayType: 'MONTHLY' }],
    ['SELF_TAKE', 'STOREHOUSE_SELF'],
    ['STOREHOUSE_SELF'],
  ],
  ['an unknown way is none', [6], ['BY_DRONE'], []],
])('%s', (_, user, allowed, offered) => {
  signIn(...user)
  expect(deliveryWaysForOrder(allowed)).toEqual(offered)
})

test('what a store only notes in its books was collected there', () => {
  signIn(4, ashcombe)
  // Any stored value counts, since the code only compares with undefined.
  store.set('jmsKeepAccounts', '1')
  expect(deliveryWaysForOrder(home)).toEqual(['SELF_TAKE'])
})

const largeFirm = { fitCompayType: 'MONTHLY', cityId: 1 }

// The last three rows each change one thing in the fourth: the way, the city or the number.
test.each<[Parameters<typeof signIn>, DeliveryWay, string, boolean]>([
  [[0, { ...ashcombe, storeId: '298' }], 'SELF_TAKE', 'COMPANY', true],
  [[0, { ...ashcombe, storeId: 298 }], 'STOREHOUSE_SELF', 'MEMBER', false],
  [[0, ashcombe], 'SELF_TAKE', 'COMPANY', false],
  [[2, largeFirm], 'STOREHOUSE_SELF', '', true],
  [[2, largeFirm], 'SELF_TAKE', '', false],
  [[2, { ...largeFirm, cityId: 2 }], 'STOREHOUSE_SELF', '', false],
  [[2, { ...largeFirm, number: 'ASC001' }], 'STOREHOUSE_SELF', '', false],
])('%o collects by %s for "%s": an address is needed: %s', (user, way, customerType, isNeeded) => {
  signIn(...user)
  expect(isPickupNeedingSiteAddress(way, customerType)).toBe(isNeeded)
})
