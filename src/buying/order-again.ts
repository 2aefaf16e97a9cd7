import type { Envelope } from '@/core/server/request'
import { useCreation } from '@/core/server/create'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { openCartAtAdded } from './material-list'

interface Again<Earlier> {
  /** What the user calls the record whose goods he wants again. */
  name: string
  numberOf: (earlier: Earlier) => string
  /** Puts the goods into the material list. */
  add: (earlier: Earlier) => Promise<Envelope>
  /** Shows the material list. */
  show: () => unknown
  /** What the user reads when the server names no reason for a failure. */
  fallback?: string
}

/** Puts the goods of an earlier record into the material list once more, and shows it. */
export function useOrderAgain<Earlier>({ name, numberOf, add, show, fallback }: Again<Earlier>) {
  const view = useView()
  let repeated = ''
  const goods = useCreation('materialList', {
    owner: () => repeated,
    question: `此${name}的商品可能已经加入下料清单，确认再次加入吗？`,
    yes: '再次加入',
    no: '查看清单',
    show,
  })
  const { run } = useAction(
    async (earlier: Earlier) => {
      repeated = numberOf(earlier)
      openCartAtAdded()
      const { message } = await view.still(goods.create(() => add(earlier)))
      toast(message || '操作成功')
      show()
    },
    { fallback },
  )
  return run
}
