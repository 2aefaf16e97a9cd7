import { post } from '@/core/server/request'
import type { DateParts } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import type { SentDeposits } from '@/wallet/accounts/deposits'
import type { Customer, CustomerKind } from './customer'

/** Everything that the stores know about one customer. */
export interface CustomerRecord extends SentDeposits {
  name?: string
  mobile?: string
  picUrl?: string
  /** The type in Chinese: "会员", "零售", "专供会员". */
  customerType?: string
  isRealAuthentication?: boolean | string
  levelName?: string
  /** The sum of all the customer's deposits. */
  balance?: Amount
  /** The id of the customer's seller. */
  salesConsultId?: number | string
  guideName?: string
  guideMobile?: string
  /** The customer's tags, separated by commas. */
  cusLabel?: string
  /** Tags that the server proposes for the customer. */
  cusLabelDOList?: { labelName: string; status?: boolean }[]
  profession?: string
  professionDesc?: string
  /**
   * The files of a decoration company: `attribute1` is the contract, 2 the licence, 3 and 4 the owner's identity card.
   * If the keys are missing, nothing is known about the files.
   */
  attribute1?: string
  attribute2?: string
  attribute3?: string
  attribute4?: string
  /** The number of the contract. */
  attribute5?: string
  startTime?: DateParts | string
  endTime?: DateParts | string
  salesManagerName?: string
  detailedAddress?: string
}

export const findCustomerRecord = (userId: Customer['cusId'], identityType: CustomerKind | number) =>
  post<CustomerRecord | undefined>('/app/user/homeSalas', { userId, identityType })

export const proposedTags = ({ cusLabelDOList = [] }: CustomerRecord) =>
  cusLabelDOList.filter(({ status }) => status).map(({ labelName }) => labelName)
