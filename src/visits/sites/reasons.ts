import { post, Refusal } from '@/core/server/request'
import type { Reason, ReasonInfo } from '@/popups/customer/follow-up'

/** Reasons stand in one text; their numbers count the empty ones, too. */
const reasonsIn = (text = ''): Reason[] =>
  text
    .split('|')
    .map((desc, index) => ({ id: index + 1, desc }))
    .filter(({ desc }) => desc)

/** Why a site comes to nothing. */
export async function findReasons(): Promise<ReasonInfo> {
  type Lists = Partial<Record<`attribute${1 | 2 | 3}`, string>>
  const lists = await post<Lists | undefined>('/app/parameters/getParametersInfo', { id: 3 })
  if (!lists) throw new Refusal({ code: 0 })
  return {
    failList: reasonsIn(lists.attribute1),
    cancelList: reasonsIn(lists.attribute2),
    invalidList: reasonsIn(lists.attribute3),
  }
}
