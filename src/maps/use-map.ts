import 'leaflet/dist/leaflet.css'
import { control, map as createMap, tileLayer, type LatLngTuple, type Map as LeafletMap } from 'leaflet'
import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { headquartersCity, cityOfUser } from '@/core/texts/cities'
import type { Point } from './points'
import { mapTileUrls, type MapService } from './services'

export const toLeafletPoint = ({ latitude, longitude }: Point): LatLngTuple => [latitude, longitude]

/**
 * Shows a map in the element `box` until the component closes. `draw` adds places to the map and can move it to them;
 * otherwise the map opens in the user's city. Returns false if there is no map, because the service's key is missing.
 */
export function useMap(
  box: Readonly<Ref<HTMLElement | null>>,
  service: MapService,
  draw: (map: LeafletMap) => void,
) {
  const layers = mapTileUrls(service)
  let end = () => {}

  onMounted(() => {
    if (!layers || !box.value) return
    const zoom = service === 'amap' ? 15 : 13
    // With inertia, the map would move on after the user has let it go.
    const map = createMap(box.value, { attributionControl: false, zoomControl: false, inertia: false, zoom })
    control.zoom({ position: 'bottomleft', zoomInTitle: '放大', zoomOutTitle: '缩小' }).addTo(map)
    for (const layer of layers) tileLayer(layer, { maxZoom: 18 }).addTo(map)
    draw(map)
    if (map.getZoom() === undefined) map.setView(toLeafletPoint(cityOfUser() ?? headquartersCity), zoom)

    const resized = new ResizeObserver(() => map.invalidateSize())
    resized.observe(box.value)
    end = () => {
      resized.disconnect()
      // Leaflet needs the map until a running zoom has ended.
      if (map.getPane('mapPane')!.matches('.leaflet-zoom-anim')) map.once('moveend', () => map.remove())
      else map.remove()
    }
  })
  onBeforeUnmount(() => end())

  return Boolean(layers)
}

/** Leaves room for the labels. A single point is centred. */
export function showAllPoints(map: LeafletMap, points: Point[]) {
  const [first, ...others] = points.map(toLeafletPoint)
  if (!first) return
  if (!others.length) map.setView(first, map.getZoom() ?? map.options.zoom)
  else
    map.fitBounds([first, ...others], {
      paddingTopLeft: [60, 90],
      paddingBottomRight: [60, 20],
      maxZoom: map.options.zoom,
    })
}
