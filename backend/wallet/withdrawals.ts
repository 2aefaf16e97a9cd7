/*
 * Lets members, sellers, stores and decoration companies apply for money back, list their
 * applications and cancel them. The three entries of `kinds` differ in paths, field names and
 * account; the handlers are shared. An application takes the amount off the balance, joins the
 * list and puts a message with two actions in the outbox. Those actions and the cancel route all
 * end in `endWithdrawal`, which lets an application leave the waiting state once.
 */
import type { ListedWithdrawal } from '../../src/wallet/withdrawals/withdrawals'
import { addToOutbox } from '../outbox'
import { callerOf } from '../company/people'
import { findById, pageOf, records, refuse, type Area, type Call, type World } from '../world'
import { balanceOf, changeBalance, type BalanceAccount } from './balances'

// Applications for money back from a pre-deposit. The money leaves the balance at once. It comes back if the
// application is cancelled or refused.

const states = { waiting: 0, paid: 1, refused: 2, cancelled: 3 }

interface Withdrawal {
  id: number
  orderNumber: string
  account: BalanceAccount
  amount: number
  status: number
  createTime: number
  name: string
  phone: string
}

export const withdrawals = records((): Withdrawal[] => [])

interface Kind {
  paths: Record<'withdraw' | 'list' | 'cancel', string>
  /** The request field with the user's id. */
  owner: string
  accountOf: (call: Call) => BalanceAccount
  /** Returns the applicant's name and phone. Each list has other fields for them. */
  applicant: (name: string, phone: string) => Partial<ListedWithdrawal>
}

const kinds: Kind[] = [
  {
    paths: {
      withdraw: '/app/user/cus/apply/withdraw',
      list: '/app/user/cus/apply/list',
      cancel: '/app/user/cus/apply/cancel',
    },
    owner: 'cusId',
    accountOf: ({ session }) => `member ${session.userId}`,
    applicant: (applyStName, applyStPhone) => ({ applyStName, applyStPhone }),
  },
  {
    paths: {
      withdraw: '/app/employee/preDeposit/apply/withdraw',
      list: '/app/employee/preDeposit/apply/list',
      cancel: '/app/employee/preDeposit/apply/cancel',
    },
    owner: 'empId',
    accountOf: ({ session }) => `seller ${session.userId}`,
    applicant: (applyName, applyPhone) => ({ applyName, applyPhone }),
  },
  {
    paths: {
      withdraw: '/app/user/st/apply/withdraw',
      list: '/app/user/st/apply/list',
      cancel: '/app/user/st/apply/cancel',
    },
    owner: 'stId',
    accountOf: call => {
      // One set of paths serves both stores and companies: a user of type 2 draws on the `firm`
      // account, others on the `store` account.
      const { type, storeId } = callerOf(call).user
      return `${type === 2 ? 'firm' : 'store'} ${storeId!}`
    },
    applicant: (applyStName, applyStPhone) => ({ applyStName, applyStPhone }),
  },
]

function applyForWithdrawal(call: Call, account: BalanceAccount) {
  const { world, fields } = call
  const amount = Number(fields.amount)
  // Written this way round so that NaN is refused as well.
  if (!(amount > 0)) refuse('提现金额必须大于0！')
  if (amount > balanceOf(world, account)) refuse('余额不足，请重新输入提现金额！')
  const id = world.nextId()
  const orderNumber = `TX${world.now().getFullYear()}${id}`
  // Taking the money now keeps it from being promised twice. With a balance of 500 and an
  // application for 400, a second one for 200 is refused, because only 100 is left.
  changeBalance(world, account, -amount, { type: '余额转出', orderNumber })
  const withdrawal: Withdrawal = {
    id,
    orderNumber,
    account,
    amount,
    status: states.waiting,
    createTime: world.now().getTime(),
    name: fields.realName!,
    phone: fields.realPhone!,
  }
  // Puts the newest application first, the order in which the list route shows them.
  withdrawals(world).unshift(withdrawal)
  const text = `${withdrawal.name}申请提现 ¥${amount} 到支付宝 ${fields.account!}`
  addToOutbox(world, text, {
    打款: () => void endWithdrawal(world, withdrawal, 'paid'),
    驳回: () => void endWithdrawal(world, withdrawal, 'refused'),
  })
}

/** Returns false if the application has already ended. */
function endWithdrawal(world: World, withdrawal: Withdrawal, how: Exclude<keyof typeof states, 'waiting'>) {
  const { orderNumber, account, amount, status } = withdrawal
  // Paying, refusing and cancelling can each arrive after another has ended the application.
  // Without this check, a refusal after a cancellation would put the amount back twice.
  if (status !== states.waiting) return false
  withdrawal.status = states[how]
  // Only a refused or cancelled application returns its money; for a paid one, the deduction made
  // at the start stands.
  if (how !== 'paid') changeBalance(world, account, amount, { type: '转出退回', orderNumber })
  return true
}

export const main: Area = server => {
  for (const { paths, owner, accountOf, applicant } of kinds) {
    const form = ['id', 'identityType', 'realName', 'realPhone', 'accountType', 'account', 'amount']
    server.route(paths.withdraw, { fields: form }, call => applyForWithdrawal(call, accountOf(call)))

    const listed = [owner, 'identityType', 'status', 'page', 'size']
    server.route(paths.list, { fields: listed }, call => {
      // The status must match exactly, so a request without a readable status gets an empty list.
      const found = withdrawals(call.world)
        .filter(one => one.account === accountOf(call) && one.status === Number(call.fields.status))
        .map(({ id, createTime, amount, name, phone }): ListedWithdrawal => ({
          id,
          createTime,
          amount,
          ...applicant(name, phone),
        }))
      return pageOf(found, call.fields, 'pages')
    })

    const cancelled = ['applyId', owner, ...(owner === 'empId' ? [] : ['identityType'])]
    server.route(paths.cancel, { fields: cancelled }, call => {
      // Searching only the caller's own applications makes the id of another account's application
      // count as not found.
      const own = withdrawals(call.world).filter(one => one.account === accountOf(call))
      const withdrawal = findById(own, call.fields.applyId, '申请不存在！')
      if (!endWithdrawal(call.world, withdrawal, 'cancelled')) refuse('该申请已处理！')
    })
  }
}
