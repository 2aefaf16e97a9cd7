import { isWestvaleUserInChengdu } from '@/core/rules'
import { mayChoosePriceList } from '@/core/user/staff'
import { linesSoldByUser } from '../lines'
import { artPaintRole } from '../roles'
import type { BudgetExtras } from './budget'

// Only some roles sell effects. Other users can look at them, and this text tells whom to ask.

export const callExpertText = '效果产品需要专业人员为您服务，请您联系客服或至门店洽谈！'

type BudgetRights = Pick<BudgetExtras, 'isDispatcher' | 'orderInfo'>

const changesOrderAsDispatcher = ({ isDispatcher, orderInfo }: BudgetRights) =>
  Boolean(isDispatcher && orderInfo)

export const mayOnlyLook = (budget: BudgetRights = {}) =>
  artPaintRole() !== 'sells' && !changesOrderAsDispatcher(budget)

/** Users who look at the prices of other stores may not order. */
export const mayOrder = (budget: BudgetRights = {}) =>
  changesOrderAsDispatcher(budget) || !(mayOnlyLook(budget) || mayChoosePriceList())

/**
 * Returns the codes of the product lines whose agreements a budget shows, joined by commas. Undefined for users of
 * Westvale in Chengdu: one agreement covers all their lines.
 */
export const linesWithSeparateAgreements = () =>
  isWestvaleUserInChengdu() ? undefined : linesSoldByUser().join()
