import { outsideRefusal } from '@/core/server/outside-service'
import { settings } from '@/core/app/settings'

export type MapService = 'national' | 'amap'

export const noMap = '地图服务尚未开通，请手动填写地址！'

export function checkKey(key: string, message = noMap) {
  if (!key) throw outsideRefusal(message)
}

/** Where the squares of a map lie, layer upon layer: {x} and {y} of the zoom level {z}. Nothing without a key. */
export function tileAddresses(service: MapService) {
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
