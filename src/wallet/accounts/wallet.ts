import { listIn } from '@/core/server/answers'
import { sum, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { is, me } from '@/core/user'
import type { RechargePromotion } from '../recharge/promotion'
import { timeOf, type LogKind, type SentChange } from './changes'
import { depositsIn, type Deposits, type SentDeposits } from './deposits'

// The account of a member, or of the decoration company for which somebody buys.

export interface SentAccount extends Omit<SentDeposits, 'cashBalance'> {
  balance?: Amount
}

export async function loadDeposits(): Promise<Deposits> {
  if (!is('member')) return depositsIn({ cashBalance: await post('/app/store/preDeposit/balance', me()) })
  const sent = await post<SentAccount | undefined>('/app/customer/preDeposit/balance', me())
  return depositsIn({ ...sent, cashBalance: sent?.balance })
}

export const totalOf = ({ cashBalance, unCashBalance, donationBalance }: Deposits) =>
  sum([cashBalance, unCashBalance, donationBalance])

const server = () => `/app/${is('member') ? 'customer' : 'employee'}/PreDeposit`

export const walletLogs = (): Record<string, LogKind> => ({
  充值记录: { path: `${server()}/recharge/log`, labels: { time: '充值日期', money: '充值金额' } },
  消费记录: { path: `${server()}/consumption/log`, labels: { time: '消费日期', money: '消费金额' } },
})

export interface SentWalletChange extends SentChange {
  /** The promotion in which a top-up took part. */
  actId?: number | string
}

export const readWalletChange = (sent: SentWalletChange) => ({
  time: timeOf(sent),
  money: sent.changeMoney,
  actId: sent.actId,
})

/** The promotions that a member has. */
export const loadPromotions = async () =>
  listIn((await post<RechargePromotion[] | undefined>('/app/act/find/actNew', me())) ?? [])
