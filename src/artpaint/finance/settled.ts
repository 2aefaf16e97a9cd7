import type { Changed } from '@/core/server/changes'
import { toast } from '@/platform/dialogs'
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
  mustBeAsSeen: () => Promise<unknown>
  reload: () => Promise<unknown>
}

/** Gives what changes when the payment is settled, and how its screen ends then. */
export function useSettled({ record, row }: SettlementProps) {
  const view = useView()
  const { orderNo, fwOrderNo } = record.fwOrderUnpaidInfo!
  const changes: Changed = isRepairPayment(row) ? ['repair', orderNo] : ['artOrder', fwOrderNo]
  function finish(text: string) {
    toast(text)
    view.close()
  }
  return { changes, finish }
}
