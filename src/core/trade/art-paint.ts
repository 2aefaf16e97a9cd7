import { store } from '@/platform/store'
import type { Opener } from '@/platform/use-view'
import { allOpenViews, type ExtrasOf } from '@/platform/views'
import { knownArtRights } from '../server/feeds'
import { identityType } from '../user'

/**
 * Returns whether the user may add work steps to the goods of an art-paint line, or leave some out. Both change the
 * price. 0: neither, 1: only add, 2: only leave out, any other number: both.
 */
export function workStepChangeRight(companyFlag: string | undefined) {
  const rights = store.record('configArtInfo')
  return parseInt(String(rights?.[`isChangePrice-${companyFlag}`]), 10) || 0
}

/** Returns texts with the prices of added and omitted work steps, as far as the user may change these steps. */
export function workStepPriceTexts(line: {
  companyFlag?: string
  addProcedure?: number | string
  subtractProcedure?: number | string
}) {
  const { addProcedure, subtractProcedure } = line
  const right = workStepChangeRight(line.companyFlag)
  if (!right || !(Number(addProcedure) || Number(subtractProcedure))) return []
  return [
    ...(right === 2 ? [] : [`加工序 ${addProcedure || '-'}元/平米`]),
    ...(right === 1 ? [] : [`减工序 ${subtractProcedure || '-'}元/平米`]),
  ]
}

const detail = 'page/artPaint/artPaintDetail'

/** Several art-paint orders can be open at once. */
export const isArtOrderView = (viewId = '') => /^artPaintDetail(-|$)/.test(viewId)
export const findOpenArtOrders = () => allOpenViews().filter(({ id }) => isArtOrderView(id))

interface Origin extends Omit<ExtrasOf<typeof detail>, 'artLacquerNo'> {
  /** The id for the new view. Not used if the order is already open. */
  id?: string
}

/**
 * Opens an art-paint order. If the order is already open, its view comes to the front with everything that the user has
 * typed there. Lists can also pass what they know of the order and the user.
 */
export function openArtOrder(view: Opener, artLacquerNo: string, { id, ...origin }: Origin = {}) {
  // The same order can also be open in a second view, where designs are sent.
  const isSame = (extras: ExtrasOf<typeof detail>) =>
    String(extras.artLacquerNo) === artLacquerNo && Boolean(extras.infoDic) === Boolean(origin.infoDic)
  const open = findOpenArtOrders().find(({ extras }) => isSame(extras))
  if (open) return view.open({ view: detail, id: open.id, extrasobj: open.extras })
  const known = { parentTitle: '效果订单', configArtInfo: knownArtRights(), identityType: identityType() }
  return view.open({ view: detail, id, extrasobj: { ...known, ...origin, artLacquerNo }, create: true })
}
