import { toldIfRefused } from '@/core/server/refusals'
import { warn } from '../warn'

// What becomes of the lines of a form while others spend the same money, or give it back.

interface AnyLine<Account> {
  budget?: { firSubId: number }
  account?: Account
  accounts?: Account[]
}

/** Finds anew what is left of the accounts; the lines stay, also one whose budget is refused by now. */
export const renewAccounts = <Account extends { secSubId: number }>(
  lines: AnyLine<Account>[],
  find: (budget: number, account?: Account) => Promise<Account[]>,
) =>
  Promise.all(
    lines.map(async line => {
      const { budget, account } = line
      if (!budget) return
      line.accounts = await toldIfRefused(find(budget.firSubId, account))
      line.account = line.accounts?.find(({ secSubId }) => secSubId === account?.secSubId) ?? account
    }),
  )

/** After an amount was typed: one that is too much is emptied, unless more is left by now. Tells whether it can stay. */
export async function mayStay(
  entered: { money: string },
  findRefusal: () => string | undefined,
  renew: () => Promise<unknown>,
) {
  const refusal = findRefusal()
  if (!refusal) return true
  await Promise.all([warn(refusal), renew()])
  if (!findRefusal()) return true
  entered.money = ''
  return false
}
