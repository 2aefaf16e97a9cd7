import type { Amount } from '@/core/format'

/** That a customer has paid a driver less than was due. It waits for the store, which makes a debt of it or doesn't. */
export interface ReportedArrears {
  id: number
  orderNumber: string
  /** In words; "审核通过" once it has become a debt. */
  status?: string
  customerName?: string
  customerPhone?: string
  /** False: the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  deliveryName?: string
  deliveryPhone?: string
  /** What was due, what is owed of it, what the driver was to collect and what he got. */
  orderMoney?: Amount
  arrearsMoney?: Amount
  agencyMoney?: Amount
  realMoney?: Amount
  paymentMethod?: string
  createTime?: string
}
