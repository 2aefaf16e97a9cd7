import { outsideServiceRefusal } from '@/core/server/outside-service'
import { settings } from '@/core/app/settings'

export type MapService = 'national' | 'amap'

export const noMapText = '地图服务尚未开通，请手动填写地址！'

export function mustHaveMapKey(key: string, message = noMapText) {
  if (!key) throw outsideServiceRefusal(message)
}

/**
 * Returns the URLs of the map's tiles, one URL for each layer. Leaflet fills in the zoom level {z} and the tile's {x}
 * and {y}. Returns nothing without a key for the service.
 */
export function mapTileUrls(service: MapService) {
  const { nationalMap, amap } = settings
  if (service === 'amap')
    return amap.key
      ? [`${amap.tiles}/appmaptile?lang=zh_cn&size=1&scale=1&style=8&x={x}&y={y}&z={z}`]
      : undefined
  if (!nationalMap.key) return undefined
  const format = 'SERVICE=WMTS&REQUEST=GetTile&VERSION=1.0.0&STYLE=default&FORMAT=tiles&TILEMATRIXSET=w'
  const square = `TILEMATRIX={z}&TILEROW={y}&TILECOL={x}&tk=${nationalMap.key}`
  return ['vec', 'cva'].map(
    layer => `${nationalMap.tiles}/${layer}_w/wmts?${format}&LAYER=${layer}&${square}`,
  )
}
