/*
 * Drives the order page as a seller who orders for a customer, and checks when typed amounts are
 * cleared and what the user is told. Each test types a balance and an amount for the driver, then
 * changes something that affects the price. An alert has to be read before the next step, since
 * `questions` holds those still open.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert } from '../../test/app'
import { openOrder } from '../../test/order'
import { questions } from '@/platform/dialogs'

async function openForCustomer() {
  const { order, user } = await openOrder({
    as: 'seller',
    extras: { customerId: 600, customerType: 'MEMBER' },
  })
  const [balance] = await order.findAllByPlaceholderText<HTMLInputElement>('请输入使用金额')
  const type = async (field: HTMLInputElement, amount: string) => {
    await user.clear(field)
    await user.type(field, amount)
    // Leaving the field matters: the collected amount is checked only then.
    await user.tab()
  }
  const deliverTo = async (now: string | RegExp, next: RegExp) => {
    await user.click(await order.findByText(now))
    await user.click(await (await inView('address')).findByText(next))
    await order.findByText(next)
    // While the freight is being calculated, the check lets the amount stay, so a test must wait
    // for the end.
    await vi.waitFor(() => expect(order.queryByText('获取运费中...')).toBeNull())
  }
  const collected = order.getByPlaceholderText<HTMLInputElement>('由司机收取')
  return { balance: balance!, collected, order, user, type, deliverTo }
}

test('the driver collects what is due, or the amount is typed anew; others stay', async () => {
  const { balance, collected, user, type, deliverTo } = await openForCustomer()
  const refuses = async () => {
    expect(await readAlert()).toBe('请重新填写：代收金额 金额吧！')
    // The field is emptied only after the alert has been answered.
    await vi.waitFor(() => expect(collected.value).toBe(''))
  }
  await type(balance, '36')
  await type(collected, '500')
  await deliverTo('请选择收货地址', /益州名邸/)
  await refuses()
  expect(balance.value).toBe('36')

  // The freight to the second address is the same, so the typed amount stays.
  await type(collected, '500')
  await deliverTo(/益州名邸/, /二环路东三段/)
  expect(collected.value).toBe('500')

  // The collected amount is checked after the user has left the field of the balance.
  await user.type(balance, '0')
  expect([questions, collected.value]).toEqual([[], '500'])
  await user.tab()
  await refuses()
})

test('whoever takes another way from within a field reads once what to type anew', async () => {
  const { balance, collected, order, user, type } = await openForCustomer()
  await type(collected, '300')
  await user.type(balance, '36')
  await user.click(order.getByText('配送到店'))
  // Entries removed while a message is still open are added to its text, so one alert names both
  // amounts and none is left afterwards.
  expect(await readAlert()).toBe('请重新填写：信用额度 代收金额 金额吧！')
  expect([questions, balance.value]).toEqual([[], ''])
})
