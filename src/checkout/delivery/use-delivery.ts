import { ref } from 'vue'
import type { Address } from '@/address/address'
import { useLoad } from '@/core/server/work'
import { askYesOrNo } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { addressAfterWayChange } from '../order-address'
import { isProductCouponOrder, dropCashCoupons, clearTypedAmounts, type CheckoutDraft } from '../order-draft'
import { tellRemovedEntries } from '../typed-anew'
import { endCheckoutWithoutOrder } from '../use-order'
import { isWarehouseFoundByAddress } from './places'
import { renewDeliveryDays } from './slots'
import { useSupplyPlace, type FailedWay } from './use-place'
import type { DeliveryWay } from './ways'

/**
 * Lets the user choose how, where and when the goods are delivered. Each choice starts a search for a place that can
 * supply the goods, and ends the earlier search.
 */
export function useDelivery(draft: CheckoutDraft) {
  const view = useView()
  const { delivery } = draft
  const { place, choice, servedWay, isBusy, failure, run, still, ...steps } = useSupplyPlace(draft)

  /**
   * The ways of delivery that the user can try. `delivery.ways` has only those that suit the order and have
   * not failed.
   */
  const offered = ref<DeliveryWay[]>([])
  /** The ways of delivery that have failed since the user's last choice. */
  const tried = new Set<DeliveryWay>()
  const { load: loadDays } = useLoad(() => renewDeliveryDays(draft), { later: true })

  /**
   * Offers the ways of delivery from a new answer of the server, and selects the first. Keeps the address
   * that the user has chosen.
   */
  function begin() {
    if (isProductCouponOrder(draft)) return undefined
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
    const answer = await still(askYesOrNo(question, { yes: '重试', no: '返回' }))
    if (answer === 'yes') view.reload()
    else leave()
  }

  function leave() {
    endCheckoutWithoutOrder()
    view.close()
  }

  /**
   * Changes the way of delivery. If the user taps the current way, tries this way again or lets the user
   * change the place.
   */
  function choose(way: DeliveryWay) {
    tried.clear()
    if (way !== delivery.way) return run(() => switchTo(way))
    return isWarehouseFoundByAddress(way) ? serve(steps.goOn) : changePlace()
  }

  const changePlace = () => serve(steps.choosePlace)

  /** Changes the delivery address. If `address` is missing, the user still has to choose one. */
  function deliverTo(address?: Address) {
    delivery.chosenAddress = address
    // Goods for a store always go to the store's own address.
    if (delivery.way !== 'DELIVERY_STORE') delivery.address = address
    return delivery.way === 'HOUSE_DELIVERY' ? serve(steps.findPlace) : renewFreight()
  }

  /**
   * Calculates the freight again, for example after the user has chosen an earlier order to which this one adds goods.
   */
  async function renewFreight() {
    // If the place isn't chosen yet, the freight is calculated after that choice.
    if (place.value && !choice.value) await run(steps.price)
  }

  /** Runs a step for the chosen way of delivery. If this way can't serve the order, tries another way. */
  const serve = (step: () => Promise<FailedWay | undefined>) => run(async () => fallBack(await step()))

  async function switchTo(way: DeliveryWay, address?: Address) {
    delivery.way = way
    delivery.address = way === 'DELIVERY_STORE' ? undefined : (address ?? addressAfterWayChange(draft))
    void tellRemovedEntries({
      amounts: clearTypedAmounts(draft, 'rebate'),
      hadCoupons: dropCashCoupons(draft),
    })
    await fallBack(await steps.findPlace())
  }

  /** Replaces a way of delivery that can't serve the order by another way. */
  async function fallBack(unserved?: FailedWay) {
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
    // `next` is proposed by the app, unless it is the last way of delivery that worked: the user may have chosen that
    // one.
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

export type OrderDelivery = ReturnType<typeof useDelivery>
