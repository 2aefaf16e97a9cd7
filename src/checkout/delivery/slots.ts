import { withLists } from '@/core/server/answers'
import { post } from '@/core/server/request'
import { isServedByMovedWarehouse } from '@/core/rules'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { DeliveryDay, OrderDraft } from '../order-draft'
import { readPrecaution } from '../precaution'
import { hasDeliveryTime } from './ways'

/** What hangs on the day of a delivery. */
export interface Dated {
  delivery: Pick<OrderDraft['delivery'], 'way' | 'days' | 'time'>
  contract?: OrderDraft['contract']
}

async function loadDays(contract: Dated['contract']) {
  const fields = { cityId: store.get('userCity') ?? '', userType: me().identityType }
  const found = await post<DeliveryDay[] | undefined>('/app/city/get/order/deliveryTime', fields)
  const days = besidesMove(withLists(found ?? [], ['deliveryTime']).filter(({ day }) => day))
  // Presale goods can't come as soon as that.
  return contract?.isPresale && days.length > 2 ? days.slice(2) : days
}

const timesOf = (days: DeliveryDay[]) =>
  days.flatMap(({ day, deliveryTime = [] }) => deliveryTime.filter(Boolean).map(time => `${day} ${time}`))

/** The time, if it is another one than is proposed. */
export const chosenTime = ({ delivery: { days, time } }: Dated) =>
  time === timesOf(days)[0] ? undefined : time

/** Loads on which days the goods can come. The first time there is takes the place of one that they don't offer. */
export async function renewDays({ delivery, contract }: Dated) {
  delivery.days = await loadDays(contract)
  const times = timesOf(delivery.days)
  if (!times.includes(delivery.time)) delivery.time = times[0] ?? ''
}

/**
 * Whether the goods can still come when the user wants them: he may have left the order open for days. Otherwise he reads
 * which time is proposed now.
 */
export async function isInTime(draft: Dated) {
  const { way, time } = draft.delivery
  if (!way || !hasDeliveryTime(way)) return true
  await readPrecaution(() => renewDays(draft))
  const proposed = draft.delivery.time
  if (proposed === time) return true
  await alert(
    proposed
      ? `原配送时间已不可选，现改为“${proposed}”，请确认后再提交！`
      : '当前没有可选的配送时间，请稍后再试！',
  )
  return false
}

const movingDays = ['07月26日', '07月27日', '07月28日', '07月29日', '07月30日']
const lastMorning = '08:00-13:00'

/** While a warehouse moved in July 2022, these users got nothing from there after the first morning. */
export function besidesMove(days: DeliveryDay[]) {
  if (new Date().getFullYear() !== 2022 || !isServedByMovedWarehouse()) return days
  return days.flatMap(entry => {
    const date = movingDays.find(one => entry.day.includes(one))
    if (!date) return entry
    const isMorning = date === movingDays[0] && entry.deliveryTime?.includes(lastMorning)
    return isMorning ? { day: '07月26日(周二)', deliveryTime: [lastMorning] } : []
  })
}
