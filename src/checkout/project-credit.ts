import { roundTo } from '@/core/texts/format'
import { postAllowingRefusal } from '@/core/server/request'
import { withIdsOfServedFirm } from '@/core/user/staff'
import { me } from '@/core/user'
import { hasCorvaleRules, type CheckoutDraft } from './order-draft'
import { checkoutTotals } from './totals'

// The partner firm Corvale limits what each of its building projects may buy. The contract number of the
// delivery address names the project.

export interface ProjectCredit {
  /** Missing if Corvale has set no limit. The project can't buy anything then. */
  limit?: number
  available: number
}

export interface SentCredit {
  creditLimit?: number
  creditLimitAvailable?: number
}

export async function findProjectCredit(itemNo: string): Promise<ProjectCredit> {
  const { envelope } = await postAllowingRefusal<SentCredit>(
    '/app/order/verificationCvItemManageCreditLimit',
    withIdsOfServedFirm({ ...me(), itemNo }),
  )
  const { code, content } = envelope
  if (code !== 0 || !content) return { available: 0 }
  return { limit: content.creditLimit ?? 0, available: content.creditLimitAvailable ?? 0 }
}

/** Returns why the order is too expensive for its building project, or an empty text. */
export function creditProblem(draft: CheckoutDraft, { limit, available }: ProjectCredit = { available: 0 }) {
  const payable = roundTo(checkoutTotals(draft).payable)
  if (available >= payable) return ''
  return limit === undefined
    ? '此工地未配置使用金额，请联系Corvale项目负责人处理！'
    : `此项目可用金额：${available}元，小于应付金额：${payable.toFixed(2)}元，不能下单哦！请咨询Corvale项目负责人！`
}

/**
 * Returns why an order of the partner firm Corvale can't be placed, or an empty text. Always asks for the
 * current credit, because other orders may have used it. Throws if no answer comes.
 */
export async function loadCreditProblem(draft: CheckoutDraft) {
  if (!hasCorvaleRules(draft)) return ''
  const { contractNo } = draft.delivery.address ?? {}
  return creditProblem(draft, contractNo ? await findProjectCredit(contractNo) : undefined)
}
