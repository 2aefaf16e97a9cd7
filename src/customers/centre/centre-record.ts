import { requiredAmount } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { identities, me } from '@/core/user'
import { parseDeposits, type Deposits } from '@/wallet/accounts/deposits'
import type { Customer, CustomerKind, OtherSeller } from '../customer'
import { findCustomerRecord, type CustomerRecord } from '../record'

/**
 * The record of a customer with calculated balances. Other screens get it as an extra: they need `cusId`, `cusType` and
 * `cusName`.
 */
export interface RecordWithBalances extends CustomerRecord {
  cusId: Customer['cusId']
  cusType: CustomerKind
  cusName?: string
  total: number
  deposits: Deposits
}

export async function findRecordWithBalances(
  cusId: Customer['cusId'],
  cusType: CustomerKind,
): Promise<RecordWithBalances | undefined> {
  // If the kind is missing, the customer is a member.
  const sent = await findCustomerRecord(cusId, cusType || identities.member)
  if (!sent) return undefined
  return {
    ...sent,
    cusId,
    cusType,
    cusName: sent.name,
    total: requiredAmount(sent.balance || 0),
    deposits: parseDeposits(sent),
  }
}

/**
 * Returns how much a decoration company can still buy on credit. Without `storeId`: the company of the signed-in
 * project manager.
 */
export async function findRemainingFirmCredit(storeId?: Customer['cusId'], owner?: OtherSeller) {
  const seller = owner && { userId: owner.empId }
  return requiredAmount(
    (await post<Amount>('/app/store/creditMoney/balance', { ...me(), ...seller, storeId })) || 0,
  )
}
