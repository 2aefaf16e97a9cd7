import { post } from '@/core/request'
import { userHas } from '@/core/rules'
import { currentUser, identityType, is } from '@/core/user'
import { store } from '@/platform/store'
import type { OrderDraft } from '../order-draft'

/** A day on which goods can come, "07月26日(周二)", with its times, "08:00-13:00". */
export interface DeliveryDay {
  day: string
  deliveryTime?: string[]
}

export async function loadDeliveryDays(contract?: OrderDraft['contract']) {
  const fields = { cityId: store.get('userCity') ?? '', userType: identityType() ?? '' }
  const days = besidesMove(
    (await post<DeliveryDay[] | undefined>('/app/city/get/order/deliveryTime', fields)) ?? [],
  )
  // Presale goods can't come as soon as that.
  return contract?.isPresale && days.length > 2 ? days.slice(2) : days
}

/** The first time there is, as an order names it. */
export function firstTime(days: DeliveryDay[] = []) {
  const [first] = days.flatMap(({ day, deliveryTime = [] }) =>
    deliveryTime.filter(Boolean).map(time => `${day} ${time}`),
  )
  return first
}

const movingDays = ['07月26日', '07月27日', '07月28日', '07月29日', '07月30日']
const lastMorning = '08:00-13:00'

/** While a warehouse moved in July 2022, these users got nothing from there after the first morning. */
export function besidesMove(days: DeliveryDay[]) {
  if (new Date().getFullYear() !== 2022 || !isServedByMoved()) return days
  return days.flatMap(entry => {
    const date = movingDays.find(one => entry.day.includes(one))
    if (!date) return entry
    const isMorning = date === movingDays[0] && entry.deliveryTime?.includes(lastMorning)
    return isMorning ? { day: '07月26日(周二)', deliveryTime: [lastMorning] } : []
  })
}

const isServedByMoved = () =>
  userHas('number', 'PCC001', 'SCJCGYW', 'WVSYB001', 'TWK001', 'ASC001', 'ZOD001', 'NVL001', 'QDRC01') ||
  (userHas('cityId', 1) && (is('member') || currentUser()?.type === undefined))
