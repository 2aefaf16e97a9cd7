import { computed, shallowRef } from 'vue'
import { alert, toast } from '@/platform/dialogs'
import type { OrderDraft } from '../order-draft'
import { askDiscount, askFreight, freightRefusal, noFreight } from './freight'
import {
  factsOf,
  findPlaces,
  findsItself,
  isServedByCity,
  placeTexts,
  type Closed,
  type Place,
} from './places'
import { useSteps } from './steps'
import { checkStock, isShort, stockRefusal, storeAddress } from './stock'
import type { DeliveryType } from './ways'

/** The chosen way can't serve the order: another one is tried. The user has read why. */
export interface Unserved {
  closes: Closed
  /** Another way that would fail as well. */
  rulesOut?: DeliveryType
}

/**
 * Where the goods come from by the chosen way. The server is asked for a place, for its stock and for the freight; each
 * step goes on to the next by itself, and answers when the way can't serve the order.
 */
export function usePlace(draft: OrderDraft) {
  const { delivery } = draft
  const place = computed(() => delivery.warehouse ?? delivery.store)
  /** Places among which the user has to choose. */
  const choice = shallowRef<{ places: Place[]; answer: (place?: Place) => void }>()
  /** By which way a place was accepted last. */
  const servedWay = shallowRef<DeliveryType>()

  const { isBusy, failure, run, still, ask } = useSteps({
    begun: () => (choice.value = undefined),
    failed: reason => (delivery.problem = place.value ? `${reason} ${noFreight}` : reason),
  })

  /** From where the way stands now. */
  const goOn = () => (place.value ? price() : findPlace())

  function findPlace() {
    clearPlace()
    return findsItself(delivery.way) ? findLinkedPlace() : choosePlace()
  }

  function clearPlace() {
    Object.assign(delivery, { warehouse: undefined, store: undefined, freight: [], discount: 0, problem: '' })
  }

  async function findLinkedPlace() {
    const way = delivery.way!
    if (way === 'HOUSE_DELIVERY' && !delivery.address) return undefined
    delivery.problem = '正在查找仓库...'
    const { places } = await ask(() => findPlaces(draft))
    const linked = places.find(one => 'isSelect' in one && one.isSelect)
    const found = way === 'DELIVERY_STORE' ? (linked ?? places[0]) : linked
    if (found) return take(found)
    delivery.problem = placeTexts[way].missing
  }

  /** The user chooses, unless there is a single place. If he chooses none, it stays at what was taken before. */
  async function choosePlace(): Promise<Unserved | undefined> {
    const way = delivery.way!
    delivery.problem = '正在加载...'
    const { places, reason, closes } = await ask(() => findPlaces(draft))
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

  const letChoose = (places: Place[]) =>
    new Promise<Place | undefined>(answer => (choice.value = { places, answer }))

  /** `hasOthers`: where this place lacks the goods, the user chooses again. */
  async function take(chosen: Place, hasOthers = false): Promise<Unserved | undefined> {
    clearPlace()
    const way = delivery.way!
    if (way === 'STOREHOUSE_LOGISTICS' && !factsOf(chosen).address) return tell('请重新选择仓库信息！')
    delivery.problem = '正在核对库存...'
    const { code, message, content } = await ask(() => checkStock(draft, chosen))
    if (code !== 0) {
      await tell(stockRefusal(message, way, chosen))
      return hasOthers ? choosePlace() : afterRefusal(way, message)
    }
    if ('storeId' in chosen) delivery.store = chosen
    else delivery.warehouse = chosen
    if (!hasOthers) delivery.proposed.place = factsOf(chosen).key
    if (way === 'DELIVERY_STORE') delivery.address = content && storeAddress(content)
    servedWay.value = way
    return price()
  }

  /** What becomes of a way whose only place lacks the goods. */
  function afterRefusal(way: DeliveryType, message = ''): Unserved | undefined {
    // What the city lacks can't be brought to a store either.
    if (isServedByCity(draft))
      return { closes: 'way', rulesOut: message.includes('库存不足') ? 'DELIVERY_STORE' : undefined }
    if (!findsItself(way)) return { closes: 'way' }
    // The user can choose another warehouse, which may have the goods.
    return isShort(message) ? undefined : { closes: 'nothing' }
  }

  async function price() {
    delivery.problem = '获取运费中...'
    const [discount, { code, message, content }] = await ask(() =>
      Promise.all([askDiscount(draft), askFreight(draft)]),
    )
    Object.assign(delivery, { discount, freight: content ?? [], problem: '' })
    if (code === 0) return undefined
    const reason = freightRefusal(message, draft)
    if (delivery.store && !draft.kind.needsFreight) return void toast(reason)
    if (delivery.store) delivery.address = undefined
    else clearPlace()
    return tell(reason)
  }

  /** Until something else is chosen, this keeps the order back. */
  async function tell(reason: string) {
    delivery.problem = reason
    await still(alert(reason))
    return undefined
  }

  return {
    place,
    choice,
    servedWay,
    /** A server is asked, and the user has nothing to do. */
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
