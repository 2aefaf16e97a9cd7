import { amountIn, numberIn } from '@/core/server/answers'
import { thisMoment } from '@/core/texts/dates'
import { minus, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { areDepositsClosed, hasTopUpCodes } from '@/core/rules'
import { me } from '@/core/user'
import { timeOf, type LogKind, type SentChange } from './changes'
import { topUpWay } from './ways'

// A seller's own account.

export interface SentBalance {
  balance?: Amount
}

export async function loadBalance() {
  const sent = await post<SentBalance | undefined>('/app/employee/preDepositBalance', me())
  return amountIn(sent?.balance || 0)
}

const path = '/app/employee/preDeposit/log'

export const sellerLogs: Record<string, LogKind> = {
  充值记录: {
    path,
    fields: { changeType: 'RECHARGE' },
    labels: {
      orderNumber: '订单编号',
      time: '充值日期',
      money: '充值金额',
      type: '充值方式',
      customerName: '客户信息',
      remarks: '备注',
    },
  },
  消费记录: {
    path,
    fields: { changeType: 'CONSUMPTION' },
    labels: {
      orderNumber: '订单编号',
      time: '消费日期',
      money: '消费金额',
      type: '消费方式',
      customerName: '会员名称',
    },
  },
}

export interface SentSellerChange extends SentChange {
  orderNumber?: string
  changeTypeDesc?: string
  payType?: string
  customerName?: string
  remarks?: string
}

export function readSellerChange(sent: SentSellerChange) {
  const { orderNumber, changeTypeDesc, payType = '', changeMoney, returnMoney, customerName, remarks } = sent
  const isTopUp = changeTypeDesc === '充值'
  return {
    orderNumber,
    time: timeOf(sent),
    money: changeMoney,
    type: (isTopUp && topUpWay(payType)) || changeTypeDesc,
    customerName: maskCustomer(customerName),
    remarks,
    isTopUp,
    /** Paid with WeChat or Alipay, which can give it back. */
    isOnline: ['WE_CHAT', 'T_WE_CHAT', 'ALIPAY', 'T_ALIPAY'].includes(payType),
    returnMoney: numberIn(returnMoney),
    createTime: Number(sent.createTime),
  }
}

export type SellerChange = ReturnType<typeof readSellerChange>

/** Name, phone and what else a seller noted: the phone stands last, or its end does. */
const maskCustomer = (text = '') =>
  text.length > 11 && text.split(',').length === 3 ? text.replace(/.{4}(?=.{4}$)/s, '****') : text

export const maySeeRefunds = () => hasTopUpCodes() && !areDepositsClosed()

const week = 7 * 24 * 60 * 60 * 1000

/** What can still be given back of a top-up, in yuan; nothing for those that can't. */
export function refundable({ isOnline, returnMoney, money, createTime }: SellerChange, now = thisMoment()) {
  const left = returnMoney === undefined ? 0 : minus(money, returnMoney)
  return isOnline && left > 0 && createTime >= now - week ? left : undefined
}

export async function refund({ orderNumber }: SellerChange, amount: string) {
  const { userId: Id, identityType } = me()
  const fields = { Id, identityType, amount, orderNumber }
  try {
    await post('/app/employee/preDeposit/onlinePay/withdraw', fields)
  } catch (error) {
    // The server takes a refund for a withdrawal.
    if (!(error instanceof Refusal)) throw error
    throw new Refusal({ ...error.envelope, message: error.message.replace('提现', '退款') })
  }
}
