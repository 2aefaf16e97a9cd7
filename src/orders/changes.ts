import { useView } from '@/platform/use-view'
import { fire, openViews } from '@/platform/views'

/** For whoever has paid, cancelled, received, rated or returned something: all screens that show the order follow. */
export function orderChanged(orderNo: string) {
  for (const id of ['center.html', 'center']) fire(id, 'OrderNumR')
  for (const { id } of openViews()) fire(id, 'orderChanged', { orderNo })
}

/** Loads again what a screen shows of an order, or of several, once one has changed; without a number, of any order. */
export const useOrderChanges = (load: () => unknown, shown?: string | (() => (string | undefined)[])) =>
  useView().on<{ orderNo: string }>('orderChanged', ({ orderNo }) => {
    const numbers = typeof shown === 'function' ? shown() : [shown ?? orderNo]
    if (numbers.includes(orderNo)) load()
  })
