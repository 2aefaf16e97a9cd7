import { post, Refusal } from '@/core/server/request'
import type { StatusReason, StatusReasons } from '@/popups/customer/follow-up'

/**
 * Splits a text with several reasons, which the server separates with "|". The id of a reason is its position in this
 * text. Empty reasons are left out.
 */
const splitReasons = (text = ''): StatusReason[] =>
  text
    .split('|')
    .map((desc, index) => ({ id: index + 1, desc }))
    .filter(({ desc }) => desc)

/** Finds the reasons why a building site can fail, be cancelled or be invalid. */
export async function findSiteStatusReasons(): Promise<StatusReasons> {
  type Lists = Partial<Record<`attribute${1 | 2 | 3}`, string>>
  const lists = await post<Lists | undefined>('/app/parameters/getParametersInfo', { id: 3 })
  if (!lists) throw new Refusal({ code: 0 })
  return {
    failList: splitReasons(lists.attribute1),
    cancelList: splitReasons(lists.attribute2),
    invalidList: splitReasons(lists.attribute3),
  }
}
