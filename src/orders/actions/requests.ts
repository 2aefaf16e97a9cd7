import { copyText } from '@/core/texts/clipboard'
import { post, Refusal, withFreshToken } from '@/core/server/request'
import { me } from '@/core/user'
import { alert, confirm } from '@/platform/dialogs'
import type { OpenOptions } from '@/platform/views'
import type { Order } from '../order'

const notes = `1、订单一旦取消后，无法恢复。
2、订单取消后，已支付的金额将会在一个工作日内原路退还。
3、限时促销等购买优惠可能一并取消。
4、因商品已分拣等原因可能会导致订单取消失败。
5、若订单取消失败，系统将以短信的方式通知，请会员进行拒收或退货申请。（详细请参考Quendry平台退换货注意事项）`

/** Whether the order may be cancelled, and the user still wants to once he knows what follows. */
export async function mayCancel({ orderNo, isEngineeringOrder }: Order) {
  if (isEngineeringOrder && !(await isLastOfContract(orderNo))) return false
  return (await confirm(notes, { title: '提示', yes: '确定', no: '取消' })) === 'yes'
}

/** Orders of a contract are cancelled from the last one back; the user gets the numbers of those before it. */
async function isLastOfContract(orderNo: string) {
  try {
    await withFreshToken(() => post('/app/returnOrder/checkEngineeringOrderOfCancel', { ...me(), orderNo }))
    return true
  } catch (error) {
    const numbers = error instanceof Refusal && error.envelope.content
    if (!Array.isArray(numbers) || !numbers.length) throw error
    const text = `为了保障您和客户的利益，如需取消本订单，请您先取消订单：${numbers.join()}！`
    await alert(text, { title: '提示' })
    await copyText(numbers.join(), `订单号：${numbers.join()}，已复制成功！`)
    return false
  }
}

/** The screen on which goods of an order are returned; `returnNo` names an earlier return that is repeated. */
export function returnScreen(order: Order, returnNo?: string): OpenOptions {
  const { orderNo, customerId: cusId, deliveryType, isEngineeringOrder = false } = order
  const hasGroups = Number(order.returnWay) === 2 && !isEngineeringOrder
  return {
    view: hasGroups ? 'page/personal/myOrderReturns' : 'page/personal/myOrderReturnsold',
    extrasobj: { orderNo, cusId, deliveryType, isEngineeringOrder, returnNo },
  }
}
