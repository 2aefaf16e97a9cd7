import { goHomeAction } from '@/core/navigation'
import { fire } from '@/platform/views'

/** Shows the user what he has ordered. The checkout is over: its order exists, or may exist. */
export function showOrders() {
  goHomeAction('我的')
  fire('center.html', 'OrderNumR')
}
