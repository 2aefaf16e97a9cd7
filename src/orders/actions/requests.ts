import { copyText } from '@/core/texts/clipboard'
import { post, Refusal, readWithFreshToken } from '@/core/server/request'
import { me } from '@/core/user'
import { alert, askYesOrNo } from '@/platform/dialogs'
import type { OpenOptions } from '@/platform/views'
import type { CustomerOrder } from '../order'

const notes = `1、订单一旦取消后，无法恢复。
2、订单取消后，已支付的金额将会在一个工作日内原路退还。
3、限时促销等购买优惠可能一并取消。
4、因商品已分拣等原因可能会导致订单取消失败。
5、若订单取消失败，系统将以短信的方式通知，请会员进行拒收或退货申请。（详细请参考Quendry平台退换货注意事项）`

/** Returns whether the order may be cancelled and the user agrees to the consequences. */
export async function askWhetherToCancel({ orderNo, isEngineeringOrder }: CustomerOrder) {
  if (isEngineeringOrder && !(await isLastOfContract(orderNo))) return false
  return (await askYesOrNo(notes, { title: '提示', yes: '确定', no: '取消' })) === 'yes'
}

/**
 * Returns whether the order is the last one of its contract. If not, the user gets the numbers of the orders
 * to cancel first.
 */
async function isLastOfContract(orderNo: string) {
  try {
    await readWithFreshToken(() =>
      post('/app/returnOrder/checkEngineeringOrderOfCancel', { ...me(), orderNo }),
    )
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

/** `returnNo` is the number of an earlier return that is repeated. */
export function returnFormScreen(order: CustomerOrder, returnNo?: string): OpenOptions {
  const { orderNo, customerId: cusId, deliveryType, isEngineeringOrder = false } = order
  const hasGroups = Number(order.returnWay) === 2 && !isEngineeringOrder
  return {
    view: hasGroups ? 'page/personal/myOrderReturns' : 'page/personal/myOrderReturnsold',
    extrasobj: { orderNo, cusId, deliveryType, isEngineeringOrder, returnNo },
  }
}
