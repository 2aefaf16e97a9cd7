/** All statuses that a building site can have, as the server names them. */
export const siteStatuses = [
  '待基检',
  '需求延后单',
  '已基检未报价',
  '已基检已报价',
  '已签约',
  '签约失败',
  '订单取消',
  '无效单',
]

export const siteTabs = { open: '进行中', all: '全部' }

export const statusesOfTab: Record<string, string[]> = {
  open: ['待基检', '已基检未报价', '已基检已报价', '需求延后单'],
  all: siteStatuses,
}
