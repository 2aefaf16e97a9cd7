import { textOfMoment } from '@/core/dates'
import { isAmount, minus, mobilePattern } from '@/core/format'
import { post, type Page } from '@/core/request'
import { is, isSeller, me, userId } from '@/core/user'
import type { AccountExtras } from '../account'

/** Whose pre-deposit is paid out: the user's own, or his store's. Only sellers have both. */
type AccountKind = 'my' | 'store'

export const accountKind = (fromView: AccountExtras['fromView']): AccountKind =>
  isSeller() && fromView !== 'sellerPreDepositb' ? 'store' : 'my'

/** By their places in this list the server knows them. */
export const states = ['待审核', '已打款', '已驳回', '已取消']

/** Where an account's applications are, and by which field they name the user. */
function placeOf(kind: AccountKind) {
  if (kind === 'my' && is('member')) return { path: '/app/user/cus/apply', owner: 'cusId' }
  if (kind === 'my' && isSeller()) return { path: '/app/employee/preDeposit/apply', owner: 'empId' }
  return { path: '/app/user/st/apply', owner: 'stId' }
}

export interface Application {
  realName: string
  realPhone: string
  /** At Alipay: nothing is paid out elsewhere. */
  account: string
  amount: string
}

/** What speaks against an application. How much can be paid out at most is not always known. */
export function applicationProblem({ realName, realPhone, account, amount }: Application, most?: number) {
  if (!realName.trim()) return '请输入申请人姓名'
  if (!mobilePattern.test(realPhone)) return '请输入正确的手机号'
  if (!account.trim()) return '请输入支付宝账号'
  if (!isAmount(amount, { min: 0 })) return '请输入提现金额'
  return most !== undefined && minus(amount, most) > 0 ? `最多提现${most}元` : undefined
}

export function apply(kind: AccountKind, application: Application) {
  const { userId: id, identityType } = me()
  const fields = { id, identityType, accountType: 'ALIPAY', ...application }
  return post(`${placeOf(kind).path}/withdraw`, fields)
}

interface Row {
  id: number | string
  createTime: string
  applyStName?: string
  applyStPhone?: string
  amount?: number
}

type Sent = Omit<Row, 'createTime'> & { createTime: number | string; applyName?: string; applyPhone?: string }

/** A page of the applications in one state. */
export async function applicationsOf(kind: AccountKind, status: number, page: number): Promise<Page<Row>> {
  const { path, owner } = placeOf(kind)
  const { identityType } = me()
  const fields = { [owner]: userId(), identityType, status, page, size: 6 }
  const { list = [], ...reply } = (await post<Page<Sent> | undefined>(`${path}/list`, fields)) ?? {}
  const rows = list.map(({ applyName, applyPhone, ...row }) => ({
    ...row,
    applyStName: row.applyStName ?? applyName,
    applyStPhone: row.applyStPhone ?? applyPhone,
    createTime: textOfMoment(row.createTime, 'isHMS'),
  }))
  return { ...reply, list: rows }
}

export function cancelApplication(kind: AccountKind, applyId: Row['id']) {
  const { path, owner } = placeOf(kind)
  const type = owner === 'empId' ? {} : { identityType: me().identityType }
  return post(`${path}/cancel`, { applyId, [owner]: userId(), ...type })
}
