import type { AdvanceReceipt } from '../../src/payment/receipts'
import { activities } from '../company/activities'
import { sum, yuan } from '../company/catalogue'
import { momentText, records, refuse, type World } from '../world'

// Advance receipts (预收款): money that customers paid at a store before they ordered.

export interface Receipt extends Omit<AdvanceReceipt, 'payUpTime'> {
  storeId: number
  /** Milliseconds. */
  paidAt: number
  /** How the money was paid, such as `T_WE_CHAT`. */
  payType: string
  /** The number of this payment at the payment channel. */
  replyCode: string
  customerType: string
  salesConsultName: string
  salesConsultPhone: string
  remark?: string
  returnAmount: number
  /** The orders for which the money was used. */
  uses: { ordNo: string; time: number; useAmount: number }[]
}

const day = 24 * 3_600_000

export const receipts = records((world): Receipt[] => {
  const member = {
    customerId: 600,
    customerName: '李业主',
    customerPhone: '13800000006',
    customerType: 'MEMBER',
  }
  const firm = { customerId: 102, customerName: '周工长', customerPhone: '13900000102', customerType: 'XZ' }
  const walkIn = {
    customerId: 4001,
    customerName: '王女士',
    customerPhone: '13800004001',
    customerType: 'MEMBER',
  }
  const owing = { ...walkIn, customerId: 4011, customerName: '叶青', customerPhone: '13600004011' }
  const franchise = { customerId: 20011, customerName: '龙泉加盟店', customerPhone: '13900000113' }
  const activity = activities(world).find(one => one.partakeObject === 'MEMBER')!
  const earmarked = { actNumber: activity.actNumber, actTitle: activity.title }
  const now = world.now().getTime()
  const usedAt = now - 410 * day
  const dayOf = (time: number) => new Date(time).toLocaleDateString('sv').replaceAll('-', '')
  const receipt = (id: number, storeId: number, payAmount: number, fields: Partial<Receipt>): Receipt => ({
    id,
    storeId,
    advOrderNo: `YS2026${id}`,
    payAmount,
    returnAmount: 0,
    paidAt: now - (id % 100) * 3_600_000,
    payType: id % 2 ? 'T_WE_CHAT' : 'T_ALIPAY',
    replyCode: `42000${id}`,
    customerType: 'MEMBER',
    salesConsultName: '林晓',
    salesConsultPhone: '13900000100',
    uses: [],
    ...fields,
  })
  return [
    receipt(5101, 301, 3000, member),
    receipt(5102, 301, 12000, firm),
    receipt(5103, 301, 5000, { ...member, ...earmarked, remark: '外墙用' }),
    receipt(5104, 297, 6000, { ...walkIn, guobuAmount: 900 }),
    receipt(5105, 297, 200, { ...walkIn, guobuAmount: 30 }),
    receipt(5107, 297, 900, owing),
    receipt(5108, 297, 2000, { ...owing, guobuAmount: 300 }),
    receipt(5109, 20011, 6000, { ...franchise, guobuAmount: 500 }),
    receipt(5106, 301, 5800, {
      ...walkIn,
      paidAt: usedAt - 10 * day,
      returnAmount: 1000,
      // This order is too old for the lists of orders.
      uses: [{ ordNo: `XS${dayOf(usedAt)}00017`, time: usedAt, useAmount: 1234.5 }],
    }),
  ]
})

export const usedAmount = ({ uses }: Pick<Receipt, 'uses'>) => sum(uses.map(({ useAmount }) => useAmount))
export const unusedAmount = (receipt: Receipt) =>
  yuan(receipt.payAmount - usedAmount(receipt) - receipt.returnAmount)

type Id = number | string

const belongsTo = (receipt: Receipt, store: number | undefined, customer: Id | undefined) =>
  receipt.storeId === store && String(receipt.customerId) === String(customer)

/** Returns a customer's receipts at a store that still have money left. Their amount is what is left. */
export const usableReceipts = (
  world: World,
  store: number | undefined,
  customer: Id | undefined,
): AdvanceReceipt[] =>
  receipts(world)
    .filter(receipt => belongsTo(receipt, store, customer) && unusedAmount(receipt) > 0)
    .map((receipt): AdvanceReceipt => ({
      ...receipt,
      payAmount: unusedAmount(receipt),
      payUpTime: momentText(receipt.paidAt),
    }))

/**
 * Refuses an amount that is larger than what is left of a receipt. Returns a function `start`: `use =
 * start(orderNumber)` notes the order on the receipt. `use(-50)` then takes 50 yuan from the receipt, and `use(50)`
 * puts them back.
 */
export function prepareReceiptUse(
  world: World,
  advOrderNo: string | undefined,
  store: number | undefined,
  customer: Id | undefined,
  amount: number,
) {
  const receipt =
    receipts(world).find(one => one.advOrderNo === advOrderNo && belongsTo(one, store, customer)) ??
    refuse('预收款不存在！')
  if (unusedAmount(receipt) < amount) refuse('预收款金额不足，请选择其他支付方式！')
  return (ordNo: string) => {
    const use = { ordNo, time: world.now().getTime(), useAmount: 0 }
    receipt.uses.push(use)
    return (change: number) => void (use.useAmount = yuan(use.useAmount - change))
  }
}
