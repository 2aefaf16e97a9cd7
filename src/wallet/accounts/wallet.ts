/*
 * Loads balances and top-up promotions for the signed-in user and brings the server's records into
 * the forms that the wallet works with. Whether the user is a member decides the address of the
 * balances and logs, and also the shape of the balance answer, which gets one form before
 * `parseDeposits` reads it.
 */
import { parseList } from '@/core/server/answers'
import { sum, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { is, me } from '@/core/user'
import type { RechargePromotion } from '../recharge/promotion'
import { changeTimeText, type LogKind, type SentAccountChange } from './changes'
import { parseDeposits, type Deposits, type SentDeposits } from './deposits'

// The account of a member, or of the decoration company that the user buys for.

export interface SentAccount extends Omit<SentDeposits, 'cashBalance'> {
  balance?: Amount
}

export async function loadDeposits(): Promise<Deposits> {
  if (!is('member')) return parseDeposits({ cashBalance: await post('/app/store/preDeposit/balance', me()) })
  const sent = await post<SentAccount | undefined>('/app/customer/preDeposit/balance', me())
  // A member's main balance arrives as `balance` and is renamed here. It stands after the spread,
  // so a sent `cashBalance` can't win, and a missing answer leaves it undefined.
  return parseDeposits({ ...sent, cashBalance: sent?.balance })
}

export const depositTotal = ({ cashBalance, unCashBalance, donationBalance }: Deposits) =>
  sum([cashBalance, unCashBalance, donationBalance])

const server = () => `/app/${is('member') ? 'customer' : 'employee'}/PreDeposit`

export const walletLogs = (): Record<string, LogKind> => ({
  充值记录: { path: `${server()}/recharge/log`, labels: { time: '充值日期', money: '充值金额' } },
  消费记录: { path: `${server()}/consumption/log`, labels: { time: '消费日期', money: '消费金额' } },
})

export interface SentWalletChange extends SentAccountChange {
  /** The id of the promotion in which a top-up took part. */
  actId?: number | string
}

export const parseWalletChange = (sent: SentWalletChange) => ({
  time: changeTimeText(sent),
  money: sent.changeMoney,
  actId: sent.actId,
})

export const loadTopUpPromotions = async () =>
  parseList((await post<RechargePromotion[] | undefined>('/app/act/find/actNew', me())) ?? [])
