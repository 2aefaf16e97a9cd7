import type { PayMethod } from '@/core/money/online-payment'
import type { Asker } from '@/platform/use-view'

// One small input over the screen that asks: `await askInput(view, 'amount', { for: 'refund', title, max })`.

/** What each dialog takes, and what it answers. */
export interface InputDialogs {
  amount: { takes: AmountQuestion; answers: string }
  processPrices: { takes: ProcessQuestion; answers: { add: string; subtract: string } }
  notice: { takes: ImportantNotice; answers: string }
  visited: { takes: { person?: Partial<Person> }; answers: Person }
  receiver: { takes: { person: Person }; answers: Person }
  customer: { takes: CustomerQuestion; answers: AddedCustomer }
  membership: { takes: MembershipQuestion; answers: { smsCode?: string } }
  visitCounts: {
    takes: { title: string; visit: Partial<VisitCounts> & { id: number } }
    answers: VisitCounts
  }
  requisitionPayment: { takes: { payMethod: PayMethod; orderNo: string }; answers: { money: string } }
}

export type InputDialog = keyof InputDialogs

/** Lets the user enter something; nothing comes back when he cancels. */
export const askInput = <Dialog extends InputDialog>(
  view: Asker,
  dialog: Dialog,
  question: InputDialogs[Dialog]['takes'],
) =>
  view.ask({ view: 'qdrCustomInputAlertView', extrasobj: { dialog, question } }) as Promise<
    InputDialogs[Dialog]['answers'] | undefined
  >

/** An amount of money up to the largest one. */
export interface AmountQuestion {
  for: 'deposit' | 'repayment' | 'refund'
  title: string
  max: number | string
}

/** What more or fewer working steps change in a line's price per square metre. */
export interface ProcessQuestion {
  title: string
  /** The product line, whose process right decides. */
  companyFlag: string
  add?: string | number
  subtract?: string | number
  /** The lower one of the line's retail and actual price. */
  max: number | string
}

/** Before something that can't be taken back; the answer is the text of the button. */
export interface ImportantNotice {
  title: string
  more?: string
  buttons: string[]
}

export interface Person {
  name: string
  phone: string
}

/** Adds a customer: a designer as a member, or a retail customer. */
export interface CustomerQuestion {
  type: 'MEMBER' | 'RETAIL'
  /** What he is called on the screen. */
  who: string
  person?: Person
}

/** The customer, and who added him. */
export interface AddedCustomer {
  designerId: number
  designerName: string
  designerPhone: string
  assistEmpId: number | string
  assistEmpName: string
  assistEmpPhone?: string
}

/** Confirms that a customer becomes a member. */
export interface MembershipQuestion {
  name: string
  mobile: string
  /** A customer without an account of his own proves his phone. */
  needsCode?: boolean
}

/** What a visit brought in; the back-end knows the counts by number. */
export type VisitCounts = Record<'attribute4' | 'attribute5' | 'attribute6', string>
