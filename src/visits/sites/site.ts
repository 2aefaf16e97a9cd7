import type { StatusRecord } from '@/popups/customer/follow-up'
import type { Visit } from '../visit'

/** Where a customer renovates. */
export interface Site {
  /** The customer's. */
  cusId: number | string
  /** The site's address. */
  name?: string
  /** The customer. */
  nickName?: string
  mobile?: string
  /** To whom the site belongs. */
  sellerName?: string
  followStatus?: string
  /** The oldest first. */
  statusDOS?: StatusRecord[]
  detailsrDOS?: Visit[]
}
