import { requiredAmount, parseList } from '@/core/server/answers'
import { formatServerMoment, formatMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { areStoreAndSellerDepositsClosed, isFranchiseStaff, isOperationsStaff, userHas } from '@/core/rules'
import { me } from '@/core/user'
import type { LogKind, SentAccountChange } from './changes'
import type { DocumentKind } from './documents'

// The accounts of a store: its pre-deposit, and the money that the store gets back in goods (货返).

/** The older screen has rules of its own. */
export function storeAccountRights(isOlderScreen = false) {
  const isHead = userHas('sellerType', 'SUPERVISOR', 'MANAGER')
  if (isOlderScreen)
    return {
      maySee: isHead || userHas('sellerType', 'REGION_MANAGER'),
      isFranchise: userHas('storeType', 'JM'),
      mayTopUp: true,
      mayWithdraw: true,
    }
  const watchesStores = userHas('postType', 'SALES_POST_RETAIL') || isOperationsStaff()
  return {
    maySee: isHead || watchesStores,
    /** Shows the accounts and logs that only franchise stores have. */
    isFranchise: watchesStores || isFranchiseStaff(),
    mayTopUp: !areStoreAndSellerDepositsClosed(),
    /** The user may withdraw money, but only from the user's own store. */
    mayWithdraw: isHead,
  }
}

export const goodsLog = '货返记录'
export const directStoreLogs = ['充值记录', '消费记录']
export const franchiseStoreLogs = [...directStoreLogs, '经销差价', '费用报销']

export const storeLogs: Record<string, LogKind> = {
  充值记录: {
    path: '/app/store/preDeposit/recharge/log',
    labels: { time: '充值日期', money: '充值金额', type: '充值方式', remarks: '备注' },
  },
  消费记录: {
    path: '/app/store/preDeposit/consumption/log',
    labels: {
      orderNumber: '订单编号',
      time: '消费日期',
      money: '消费金额',
      type: '消费方式',
      customerName: '会员名称',
    },
  },
  经销差价: {
    path: '/app/store/rebate/log',
    labels: { orderNumber: '订单编号', time: '返利日期', money: '返利金额', type: '返利方式' },
  },
  费用报销: {
    path: '/app/store/reimbursement/list',
    labels: {
      orderNumber: '报销编号',
      time: '报销日期',
      money: '报销金额',
      type: '变更类型',
      remarks: '备注',
    },
  },
  [goodsLog]: {
    path: '/app/store/preGoodsReturn/list/log',
    labels: {
      orderNumber: '货返编号',
      time: '货返日期',
      money: '变更金额',
      type: '变更类型',
      remarks: '备注',
    },
  },
}

const { 充值记录: recharges, 费用报销: reimbursements } = storeLogs
export const olderStoreLogs: Record<string, LogKind> = {
  ...storeLogs,
  充值记录: { ...recharges!, labels: { orderNumber: '订单编号', ...recharges!.labels } },
  费用报销: {
    ...reimbursements!,
    labels: { ...reimbursements!.labels, type: undefined, remarks: '报销内容' },
  },
}

export interface SentStoreChange extends SentAccountChange {
  createTime?: string
  orderNumber?: string
  /**
   * What has changed the balance, such as "订单消费". For money that comes back in goods (货返), the server sends this text
   * as `changeType`.
   */
  type?: string
  changeType?: string
  customerName?: string
  remarks?: string
  /** Set if the change belongs to a requisition of a franchise store. */
  changeOrderType?: 'JMS'
  /** Whether the user may look at how the franchise store has paid in this money. */
  isView?: boolean
  beneficiaryBank?: string
  posNumber?: string
  photoUrl?: string
  /** The balance after the change. Only shown for money that comes back in goods (货返). */
  balance?: number
  /**
   * Older reimbursements have `reimbursementNumber`, `remittanceTime`, `totalMoney` and `reimbursementContent` in place
   * of `orderNumber`, `createTime`, `changeMoney` and `remarks`.
   */
  reimbursementNumber?: string
  remittanceTime?: number
  totalMoney?: number
  reimbursementContent?: string
}

export const parseStoreChange = (sent: SentStoreChange) => ({
  ...sent,
  orderNumber: sent.orderNumber ?? sent.reimbursementNumber,
  time: sent.remittanceTime
    ? formatMoment(sent.remittanceTime, 'isHMS')
    : formatServerMoment('isHMS', sent.createTime),
  money: sent.changeMoney ?? sent.totalMoney,
  type: sent.type ?? sent.changeType,
  remarks: sent.remarks ?? sent.reimbursementContent,
  /** The user can unfold this line to see the payment and its proof. */
  hasPayment: Boolean(sent.isView && sent.orderNumber && sent.changeOrderType === 'JMS'),
})

export type StoreChange = ReturnType<typeof parseStoreChange>

/** Returns the kind of record that a line of the consumption log opens. Returns nothing if the line opens none. */
export function documentKindFor(change: StoreChange, isOlderScreen = false): DocumentKind | undefined {
  const { changeOrderType, type = '', orderNumber } = change
  if (isOlderScreen) return orderNumber && !type.includes('返还') ? 'orderOrReturn' : undefined
  if (changeOrderType === 'JMS') return 'requisition'
  if (['订单消费', '取消订单返还'].includes(type)) return 'order'
  return ['退单返还', '拒签退货返还'].includes(type) ? 'return' : undefined
}

/** With `isMoneyBackInGoods`, loads the money that the store gets back in goods (货返), not its pre-deposit. */
export async function loadStoreBalance(isMoneyBackInGoods: boolean, storeId?: number | string) {
  const path = isMoneyBackInGoods ? '/app/store/preReturnBalance' : '/app/store/preDepositBalance'
  return requiredAmount((await post<Amount>(path, { ...me(), storeId })) || 0)
}

export interface SentStore {
  storeId: number
  storeName: string
}

export async function loadStoresWithVisibleAccounts() {
  const stores = await post<SentStore[] | undefined>('/app/store/preDeposit/store/list', me())
  return parseList(stores ?? []).map(({ storeId: id, storeName: name }) => ({ id, name }))
}
