import { toastIfRefused } from '@/core/server/refusals'
import { showWarning } from '../warn'

// Updates the lines of a form, because others can spend the same money or give it back.

interface AnyLine<Account> {
  budget?: { firSubId: number }
  account?: Account
  accounts?: Account[]
}

/**
 * Loads again how much money the accounts of the lines have left. A line stays even if the server refuses its budget.
 */
export const renewLineAccounts = <Account extends { secSubId: number }>(
  lines: AnyLine<Account>[],
  find: (budget: number, account?: Account) => Promise<Account[]>,
) =>
  Promise.all(
    lines.map(async line => {
      const { budget, account } = line
      if (!budget) return
      line.accounts = await toastIfRefused(find(budget.firSubId, account))
      line.account = line.accounts?.find(({ secSubId }) => secSubId === account?.secSubId) ?? account
    }),
  )

/**
 * Checks an amount that the user has typed. If it is too high, the user gets a warning, and `renew` loads how much
 * money is left. If it is still too high, it is cleared. Returns whether the amount stays.
 */
export async function clearAmountIfTooHigh(
  entered: { money: string },
  findRefusal: () => string | undefined,
  renew: () => Promise<unknown>,
) {
  const refusal = findRefusal()
  if (!refusal) return true
  await Promise.all([showWarning(refusal), renew()])
  if (!findRefusal()) return true
  entered.money = ''
  return false
}
