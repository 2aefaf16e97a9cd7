/*
 * Serves the balances and logs of pre-deposit accounts to members, decoration companies, sellers
 * and stores, and lets a seller take back an online top-up. A handler turns the caller into an
 * account key such as `member 600` or `store 301`, reads the balance or the changes under that
 * key, maps the changes to the fields of its path and cuts out a page. Keys for stores also pass a
 * check of what the caller may see. The refund is the one route here that changes a balance, and
 * its limit comes from the account's own log.
 */
import type { PromotionBalance } from '../../src/wallet/accounts/deposits'
import type { SentBalance, SentSellerChange } from '../../src/wallet/accounts/seller'
import type { SentStore, SentStoreChange } from '../../src/wallet/accounts/store'
import type { SentAccount, SentWalletChange } from '../../src/wallet/accounts/wallet'
import { yuan } from '../company/catalogue'
import { stores } from '../company/company'
import { addToOutbox } from '../outbox'
import { callerOf } from '../company/people'
import { promotionDeposits } from '../goods/promotions'
import { onlinePaymentNames } from '../payment/phone-payments'
import { momentText, pageOf, refuse, type Area, type Call, type World } from '../world'
import {
  balanceOf,
  changeBalance,
  balanceChanges,
  type BalanceAccount,
  type BalanceChange,
  type Log,
} from './balances'

// Pre-deposits, as the owners of the accounts see them. Each path sends the same changes in other fields.

const person = ['userId', 'identityType']
const paged = [...person, 'page', 'size']

const timeOf = ({ time }: BalanceChange) => momentText(time)

/** Returns what a member has paid in, in total and for each promotion. */
export const depositAccount = (world: World, userId: number) =>
  ({
    balance: balanceOf(world, `member ${userId}`),
    unCashBalance: balanceOf(world, `deposit ${userId}`),
    donationBalance: balanceOf(world, `gift ${userId}`),
    cusPreDepositPromotionList: promotionDeposits(world, userId).map((one): PromotionBalance => ({
      startTime: one.startTime,
      endTime: one.endTime,
      unCashBalance: one.unCashBalance,
      donationBalance: one.donationBalance,
      status: one.endTime > world.now().getTime(),
    })),
  }) satisfies SentAccount

export const main: Area = server => {
  // Members and decoration companies

  server.route('/app/customer/preDeposit/balance', { fields: person }, ({ world, session }) =>
    depositAccount(world, session.userId),
  )
  server.route('/app/store/preDeposit/balance', { fields: person }, call =>
    balanceOf(call.world, companyAccount(call)),
  )

  for (const [path, log] of [
    ['recharge', 'paidIn'],
    ['consumption', 'paidOut'],
  ] as const) {
    server.route(`/app/customer/PreDeposit/${path}/log`, { fields: paged }, ({ world, session, fields }) => {
      // A member's money lies in three accounts, so the log merges them. A top-up with a promotion
      // gives two lines, one from `deposit` and one from `gift`.
      const accounts = (['member', 'deposit', 'gift'] as const).map(
        part => `${part} ${session.userId}` as const,
      )
      // The merged list is still grouped by account, so it must be sorted, newest first, before
      // `pageOf` cuts it. Otherwise a page would show one account's changes ahead of newer ones
      // from another.
      const changes = accounts
        .flatMap(account => balanceChanges(world, account, log))
        .toSorted((one, other) => other.time - one.time)
      return pageOf(changes.map(walletLine), fields, 'pages')
    })
    server.route(`/app/employee/PreDeposit/${path}/log`, { fields: paged }, call =>
      pageOf(balanceChanges(call.world, companyAccount(call), log).map(walletLine), call.fields, 'pages'),
    )
  }

  // Sellers

  server.route(
    '/app/employee/preDepositBalance',
    { fields: person },
    ({ world, session: { userId } }): SentBalance => ({ balance: balanceOf(world, `seller ${userId}`) }),
  )

  server.route('/app/employee/preDeposit/log', { fields: [...paged, 'changeType'] }, call => {
    const { world, session, fields } = call
    // A missing or unknown change type finds no entry here, and the `??` below then refuses the
    // request.
    const log = { RECHARGE: 'recharge', CONSUMPTION: 'consumption' }[fields.changeType!] as Log | undefined
    const changes = balanceChanges(world, `seller ${session.userId}`, log ?? refuse('记录类型错误'))
    // Sellers get the time as raw milliseconds, not as the text that `timeOf` makes. Only top-ups
    // carry `returnMoney`, for which the log is searched again by order number.
    const lines = changes.map((change): SentSellerChange => {
      const { orderNumber, type } = change
      return {
        id: change.id,
        orderNumber,
        createTime: change.time,
        changeTypeDesc: type,
        payType: change.payType,
        changeMoney: change.money,
        returnMoney:
          type === '充值' ? topUpRefund(world, `seller ${session.userId}`, orderNumber) : undefined,
        customerName: change.customerName,
        remarks: change.remarks,
      }
    })
    return pageOf(lines, fields, 'pages')
  })

  const refund = ['Id', 'identityType', 'amount', 'orderNumber']
  server.route('/app/employee/preDeposit/onlinePay/withdraw', { fields: refund }, call => {
    const { world, session, fields } = call
    const account = `seller ${session.userId}` as const
    const { orderNumber } = fields
    const amount = Number(fields.amount)
    // The search covers only the seller's own account, so the order number of somebody else's
    // top-up is not found.
    const topUp =
      balanceChanges(world, account, 'recharge').find(
        one => one.type === '充值' && one.orderNumber === orderNumber,
      ) ?? refuse('充值记录不存在！')
    if (!((topUp.payType ?? '') in onlinePaymentNames)) refuse('该充值方式不支持线上提现！')
    // A top-up that is exactly seven days old still passes.
    if (world.now().getTime() - topUp.time > 7 * 24 * 3_600_000) refuse('充值超过7天，不能线上提现！')
    // `!(amount > 0)` also catches NaN, which a missing or unreadable amount becomes. Earlier
    // refunds count: of a top-up of 500 with 200 already returned, at most 300 can go back.
    if (!(amount > 0) || amount > topUp.money - topUpRefund(world, account, orderNumber))
      refuse('提现金额错误！')
    // The seller may have spent the money since. If 300 could be returned but the balance is 120,
    // a request for 300 stops here.
    if (amount > balanceOf(world, account)) refuse('余额不足，不能提现！')
    // `topUpRefund` finds this change by its type and order number. Without either, the next
    // request would not count this refund against the top-up.
    changeBalance(world, account, -amount, { type: '充值退款', orderNumber })
    addToOutbox(world, `充值 ${orderNumber!} 已原路退款 ¥${amount}`)
  })

  // Stores

  server.route('/app/store/preDeposit/store/list', { fields: person }, call =>
    storesWithVisibleAccounts(call).map(({ id, name }): SentStore => ({ storeId: id, storeName: name })),
  )

  const store = [...person, 'storeId?']
  server.route('/app/store/preDepositBalance', { fields: store }, call =>
    balanceOf(call.world, storeAccount(call)),
  )
  server.route('/app/store/preReturnBalance', { fields: store }, call =>
    balanceOf(call.world, storeAccount(call, 'goods')),
  )

  const logs = {
    '/app/store/preDeposit/recharge/log': 'recharge',
    '/app/store/preDeposit/consumption/log': 'consumption',
    '/app/store/rebate/log': 'rebate',
    '/app/store/reimbursement/list': 'reimbursement',
  } as const
  // All four logs read the same `store` account; the log name only selects which of its changes
  // appear.
  for (const [path, log] of Object.entries(logs))
    server.route(path, { fields: [...store, 'page', 'size'] }, call =>
      pageOf(balanceChanges(call.world, storeAccount(call), log).map(storeLine), call.fields, 'pages'),
    )

  server.route('/app/store/preGoodsReturn/list/log', { fields: [...store, 'page', 'size'] }, call => {
    // Works backwards from the present balance, so the changes must come newest first. With 500
    // now and changes of +200 and then, further back, -100, the lines show 500 and 300. The whole
    // log is walked before the page is cut, or later pages would start from the wrong balance.
    let balance = balanceOf(call.world, storeAccount(call, 'goods'))
    const lines = balanceChanges(call.world, storeAccount(call, 'goods')).map((change): SentStoreChange => {
      const { type: changeType, ...line } = storeLine(change)
      const after = { ...line, changeType, balance }
      balance = yuan(balance - change.money)
      return after
    })
    return pageOf(lines, call.fields, 'pages')
  })
}

const walletLine = (change: BalanceChange): SentWalletChange => ({
  id: change.id,
  createTime: timeOf(change),
  changeMoney: change.money,
  actId: change.promotionId,
})

/**
 * Refunds are booked as negative changes, so the leading minus turns their sum positive: -50 and
 * -30 give 80. Without refunds the result counts as zero.
 */
const topUpRefund = (world: World, account: BalanceAccount, orderNumber?: string) =>
  -balanceChanges(world, account)
    .filter(one => one.type === '充值退款' && one.orderNumber === orderNumber)
    .reduce((sum, { money }) => sum + money, 0)

/**
 * A caller without a store gets the key `firm 0`.
 */
const companyAccount = (call: Call): BalanceAccount => `firm ${callerOf(call).user.storeId ?? 0}`

/** Staff who oversee stores see all stores of their company, others only their own. */
function storesWithVisibleAccounts(call: Call) {
  const { user } = callerOf(call)
  const isWatching = user.postType === 'SALES_POST_RETAIL' || user.postType === 'FUNCTIONAL_POSITION'
  // For overseeing staff the caller's own `storeId` plays no part: the store's company must match
  // their `number`, and stores of type `ZS` are left out.
  return stores.filter(({ id, company, type }) =>
    isWatching ? company === user.number && type !== 'ZS' : id === user.storeId,
  )
}

function storeAccount(call: Call, kind: 'store' | 'goods' = 'store'): BalanceAccount {
  // Without a store in the request, the caller's own store is used, and it passes the same check.
  // If there is neither, the id becomes NaN, which equals no store id, so the request is refused.
  const storeId = Number(call.fields.storeId ?? callerOf(call).user.storeId)
  if (!storesWithVisibleAccounts(call).some(({ id }) => id === storeId)) refuse('您没有权限查看该门店！')
  return `${kind} ${storeId}`
}

/** The names of top-ups in the log of a store, by the way to pay. */
const topUps: Partial<Record<string, string>> = {
  SCAN_CODE: '扫码充值',
  CASH: '现金充值',
  POS: 'POS充值',
  TRANSFER_ACCOUNTS: '转账充值',
  ...Object.fromEntries(Object.entries(onlinePaymentNames).map(([kind, text]) => [kind, `${text}充值`])),
}

/**
 * A top-up is named by its way to pay, so `CASH` gives 现金充值; one with an unlisted way keeps the
 * plain type. The fields of `requisition` come last and replace any of the same name.
 */
const storeLine = (change: BalanceChange): SentStoreChange => ({
  id: change.id,
  orderNumber: change.orderNumber,
  createTime: timeOf(change),
  type: (change.type === '充值' && topUps[change.payType ?? '']) || change.type,
  changeMoney: change.money,
  customerName: change.customerName,
  remarks: change.remarks,
  ...change.requisition,
})
