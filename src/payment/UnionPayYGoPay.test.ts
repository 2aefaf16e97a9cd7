/*
 * Checks what readBankForm takes out of the bank's page, and which views remain once the user has
 * left the payment screen and answered whether he has paid. Each test starts a new app with a
 * member signed in.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { questions } from '@/platform/dialogs'
import { goBack, viewStack } from '@/platform/views'
import { readBankForm, type BankExtras } from './bank-card'

let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  app = await startTestApp()
  await signInAs('member')
})

const dataHtml = `<script>steal()</script><form action="https://bank.test/pay?a=1" method="post">
  <input type="hidden" name="txnAmt" value="30000"><input type="submit" value="go"></form>`

test('of the bank’s page only the form counts, and only one that leads to a web page', () => {
  // The submit button is an input too, but it has no name, so it drops out.
  expect(readBankForm(dataHtml)).toEqual({
    address: 'https://bank.test/pay?a=1',
    fields: [{ name: 'txnAmt', value: '30000' }],
  })
  expect(readBankForm(dataHtml.replace('https://bank.test/', 'javascript:'))).toBeUndefined()
  expect(readBankForm('系统维护中')).toBeUndefined()
})

// With `billfrom`, even a "yes" leaves the screens beneath as they were. Without it, "yes" puts
// orderSuccess on top and removes order, chooseGift and myOrderList.
test.each<[answer: 'yes' | 'no', beneath: string[], extras: Partial<BankExtras>, left: string[]]>([
  ['no', ['order'], {}, ['order']],
  ['yes', ['chooseGift', 'order'], {}, ['orderSuccess']],
  ['yes', ['myOrderList', 'myOrderDetail'], {}, ['myOrderDetail', 'orderSuccess']],
  ['yes', ['billList', 'payBill'], { billfrom: 1 }, ['billList', 'payBill']],
])('the user says whether he has paid: "%s" above %j', async (answer, beneath, extras, left) => {
  // Stubbed on the prototype, so that no form is really sent and the call can still be counted.
  const sent = vi.spyOn(HTMLFormElement.prototype, 'submit').mockReturnValue()
  for (const id of beneath) openEmptyScreen(id)
  const bank = await app.open({ view: 'page/personal/UnionPayYGoPay', extrasobj: { dataHtml, ...extras } })
  await bank.findByTitle('银联支付')
  expect(sent).toHaveBeenCalledOnce()
  goBack()
  expect(questions[0]?.text).toBe('请确认已完成支付!')
  questions[0]!.answer(answer)
  await vi.waitFor(() => expect(viewStack.map(({ id }) => id)).toEqual(left))
})
