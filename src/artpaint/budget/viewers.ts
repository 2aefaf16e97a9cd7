import { hasAuthChangeStore } from '@/core/staff'
import { isWVStore } from '@/core/rules'
import { is } from '@/core/user'
import { artLines, getUserArtBrandList, type ArtLine } from '../lines'
import type { BudgetExtras } from './budget'

// Effects are sold by people who know them. Everybody else may look, and reads whom to call.

export const callExpert = '效果产品需要专业人员为您服务，请您联系客服或至门店洽谈！'

/** Whether the user goes no further than the budget. Dispatchers change the orders that they lead. */
export function onlyLooks({
  isDispatcher,
  orderInfo,
}: Pick<BudgetExtras, 'isDispatcher' | 'orderInfo'> = {}) {
  if (isDispatcher && orderInfo) return false
  return is('projectManager', 'worker', 'member', 'artCentre') || hasAuthChangeStore()
}

/** The lines that the store lists: what the user sells, or all where he sells none. */
export function offeredLines(isDispatcher?: boolean): ArtLine[] {
  const own = getUserArtBrandList()
  if (own.length) return own
  if (isWVStore()) return ['WV', 'SN', 'MV', 'QDR', 'ZP']
  return isDispatcher ? artLines : artLines.filter(line => line !== 'WV')
}
