import { readWithFreshToken } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { clearAmountIfTooHigh, renewLineAccounts } from '../form/lines'
import { pickAnotherItem, onlyItem } from '../picker'
import { findFilingAccounts, type BudgetAccount, type AccountQuestion, type Budget } from '../requests'
import { filingAmountProblem, approvalFlowId, accountAdditionProblem } from '../subjects'
import { showWarning } from '../warn'
import { missingForBudgets, emptyFilingLine, type FilingEntry, type FilingFormLine } from './filing'

interface FilingLineOptions {
  /** In a draft, a new account also sets the `rebateType` of the line. In a new filing, the user always chooses it. */
  isDraft: boolean
  findBudgets: () => Promise<Budget[]>
  renewBudgets: () => Promise<unknown>
  /** Returns whether the app knows how much money the budgets have left. */
  knowsBudgets: () => boolean
}

/** Manages the lines of a filing: the budgets and accounts that pay for the activity. */
export function useFilingLines(
  entry: FilingEntry,
  { isDraft, findBudgets, renewBudgets, knowsBudgets }: FilingLineOptions,
) {
  const view = useView()
  const options = { fallback: '获取二级项目信息失败，请重试！' }

  const find = (question: Omit<AccountQuestion, 'regionId' | 'year'>) => {
    const [regionId, year] = [entry.region!.regionId, entry.startTime.slice(0, 4)]
    return view.still(readWithFreshToken(() => findFilingAccounts({ ...question, regionId, year })))
  }
  const findAddableAccounts = (others: FilingFormLine[], budget?: number) =>
    find({ taken: others.map(({ account }) => account?.secSubId), auditId: approvalFlowId(others), budget })
  const otherLines = (line: FilingFormLine) => entry.lines.filter(({ key }) => key !== line.key)

  /** Sets the account of a line. If the account can't be added to the other lines, the user gets a warning instead. */
  async function setAccount(
    line: FilingFormLine,
    account: BudgetAccount | undefined,
    more: Partial<FilingFormLine> = {},
  ) {
    const refusal = account && accountAdditionProblem('filing', account, otherLines(line))
    if (refusal) return showWarning(refusal)
    const rebateType = isDraft ? account?.rebateType : undefined
    return Object.assign(line, more, { account, rebateType, money: '' })
  }

  const { run: chooseBudget } = useAction(async (line: FilingFormLine) => {
    const gap = missingForBudgets(entry)
    if (gap) return toast(gap.text)
    const budget = await pickAnotherItem(view, 'filing', {
      title: '一级项目',
      list: await findBudgets(),
      read: ({ firSubId, firSubjectName }) => ({ id: firSubId, name: firSubjectName }),
      chosen: line.budget?.firSubId,
    })
    if (!budget) return undefined
    const accounts = await findAddableAccounts(otherLines(line), budget.firSubId)
    return setAccount(line, onlyItem(accounts), { budget, accounts })
  }, options)

  const { run: chooseAccount } = useAction(async (line: FilingFormLine) => {
    const gap = missingForBudgets(entry)
    if (gap) return toast(gap.text)
    if (!line.budget) return toast('请选择一级项目！')
    line.accounts ??= await findAddableAccounts(otherLines(line), line.budget.firSubId)
    const account = await pickAnotherItem(view, 'filing', {
      title: '二级项目',
      list: line.accounts,
      read: ({ secSubId, secSubjectName }) => ({ id: secSubId, name: secSubjectName }),
      chosen: line.account?.secSubId,
    })
    return account && setAccount(line, account)
  }, options)

  const { run: add } = useAction(async () => {
    const [newest] = entry.lines
    if (!newest?.budget || !newest.account) return toast('请完善当前项目信息！')
    // Throws if no other account can be added.
    await findAddableAccounts(entry.lines)
    return entry.lines.unshift(emptyFilingLine())
  }, options)

  /** Loads how much money the accounts have left. The lines stay. */
  const { run: loadRemainingMoney } = useAction(
    // In a draft, the region or the first day can be missing. Then the accounts can't be loaded.
    async () =>
      missingForBudgets(entry)
        ? undefined
        : renewLineAccounts(entry.lines, (budget, account) =>
            find({ taken: [], auditId: account?.auditId, budget }),
          ),
    options,
  )

  const renew = () => Promise.all([renewBudgets(), loadRemainingMoney()])

  async function checkAmount(line: FilingFormLine) {
    // Special applications (特殊申请) are only compared with their budgets when the user saves.
    if (entry.type === '特殊申请' || !knowsBudgets()) return true
    return clearAmountIfTooHigh(line, () => filingAmountProblem(line, entry.lines), renew)
  }

  return {
    chooseBudget,
    chooseAccount,
    add,
    loadRemainingMoney,
    renew,
    checkAmount,
    remove: (line: FilingFormLine) => (entry.lines = otherLines(line)),
    clear: () => (entry.lines = [emptyFilingLine()]),
  }
}
