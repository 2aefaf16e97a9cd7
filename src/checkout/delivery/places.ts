import { parseList } from '@/core/server/answers'
import { postAllowingRefusal } from '@/core/server/request'
import { me } from '@/core/user'
import { promotionIds, type CheckoutDraft, type SupplyingStore, type Warehouse } from '../order-draft'
import { deliveryWays, type DeliveryWay } from './ways'

// The stores and warehouses that deliver the goods or hand them out.

export type SupplyPlace = Warehouse | SupplyingStore

export const supplyPlaceFacts = (place: SupplyPlace) =>
  'storeId' in place
    ? { key: place.storeId, name: place.storeName, address: place.detailedAddress }
    : { key: place.wareHouseNo, name: place.wareHouseName, address: place.warehouseAddress }

export const placeTexts: Record<DeliveryWay, { name: string; title: string; missing: string }> = {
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

/**
 * What the app has asked the server for. Completes the message "没有找到…信息" if the server finds nothing and gives no
 * reason.
 */
const soughtPlaceNames: Record<DeliveryWay, string> = {
  HOUSE_DELIVERY: '送货上门',
  DELIVERY_STORE: '配送到店',
  SELF_TAKE: '自提门店',
  STOREHOUSE_SELF: '仓库',
  STOREHOUSE_LOGISTICS: '发物流的仓库',
  STORE_DELIVERY: '配送门店',
  MARKET_DELIVERY: '市场配送',
}

/**
 * What happens if no place can supply the goods. `nothing`: the chosen way of delivery stays possible. `way`: this way
 * counts as failed. `order`: the checkout ends.
 */
export type ClosedChoice = 'nothing' | 'way' | 'order'

interface FoundPlaces {
  places: SupplyPlace[]
  /** Why no place was found. */
  reason: string
  closes: ClosedChoice
}

/**
 * Returns the id of the contract. Empty for presale goods, because they don't count as one of the contract's shipments.
 */
export const contractIdUnlessPresale = ({ contract }: CheckoutDraft) =>
  contract && !contract.isPresale ? contract.id : ''

/** Stands for all warehouses of a city. */
const city: Warehouse = { wareHouseNo: -1, isSelect: true }

/** Returns whether any warehouse of the city may send the goods, so that the user doesn't choose one. */
export const skipsWarehouseChoice = ({ kind, delivery: { way } }: CheckoutDraft) =>
  kind.takesCityAsOne && isWarehouseFoundByAddress(way)

export async function findSupplyPlaces(draft: CheckoutDraft): Promise<FoundPlaces> {
  if (skipsWarehouseChoice(draft)) return { places: [city], reason: '', closes: 'nothing' }
  const { way = 'HOUSE_DELIVERY' } = draft.delivery
  const isFromStore = deliveryWays[way].from === 'store'
  const { envelope } = await postAllowingRefusal<Warehouse[] | StoresReply>(
    isFromStore ? '/app/settlement/get/selfTakeStore/available' : '/app/settlement/warehouse/list',
    {
      ...me(),
      deliveryType: way,
      goodsIds: draft.goods.orderGoodsList.map(({ id }) => id).join(),
      promotionIds: promotionIds(draft).join() || undefined,
      ...(isWarehouseFoundByAddress(way) && destinationRegion(draft)),
      contractId: contractIdUnlessPresale(draft),
    },
  )
  const { code, message, content } = envelope
  if (code !== 0 || !content) {
    const reason = message || `没有找到${soughtPlaceNames[way]}信息，请更换配送方式吧！`
    return { places: [], reason: correctDeliveryWayInText(way, reason), closes: 'way' }
  }
  if (isFromStore) return foundStores(content as StoresReply, draft, message)
  const reason = '没有找到相关仓库信息，请更换配送方式吧！'
  return { places: parseList<Warehouse>(content), reason, closes: 'nothing' }
}

/** Returns where the goods go, because the destination determines the warehouse. */
function destinationRegion({ kind, delivery }: CheckoutDraft) {
  // Until a store's own address is known, uses the address from the contract.
  const address = delivery.address ?? (kind.keepsAddress ? delivery.chosenAddress : undefined)
  return { province: address?.province ?? '', city: address?.city ?? '', area: address?.country ?? '' }
}

function foundStores(
  { isSelfTakePermitted, storeList }: StoresReply,
  { kind, order }: CheckoutDraft,
  message?: string,
): FoundPlaces {
  const places = parseList<SupplyingStore>((isSelfTakePermitted && storeList) || [])
  // If no store has the goods and nobody can deliver them to the customer's home, the checkout ends.
  const offered = kind.suitingWays(order.deliveryTypeList)
  const isOnlyFromStores =
    kind.storeWays.every(one => offered.includes(one)) && !offered.includes('HOUSE_DELIVERY')
  return isOnlyFromStores
    ? { places, reason: message || '包含不支持此配送方式的商品信息！', closes: 'order' }
    : { places, reason: message || '包含不支持此配送方式的商品，请更换配送方式吧！', closes: 'nothing' }
}

export interface StoresReply {
  storeList?: SupplyingStore[]
  isSelfTakePermitted?: boolean
}

export const isWarehouseFoundByAddress = (way?: DeliveryWay) =>
  way === 'HOUSE_DELIVERY' || way === 'DELIVERY_STORE'

/** Corrects the server's text: for delivery from a store, the server writes "门店自提" (collected at a store). */
export const correctDeliveryWayInText = (way: DeliveryWay | undefined, text: string) =>
  way === 'STORE_DELIVERY' ? text.replace('门店自提', '门店配送') : text
