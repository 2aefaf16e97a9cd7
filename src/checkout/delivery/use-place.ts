import { computed, shallowRef } from 'vue'
import { alert, toast } from '@/platform/dialogs'
import type { CheckoutDraft } from '../order-draft'
import { loadPickupDiscount, loadFreight, freightRefusalText, noFreightText } from './freight'
import {
  supplyPlaceFacts,
  findSupplyPlaces,
  isWarehouseFoundByAddress,
  skipsWarehouseChoice,
  placeTexts,
  type ClosedChoice,
  type SupplyPlace,
} from './places'
import { useRestartableSteps } from './steps'
import { checkStock, isOutOfStock, stockRefusalText, receivingStoreAddress } from './stock'
import type { DeliveryWay } from './ways'

/**
 * Why the chosen way of delivery can't serve the order. The user has read the reason, and the app tries
 * another way.
 */
export interface FailedWay {
  closes: ClosedChoice
  /** Another way of delivery that would fail, too. */
  rulesOut?: DeliveryWay
}

/**
 * Finds the place that supplies the goods. Asks the server for places, for the stock and for the freight.
 * Each step starts the next one, and returns a `FailedWay` if the chosen way of delivery can't serve the
 * order.
 */
export function useSupplyPlace(draft: CheckoutDraft) {
  const { delivery } = draft
  const place = computed(() => delivery.warehouse ?? delivery.store)
  const choice = shallowRef<{ places: SupplyPlace[]; answer: (place?: SupplyPlace) => void }>()
  /** The last way of delivery for which the app has found a place with all goods. */
  const servedWay = shallowRef<DeliveryWay>()

  const { isBusy, failure, run, still, ask } = useRestartableSteps({
    begun: () => (choice.value = undefined),
    failed: reason => (delivery.problem = place.value ? `${reason} ${noFreightText}` : reason),
  })

  const goOn = () => (place.value ? price() : findPlace())

  function findPlace() {
    clearPlace()
    return isWarehouseFoundByAddress(delivery.way) ? findLinkedPlace() : choosePlace()
  }

  function clearPlace() {
    Object.assign(delivery, { warehouse: undefined, store: undefined, freight: [], discount: 0, problem: '' })
  }

  async function findLinkedPlace() {
    const way = delivery.way!
    if (way === 'HOUSE_DELIVERY' && !delivery.address) return undefined
    delivery.problem = '正在查找仓库...'
    const { places } = await ask(() => findSupplyPlaces(draft))
    const linked = places.find(one => 'isSelect' in one && one.isSelect)
    const found = way === 'DELIVERY_STORE' ? (linked ?? places[0]) : linked
    if (found) return take(found)
    delivery.problem = placeTexts[way].missing
  }

  /** Lets the user choose a place, or takes the only one. If the user chooses nothing, the earlier place stays. */
  async function choosePlace(): Promise<FailedWay | undefined> {
    const way = delivery.way!
    delivery.problem = '正在加载...'
    const { places, reason, closes } = await ask(() => findSupplyPlaces(draft))
    if (!places.length) {
      await tell(reason)
      const isLast = !servedWay.value && delivery.ways.every(one => one === way)
      return { closes: closes === 'way' && isLast && draft.kind.endsWithLastWay ? 'order' : closes }
    }
    delivery.problem = placeTexts[way].missing
    const hasOthers = places.length > 1
    const chosen = hasOthers ? await still(letChoose(places)) : places[0]
    choice.value = undefined
    if (chosen) return take(chosen, hasOthers)
    return place.value && price()
  }

  const letChoose = (places: SupplyPlace[]) =>
    new Promise<SupplyPlace | undefined>(answer => (choice.value = { places, answer }))

  /**
   * Checks the stock of a place, and then uses this place. `hasOthers`: the user can choose again if the
   * goods are missing.
   */
  async function take(chosen: SupplyPlace, hasOthers = false): Promise<FailedWay | undefined> {
    clearPlace()
    const way = delivery.way!
    if (way === 'STOREHOUSE_LOGISTICS' && !supplyPlaceFacts(chosen).address)
      return tell('请重新选择仓库信息！')
    delivery.problem = '正在核对库存...'
    const { code, message, content } = await ask(() => checkStock(draft, chosen))
    if (code !== 0) {
      await tell(stockRefusalText(message, way, chosen))
      return hasOthers ? choosePlace() : afterRefusal(way, message)
    }
    if ('storeId' in chosen) delivery.store = chosen
    else delivery.warehouse = chosen
    if (!hasOthers) delivery.proposed.place = supplyPlaceFacts(chosen).key
    if (way === 'DELIVERY_STORE') delivery.address = content && receivingStoreAddress(content)
    servedWay.value = way
    return price()
  }

  /**
   * Returns why a way of delivery fails if its only place refuses the order. Returns nothing if the user can
   * choose another warehouse.
   */
  function afterRefusal(way: DeliveryWay, message = ''): FailedWay | undefined {
    // If the whole city lacks the goods, they can't be delivered to a store, either.
    if (skipsWarehouseChoice(draft))
      return { closes: 'way', rulesOut: message.includes('库存不足') ? 'DELIVERY_STORE' : undefined }
    if (!isWarehouseFoundByAddress(way)) return { closes: 'way' }
    // The user can choose another warehouse, which may have the goods.
    return isOutOfStock(message) ? undefined : { closes: 'nothing' }
  }

  async function price() {
    delivery.problem = '获取运费中...'
    const [discount, { code, message, content }] = await ask(() =>
      Promise.all([loadPickupDiscount(draft), loadFreight(draft)]),
    )
    Object.assign(delivery, { discount, freight: content ?? [], problem: '' })
    if (code === 0) return undefined
    const reason = freightRefusalText(message, draft)
    if (delivery.store && !draft.kind.needsFreight) return void toast(reason)
    if (delivery.store) delivery.address = undefined
    else clearPlace()
    return tell(reason)
  }

  /** Shows the user why the order can't be placed. The order stays blocked until the user chooses something else. */
  async function tell(reason: string) {
    delivery.problem = reason
    await still(alert(reason))
    return undefined
  }

  return {
    place,
    choice,
    servedWay,
    /** True while the server is asked. False while the user has to choose a place. */
    isBusy: computed(() => isBusy.value && !choice.value),
    failure,
    run,
    still,
    goOn,
    findPlace,
    choosePlace,
    price,
  }
}
