import { listIn } from '@/core/server/answers'
import { send } from '@/core/server/request'
import { me } from '@/core/user'
import { promotionIds, type OrderDraft, type PickupStore, type Warehouse } from '../order-draft'
import { deliveryWays, type DeliveryType } from './ways'

// Where the goods come from, or are collected.

export type Place = Warehouse | PickupStore

export const factsOf = (place: Place) =>
  'storeId' in place
    ? { key: place.storeId, name: place.storeName, address: place.detailedAddress }
    : { key: place.wareHouseNo, name: place.wareHouseName, address: place.warehouseAddress }

export const placeTexts: Record<DeliveryType, { name: string; title: string; missing: string }> = {
  HOUSE_DELIVERY: {
    name: '发货仓库',
    title: '请选择配送仓库',
    missing: '仓库信息没找到，请重新选择配送方式或仓库哦！',
  },
  DELIVERY_STORE: {
    name: '发货仓库',
    title: '请选择配送仓库',
    missing: '仓库信息没找到，请重新选择配送方式或仓库哦！',
  },
  SELF_TAKE: { name: '自提门店', title: '请选择自提门店', missing: '您还未选择门店哦！' },
  STOREHOUSE_SELF: { name: '自提仓库', title: '请选择自提仓库', missing: '您还未选择仓库哦！' },
  STOREHOUSE_LOGISTICS: {
    name: '发货仓库',
    title: '请选择物流发货仓库',
    missing: '物流的仓库信息没找到，请重新选择配送方式或仓库哦！',
  },
  STORE_DELIVERY: { name: '配送门店', title: '请选择自提门店', missing: '您还未选择门店哦！' },
  MARKET_DELIVERY: { name: '发货仓库', title: '请选择配送仓库', missing: '您还未选择仓库哦！' },
}

/** What the server has no places of, when it does not say so itself. */
const soughtBy: Record<DeliveryType, string> = {
  HOUSE_DELIVERY: '送货上门',
  DELIVERY_STORE: '配送到店',
  SELF_TAKE: '自提门店',
  STOREHOUSE_SELF: '仓库',
  STOREHOUSE_LOGISTICS: '发物流的仓库',
  STORE_DELIVERY: '配送门店',
  MARKET_DELIVERY: '市场配送',
}

/** What can't be chosen any more once a way can't serve the order: this way, or any. */
export type Closed = 'nothing' | 'way' | 'order'

interface Found {
  places: Place[]
  /** Why there is none, and what is closed then. */
  reason: string
  closes: Closed
}

/** The contract that counts the goods as one of its shipments. */
export const countingContract = ({ contract }: OrderDraft) =>
  contract && !contract.isPresale ? contract.id : ''

/** Stands for all warehouses of a city. */
const city: Warehouse = { wareHouseNo: -1, isSelect: true }

/** Whether any of them sends the goods, so that nobody chooses one. */
export const isServedByCity = ({ kind, delivery: { way } }: OrderDraft) =>
  kind.takesCityAsOne && findsItself(way)

/** The places from which the chosen way can be served. */
export async function findPlaces(draft: OrderDraft): Promise<Found> {
  if (isServedByCity(draft)) return { places: [city], reason: '', closes: 'nothing' }
  const { way = 'HOUSE_DELIVERY' } = draft.delivery
  const isFromStore = deliveryWays[way].from === 'store'
  const { envelope } = await send<Warehouse[] | StoresReply>(
    isFromStore ? '/app/settlement/get/selfTakeStore/available' : '/app/settlement/warehouse/list',
    {
      ...me(),
      deliveryType: way,
      goodsIds: draft.goods.orderGoodsList.map(({ id }) => id).join(),
      promotionIds: promotionIds(draft).join() || undefined,
      ...(findsItself(way) && regionOf(draft)),
      contractId: countingContract(draft),
    },
  )
  const { code, message, content } = envelope
  if (code !== 0 || !content) {
    const reason = message || `没有找到${soughtBy[way]}信息，请更换配送方式吧！`
    return { places: [], reason: inWordsOf(way, reason), closes: 'way' }
  }
  if (isFromStore) return storesIn(content as StoresReply, draft, message)
  const reason = '没有找到相关仓库信息，请更换配送方式吧！'
  return { places: listIn<Warehouse>(content), reason, closes: 'nothing' }
}

/** Where the goods go: it leads to a warehouse. */
function regionOf({ kind, delivery }: OrderDraft) {
  // As long as a store's own address is not known, that of the contract does.
  const address = delivery.address ?? (kind.keepsAddress ? delivery.chosenAddress : undefined)
  return { province: address?.province ?? '', city: address?.city ?? '', area: address?.country ?? '' }
}

function storesIn(
  { isSelfTakePermitted, storeList }: StoresReply,
  { kind, order }: OrderDraft,
  message?: string,
): Found {
  const places = listIn<PickupStore>((isSelfTakePermitted && storeList) || [])
  // Where no store has the goods and nobody brings them home, nothing is left.
  const offered = kind.suitingWays(order.deliveryTypeList)
  const isOnlyFromStores =
    kind.storeWays.every(one => offered.includes(one)) && !offered.includes('HOUSE_DELIVERY')
  return isOnlyFromStores
    ? { places, reason: message || '包含不支持此配送方式的商品信息！', closes: 'order' }
    : { places, reason: message || '包含不支持此配送方式的商品，请更换配送方式吧！', closes: 'nothing' }
}

export interface StoresReply {
  storeList?: PickupStore[]
  isSelfTakePermitted?: boolean
}

/** The address leads to the warehouse, so that the user need not choose one. */
export const findsItself = (way?: DeliveryType) => way === 'HOUSE_DELIVERY' || way === 'DELIVERY_STORE'

/** The server speaks of one store way when it means the other. */
export const inWordsOf = (way: DeliveryType | undefined, text: string) =>
  way === 'STORE_DELIVERY' ? text.replace('门店自提', '门店配送') : text
