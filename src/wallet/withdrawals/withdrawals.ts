import { knownMoment } from '@/core/texts/dates'
import { isAmount, minus, mobilePattern, yuan } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { currentUser, is, isStoreStaff, me, userId } from '@/core/user'
import type { Listing } from '@/ui/record-list'
import type { AccountExtras } from '../account'
import { loadBalance as loadSellerBalance } from '../accounts/seller'
import { loadStoreBalance } from '../accounts/store'
import { loadDeposits } from '../accounts/wallet'

/** Whose pre-deposit is paid out: the user's own, or his store's. Only sellers have both. */
type AccountKind = 'my' | 'store'

export const accountKind = (fromView: AccountExtras['fromView']): AccountKind =>
  isStoreStaff() && fromView !== 'sellerPreDepositb' ? 'store' : 'my'

/** Where an account's applications are, and by which field they name the user. */
function placeOf(kind: AccountKind) {
  if (kind === 'my' && is('member')) return { path: '/app/user/cus/apply', owner: 'cusId' }
  if (kind === 'my' && isStoreStaff()) return { path: '/app/employee/preDeposit/apply', owner: 'empId' }
  return { path: '/app/user/st/apply', owner: 'stId' }
}

export interface Application {
  realName: string
  realPhone: string
  /** At Alipay: nothing is paid out elsewhere. */
  account: string
  amount: string
}

/** The balance that bounds what is paid out, as it is now. */
export async function loadBalance(kind: AccountKind): Promise<AccountExtras> {
  if (kind === 'store') return { storeBalance: await loadStoreBalance(false, currentUser()?.storeId) }
  return { myBalance: isStoreStaff() ? await loadSellerBalance() : (await loadDeposits()).cashBalance }
}

/** What speaks against an application. How much can be paid out at most is not always known. */
export function applicationProblem({ realName, realPhone, account, amount }: Application, most?: number) {
  if (!realName.trim()) return '请输入申请人姓名'
  if (!mobilePattern.test(realPhone)) return '请输入正确的手机号'
  if (!account.trim()) return '请输入支付宝账号'
  if (!isAmount(amount, { min: 0 })) return '请输入提现金额'
  return most !== undefined && minus(amount, most) > 0 ? `最多提现${Math.max(0, most)}元` : undefined
}

export function apply(kind: AccountKind, application: Application) {
  const { userId: id, identityType } = me()
  const fields = { id, identityType, accountType: 'ALIPAY', ...application }
  return post(`${placeOf(kind).path}/withdraw`, fields)
}

export interface ListedApplication {
  id: number | string
  createTime: number | string
  applyStName?: string
  applyStPhone?: string
  /** In a seller's own list. */
  applyName?: string
  applyPhone?: string
  amount?: number
}

export const applicationListing = (kind: () => AccountKind): Listing<ListedApplication> => ({
  // The server knows the states by their places.
  tabs: { 0: '待审核', 1: '已打款', 2: '已驳回', 3: '已取消' },
  request: ({ tab }) => {
    const { path, owner } = placeOf(kind())
    const { identityType } = me()
    return { path: `${path}/list`, fields: { [owner]: userId(), identityType, status: tab }, size: 6 }
  },
  key: ({ id }) => id,
  card: ({ applyStName, applyName, applyStPhone, applyPhone, amount, createTime }) => ({
    title: `${applyStName ?? applyName ?? ''} ${applyStPhone ?? applyPhone ?? ''}`,
    status: amount === undefined ? undefined : yuan(amount),
    facts: [{ label: '申请时间', value: knownMoment(createTime, 'isHMS') || '-' }],
  }),
  empty: '暂无数据',
  ending: '我是有底线的',
  kind: 'withdrawal',
})

export function cancelApplication(kind: AccountKind, applyId: ListedApplication['id']) {
  const { path, owner } = placeOf(kind)
  const type = owner === 'empId' ? {} : { identityType: me().identityType }
  return post(`${path}/cancel`, { applyId, [owner]: userId(), ...type })
}
