/*
 * Answers what customers owe, as single debts, as totals per customer or seller, and as one sum.
 * Debts aren't stored here: `visibleDebts` derives them from the orders that the caller manages,
 * and the routes narrow, group or page its result. `debtRecord` turns an entry into the form that
 * the client shows. Most lists also carry the caller's own funds, from which a debt could be
 * repaid.
 */
import type { Debt, DebtsAnswer, DebtTotalAnswer, OwnFunds } from '../../src/arrears/debts/debts'
import type { ArrearsMember, ArrearsSeller } from '../../src/arrears/people'
import { isEarmarked } from '../company/activities'
import { findGoods, sum } from '../company/catalogue'
import { callerOf } from '../company/people'
import { findStore } from '../company/company'
import type { Order } from '../orders/order'
import { debtOf, creditOwed } from '../orders/owed'
import { balanceOf } from '../wallet/balances'
import { usableReceipts } from '../wallet/receipts'
import { pageOf, type Area, type Call } from '../world'
import {
  totalsByMember,
  totalsBySeller,
  debtorOf,
  amountsOfMember,
  amountsOfSeller,
  ordersManagedBy,
  sellerOfOrder,
  numberedPage,
  type OrderAmount,
} from './accounts'

// The debts of customers, for their customer managers and stores.

/** A debt can be repaid only after the customer has the goods. */
export const isRepayable = ({ status }: Order) => status === 'FINISHED' || status === 'CLOSED'

/** `info` searches names, phone numbers and order numbers. */
function visibleDebts(call: Call): OrderAmount[] {
  const { world, fields } = call
  // The amount is worked out once per order and travels with it, so that the filters, totals and
  // records below agree on it.
  const owed = ordersManagedBy(call).map(order => ({ order, amount: debtOf(order) }))
  return owed
    .filter(({ amount }) => amount > 0)
    .filter(({ order }) => {
      // Joined with spaces so that one search covers three fields. Without `info` the search text
      // is empty and every debt matches.
      const { customerName, phone } = debtorOf(world, order)
      return [customerName, phone, order.orderNumber].join(' ').includes(fields.info ?? '')
    })
}

function debtRecord(call: Call, { order, amount }: OrderAmount): Debt {
  const { world } = call
  const { customerId, customerType, customerName } = debtorOf(world, order)
  // An order created by someone of identity type 2 gets the store type `ZS`, whatever the type of
  // the seller's store.
  const isFirms = order.creator.identityType === 2
  // Relies on every order with a debt having a seller, since the record needs the seller's id.
  const seller = sellerOfOrder(world, order)!
  // An order without a separate customer was bought by its creator. The receipts offered for
  // repayment are looked up for this buyer in the caller's store.
  const buyer = order.customer ?? order.creator
  // `arrearageMoney` is the whole debt, and the credit fields tell how much of it is owed to a
  // credit limit. If credit has covered all of a debt of 500, both show 500. The fund balance is
  // filled in only for customers of type `XZ`.
  return {
    orderNumber: order.orderNumber,
    orderType: order.buysCoupons ? 'COUPON' : 'GENERAL',
    arrearageMoney: amount,
    customerName,
    sellerId: seller.empId,
    storeType: isFirms ? 'ZS' : findStore(seller.storeId)?.type,
    empCreditMoney: creditOwed(order, 'EMP_CREDIT'),
    stCreditMoney: creditOwed(order, 'STORE_CREDIT_MONEY'),
    stCreditMoneyAvailable: customerType === 'XZ' ? balanceOf(world, `fund ${customerId}`) : undefined,
    repaymentable: isRepayable(order),
    advOrderList: usableReceipts(world, callerOf(call).user.storeId, buyer.userId),
    isZKZY: order.lines.some(({ id }) => isEarmarked(findGoods(world, id))),
  }
}

/**
 * Reads the wallets of the signed-in user and not of a user named in the request. For user 100 the
 * keys are `seller 100` and `limit 100`.
 */
const ownFunds = ({ world, session: { userId } }: Call): OwnFunds => ({
  sellerPreDeposit: balanceOf(world, `seller ${userId}`),
  empCreditMoney: balanceOf(world, `limit ${userId}`),
})

export const main: Area = server => {
  const paged = ['identityType', 'page', 'size', 'info?']

  server.route(
    '/app/seller/arrearsAudit/storeOrSalaer/num',
    { fields: ['userId', 'type'] },
    (call): DebtTotalAnswer => {
      const { world, fields } = call
      // `STORE` sums everything the caller may see. Any other type counts only the debts of the
      // seller in `userId`.
      const asked =
        fields.type === 'STORE'
          ? visibleDebts(call)
          : amountsOfSeller(world, visibleDebts(call), fields.userId)
      return { arrearageNum: sum(asked.map(({ amount }) => amount)) }
    },
  )

  // An older screen sends no `page`, and gets all debts at once.
  const list = ['userID', 'identityType', 'page?', 'size?', 'info?']
  server.route('/app/seller/arrearsAudit/list', { fields: list }, (call): DebtsAnswer<Debt> => {
    const { userID, page } = call.fields
    // Yields 1 for the caller's own debts and 0 for others, so the sort below puts own debts
    // first. The sort is stable and keeps the order within both groups.
    const own = ({ sellerId }: Debt) => Number(sellerId === Number(userID))
    const found = visibleDebts(call)
      .map(debt => debtRecord(call, debt))
      .toSorted((one, other) => own(other) - own(one))
    // With `page` the list is a page object with its totals, without it the plain array.
    return { arrearageList: page ? pageOf(found, call.fields, 'total', 'pages') : found, ...ownFunds(call) }
  })

  server.route(
    '/app/seller/arrearsAudit/customer/list',
    { fields: ['userId', ...paged] },
    (call): DebtsAnswer<ArrearsMember> => {
      const { world, fields } = call
      // The debts are narrowed to one seller before they are grouped, so a customer's total leaves
      // out what is owed through other sellers.
      const found = totalsByMember(
        world,
        amountsOfSeller(world, visibleDebts(call), fields.userId),
        'arrearageMoney',
      )
      return { arrearageList: numberedPage(found, fields), ...ownFunds(call) }
    },
  )

  server.route(
    '/app/seller/arrearsAudit/seller/list',
    { fields: ['userID', ...paged] },
    (call): DebtsAnswer<ArrearsSeller> => {
      const { world, fields } = call
      // On this screen `info` searches the sellers. It is taken out of the call because
      // `visibleDebts` would otherwise apply it to customers and drop debts from the totals. The
      // sellers are filtered after the totals are made.
      const { info = '', ...rest } = fields
      const found = totalsBySeller(world, visibleDebts({ ...call, fields: rest }), 'arrearageMoney').filter(
        ({ sellerName, sellerMobile }) => `${sellerName} ${sellerMobile}`.includes(info),
      )
      return { arrearageList: numberedPage(found, fields), ...ownFunds(call) }
    },
  )

  const member = ['customerId', 'customerType', 'page', 'size', 'info?']
  server.route('/app/seller/arrearsAudit/order/list', { fields: member }, (call): DebtsAnswer<Debt> => {
    // Both the id and the type of the customer are requested, and `amountsOfMember` gets all
    // fields to pick out that customer's debts.
    const found = amountsOfMember(call.world, visibleDebts(call), call.fields)
    return {
      arrearageList: numberedPage(
        found.map(debt => debtRecord(call, debt)),
        call.fields,
      ),
    }
  })
}
