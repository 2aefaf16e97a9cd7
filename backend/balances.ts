import { records, type World } from './world'

// Money that people, stores and firms hold with the company, and what they may owe it.

/** The pre-deposits of members, firms, stores and customer managers; credit limits and credit funds. */
type Account = `${'member' | 'firm' | 'store' | 'seller' | 'limit' | 'fund'} ${number}`

export const balances = records(
  () =>
    new Map<Account, number>([
      ['member 600', 1280.5],
      ['firm 30001', 5200],
      ['fund 30001', 3000],
      ['store 301', 20000],
      ['store 20011', 8000],
      ['seller 100', 600],
      ['limit 100', 2000],
    ]),
)

export const balanceOf = (world: World, account: Account) => balances(world).get(account) ?? 0
