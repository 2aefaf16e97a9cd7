import { formatKnownMoment } from '@/core/texts/dates'
import { isAmount, minus, mobilePattern, yuan } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { currentUser, is, isStoreStaff, me, userId } from '@/core/user'
import type { Listing } from '@/ui/record-list'
import type { AccountExtras } from '../account'
import { loadSellerBalance } from '../accounts/seller'
import { loadStoreBalance } from '../accounts/store'
import { loadDeposits } from '../accounts/wallet'

/** The account from which money is withdrawn: the user's own, or the store's. Only sellers have both. */
type AccountKind = 'my' | 'store'

export const accountKind = (fromView: AccountExtras['fromView']): AccountKind =>
  isStoreStaff() && fromView !== 'sellerPreDepositb' ? 'store' : 'my'

/**
 * Returns where the server keeps the applications for withdrawals from an account: their path, and the name of the
 * field for the user's id.
 */
function applicationsOnServer(kind: AccountKind) {
  if (kind === 'my' && is('member')) return { path: '/app/user/cus/apply', owner: 'cusId' }
  if (kind === 'my' && isStoreStaff()) return { path: '/app/employee/preDeposit/apply', owner: 'empId' }
  return { path: '/app/user/st/apply', owner: 'stId' }
}

export interface WithdrawalApplication {
  realName: string
  realPhone: string
  /** The Alipay account that gets the money. Withdrawals are paid nowhere else. */
  account: string
  amount: string
}

export async function loadWithdrawableBalance(kind: AccountKind): Promise<AccountExtras> {
  if (kind === 'store') return { storeBalance: await loadStoreBalance(false, currentUser()?.storeId) }
  return { myBalance: isStoreStaff() ? await loadSellerBalance() : (await loadDeposits()).cashBalance }
}

/**
 * Returns why an application can't be sent, or nothing. `most` is the highest amount that can be withdrawn, if it is
 * known.
 */
export function withdrawalProblem(
  { realName, realPhone, account, amount }: WithdrawalApplication,
  most?: number,
) {
  if (!realName.trim()) return '请输入申请人姓名'
  if (!mobilePattern.test(realPhone)) return '请输入正确的手机号'
  if (!account.trim()) return '请输入支付宝账号'
  if (!isAmount(amount, { min: 0 })) return '请输入提现金额'
  return most !== undefined && minus(amount, most) > 0 ? `最多提现${Math.max(0, most)}元` : undefined
}

export function applyForWithdrawal(kind: AccountKind, application: WithdrawalApplication) {
  const { userId: id, identityType } = me()
  const fields = { id, identityType, accountType: 'ALIPAY', ...application }
  return post(`${applicationsOnServer(kind).path}/withdraw`, fields)
}

export interface ListedWithdrawal {
  id: number | string
  createTime: number | string
  applyStName?: string
  applyStPhone?: string
  /** Only sent for withdrawals from a seller's own account. */
  applyName?: string
  applyPhone?: string
  amount?: number
}

export const withdrawalListing = (kind: () => AccountKind): Listing<ListedWithdrawal> => ({
  // The keys are the server's codes for the states.
  tabs: { 0: '待审核', 1: '已打款', 2: '已驳回', 3: '已取消' },
  request: ({ tab }) => {
    const { path, owner } = applicationsOnServer(kind())
    const { identityType } = me()
    return { path: `${path}/list`, fields: { [owner]: userId(), identityType, status: tab }, size: 6 }
  },
  key: ({ id }) => id,
  card: ({ applyStName, applyName, applyStPhone, applyPhone, amount, createTime }) => ({
    title: `${applyStName ?? applyName ?? ''} ${applyStPhone ?? applyPhone ?? ''}`,
    status: amount === undefined ? undefined : yuan(amount),
    facts: [{ label: '申请时间', value: formatKnownMoment(createTime, 'isHMS') || '-' }],
  }),
  empty: '暂无数据',
  ending: '我是有底线的',
  kind: 'withdrawal',
})

export function cancelWithdrawal(kind: AccountKind, applyId: ListedWithdrawal['id']) {
  const { path, owner } = applicationsOnServer(kind)
  const type = owner === 'empId' ? {} : { identityType: me().identityType }
  return post(`${path}/cancel`, { applyId, [owner]: userId(), ...type })
}
