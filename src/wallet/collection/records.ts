import type { DateRecord } from '@/core/dates'
import { minus, type Amount } from '@/core/format'
import { post, type Page } from '@/core/request'
import { me } from '@/core/user'

/** Money collected in advance, with the payments into it and the orders that it has paid. */
export interface ReceiptRecord {
  id: number
  advOrderNo?: string
  payType?: string
  /** The activity for which it is earmarked. */
  actNumber?: string
  actTitle?: string
  storeName?: string
  salesConsultName?: string
  salesConsultPhone?: string
  customerName?: string
  customerPhone?: string
  customerType?: string
  payAmount?: Amount
  useAmount?: Amount
  returnAmount?: Amount
  remark?: string
  paymentDetailsList?: {
    replyCode?: string
    payType?: string
    payTypeDesc?: string
    payTime?: DateRecord
    payAmount?: Amount
    remark?: string
  }[]
  /** Uses, and collections, which name no order. */
  detailDOList?: {
    ordNo?: string
    useTime?: DateRecord
    useAmount?: Amount
    payTime?: string
    money?: Amount
  }[]
}

export const payTypes: Partial<Record<string, string>> = { T_WE_CHAT: '微信', T_ALIPAY: '支付宝' }

export const availableOf = ({ payAmount, useAmount, returnAmount }: ReceiptRecord) =>
  minus(minus(payAmount, useAmount), returnAmount)

interface Question {
  /** A number, a name or a phone. */
  keywords: string
  page: number
  size: number
  /** Only those with money left. */
  getType: 'paUsed' | ''
}

const findReceipts = (question: Question) =>
  post<Page<ReceiptRecord> | undefined>(
    '/app/advOrder/page/condition',
    { ...me(), ...question },
    { timeout: 70_000 },
  )

export const findReceiptPage = (question: Omit<Question, 'size'>) => findReceipts({ ...question, size: 6 })

/** The search also finds numbers that hold this one. */
export async function findReceipt(advOrderNo: string | undefined) {
  const found = await findReceipts({ keywords: advOrderNo ?? '', getType: '', page: 1, size: 100 })
  return found?.list?.find(receipt => receipt.advOrderNo === advOrderNo)
}
