import { store } from '@/platform/store'
import type { Opener } from '@/platform/use-view'
import { openViews, type ExtrasOf } from '@/platform/views'
import { knownArtRights } from '../server/feeds'
import { identityType } from '../user'

/**
 * Which working steps the user may add to or leave out of goods of an art-paint line, and so change their price:
 * 0 none, 1 only add, 2 only leave out, anything else both.
 */
export function getProcedureAuth(companyFlag: string | undefined) {
  const rights = store.record('configArtInfo')
  return parseInt(String(rights?.[`isChangePrice-${companyFlag}`]), 10) || 0
}

/** What the steps added and left out cost at a line of art paint, as far as the user may change them. */
export function procedurePrices(line: {
  companyFlag?: string
  addProcedure?: number | string
  subtractProcedure?: number | string
}) {
  const { addProcedure, subtractProcedure } = line
  const right = getProcedureAuth(line.companyFlag)
  if (!right || !(Number(addProcedure) || Number(subtractProcedure))) return []
  return [
    ...(right === 2 ? [] : [`加工序 ${addProcedure || '-'}元/平米`]),
    ...(right === 1 ? [] : [`减工序 ${subtractProcedure || '-'}元/平米`]),
  ]
}

const detail = 'page/artPaint/artPaintDetail'

/** Whether a view shows an art-paint order: several can be open. */
export const showsArtOrder = (viewId = '') => /^artPaintDetail(-|$)/.test(viewId)
export const openArtOrders = () => openViews().filter(({ id }) => showsArtOrder(id))

interface Origin extends Omit<ExtrasOf<typeof detail>, 'artLacquerNo'> {
  /** What the view is called when it is not open yet. */
  id?: string
}

/**
 * Opens an art-paint order. One that is open comes to the front with what was typed in it, wherever the user comes from;
 * others stay beside it. Lists say what they know of the order and of the user.
 */
export function openArtOrder(view: Opener, artLacquerNo: string, { id, ...origin }: Origin = {}) {
  // Designs that have to be sent are handled in a look of their own.
  const isSame = (extras: ExtrasOf<typeof detail>) =>
    String(extras.artLacquerNo) === artLacquerNo && Boolean(extras.infoDic) === Boolean(origin.infoDic)
  const open = openArtOrders().find(({ extras }) => isSame(extras))
  if (open) return view.open({ view: detail, id: open.id, extrasobj: open.extras })
  const known = { parentTitle: '效果订单', configArtInfo: knownArtRights(), identityType: identityType() }
  return view.open({ view: detail, id, extrasobj: { ...known, ...origin, artLacquerNo }, create: true })
}
