import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import type { Address } from '@/address/address'
import type { User } from '@/core/user'
import { store } from '@/platform/store'
import type { OrderDraft, OrderExtras } from '../order-draft'
import type { Delivery } from './use-delivery'

// The sections beside the delivery: addresses to tap, and a button that has the order priced again.

let draft: OrderDraft
const cities: Record<string, string> = {
  武侯区: '成都市',
  成华区: '成都市',
  青羊区: '成都市',
  渝北区: '重庆市',
}
const addressIn = (country: string) => ({ city: cities[country], country, address: '1号' }) as Address

vi.mock('../AddressSection.vue', () => ({
  default: defineComponent(
    (props: { draft: OrderDraft; delivery: Delivery }) => {
      draft = props.draft
      return () =>
        Object.keys(cities).map(county =>
          h('button', { onClick: () => props.delivery.deliverTo(addressIn(county)) }, county),
        )
    },
    { props: ['draft', 'delivery'] },
  ),
}))
vi.mock('../GoodsSection.vue', () => ({
  default: defineComponent(
    (_, { emit }) =>
      () =>
        h('button', { onClick: () => emit('reprice') }, '改价'),
    { props: ['draft'], emits: ['reprice'] },
  ),
}))

const warehouses = '/app/settlement/warehouse/list'
const warehouseStock = '/app/settlement/warehouseInventory/verification/new'
const freight = '/app/order/deliveryFee'
const discount = '/app/order/calculationGdsPreferentialConfiguration'

const paint = { id: 1001, qty: '1', goodsLineType: 'GOODS' }

async function openOrder(
  account = 'member',
  {
    lines = [paint],
    extras = {},
    fields,
  }: { lines?: object[]; extras?: OrderExtras; fields?: Partial<User> } = {},
) {
  const app = await startTestApp()
  await signInAs(account, fields)
  for (const key of ['justGoods', 'goodlists', 'orderGoodsList']) store.setJson(key, lines)
  const order = await app.open({ view: 'page/order/order', extrasobj: extras })
  await order.findByText('武侯区')
  const tap = async (text: string) => app.user.click(await order.findByText(text))
  return { ...app, order, tap }
}

const settled = (facts: object) =>
  vi.waitFor(() => expect(draft.delivery).toMatchObject({ problem: '', ...facts }))

test('an address leads to its warehouse, which is checked before it counts, and to the freight', async () => {
  const { tap, sent } = await openOrder()
  expect(draft.delivery).toMatchObject({ way: 'HOUSE_DELIVERY', problem: '' })
  await tap('武侯区')
  await settled({ warehouse: { wareHouseNo: 101 }, freight: [{ changeAmount: 30 }] })
  const goodsList = '[{"id":"1001","goodsQty":1,"goodsLineType":"GOODS","sku":"8001001"}]'
  const place = { deliveryType: 'HOUSE_DELIVERY', wareHouseNo: '101' }
  expect([warehouses, warehouseStock, discount, freight].map(path => sent(path))).toMatchObject([
    [{ deliveryType: 'HOUSE_DELIVERY', goodsIds: '1001', city: '成都市', area: '武侯区' }],
    [{ ...place, goodsList: '[{"id":"1001","qty":"1"}]' }],
    [{ ...place, goodsList }],
    [{ wareHouseNo: '101', cityName: '成都市', countyName: '武侯区', goodsList, totalOrderAmount: '268' }],
  ])
})
