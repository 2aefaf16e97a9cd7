import { withLists } from '@/core/server/answers'
import { post } from '@/core/server/request'
import { isServedByMovedWarehouse } from '@/core/rules'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { DeliveryDay, CheckoutDraft } from '../order-draft'
import { runOptionalCheck } from '../precaution'
import { hasDeliveryTime } from './ways'

/** The parts of an order or a material list that the delivery time depends on. */
export interface DatedDelivery {
  delivery: Pick<CheckoutDraft['delivery'], 'way' | 'days' | 'time'>
  contract?: CheckoutDraft['contract']
}

async function loadDays(contract: DatedDelivery['contract']) {
  const fields = { cityId: store.get('userCity') ?? '', userType: me().identityType }
  const found = await post<DeliveryDay[] | undefined>('/app/city/get/order/deliveryTime', fields)
  const days = withoutWarehouseMoveDays(withLists(found ?? [], ['deliveryTime']).filter(({ day }) => day))
  // Presale goods can't be delivered on the first two days that the server offers.
  return contract?.isPresale && days.length > 2 ? days.slice(2) : days
}

const dayTimes = (days: DeliveryDay[]) =>
  days.flatMap(({ day, deliveryTime = [] }) => deliveryTime.filter(Boolean).map(time => `${day} ${time}`))

/** Returns the delivery time, or nothing if it is the time that the app has proposed. */
export const deliveryTimeUnlessProposed = ({ delivery: { days, time } }: DatedDelivery) =>
  time === dayTimes(days)[0] ? undefined : time

/** Loads the delivery days again. Selects the first time if the chosen time isn't offered. */
export async function renewDeliveryDays({ delivery, contract }: DatedDelivery) {
  delivery.days = await loadDays(contract)
  const times = dayTimes(delivery.days)
  if (!times.includes(delivery.time)) delivery.time = times[0] ?? ''
}

/**
 * Returns whether the goods can still be delivered at the chosen time, because the order may have been open
 * for days. If not, tells the user which time is proposed instead.
 */
export async function checkDeliveryTime(draft: DatedDelivery) {
  const { way, time } = draft.delivery
  if (!way || !hasDeliveryTime(way)) return true
  await runOptionalCheck(() => renewDeliveryDays(draft))
  const proposed = draft.delivery.time
  if (proposed === time) return true
  await alert(
    proposed
      ? `原配送时间已不可选，现改为“${proposed}”，请确认后再提交！`
      : '当前没有可选的配送时间，请稍后再试！',
  )
  return false
}

const warehouseMoveDays = ['07月26日', '07月27日', '07月28日', '07月29日', '07月30日']
const lastMorning = '08:00-13:00'

/**
 * Removes 26 to 30 July 2022 for customers of a warehouse that moved on these days. Only the morning of 26 July stays.
 */
export function withoutWarehouseMoveDays(days: DeliveryDay[]) {
  if (new Date().getFullYear() !== 2022 || !isServedByMovedWarehouse()) return days
  return days.flatMap(entry => {
    const date = warehouseMoveDays.find(one => entry.day.includes(one))
    if (!date) return entry
    const isMorning = date === warehouseMoveDays[0] && entry.deliveryTime?.includes(lastMorning)
    return isMorning ? { day: '07月26日(周二)', deliveryTime: [lastMorning] } : []
  })
}
