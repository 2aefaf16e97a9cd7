import { currentUser, me, ownPhone } from '@/core/user'
import { createPayCode, type Charge } from './pay-code'
import type { CodePayer } from './payers'

/** The customer manager in whose name money is collected. */
export interface CollectingSeller {
  sellerId: number | string
  sellerName: string
  sellerPhone: string
}

export function userAsSeller(): CollectingSeller {
  const { userId = '', userName = '' } = currentUser() ?? {}
  return { sellerId: userId, sellerName: userName, sellerPhone: ownPhone() ?? '' }
}

/** Money that somebody is to pay by scanning a code. */
export interface MoneyCollection {
  payer: CodePayer
  seller: CollectingSeller
  /** The amount in yuan, as the user has typed it. */
  amount: string
  remark: string
  /** The account that this money tops up. Without it, the money becomes an advance receipt of the payer. */
  topUp?: 'SELLER_PRE_DEPOSIT' | 'ST_PRE_DEPOSIT'
  /** The promotion for which the money is earmarked. */
  activity?: { actNumber?: string; title?: string }
}

/** Returns the charge that the payer pays by scanning a code. The same payer can pay several times. */
export const chargeForCollection = (collection: MoneyCollection): Charge => ({
  owner: [collection.payer.customerType, collection.payer.cusId].join(),
  again: { payer: collection.payer.cusName, amount: collection.amount },
  createCode: kind =>
    collection.topUp
      ? createPayCode('/recharge/pay', kind, topUpFields(collection))
      : createPayCode('/advancePayment/pay', kind, receiptFields(collection)),
})

function receiptFields({ payer, seller, amount, remark, activity }: MoneyCollection) {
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

const topUpFields = ({ payer, amount, remark, topUp }: MoneyCollection) => ({
  ...me(),
  cityId: currentUser()?.cityId,
  money: amount,
  remarks: remark,
  paymentType: topUp,
  customerName: [payer.cusId, payer.cusName, payer.cusPhone].join(),
})
