import type { Debt, Owed, OwedInAll, OwnFunds } from '../../src/arrears/debts/debts'
import type { Member, Seller } from '../../src/arrears/people'
import { isEarmarked } from '../company/activities'
import { findGoods, sum } from '../company/catalogue'
import { callerOf } from '../company/people'
import { storeOf } from '../company/company'
import type { Order } from '../orders/order'
import { debtOf, takenFrom } from '../orders/owed'
import { balanceOf } from '../wallet/balances'
import { receiptsOf } from '../wallet/receipts'
import { pageOf, type Area, type Call } from '../world'
import {
  byMember,
  bySeller,
  debtorOf,
  ofMember,
  ofSeller,
  ordersInCare,
  sellerOfOrder,
  unfoldedPage,
  type Entry,
} from './accounts'

// What customers owe, for the staff who look after them.

/** Nothing is repaid before the goods are there. */
export const isRepayable = ({ status }: Order) => status === 'FINISHED' || status === 'CLOSED'

/** What is owed to whoever asks, or to his store; a search looks for people and order numbers. */
function debts(call: Call): Entry[] {
  const { world, fields } = call
  const owed = ordersInCare(call).map(order => ({ order, amount: debtOf(order) }))
  return owed
    .filter(({ amount }) => amount > 0)
    .filter(({ order }) => {
      const { customerName, phone } = debtorOf(world, order)
      return [customerName, phone, order.orderNumber].join(' ').includes(fields.info ?? '')
    })
}

function record(call: Call, { order, amount }: Entry): Debt {
  const { world } = call
  const { customerId, customerType, customerName } = debtorOf(world, order)
  const isFirms = order.creator.identityType === 2
  const seller = sellerOfOrder(world, order)!
  const buyer = order.customer ?? order.creator
  return {
    orderNumber: order.orderNumber,
    orderType: order.buysCoupons ? 'COUPON' : 'GENERAL',
    arrearageMoney: amount,
    customerName,
    sellerId: seller.empId,
    storeType: isFirms ? 'ZS' : storeOf(seller.storeId)?.type,
    empCreditMoney: takenFrom(order, 'EMP_CREDIT'),
    stCreditMoney: takenFrom(order, 'STORE_CREDIT_MONEY'),
    stCreditMoneyAvailable: customerType === 'XZ' ? balanceOf(world, `fund ${customerId}`) : undefined,
    repaymentable: isRepayable(order),
    advOrderList: receiptsOf(world, callerOf(call).user.storeId, buyer.userId),
    isZKZY: order.lines.some(({ id }) => isEarmarked(findGoods(world, id))),
  }
}

const funds = ({ world, session: { userId } }: Call): OwnFunds => ({
  sellerPreDeposit: balanceOf(world, `seller ${userId}`),
  empCreditMoney: balanceOf(world, `limit ${userId}`),
})

export const main: Area = server => {
  const paged = ['identityType', 'page', 'size', 'info?']

  server.route(
    '/app/seller/arrearsAudit/storeOrSalaer/num',
    { fields: ['userId', 'type'] },
    (call): OwedInAll => {
      const { world, fields } = call
      const asked = fields.type === 'STORE' ? debts(call) : ofSeller(world, debts(call), fields.userId)
      return { arrearageNum: sum(asked.map(({ amount }) => amount)) }
    },
  )

  // An older screen asks for all at once.
  const list = ['userID', 'identityType', 'page?', 'size?', 'info?']
  server.route('/app/seller/arrearsAudit/list', { fields: list }, (call): Owed<Debt> => {
    const { userID, page } = call.fields
    const own = ({ sellerId }: Debt) => Number(sellerId === Number(userID))
    const found = debts(call)
      .map(debt => record(call, debt))
      .toSorted((one, other) => own(other) - own(one))
    return { arrearageList: page ? pageOf(found, call.fields, 'total', 'pages') : found, ...funds(call) }
  })

  server.route(
    '/app/seller/arrearsAudit/customer/list',
    { fields: ['userId', ...paged] },
    (call): Owed<Member> => {
      const { world, fields } = call
      const found = byMember(world, ofSeller(world, debts(call), fields.userId), 'arrearageMoney')
      return { arrearageList: unfoldedPage(found, fields), ...funds(call) }
    },
  )

  server.route(
    '/app/seller/arrearsAudit/seller/list',
    { fields: ['userID', ...paged] },
    (call): Owed<Seller> => {
      const { world, fields } = call
      const { info = '', ...rest } = fields
      const found = bySeller(world, debts({ ...call, fields: rest }), 'arrearageMoney').filter(
        ({ sellerName, sellerMobile }) => `${sellerName} ${sellerMobile}`.includes(info),
      )
      return { arrearageList: unfoldedPage(found, fields), ...funds(call) }
    },
  )

  const member = ['customerId', 'customerType', 'page', 'size', 'info?']
  server.route('/app/seller/arrearsAudit/order/list', { fields: member }, (call): Owed<Debt> => {
    const found = ofMember(call.world, debts(call), call.fields)
    return {
      arrearageList: unfoldedPage(
        found.map(debt => record(call, debt)),
        call.fields,
      ),
    }
  })
}
