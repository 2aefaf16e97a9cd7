import { momentText, type World } from './world'

/** As long as the real ones: lists show only a part. Orders, returns, orders by photo, art paint, its repairs and sample boards, requisitions, workers' material lists, activities, claims. */
export function newNumber(
  world: World,
  kind: 'XS' | 'TH' | 'PZ' | 'FW' | 'XB' | 'DY' | 'YH' | 'LD' | 'HD' | 'BX',
  time = world.now().getTime(),
) {
  const moment = momentText(time).replace(/\D/g, '')
  return kind + moment + String(world.nextId()).padStart(8, '0')
}

/** Stands on a sample board, and is read to others. */
export const newBoardNumber = (world: World) => `YB${world.nextId()}`
