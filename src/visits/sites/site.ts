import type { StatusRecord } from '@/popups/customer/follow-up'
import type { Visit } from '../visit'

export interface CustomerSite {
  cusId: number | string
  /** The address of the building site. */
  name?: string
  /** The customer's name. */
  nickName?: string
  mobile?: string
  sellerName?: string
  followStatus?: string
  /** All changes of the status, the oldest first. */
  statusDOS?: StatusRecord[]
  detailsrDOS?: Visit[]
}
