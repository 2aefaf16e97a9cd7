/*
 * Loads a seller's balance, describes the two logs of the account and refunds top-ups that were
 * paid online. A line from the server goes through `parseSellerChange`, whose result
 * `refundableTopUpAmount` needs to work out what is left to refund. `refundTopUp` then sends the
 * chosen amount with the order number of that same line.
 */
import { requiredAmount, parseNumber } from '@/core/server/answers'
import { thisMoment } from '@/core/texts/dates'
import { minus, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { areStoreAndSellerDepositsClosed, hasPreDepositTopUpCodes } from '@/core/rules'
import { me } from '@/core/user'
import { changeTimeText, type LogKind, type SentAccountChange } from './changes'
import { topUpWayText } from './ways'

// A seller's own account.

export interface SentBalance {
  balance?: Amount
}

export async function loadSellerBalance() {
  const sent = await post<SentBalance | undefined>('/app/employee/preDepositBalance', me())
  // A missing reply or an empty balance counts as 0.
  return requiredAmount(sent?.balance || 0)
}

/**
 * Both logs come from this path; `changeType` selects the lines.
 */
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

export interface SentSellerChange extends SentAccountChange {
  orderNumber?: string
  changeTypeDesc?: string
  payType?: string
  customerName?: string
  remarks?: string
}

export function parseSellerChange(sent: SentSellerChange) {
  const { orderNumber, changeTypeDesc, payType = '', changeMoney, returnMoney, customerName, remarks } = sent
  // For a top-up, the way of paying is a better label than the plain 充值. The description remains
  // the fallback if `topUpWayText` has no text for `payType`.
  const isTopUp = changeTypeDesc === '充值'
  return {
    orderNumber,
    time: changeTimeText(sent),
    money: changeMoney,
    type: (isTopUp && topUpWayText(payType)) || changeTypeDesc,
    customerName: maskCustomer(customerName),
    remarks,
    isTopUp,
    /** Paid in WeChat or Alipay, which can send the money back. */
    isOnline: ['WE_CHAT', 'T_WE_CHAT', 'ALIPAY', 'T_ALIPAY'].includes(payType),
    returnMoney: parseNumber(returnMoney),
    createTime: Number(sent.createTime),
  }
}

export type SellerChange = ReturnType<typeof parseSellerChange>

/**
 * Hides four digits of a customer's phone number. The number is at the end of a text such as "4001,王女士,13800004001".
 */
const maskCustomer = (text = '') =>
  text.length > 11 && text.split(',').length === 3 ? text.replace(/.{4}(?=.{4}$)/s, '****') : text

export const maySeeRefunds = () => hasPreDepositTopUpCodes() && !areStoreAndSellerDepositsClosed()

/**
 * In milliseconds, like `createTime`.
 */
const week = 7 * 24 * 60 * 60 * 1000

/** In yuan. Returns nothing if the top-up can't be refunded. */
export function refundableTopUpAmount(
  { isOnline, returnMoney, money, createTime }: SellerChange,
  now = thisMoment(),
) {
  // Without a known `returnMoney`, nothing counts as left, so a line that lacks it can't be
  // refunded. With 100 paid in and 30 returned, 70 is left.
  const left = returnMoney === undefined ? 0 : minus(money, returnMoney)
  // A top-up exactly seven days old still passes. If `createTime` was a text that `Number` can't
  // read, it is NaN, the comparison fails and there is no refund. `isTopUp` isn't looked at here,
  // so callers have to check it themselves.
  return isOnline && left > 0 && createTime >= now - week ? left : undefined
}

export async function refundTopUp({ orderNumber }: SellerChange, amount: string) {
  const { userId: Id, identityType } = me()
  const fields = { Id, identityType, amount, orderNumber }
  try {
    await post('/app/employee/preDeposit/onlinePay/withdraw', fields)
  } catch (error) {
    // In its messages, the server calls a refund a withdrawal. The app replaces the word.
    if (!(error instanceof Refusal)) throw error
    // The rest of the envelope is kept for whoever handles the refusal. `replace` with a text
    // changes just the first occurrence. Errors other than a `Refusal` have already been thrown on
    // unchanged.
    throw new Refusal({ ...error.envelope, message: error.message.replace('提现', '退款') })
  }
}
