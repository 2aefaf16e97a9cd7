import { changed } from '@/core/server/changes'
import { toast, whileWaiting } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { isRepairPayment, type PaymentRecord, type PaymentRow, type Settlement } from './payment'

/** What a form needs that settles a payment. */
export interface SettlementProps {
  record: PaymentRecord
  row: PaymentRow
  settlement: Settlement
  /** The record could not be loaded anew: perhaps it is settled already. */
  isOutdated: boolean
  /** Ends the action when others have settled the payment, or have given it back. */
  catchUp: () => Promise<unknown>
  reload: () => Promise<unknown>
}

/** What follows once the payment is settled, or may be: the list and the screens of its order show it. */
export function useSettled({ record, row, reload }: SettlementProps) {
  const view = useView()
  const tellOthers = () =>
    isRepairPayment(row)
      ? changed('repair', record.fwOrderUnpaidInfo!.orderNo, view.id)
      : changed('artOrder', record.fwOrderUnpaidInfo!.fwOrderNo, view.id)
  return {
    finish(text: string) {
      toast(text)
      tellOthers()
      view.close()
    },
    /** After a request without an answer. Until he sees what is true, the user can't try again. */
    lookAgain() {
      tellOthers()
      return whileWaiting(reload())
    },
  }
}
