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
