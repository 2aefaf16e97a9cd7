/*
 * Plays the bank in a card payment. bankForm files the order and returns a page that posts its
 * number to `/bank/pay`; the page there shows the amount, and its button leads to `/bank/paid`,
 * which calls `paid`. Between these steps the order waits in a map, and the forms carry just its
 * number.
 */
import type { Context } from 'hono'
import { getContext } from 'hono/context-storage'
import { servicesUrl } from '../drawings'
import { htmlPage } from '../html-page'
import { records, type Area, type World } from '../world'

// The bank's web pages, on which users pay by card.

const bankOrders = records(() => new Map<string, { amount: number; paid: () => void }>())

const bankPage = (content: string) =>
  getContext().html(htmlPage('测试银行', 'body { text-align: center }', content))

/** Returns the web page that sends the user on to the bank. `paid` is called after the payment. */
export function bankForm(world: World, paid: () => void, amount: number) {
  const number = `bank${world.nextId()}`
  bankOrders(world).set(number, { amount, paid })
  const action = servicesUrl('/bank/pay')
  return bankPage(`<form action="${action}" method="post"><input type="hidden" name="number" value="${number}"></form>
<script>document.forms[0].submit()</script>`)
}

export const services: Area = ({ app, world }) => {
  // A missing number becomes the text `undefined`, which finds no order.
  const asked = async (context: Context) => {
    const { number } = await context.req.parseBody()
    return { number, order: bankOrders(world).get(String(number)) }
  }
  app.post('/bank/pay', async context => {
    const { number, order } = await asked(context)
    if (!order) return bankPage('<p>订单不存在</p>')
    return bankPage(`<p>应付 ¥${order.amount}</p>
<form action="paid" method="post"><input type="hidden" name="number" value="${String(number)}"><button>确认支付</button></form>`)
  })
  app.post('/bank/paid', async context => {
    const { number, order } = await asked(context)
    // The order is removed before `paid` runs, so a form sent again later finds none and doesn't
    // count as a second payment.
    bankOrders(world).delete(String(number))
    order?.paid()
    return bankPage(`<p>${order ? '支付成功' : '订单不存在'}</p>`)
  })
}
