import { withFreshToken } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { mayStay, renewAccounts } from '../form/lines'
import { pickOther, soleOf } from '../picker'
import { findAccounts, type Account, type AccountQuestion, type Budget } from '../requests'
import { filedTooMuch, flowOf, refusalOf } from '../subjects'
import { warn } from '../warn'
import { budgetGap, emptyLine, type FilingEntry, type Line } from './filing'

interface Surroundings {
  /** What its lines are booked to is known already; a new filing always asks the user. */
  isDraft: boolean
  /** Those that can be chosen now. */
  findBudgets: () => Promise<Budget[]>
  renewBudgets: () => Promise<unknown>
  /** Whether it is known what is left of them. */
  knowsBudgets: () => boolean
}

/** The budgets and accounts that an activity spends. */
export function useLines(
  entry: FilingEntry,
  { isDraft, findBudgets, renewBudgets, knowsBudgets }: Surroundings,
) {
  const view = useView()
  const options = { fallback: '获取二级项目信息失败，请重试！' }

  const find = (question: Omit<AccountQuestion, 'regionId' | 'year'>) => {
    const [regionId, year] = [entry.region!.regionId, entry.startTime.slice(0, 4)]
    return view.still(withFreshToken(() => findAccounts({ ...question, regionId, year })))
  }
  /** Accounts that can stand beside those of the other lines. */
  const findBeside = (others: Line[], budget?: number) =>
    find({ taken: others.map(({ account }) => account?.secSubId), auditId: flowOf(others), budget })
  const besides = (line: Line) => entry.lines.filter(({ key }) => key !== line.key)

  /** Nothing when it can't stand beside the other lines: the user reads why. */
  async function take(line: Line, account: Account | undefined, more: Partial<Line> = {}) {
    const refusal = account && refusalOf('filing', account, besides(line))
    if (refusal) return warn(refusal)
    const rebateType = isDraft ? account?.rebateType : undefined
    return Object.assign(line, more, { account, rebateType, money: '' })
  }

  const { run: chooseBudget } = useAction(async (line: Line) => {
    const gap = budgetGap(entry)
    if (gap) return toast(gap.text)
    const budget = await pickOther(view, 'filing', {
      title: '一级项目',
      list: await findBudgets(),
      read: ({ firSubId, firSubjectName }) => ({ id: firSubId, name: firSubjectName }),
      chosen: line.budget?.firSubId,
    })
    if (!budget) return undefined
    const accounts = await findBeside(besides(line), budget.firSubId)
    return take(line, soleOf(accounts), { budget, accounts })
  }, options)

  const { run: chooseAccount } = useAction(async (line: Line) => {
    const gap = budgetGap(entry)
    if (gap) return toast(gap.text)
    if (!line.budget) return toast('请选择一级项目！')
    line.accounts ??= await findBeside(besides(line), line.budget.firSubId)
    const account = await pickOther(view, 'filing', {
      title: '二级项目',
      list: line.accounts,
      read: ({ secSubId, secSubjectName }) => ({ id: secSubId, name: secSubjectName }),
      chosen: line.account?.secSubId,
    })
    return account && take(line, account)
  }, options)

  const { run: add } = useAction(async () => {
    const [newest] = entry.lines
    if (!newest?.budget || !newest.account) return toast('请完善当前项目信息！')
    // Throws when nothing is left that could be added.
    await findBeside(entry.lines)
    return entry.lines.unshift(emptyLine())
  }, options)

  /** What is left of the accounts; the lines stay. */
  const { run: complete } = useAction(
    // A draft can lack what they are looked up by.
    async () =>
      budgetGap(entry)
        ? undefined
        : renewAccounts(entry.lines, (budget, account) =>
            find({ taken: [], auditId: account?.auditId, budget }),
          ),
    options,
  )

  const renew = () => Promise.all([renewBudgets(), complete()])

  async function check(line: Line) {
    // What is applied for specially is only held against its budget when it is saved.
    if (entry.type === '特殊申请' || !knowsBudgets()) return true
    return mayStay(line, () => filedTooMuch(line, entry.lines), renew)
  }

  return {
    chooseBudget,
    chooseAccount,
    add,
    complete,
    renew,
    check,
    remove: (line: Line) => (entry.lines = besides(line)),
    clear: () => (entry.lines = [emptyLine()]),
  }
}
