import type { PayMethod } from '@/core/money/online-payment'
import type { Asker } from '@/platform/use-view'

// Opens a small dialog in which the user enters something: `await askInput(view, 'amount', { for: 'refund', title, max
// })`.

/** For each dialog, the question that it gets and the answer that it returns. */
export interface InputDialogs {
  amount: { takes: AmountQuestion; answers: string }
  processPrices: { takes: ProcessQuestion; answers: { add: string; subtract: string } }
  notice: { takes: ImportantNotice; answers: string }
  visited: { takes: { person?: Partial<NameAndPhone> }; answers: NameAndPhone }
  receiver: { takes: { person: NameAndPhone }; answers: NameAndPhone }
  customer: { takes: CustomerQuestion; answers: AddedCustomer }
  membership: { takes: MembershipQuestion; answers: { smsCode?: string } }
  visitCounts: {
    takes: { title: string; visit: Partial<VisitCounts> & { id: number } }
    answers: VisitCounts
  }
  requisitionPayment: { takes: { payMethod: PayMethod; orderNo: string }; answers: { money: string } }
}

export type InputDialog = keyof InputDialogs

/** Returns `undefined` if the user cancels. */
export const askInput = <Dialog extends InputDialog>(
  view: Asker,
  dialog: Dialog,
  question: InputDialogs[Dialog]['takes'],
) =>
  view.ask({ view: 'qdrCustomInputAlertView', extrasobj: { dialog, question } }) as Promise<
    InputDialogs[Dialog]['answers'] | undefined
  >

export interface AmountQuestion {
  for: 'deposit' | 'repayment' | 'refund'
  title: string
  max: number | string
}

/** Asks how much added or omitted work steps change the price per square metre. */
export interface ProcessQuestion {
  title: string
  /** The product line. It decides whether the user may add steps, leave some out, or both. */
  companyFlag: string
  add?: string | number
  subtract?: string | number
  /** The lower one of the retail price and the actual price. */
  max: number | string
}

/** Warns the user before an action that can't be undone. The answer is the text of the button that the user taps. */
export interface ImportantNotice {
  title: string
  more?: string
  buttons: string[]
}

export interface NameAndPhone {
  name: string
  phone: string
}

/** Asks for the name and phone of a new customer: a designer, who becomes a member, or a retail customer. */
export interface CustomerQuestion {
  type: 'MEMBER' | 'RETAIL'
  /** The word for the customer on this screen, such as "设计师". */
  who: string
  person?: NameAndPhone
}

/** The new customer (`designer…`) and the user who has added this customer (`assistEmp…`). */
export interface AddedCustomer {
  designerId: number
  designerName: string
  designerPhone: string
  assistEmpId: number | string
  assistEmpName: string
  assistEmpPhone?: string
}

/** Asks the user to confirm that a customer becomes a member. */
export interface MembershipQuestion {
  name: string
  mobile: string
  /** The customer has no account yet, so the user must enter a code that is sent to the customer's phone. */
  needsCode?: boolean
}

/**
 * The results of a visit: the number of new owners (`attribute4`), of chances for orders with labour and material (双包,
 * `attribute5`), and of new contacts through the customer (`attribute6`).
 */
export type VisitCounts = Record<'attribute4' | 'attribute5' | 'attribute6', string>
