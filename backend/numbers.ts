import type { World } from './world'

/** The number of an order, a return, an order by photo or one of art paint. It is as long as the real ones: lists show only a part. */
export function newNumber(
  world: World,
  kind: 'XS' | 'TH' | 'PZ' | 'FW' | 'XB',
  time = world.now().getTime(),
) {
  const moment = new Date(time).toLocaleString('sv').replace(/\D/g, '')
  return kind + moment + String(world.nextId()).padStart(8, '0')
}
