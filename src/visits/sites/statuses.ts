import { post } from '@/core/request'
import type { Reason, ReasonInfo } from '@/popups/customer/follow-up'

/** How far a site can be, in the words that the server knows. */
export const statuses = [
  '待基检',
  '需求延后单',
  '已基检未报价',
  '已基检已报价',
  '已签约',
  '签约失败',
  '订单取消',
  '无效单',
]

export const tabs = { open: '进行中', all: '全部' }

/** What is asked for in a tab. */
export const statusesIn: Record<string, string[]> = {
  open: ['待基检', '已基检未报价', '已基检已报价', '需求延后单'],
  all: statuses,
}

/** Reasons stand in one text; their numbers count the empty ones, too. */
const reasonsIn = (text = ''): Reason[] =>
  text
    .split('|')
    .map((desc, index) => ({ id: index + 1, desc }))
    .filter(({ desc }) => desc)

/** Why a site comes to nothing. */
export async function findReasons(): Promise<ReasonInfo | undefined> {
  type Lists = Partial<Record<`attribute${1 | 2 | 3}`, string>>
  const lists = await post<Lists | undefined>('/app/parameters/getParametersInfo', { id: 3 })
  return (
    lists && {
      failList: reasonsIn(lists.attribute1),
      cancelList: reasonsIn(lists.attribute2),
      invalidList: reasonsIn(lists.attribute3),
    }
  )
}
