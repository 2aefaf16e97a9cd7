import { settings } from '@/core/app/settings'
import { findAmapRegion } from '@/maps/amap'
import type { NamedPoint } from '@/maps/points'
import { mustHaveMapKey } from '@/maps/services'

export const shipmentProvince = '四川省'

export interface ShipmentDestination extends NamedPoint {
  quantity: number
  /** One of the six cities with the largest quantities. */
  isLargest: boolean
}

/**
 * Returns the outline of the province, and its cities, sorted by the quantity shipped there. The quantities are random
 * samples, because no server knows them.
 */
export async function loadMapWithRandomShipments() {
  mustHaveMapKey(settings.amap.key, '地图服务尚未开通！')
  const region = await findAmapRegion(shipmentProvince)
  if (!region) return undefined
  const destinations = region.parts
    .map(city => ({ ...city, quantity: Math.floor(Math.random() * 1001) }))
    .sort((one, other) => other.quantity - one.quantity)
    .map((city, index): ShipmentDestination => ({ ...city, isLargest: index < 6 }))
  return { outline: region.outline, destinations }
}
