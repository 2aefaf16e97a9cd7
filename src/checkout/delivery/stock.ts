import { toAddress, type SavedAddress } from '@/address/address'
import { postAllowingRefusal, type Envelope } from '@/core/server/request'
import { isStoreStockChecked } from '@/core/rules'
import { isStoreStaff, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { promotionIds, type CheckoutDraft } from '../order-draft'
import {
  contractIdUnlessPresale,
  correctDeliveryWayInText,
  skipsWarehouseChoice,
  type SupplyPlace,
} from './places'
import type { DeliveryWay } from './ways'

export interface ReceivingStore extends Omit<SavedAddress, 'id' | 'deliveryName' | 'deliveryPhone'> {
  receiver: string
  receiverPhone: string
}

export const receivingStoreAddress = ({ receiver, receiverPhone, ...rest }: ReceivingStore) =>
  toAddress({ ...rest, id: '', deliveryName: receiver, deliveryPhone: receiverPhone })

/** Asks whether a place has all goods of the order and can supply them by the chosen way of delivery. */
export async function checkStock(
  draft: CheckoutDraft,
  place: SupplyPlace,
): Promise<Envelope<ReceivingStore>> {
  const { goods, delivery, kind } = draft
  const contractId = contractIdUnlessPresale(draft)
  if ('storeId' in place) {
    // If a store doesn't record its stock, its staff know whether the goods are there, so the server isn't asked.
    if (isStoreStaff() && !isStoreStockChecked()) return { code: 0 }
    const { storeId } = place
    const fields = { ...me(), goodsList: writeJson(goods.orderGoodsList), storeId, contractId }
    return (await postAllowingRefusal<ReceivingStore>('/app/settlement/selfTakeStore/choose', fields))
      .envelope
  }
  const { wareHouseNo } = place
  const byWay = { deliveryType: delivery.way, isEngineeringOrder: kind.isEngineeringOrder }
  const [path, own] = skipsWarehouseChoice(draft)
    ? ['cityInventory/verification', { ...byWay, promotionIds: promotionIds(draft).join() || undefined }]
    : kind.checksStockByWay
      ? ['warehouseInventory/verification/new', { ...byWay, wareHouseNo }]
      : ['warehouseInventory/verification', { wareHouseNo }]
  const { envelope } = await postAllowingRefusal<ReceivingStore>(`/app/settlement/${path}`, {
    ...me(),
    goodsList: writeJson(goods.orderGoodsList.map(({ id, qty }) => ({ id: String(id), qty }))),
    contractId,
    ...own,
  })
  return envelope
}

/** Returns whether the warehouse lacks the goods. Any other refusal rules out this way of delivery. */
export const isOutOfStock = (refusal?: string) => refusal?.includes('仓库库存不足') ?? false

/** Returns why a place can't supply the goods. Adds the name of the warehouse, because the server only writes "该仓库". */
export function stockRefusalText(message: string | undefined, way: DeliveryWay, place: SupplyPlace) {
  const text = correctDeliveryWayInText(way, message || '包含不支持此配送方式的商品，请更换配送方式吧！')
  const name = 'wareHouseName' in place && place.wareHouseName
  return name ? text.replace('该仓库', `该仓库(${name})`) : text
}
