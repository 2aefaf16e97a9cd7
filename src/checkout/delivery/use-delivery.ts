import { computed, ref, shallowRef } from 'vue'
import type { Address } from '@/address/address'
import { useLoad } from '@/core/work'
import { alert, confirm, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { keptAddress } from '../order-address'
import { buysCoupons, dropCoupons, emptyAmounts, type OrderDraft } from '../order-draft'
import { leaveCheckout } from '../use-order'
import { askDiscount, askFreight, freightRefusal, noFreight } from './freight'
import { factsOf, findPlaces, findsItself, isServedByCity, placeTexts, type Place } from './places'
import { firstTime, loadDeliveryDays } from './slots'
import { useSteps } from './steps'
import { checkStock, isShort, stockRefusal, storeAddress } from './stock'
import type { DeliveryType } from './ways'

/**
 * How the goods get to the customer: the way, where they come from, whether they are in stock there, and the freight.
 * Each choice asks the server for the next step; what was asked for an earlier choice counts no more.
 */
export function useDelivery(draft: OrderDraft) {
  const view = useView()
  const { delivery } = draft
  const place = computed(() => delivery.warehouse ?? delivery.store)

  /** All that the user can choose from; the draft has those that suit the order and have not failed. */
  const offered = ref<DeliveryType[]>([])
  /** Places among which the user has to choose. */
  const choice = shallowRef<{ places: Place[]; answer: (place?: Place) => void }>()
  const days = useLoad(() => loadDeliveryDays(draft.contract), { later: true })

  const { isBusy, failure, run, still, ask } = useSteps({
    begun: () => (choice.value = undefined),
    failed: reason => (delivery.problem = place.value ? `${reason},${noFreight}` : reason),
  })

  /** The way of the last place that was accepted, and those that have failed since the user's last choice. */
  let passed: DeliveryType | undefined
  const tried = new Set<DeliveryType>()

  /** Offers the ways of a new reply, and takes the first. An address that the user has picked stays. */
  function begin() {
    if (buysCoupons(draft)) return undefined
    void proposeTime()
    const { deliveryTypeList: allowed } = draft.order
    delivery.ways = draft.kind.suitingWays(allowed)
    offered.value = draft.kind.shownWays(allowed)
    passed = undefined
    tried.clear()
    const [first] = delivery.ways
    if (!first) return run(haveNoWay)
    const { way, address } = delivery
    if (way === first) return run(goOn)
    return run(() => switchTo(first, way === 'DELIVERY_STORE' ? undefined : address))
  }

  /** Until it is known whether the former time still holds, there is none. */
  async function proposeTime() {
    const former = delivery.time
    delivery.time = ''
    await days.load()
    if (!days.loading.value) delivery.time ||= (!days.failure.value && firstTime(days.data.value)) || former
  }

  async function haveNoWay() {
    const question = '当前商品无有效的配送方式，请重试！'
    delivery.problem = question
    const answer = await still(confirm(question, { yes: '重试', no: '返回' }))
    if (answer === 'yes') view.reload()
    else leave()
  }

  function leave() {
    leaveCheckout()
    view.close()
  }

  /** Takes another way, or the chosen one once more. */
  function choose(way: DeliveryType) {
    tried.clear()
    if (way !== delivery.way) return run(() => switchTo(way))
    return findsItself(way) ? run(goOn) : changePlace()
  }

  /** Lets the user choose where the goods come from. */
  const changePlace = () => run(choosePlace)

  /** The goods go to another address from now on; without one the user has still to choose it. */
  function deliverTo(address?: Address) {
    delivery.chosenAddress = address
    // Stores get their goods at their own address.
    if (delivery.way !== 'DELIVERY_STORE') delivery.address = address
    return delivery.way === 'HOUSE_DELIVERY' ? run(findLinkedPlace) : renewFreight()
  }

  /** Something else that the freight depends on has changed: the order adds to an earlier one, or no longer does. */
  function renewFreight() {
    // Without a place the freight comes later, and then it knows.
    return place.value && run(price)
  }

  // The steps

  /** From where the way stands now. */
  const goOn = () => (place.value ? price() : findPlace())
  const findPlace = () => (findsItself(delivery.way) ? findLinkedPlace() : choosePlace())

  async function switchTo(way: DeliveryType, address?: Address) {
    delivery.way = way
    delivery.address = way === 'DELIVERY_STORE' ? undefined : (address ?? keptAddress(draft))
    emptyAmounts(draft)
    dropCoupons(draft)
    clearPlace()
    await findPlace()
  }

  function clearPlace() {
    Object.assign(delivery, { warehouse: undefined, store: undefined, freight: [], discount: 0, problem: '' })
  }

  async function findLinkedPlace() {
    clearPlace()
    const way = delivery.way!
    if (way === 'HOUSE_DELIVERY' && !delivery.address) return
    delivery.problem = '正在查找仓库...'
    const { places } = await ask(() => findPlaces(draft))
    const linked = places.find(one => 'isSelect' in one && one.isSelect)
    const found = way === 'DELIVERY_STORE' ? (linked ?? places[0]) : linked
    if (found) await take(found)
    else delivery.problem = placeTexts[way].missing
  }

  /** The user chooses, unless there is a single place. If he chooses none, it stays at what was taken before. */
  async function choosePlace() {
    const way = delivery.way!
    delivery.problem = '正在加载...'
    const { places, reason, closes } = await ask(() => findPlaces(draft))
    if (!places.length) {
      await tell(reason)
      const isLast = closes === 'way' && !passed && delivery.ways.every(one => one === way)
      const ends = closes === 'order' || (isLast && draft.kind.endsWithLastWay)
      return ends ? leave() : fallBack(closes === 'way')
    }
    delivery.problem = placeTexts[way].missing
    const chosen = places.length > 1 ? await still(letChoose(places)) : places[0]
    choice.value = undefined
    if (chosen) await take(chosen, places.length)
    else if (place.value) await price()
  }

  const letChoose = (places: Place[]) =>
    new Promise<Place | undefined>(answer => (choice.value = { places, answer }))

  /** `candidates`: among how many the user could choose. */
  async function take(chosen: Place, candidates = 0) {
    clearPlace()
    const way = delivery.way!
    if (way === 'STOREHOUSE_LOGISTICS' && !factsOf(chosen).address) return tell('请重新选择仓库信息！')
    delivery.problem = '正在核对库存...'
    const { code, message, content } = await ask(() => checkStock(draft, chosen))
    if (code !== 0) {
      await tell(stockRefusal(message, way, chosen))
      if (isServedByCity(draft)) {
        // What the city lacks can't be brought to a store either.
        if (message?.includes('库存不足')) tried.add('DELIVERY_STORE')
        await fallBack(true)
      } else if (candidates > 1) await choosePlace()
      // The user can choose another warehouse, which may have the goods.
      else if (!findsItself(way) || !isShort(message)) await fallBack(!findsItself(way))
      return
    }
    if ('storeId' in chosen) delivery.store = chosen
    else delivery.warehouse = chosen
    if (way === 'DELIVERY_STORE') delivery.address = content && storeAddress(content)
    passed = way
    await price()
  }

  async function price() {
    delivery.problem = '获取运费中...'
    const [discount, { code, message, content }] = await ask(() =>
      Promise.all([askDiscount(draft), askFreight(draft)]),
    )
    Object.assign(delivery, { discount, freight: content ?? [], problem: '' })
    if (code === 0) return
    const reason = freightRefusal(message, draft)
    if (delivery.store && !draft.kind.needsFreight) return toast(reason)
    if (delivery.store) delivery.address = undefined
    else clearPlace()
    await tell(reason)
  }

  /** Until something else is chosen, this keeps the order back. */
  function tell(reason: string) {
    delivery.problem = reason
    return still(alert(reason))
  }

  /** Another way takes the place of one that can't serve the order. */
  async function fallBack(isClosed: boolean): Promise<void> {
    const failed = delivery.way!
    tried.add(failed)
    if (isClosed) delivery.ways = delivery.ways.filter(way => way !== failed)
    const left = delivery.ways.filter(way => !tried.has(way))
    const next = left.find(way => way === passed) ?? left[0]
    if (next) await switchTo(next)
  }

  return {
    offered,
    place,
    choice,
    days,
    /** A server is asked, and the user has nothing to do. */
    isBusy: computed(() => isBusy.value && !choice.value),
    failure,
    begin,
    choose,
    changePlace,
    deliverTo,
    renewFreight,
    retry: () => run(goOn),
  }
}

export type Delivery = ReturnType<typeof useDelivery>
