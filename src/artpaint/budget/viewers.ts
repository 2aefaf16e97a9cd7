import { isOfWestvaleInChengdu } from '@/core/rules'
import { mayChangePriceList } from '@/core/user/staff'
import { linesOfUser } from '../lines'
import { partInArtPaint } from '../roles'
import type { BudgetExtras } from './budget'

// Effects are sold by people who know them. Everybody else may look, and reads whom to call.

export const callExpert = '效果产品需要专业人员为您服务，请您联系客服或至门店洽谈！'

type Led = Pick<BudgetExtras, 'isDispatcher' | 'orderInfo'>

/** Dispatchers change the orders that they lead. */
const leads = ({ isDispatcher, orderInfo }: Led) => Boolean(isDispatcher && orderInfo)

export const onlyLooks = (budget: Led = {}) => partInArtPaint() !== 'sells' && !leads(budget)

/** Whether the user goes on from a budget; who looks at other stores' prices does not. */
export const mayOrder = (budget: Led = {}) => leads(budget) || !(onlyLooks(budget) || mayChangePriceList())

/** The lines whose agreements belong to a budget; without any, those that the user's company sells. */
export const agreedLines = () => (isOfWestvaleInChengdu() ? undefined : linesOfUser().join())
