/*
 * Takes online top-ups from the request to the booked balance. `prepareTopUp` checks the account,
 * amount and promotion before any payment starts, and hands back a function that books the money.
 * That function goes to the payment app, the pay code or the bank form, so nothing is added to a
 * balance while the request is merely being prepared.
 */
import { bankForm } from '../payment/bank'
import { startCodePayment } from '../payment/pay-codes'
import { callerOf } from '../company/people'
import { findPayApp, payApps, type PayApp } from '../payment/phone-payments'
import { refuse, type Area, type Call } from '../world'
import { changeBalance, type BalanceAccount, type ChangeFacts } from './balances'
import { findRechargePromotion } from './recharge-promotions'

// Top-ups of balances that are paid online.

function topUpAccount(call: Call): BalanceAccount {
  const { user } = callerOf(call)
  const { paymentType, storeId } = call.fields
  // A `storeId` that is missing, zero or not a number falls back to the caller's own store.
  const accounts: Partial<Record<string, BalanceAccount>> = {
    SELLER_PRE_DEPOSIT: `seller ${user.userId}`,
    ST_PRE_DEPOSIT: `store ${Number(storeId) || user.storeId!}`,
    CUS_PRE_DEPOSIT: `member ${user.userId}`,
    DEC_PRE_DEPOSIT: `firm ${user.storeId!}`,
  }
  return accounts[paymentType ?? ''] ?? refuse('充值账户错误！')
}

/** Checks a top-up. Returns the function that adds the money to the balance after the payment. */
function prepareTopUp(call: Call, amount: number) {
  const { world, fields } = call
  const account = topUpAccount(call)
  const { userId } = call.session
  const { actId, handselAmount, customerName, remarks } = fields
  if (!(amount > 0)) refuse('充值金额必须大于0！')
  const promotion = actId ? findRechargePromotion(world, amount) : undefined
  // The gift is worked out again and must equal what the request states. For 2000 with `actId` 11,
  // a `handselAmount` of 200 passes and 100 is refused. A request without `actId` gets no gift,
  // even if its amount would earn one.
  if (actId && (promotion?.actId !== Number(actId) || promotion.handselAmount !== Number(handselAmount)))
    refuse('充值促销已变化，请重新充值！')

  // Takes the way to pay first, because a code payment learns its channel only later. The inner
  // function makes a new order number and books the money on each run, so it must run once per
  // payment.
  return (payType: string) => () => {
    const orderNumber = `CZ${world.now().getFullYear()}${world.nextId()}`
    const facts: ChangeFacts = { type: '充值', payType, orderNumber, customerName, remarks }
    if (!promotion) return changeBalance(world, account, amount, facts)
    const promotionId = promotion.actId
    // With a promotion, the money goes to `deposit` and the gift to `gift`, not to `account`. Both
    // share one order number.
    changeBalance(world, `deposit ${userId}`, amount, { ...facts, promotionId })
    changeBalance(world, `gift ${userId}`, promotion.handselAmount!, { ...facts, promotionId })
  }
}

/**
 * Starts the payment of a top-up: in an app, or by a code that somebody else scans. `direct` is the payment app that
 * the path names; without it, the payment goes through Allinpay.
 */
function startTopUp(call: Call, direct?: PayApp) {
  const { world, fields } = call
  const amount = Number(fields.money)
  const paid = prepareTopUp(call, amount)
  // An app named by `payMethod` takes precedence over the one in the path. With neither, the payer
  // scans a code.
  const app = fields.payMethod ? findPayApp(fields) : direct
  if (app) return app.order(world, paid(direct ? app.topUpType : `T_${app.topUpType}`))
  const customer = fields.customerName!.split(',')[1] ?? ''
  return startCodePayment(call, amount, `${customer}付预存款`, channel => paid(channel)())
}

export const main: Area = server => {
  const account = ['userId', 'identityType', 'cityId', 'paymentType', 'storeId?']
  const fields = [...account, 'customerName', 'remarks', 'actId?', 'handselAmount?']

  const allinpay = [...fields, 'money', 'payMethod']
  const direct = [...fields, 'money', 'payMethod?']
  server.route('/app/tonglianPay/recharge/pay', { fields: allinpay }, call => startTopUp(call))
  for (const app of Object.values(payApps))
    server.route(`/app/${app.processor}/recharge/pay`, { fields: direct }, call => startTopUp(call, app))

  server.route('/app/unionpay/recharge/pay/html', { fields: [...fields, 'payableAmount'] }, call => {
    const amount = Number(call.fields.payableAmount)
    return bankForm(call.world, prepareTopUp(call, amount)('T_QUICK'), amount)
  })
}
