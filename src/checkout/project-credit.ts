import { roundTo } from '@/core/texts/format'
import { send } from '@/core/server/request'
import { forServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import { isCorvaleStore, type OrderDraft } from './order-draft'
import { totalsOf } from './totals'

// The partner firm Corvale says how much each of its building projects may buy. The contract number of the delivery
// address names the project.

export interface ProjectCredit {
  /** Missing where the firm has set none: such a project can buy nothing. */
  limit?: number
  available: number
}

export interface SentCredit {
  creditLimit?: number
  creditLimitAvailable?: number
}

export async function findProjectCredit(itemNo: string): Promise<ProjectCredit> {
  const { envelope } = await send<SentCredit>(
    '/app/order/verificationCvItemManageCreditLimit',
    forServedCustomer({ ...me(), itemNo }),
  )
  const { code, content } = envelope
  if (code !== 0 || !content) return { available: 0 }
  return { limit: content.creditLimit ?? 0, available: content.creditLimitAvailable ?? 0 }
}

/** Why the order is too dear for its project; an empty text when it is not. */
export function creditProblem(draft: OrderDraft, { limit, available }: ProjectCredit = { available: 0 }) {
  const payable = roundTo(totalsOf(draft).payable)
  if (available >= payable) return ''
  return limit === undefined
    ? '此工地未配置使用金额，请联系Corvale项目负责人处理！'
    : `此项目可用金额：${available}元，小于应付金额：${payable.toFixed(2)}元，不能下单哦！请咨询Corvale项目负责人！`
}

/**
 * Why an order of the partner firm can't be placed; an empty text for all that can. The credit is asked for anew: other
 * orders may have used it, or it was never known. Without an answer it throws.
 */
export async function projectProblem(draft: OrderDraft) {
  if (!isCorvaleStore(draft)) return ''
  const { contractNo } = draft.delivery.address ?? {}
  return creditProblem(draft, contractNo ? await findProjectCredit(contractNo) : undefined)
}
