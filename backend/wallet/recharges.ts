import { bankForm } from '../payment/bank'
import { openPayment } from '../payment/pay-codes'
import { callerOf } from '../company/people'
import { alipayOrder, wechatOrder } from '../payment/phone-payments'
import { refuse, type Area, type Call } from '../world'
import { book, type Account, type ChangeFacts } from './balances'
import { earnedBy } from './recharge-promotions'

// Money that is paid in online.

function accountOf(call: Call): Account {
  const { user } = callerOf(call)
  const { paymentType, storeId } = call.fields
  const accounts: Partial<Record<string, Account>> = {
    SELLER_PRE_DEPOSIT: `seller ${user.userId}`,
    ST_PRE_DEPOSIT: `store ${Number(storeId) || user.storeId!}`,
    CUS_PRE_DEPOSIT: `member ${user.userId}`,
    DEC_PRE_DEPOSIT: `firm ${user.storeId!}`,
  }
  return accounts[paymentType ?? ''] ?? refuse('充值账户错误！')
}

/** Checks a top-up. The function that comes back books it once it is paid. */
function prepareTopUp(call: Call, amount: number) {
  const { world, fields } = call
  const account = accountOf(call)
  const { userId } = call.session
  const { actId, handselAmount, customerName, remarks } = fields
  if (!(amount > 0)) refuse('充值金额必须大于0！')
  const promotion = actId ? earnedBy(world, amount) : undefined
  if (actId && (promotion?.actId !== Number(actId) || promotion.handselAmount !== Number(handselAmount)))
    refuse('充值促销已变化，请重新充值！')

  return (payType: string) => () => {
    const orderNumber = `CZ${world.now().getFullYear()}${world.nextId()}`
    const facts: ChangeFacts = { type: '充值', payType, orderNumber, customerName, remarks }
    if (!promotion) return book(world, account, amount, facts)
    const promotionId = promotion.actId
    book(world, `deposit ${userId}`, amount, { ...facts, promotionId })
    book(world, `gift ${userId}`, promotion.handselAmount!, { ...facts, promotionId })
  }
}

/** Paid in the app, or by somebody else who scans a code. Without the processor the path tells the app. */
function payIn(call: Call, app?: 'WXAPP' | 'ZFBAPP') {
  const { world, fields } = call
  const amount = Number(fields.money)
  const paid = prepareTopUp(call, amount)
  const method = fields.payMethod ?? app
  if (method === 'WXAPP') return wechatOrder(world, paid(app ? 'WE_CHAT' : 'T_WE_CHAT'))
  if (method === 'ZFBAPP') return alipayOrder(world, paid(app ? 'ALIPAY' : 'T_ALIPAY'))
  const customer = fields.customerName!.split(',')[1] ?? ''
  return openPayment(call, amount, `${customer}付预存款`, channel => paid(channel)())
}

export const main: Area = server => {
  const account = ['userId', 'identityType', 'cityId', 'paymentType', 'storeId?']
  const fields = [...account, 'customerName', 'remarks', 'actId?', 'handselAmount?']

  const allinpay = [...fields, 'money', 'payMethod']
  const direct = [...fields, 'money', 'payMethod?']
  server.route('/app/tonglianPay/recharge/pay', { fields: allinpay }, call => payIn(call))
  server.route('/app/wechatpay/recharge/pay', { fields: direct }, call => payIn(call, 'WXAPP'))
  server.route('/app/alipay/recharge/pay', { fields: direct }, call => payIn(call, 'ZFBAPP'))

  server.route('/app/unionpay/recharge/pay/html', { fields: [...fields, 'payableAmount'] }, call => {
    const amount = Number(call.fields.payableAmount)
    return bankForm(call.world, prepareTopUp(call, amount)('T_QUICK'), amount)
  })
}
