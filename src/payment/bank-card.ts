import { postForHtml, Refusal } from '@/core/server/request'
import { validWebAddress } from '@/core/texts/web-address'
import { alert } from '@/platform/dialogs'
import { askPopup } from '@/platform/views'

export interface BankExtras {
  /** The HTML of the bank's page with the payment form. */
  dataHtml: string
  /** The number of the order or the bill. Missing for a top-up. */
  orderNumber?: string
  /** Set for a bill or a top-up: after the payment the user returns to its screen, and sees no page about an order. */
  billfrom?: 1
}

/** Loads the bank's page for a payment. Returns nothing if the server refuses: the user has then read why. */
async function findBankPage(document: string, fields: object) {
  try {
    return await postForHtml(`/app/unionpay/${document}/pay/html`, fields)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    void alert(error.message || '支付失败,请重试！')
    return undefined
  }
}

/**
 * Lets the user pay an order, a bill or a top-up (`document`: "order", "bill", "recharge") on the bank's page.
 * Returns "paid" if the user says that a top-up is paid: no record can confirm this. Returns "atBank" if the user may
 * have paid: the record of the order or the bill will show it.
 */
export async function payOnBankPage(
  opener: string,
  document: string,
  fields: object,
  of: Omit<BankExtras, 'dataHtml'>,
): Promise<'paid' | 'unpaid' | 'atBank'> {
  const dataHtml = await findBankPage(document, fields)
  if (!dataHtml) return 'unpaid'
  const extrasobj = { dataHtml, ...of }
  const answer = await askPopup({ view: 'page/personal/UnionPayYGoPay', extrasobj }, opener)
  return answer === 'unpaid' || (answer === 'paid' && !of.orderNumber) ? answer : 'atBank'
}

/**
 * Returns the address and the fields of the form in the bank's page. The rest of the page is left out: its scripts
 * could use the user's login.
 */
export function readBankForm(html: string) {
  const form = new DOMParser().parseFromString(html, 'text/html').querySelector('form')
  const address = validWebAddress(form?.getAttribute('action'))
  if (!form || !address) return undefined
  const fields = Array.from(form.querySelectorAll('input'), ({ name, value }) => ({ name, value }))
  return { address, fields: fields.filter(({ name }) => name) }
}
