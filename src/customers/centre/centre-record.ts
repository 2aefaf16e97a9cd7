import { amountIn } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { identities, me } from '@/core/user'
import { depositsIn, type Deposits } from '@/wallet/accounts/deposits'
import type { Customer, Kind, Owner } from '../customer'
import { findRecord, type CustomerRecord } from '../record'

// What the page of a customer asks the server for.

/** A customer's record with his balances counted; screens opened from his page find him in it. */
export interface CentreRecord extends CustomerRecord {
  cusId: Customer['cusId']
  cusType: Kind
  cusName?: string
  total: number
  deposits: Deposits
}

export async function findCentreRecord(
  cusId: Customer['cusId'],
  cusType: Kind,
): Promise<CentreRecord | undefined> {
  // Without a kind he is a member.
  const sent = await findRecord(cusId, cusType || identities.member)
  if (!sent) return undefined
  return {
    ...sent,
    cusId,
    cusType,
    cusName: sent.name,
    total: amountIn(sent.balance || 0),
    deposits: depositsIn(sent),
  }
}

/** What a decoration company can still buy on credit: a customer, or the project manager's own. */
export async function findCredit(storeId?: Customer['cusId'], owner?: Owner) {
  const seller = owner && { userId: owner.empId }
  return amountIn(
    (await post<Amount>('/app/store/creditMoney/balance', { ...me(), ...seller, storeId })) || 0,
  )
}
