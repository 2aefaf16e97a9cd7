import type { ChangedRecords } from '@/core/server/changes'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { isRepairPayment, type PaymentRecord, type PaymentRow, type SettlementRights } from './payment'

export interface SettlementProps {
  record: PaymentRecord
  row: PaymentRow
  settlement: SettlementRights
  /** Whether the payment could not be reloaded. It may be settled already. */
  isOutdated: boolean
  /** Ends the action if the payment has changed since the user saw it. */
  mustBeUnchanged: () => Promise<unknown>
  reload: () => Promise<unknown>
}

/** Returns the records that change when the payment is settled, and a function that then closes the screen. */
export function useAfterSettlement({ record, row }: SettlementProps) {
  const view = useView()
  const { orderNo, fwOrderNo } = record.fwOrderUnpaidInfo!
  const changes: ChangedRecords = isRepairPayment(row) ? ['repair', orderNo] : ['artOrder', fwOrderNo]
  function finish(text: string) {
    toast(text)
    view.close()
  }
  return { changes, finish }
}
