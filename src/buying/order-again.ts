import type { Envelope } from '@/core/server/request'
import { useCreationWithoutDuplicates } from '@/core/server/create'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { scrollNextCartToAddedGoods } from './material-list'

interface OrderAgainOptions<Earlier> {
  /**
   * The Chinese word for the earlier record, such as "订单". It is part of the question whether to add the same goods
   * twice.
   */
  name: string
  numberOf: (earlier: Earlier) => string
  /** Adds the goods of the earlier record to the material list. */
  add: (earlier: Earlier) => Promise<Envelope>
  /** Opens the material list. */
  show: () => unknown
  /** The error message if the server gives no reason. */
  fallback?: string
}

/** Returns a function that adds the goods of an earlier record to the material list again, and then opens the list. */
export function useOrderAgain<Earlier>({ name, numberOf, add, show, fallback }: OrderAgainOptions<Earlier>) {
  const view = useView()
  let repeated = ''
  const goods = useCreationWithoutDuplicates('materialList', {
    owner: () => repeated,
    question: `此${name}的商品可能已经加入下料清单，确认再次加入吗？`,
    yes: '再次加入',
    no: '查看清单',
    show,
  })
  const { run } = useAction(
    async (earlier: Earlier) => {
      repeated = numberOf(earlier)
      scrollNextCartToAddedGoods()
      const { message } = await view.still(goods.create(() => add(earlier)))
      toast(message || '操作成功')
      show()
    },
    { fallback },
  )
  return run
}
