import { momentText, type World } from './world'

/**
 * Returns a new document number, as long as a real one, because some lists show only a part of it.
 * The kinds are: `XS` order, `TH` return, `PZ` order by photo, `FW` art-paint order, `XB` its repair, `DY` its sample
 * board, `YH` requisition of a franchise store, `LD` worker's material list, `HD` activity, `BX` expense claim.
 */
export function newNumber(
  world: World,
  kind: 'XS' | 'TH' | 'PZ' | 'FW' | 'XB' | 'DY' | 'YH' | 'LD' | 'HD' | 'BX',
  time = world.now().getTime(),
) {
  const moment = momentText(time).replace(/\D/g, '')
  return kind + moment + String(world.nextId()).padStart(8, '0')
}

/** Returns a short number, because people read it out from the sample board. */
export const newSampleBoardNumber = (world: World) => `YB${world.nextId()}`
