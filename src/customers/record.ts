import { post } from '@/core/server/request'
import type { DateRecord } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import type { SentDeposits } from '@/wallet/accounts/deposits'
import type { Customer, Kind } from './customer'

/** All that the stores know of one customer. */
export interface CustomerRecord extends SentDeposits {
  name?: string
  mobile?: string
  picUrl?: string
  /** In words: "会员", "零售", "专供会员". */
  customerType?: string
  isRealAuthentication?: boolean | string
  levelName?: string
  /** All his deposits together. */
  balance?: Amount
  /** His seller. */
  salesConsultId?: number | string
  guideName?: string
  guideMobile?: string
  /** His tags, with commas between them, and those that the server proposes. */
  cusLabel?: string
  cusLabelDOList?: { labelName: string; status?: boolean }[]
  profession?: string
  professionDesc?: string
  /** A decoration company's papers. A record that has none of these keys knows nothing of papers. */
  attribute1?: string
  attribute2?: string
  attribute3?: string
  attribute4?: string
  /** The contract's number. */
  attribute5?: string
  startTime?: DateRecord | string
  endTime?: DateRecord | string
  salesManagerName?: string
  detailedAddress?: string
}

export const findRecord = (userId: Customer['cusId'], identityType: Kind | number) =>
  post<CustomerRecord | undefined>('/app/user/homeSalas', { userId, identityType })

/** The tags that the server proposes for him. */
export const proposedTags = ({ cusLabelDOList = [] }: CustomerRecord) =>
  cusLabelDOList.filter(({ status }) => status).map(({ labelName }) => labelName)
