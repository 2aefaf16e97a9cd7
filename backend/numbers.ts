import type { World } from './world'

/** As long as the real ones: lists show only a part. Orders, returns, orders by photo, art paint and its repairs. */
export function newNumber(
  world: World,
  kind: 'XS' | 'TH' | 'PZ' | 'FW' | 'XB',
  time = world.now().getTime(),
) {
  const moment = new Date(time).toLocaleString('sv').replace(/\D/g, '')
  return kind + moment + String(world.nextId()).padStart(8, '0')
}
