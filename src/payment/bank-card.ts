import { postForPage, Refusal } from '@/core/server/request'
import { webAddress } from '@/core/texts/web-address'
import { alert } from '@/platform/dialogs'
import { ask } from '@/platform/views'

export interface BankExtras {
  /** The page with the bank's form. */
  dataHtml: string
  /** What is paid; a top-up has none. */
  orderNumber?: string
  /** A bill or a top-up: the user comes back to it. */
  billfrom?: 1
}

/** The bank's page for a document; without one the user has read why. */
async function findBankPage(document: string, fields: object) {
  try {
    return await postForPage(`/app/unionpay/${document}/pay/html`, fields)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    void alert(error.message || '支付失败,请重试！')
    return undefined
  }
}

/**
 * Lets the user pay a document on the bank's page: "order", "bill", "recharge". "atBank": he may have paid, and the page has
 * led him on. "paid": he has topped up, as he says, and no record would ever tell that he is right.
 */
export async function payByBank(
  opener: string,
  document: string,
  fields: object,
  of: Omit<BankExtras, 'dataHtml'>,
): Promise<'paid' | 'unpaid' | 'atBank'> {
  const dataHtml = await findBankPage(document, fields)
  if (!dataHtml) return 'unpaid'
  const extrasobj = { dataHtml, ...of }
  const answer = await ask({ view: 'page/personal/UnionPayYGoPay', extrasobj }, opener)
  return answer === 'unpaid' || (answer === 'paid' && !of.orderNumber) ? answer : 'atBank'
}

/** Where the bank's form goes, and what it says. The rest of its page would run beside the user's login. */
export function readBankForm(html: string) {
  const form = new DOMParser().parseFromString(html, 'text/html').querySelector('form')
  const address = webAddress(form?.getAttribute('action'))
  if (!form || !address) return undefined
  const fields = Array.from(form.querySelectorAll('input'), ({ name, value }) => ({ name, value }))
  return { address, fields: fields.filter(({ name }) => name) }
}
