import { toAddress, type SavedAddress } from '@/address/address'
import { send, type Envelope } from '@/core/server/request'
import { checksStoreStock } from '@/core/rules'
import { isStoreStaff, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { promotionIds, type OrderDraft } from '../order-draft'
import { countingContract, inWordsOf, isServedByCity, type Place } from './places'
import type { DeliveryType } from './ways'

/** The store that the goods are brought to. */
export interface ReceivingStore extends Omit<SavedAddress, 'id' | 'deliveryName' | 'deliveryPhone'> {
  receiver: string
  receiverPhone: string
}

export const storeAddress = ({ receiver, receiverPhone, ...rest }: ReceivingStore) =>
  toAddress({ ...rest, id: '', deliveryName: receiver, deliveryPhone: receiverPhone })

/** Whether a place has all the goods of the order, and may send them by the chosen way. */
export async function checkStock(draft: OrderDraft, place: Place): Promise<Envelope<ReceivingStore>> {
  const { goods, delivery, kind } = draft
  const contractId = countingContract(draft)
  if ('storeId' in place) {
    // Nobody counts what these stores have: their staff know it.
    if (isStoreStaff() && !checksStoreStock()) return { code: 0 }
    const { storeId } = place
    const fields = { ...me(), goodsList: writeJson(goods.orderGoodsList), storeId, contractId }
    return (await send<ReceivingStore>('/app/settlement/selfTakeStore/choose', fields)).envelope
  }
  const { wareHouseNo } = place
  const byWay = { deliveryType: delivery.way, isEngineeringOrder: kind.isEngineeringOrder }
  const [path, own] = isServedByCity(draft)
    ? ['cityInventory/verification', { ...byWay, promotionIds: promotionIds(draft).join() || undefined }]
    : kind.checksStockByWay
      ? ['warehouseInventory/verification/new', { ...byWay, wareHouseNo }]
      : ['warehouseInventory/verification', { wareHouseNo }]
  const { envelope } = await send<ReceivingStore>(`/app/settlement/${path}`, {
    ...me(),
    goodsList: writeJson(goods.orderGoodsList.map(({ id, qty }) => ({ id: String(id), qty }))),
    contractId,
    ...own,
  })
  return envelope
}

/** The warehouse lacks the goods; otherwise the way does not suit them. */
export const isShort = (refusal?: string) => refusal?.includes('仓库库存不足') ?? false

/** Why a place can't serve the order, with the name of the warehouse where the server only says "this". */
export function stockRefusal(message: string | undefined, way: DeliveryType, place: Place) {
  const text = inWordsOf(way, message || '包含不支持此配送方式的商品，请更换配送方式吧！')
  const name = 'wareHouseName' in place && place.wareHouseName
  return name ? text.replace('该仓库', `该仓库(${name})`) : text
}
