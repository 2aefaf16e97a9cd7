import { currentUser, me, ownPhone } from '@/core/user'
import { createPayCode, type Charge } from './pay-code'
import type { Payer } from './payers'

/** The customer manager in whose name money is collected. */
export interface CreditedSeller {
  sellerId: number | string
  sellerName: string
  sellerPhone: string
}

export function userAsSeller(): CreditedSeller {
  const { userId = '', userName = '' } = currentUser() ?? {}
  return { sellerId: userId, sellerName: userName, sellerPhone: ownPhone() ?? '' }
}

/** Money that somebody is to pay by scanning a code. */
export interface Collection {
  payer: Payer
  seller: CreditedSeller
  /** In yuan, as typed. */
  amount: string
  remark: string
  /** The money becomes an advance receipt of the payer, perhaps earmarked for an activity; or it tops up this account. */
  topUp?: 'SELLER_PRE_DEPOSIT' | 'ST_PRE_DEPOSIT'
  activity?: { actNumber?: string; title?: string }
}

/** The same payer may pay several times. */
export const chargeFor = (collection: Collection): Charge => ({
  owner: [collection.payer.customerType, collection.payer.cusId].join(),
  again: { payer: collection.payer.cusName, amount: collection.amount },
  createCode: kind =>
    collection.topUp
      ? createPayCode('/recharge/pay', kind, topUpFields(collection))
      : createPayCode('/advancePayment/pay', kind, receiptFields(collection)),
})

function receiptFields({ payer, seller, amount, remark, activity }: Collection) {
  const { number, structureName, storeId, storeName } = currentUser() ?? {}
  return {
    ...me(),
    structureCode: number,
    structureName,
    storeId,
    storeName,
    salesConsultId: seller.sellerId,
    salesConsultName: seller.sellerName,
    salesConsultPhone: seller.sellerPhone,
    customerId: payer.cusId ?? '',
    customerName: payer.cusName,
    customerPhone: payer.cusPhone,
    customerType: payer.customerType ?? '',
    remark,
    payAmount: amount,
    actNumber: activity?.actNumber,
    actTitle: activity?.title,
    customerStoreId: payer.customerStoreId,
    customerStoreName: payer.customerStoreName,
  }
}

const topUpFields = ({ payer, amount, remark, topUp }: Collection) => ({
  ...me(),
  cityId: currentUser()?.cityId,
  money: amount,
  remarks: remark,
  paymentType: topUp,
  customerName: [payer.cusId, payer.cusName, payer.cusPhone].join(),
})
