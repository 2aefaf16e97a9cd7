import { sum } from '@/core/format'
import { post, withFreshToken } from '@/core/request'
import { is, me } from '@/core/user'
import type { RechargePromotion } from '../recharge/promotion'
import { timeOf, type LogKind, type SentChange } from './changes'
import type { Deposits, PromotionBalance } from './deposits'

// The account of a member, or of the decoration company for which somebody buys.

interface SentDeposits {
  balance?: number
  unCashBalance?: number
  donationBalance?: number
  cusPreDepositPromotionList?: PromotionBalance[]
}

export async function loadDeposits(): Promise<Deposits> {
  if (!is('member')) {
    const cashBalance = (await post<number | undefined>('/app/store/preDeposit/balance', me())) ?? 0
    return { cashBalance, unCashBalance: 0, donationBalance: 0, promotions: [] }
  }
  const sent = (await post<SentDeposits | undefined>('/app/customer/preDeposit/balance', me())) ?? {}
  const { balance = 0, unCashBalance = 0, donationBalance = 0, cusPreDepositPromotionList = [] } = sent
  return { cashBalance: balance, unCashBalance, donationBalance, promotions: cusPreDepositPromotionList }
}

export const totalOf = ({ cashBalance, unCashBalance, donationBalance }: Deposits) =>
  sum([cashBalance, unCashBalance, donationBalance])

const server = () => `/app/${is('member') ? 'customer' : 'employee'}/PreDeposit`

export const walletLogs = (): Record<string, LogKind> => ({
  充值记录: { path: `${server()}/recharge/log`, labels: { time: '充值日期', money: '充值金额' } },
  消费记录: { path: `${server()}/consumption/log`, labels: { time: '消费日期', money: '消费金额' } },
})

interface SentWalletChange extends SentChange {
  /** The promotion in which a top-up took part. */
  actId?: number | string
}

export const readWalletChange = (sent: SentWalletChange) => ({
  time: timeOf(sent),
  money: sent.changeMoney,
  actId: sent.actId,
})

/** The promotions that a member has. */
export const loadPromotions = () =>
  withFreshToken(() => post<RechargePromotion[] | undefined>('/app/act/find/actNew', me()))
