import { settings } from '@/core/app/settings'
import { regionNamed } from '@/maps/amap'
import type { NamedPoint } from '@/maps/points'
import { checkKey } from '@/maps/services'

export const province = '四川省'

export interface Destination extends NamedPoint {
  quantity: number
  /** One of the six with the largest quantities. */
  isLargest: boolean
}

/** The province with what was shipped to its cities, the most first. No server tells the quantities yet: they are samples. */
export async function loadShipments() {
  checkKey(settings.amap.key, '地图服务尚未开通！')
  const region = await regionNamed(province)
  if (!region) return undefined
  const destinations = region.parts
    .map(city => ({ ...city, quantity: Math.floor(Math.random() * 1001) }))
    .sort((one, other) => other.quantity - one.quantity)
    .map((city, index): Destination => ({ ...city, isLargest: index < 6 }))
  return { outline: region.outline, destinations }
}
