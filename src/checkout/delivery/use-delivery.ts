import { ref } from 'vue'
import type { Address } from '@/address/address'
import { useLoad } from '@/core/server/work'
import { confirm } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { keptAddress } from '../order-address'
import { buysCoupons, dropCoupons, emptyAmounts, type OrderDraft } from '../order-draft'
import { tellEmptied } from '../typed-anew'
import { leaveCheckout } from '../use-order'
import { findsItself } from './places'
import { renewDays } from './slots'
import { usePlace, type Unserved } from './use-place'
import type { DeliveryType } from './ways'

/**
 * How the goods get to the customer: by which way, to which address and when. Each choice has the place found that serves
 * it; what was asked for an earlier choice counts no more.
 */
export function useDelivery(draft: OrderDraft) {
  const view = useView()
  const { delivery } = draft
  const { place, choice, servedWay, isBusy, failure, run, still, ...steps } = usePlace(draft)

  /** All that the user can choose from; the draft has those that suit the order and have not failed. */
  const offered = ref<DeliveryType[]>([])
  /** Those that have failed since the user's last choice. */
  const tried = new Set<DeliveryType>()
  const { load: loadDays } = useLoad(() => renewDays(draft), { later: true })

  /** Offers the ways of a new reply, and takes the first. An address that the user has picked stays. */
  function begin() {
    if (buysCoupons(draft)) return undefined
    delivery.time = ''
    void loadDays()
    const { deliveryTypeList: allowed } = draft.order
    delivery.ways = draft.kind.suitingWays(allowed)
    offered.value = draft.kind.shownWays(allowed)
    servedWay.value = undefined
    tried.clear()
    const [first] = delivery.ways
    if (!first) return run(haveNoWay)
    const { way, address } = delivery
    delivery.proposed.way = first
    if (way === first) return serve(steps.goOn)
    return run(() => switchTo(first, way === 'DELIVERY_STORE' ? undefined : address))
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
    return findsItself(way) ? serve(steps.goOn) : changePlace()
  }

  /** Lets the user choose where the goods come from. */
  const changePlace = () => serve(steps.choosePlace)

  /** The goods go to another address from now on; without one the user has still to choose it. */
  function deliverTo(address?: Address) {
    delivery.chosenAddress = address
    // Stores get their goods at their own address.
    if (delivery.way !== 'DELIVERY_STORE') delivery.address = address
    return delivery.way === 'HOUSE_DELIVERY' ? serve(steps.findPlace) : renewFreight()
  }

  /** Something else that the freight depends on has changed: the order adds to an earlier one, or no longer does. */
  async function renewFreight() {
    // Without a place, or while the user chooses another, the freight comes later, and then it knows.
    if (place.value && !choice.value) await run(steps.price)
  }

  /** Has the chosen way serve the order, or another one where it can't. */
  const serve = (step: () => Promise<Unserved | undefined>) => run(async () => fallBack(await step()))

  async function switchTo(way: DeliveryType, address?: Address) {
    delivery.way = way
    delivery.address = way === 'DELIVERY_STORE' ? undefined : (address ?? keptAddress(draft))
    void tellEmptied({ amounts: emptyAmounts(draft, 'rebate'), hadCoupons: dropCoupons(draft) })
    await fallBack(await steps.findPlace())
  }

  /** Another way takes the place of one that can't serve the order. */
  async function fallBack(unserved?: Unserved) {
    if (!unserved) return
    const { closes, rulesOut } = unserved
    if (closes === 'order') return leave()
    const failed = delivery.way!
    tried.add(failed)
    if (rulesOut) tried.add(rulesOut)
    if (closes === 'way') delivery.ways = delivery.ways.filter(way => way !== failed)
    const left = delivery.ways.filter(way => !tried.has(way))
    const next = left.find(way => way === servedWay.value) ?? left[0]
    if (!next) return
    // The way that served the order before may have been the user's choice.
    if (next !== servedWay.value) delivery.proposed.way = next
    await switchTo(next)
  }

  return {
    offered,
    place,
    choice,
    loadDays,
    isBusy,
    failure,
    begin,
    choose,
    changePlace,
    deliverTo,
    renewFreight,
    retry: () => serve(steps.goOn),
  }
}

export type Delivery = ReturnType<typeof useDelivery>
