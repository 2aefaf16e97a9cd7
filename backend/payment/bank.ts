import type { Context } from 'hono'
import { getContext } from 'hono/context-storage'
import { onServices } from '../drawings'
import { htmlPage } from '../html-page'
import { records, type Area, type World } from '../world'

// The bank, where what an area has prepared is paid by card.

const bankOrders = records(() => new Map<string, { amount: number; paid: () => void }>())

const page = (content: string) =>
  getContext().html(htmlPage('测试银行', 'body { text-align: center }', content))

/** The form that leads to the bank, as its own software makes it. */
export function bankForm(world: World, paid: () => void, amount: number) {
  const number = `bank${world.nextId()}`
  bankOrders(world).set(number, { amount, paid })
  const action = onServices('/bank/pay')
  return page(`<form action="${action}" method="post"><input type="hidden" name="number" value="${number}"></form>
<script>document.forms[0].submit()</script>`)
}

export const services: Area = ({ app, world }) => {
  const asked = async (context: Context) => {
    const { number } = await context.req.parseBody()
    return { number, order: bankOrders(world).get(String(number)) }
  }
  app.post('/bank/pay', async context => {
    const { number, order } = await asked(context)
    if (!order) return page('<p>订单不存在</p>')
    return page(`<p>应付 ¥${order.amount}</p>
<form action="paid" method="post"><input type="hidden" name="number" value="${String(number)}"><button>确认支付</button></form>`)
  })
  app.post('/bank/paid', async context => {
    const { number, order } = await asked(context)
    bankOrders(world).delete(String(number))
    order?.paid()
    return page(`<p>${order ? '支付成功' : '订单不存在'}</p>`)
  })
}
