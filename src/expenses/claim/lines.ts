/*
 * Holds the state and the actions behind the lines of an expense claim. Choosing an activity
 * resets the lines, its customers and budgets load on first need, and each line then gets a
 * budget, an account of that budget and amounts for customers. The loaded choices live in the
 * closure of one call, while the lines sit in the entry that the caller passes in. The choosers
 * first look for what is missing and end with a message if a choice doesn't fit. A draft loads in
 * another way, which keeps its saved lines and compares them with the money that is left.
 */
import { shallowRef } from 'vue'
import { yuan } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { readWithFreshToken } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { firstMissingEntryProblem, placeChecks } from '../form/entry'
import { clearAmountIfTooHigh, renewLineAccounts } from '../form/lines'
import { pickOneOrSeveralItems, pickAnotherItem, toastNothingToChoose, onlyItem } from '../picker'
import { customerStoreKey, type ClaimedActivity, type ActivityCustomer } from '../records'
import {
  findCustomersAndBudgets,
  findAddableBudgetIds,
  findClaimAccounts,
  type ClaimBudget,
} from '../requests'
import { claimAmountProblem, approvalFlowId, remainingMoney, accountAdditionProblem } from '../subjects'
import { showWarning } from '../warn'
import { emptyClaimLine, type ClaimEntry, type ClaimFormLine } from './claim'

/** If an activity has fewer customers than this, each line shows all of them from the start. */
const manyCustomers = 3

/**
 * Serves twice in `add`: as the default reason for the request, and as the message if no budget or
 * account is left.
 */
const noneAddable = '没有可新增的项目了！'
const warnOfUsedUp = (name = '') => showWarning(`"${name}"可报预算为0，请更换项目或活动名称！`)

interface ClaimLineOptions {
  /**
   * If true, the first load keeps the lines that the entry already has, until an activity is set.
   */
  isDraft: boolean
  /** Makes a choice for the user. The form doesn't count it as the user's entry. */
  fill: (choice: () => unknown) => unknown
}

/** Manages the lines of a claim: the budgets and accounts of the activity, and an amount for each customer. */
export function useClaimLines(entry: ClaimEntry, { isDraft, fill }: ClaimLineOptions) {
  const view = useView()
  const options = { fallback: '数据初始化失败，请重试！' }
  // Takes a function and not a promise, so that `readWithFreshToken` decides when the request
  // starts.
  const ask = <T>(question: () => Promise<T>) => view.still(readWithFreshToken(question))

  /** The customers and budgets of the chosen activity. Missing until they are loaded. */
  const parts = shallowRef<{ customers: ActivityCustomer[]; budgets: ClaimBudget[] }>()
  /** The ids of the budgets that can be chosen if the claim has several lines. */
  let addable: number[] | undefined
  // True while the lines are still those of the saved draft. `setActivity` ends this for good,
  // because there are no saved lines to compare after it.
  let isAsLoaded = isDraft

  // False while nothing is loaded. Two customers still count as few, three don't.
  const hasFew = () => Boolean(parts.value && parts.value.customers.length < manyCustomers)
  // Copies the customers on each call, so that two lines don't share an object and an amount typed
  // in one doesn't show up in the other. With three or more customers the list is empty, and the
  // user picks them.
  const customersAtFirst = () =>
    hasFew() ? parts.value!.customers.map(customer => ({ ...customer, money: '' })) : []
  // Compares keys and not objects, so it also works if `line` is another reference to the same
  // line, such as a reactive proxy.
  const otherLines = (line: ClaimFormLine) => entry.lines.filter(({ key }) => key !== line.key)

  // Drops the loaded parts and the addable ids too, as they belong to the former activity. One
  // empty line stays, because `loadForActivity` and `add` read the first line without a check.
  function setActivity(activity?: ClaimedActivity) {
    entry.activity = activity
    entry.lines = [emptyClaimLine()]
    parts.value = addable = undefined
    isAsLoaded = false
  }

  // Customers and budgets of the activity

  async function findChoices() {
    // Asks the server only while nothing is loaded. The result is still undefined if
    // `loadForActivity` found the activity unusable and cleared it, so callers must stop in that
    // case.
    if (!parts.value) await (isAsLoaded ? loadForDraft() : loadForActivity())
    return parts.value
  }

  // Needs `entry.activity`. The choosers make sure of it with `missingForLines` before they come
  // here.
  async function loadForActivity() {
    const { id, activityName = '' } = entry.activity!
    const { customers, budgets, reason } = await ask(() => findCustomersAndBudgets(id))
    if (!customers.length || !budgets.length) {
      // `setActivity` runs without an argument here, so the activity becomes undefined. The
      // messages below can still name it, because the name was read before.
      fill(setActivity)
      if (customers.length) return toast(`"${activityName}"无一级项目信息，请重新选择活动名称！`)
      if (budgets.length) return toast(`"${activityName}"无报销客户信息，请重新选择活动名称！`)
      return toast(reason || `“${activityName}”没有客户、项目信息，请更换活动名称重试！`)
    }
    const usable = budgets.filter(budget => remainingMoney(budget) > 0)
    // Must be set before the lines are filled, since `customersAtFirst` reads it. If no budget has
    // money left, the list is empty but present, so the next `findChoices` doesn't ask again.
    parts.value = { customers, budgets: usable }
    const line = entry.lines[0]!
    fill(() => (line.customers = customersAtFirst()))
    if (!usable.length) return toast('该活动预算已报完，请选择其他活动！')
    const budget = onlyItem(budgets)
    // Hands on `fill`, so that a budget chosen by the app doesn't count as the user's entry.
    return budget && setBudget(line, budget, fill)
  }

  /** Loads how much money the budgets and accounts have left. The lines stay. */
  async function loadRemainingMoney() {
    const { id } = entry.activity!
    // Both requests run at the same time. `parts` changes only after both have succeeded, so a
    // failure leaves the former choices in place.
    const [found] = await Promise.all([
      ask(() => findCustomersAndBudgets(id)),
      renewLineAccounts(entry.lines, budget => ask(() => findClaimAccounts(id, budget))),
    ])
    parts.value = found
  }
  const { run: renew } = useAction(loadRemainingMoney, options)

  /**
   * Loads how much money is left for the lines of a draft. The user gets a warning for each line that no longer fits.
   */
  async function loadForDraft() {
    // Has to come first, because the customers added below and the checks of the money rely on
    // what it loads.
    await loadRemainingMoney()
    for (const line of entry.lines) {
      const isMissing = (customer: ActivityCustomer) =>
        !line.customers.some(one => customerStoreKey(one) === customerStoreKey(customer))
      // Adds the customers that the line lacks and keeps the amounts it has. If the activity has
      // customers A and B and the line holds A with 50, the line ends up with A at 50 and B
      // without an amount.
      fill(() => line.customers.push(...customersAtFirst().filter(isMissing)))
      // Each warning is awaited, so the loop moves on only when it is done. A used-up account gets
      // this one warning and no second one about the amounts.
      if (line.account && remainingMoney(line.account) <= 0) await warnOfUsedUp(line.account.secSubjectName)
      else await warnOfTooMuch(line)
    }
  }

  // Only warns and leaves the amounts as they are. A line without an account has no limit to
  // compare with, so nothing is shown.
  async function warnOfTooMuch(line: ClaimFormLine) {
    const refusal = line.account && claimAmountProblem(line)
    if (refusal) await showWarning(refusal)
  }

  // Budgets and accounts

  const missingForLines = () =>
    firstMissingEntryProblem([...placeChecks(entry), [entry.activity, '请选择活动名称！']])

  /** Sets the budget of a line. `write` is `fill` if the app makes the choice, not the user. */
  async function setBudget(
    line: ClaimFormLine,
    budget: ClaimBudget,
    write: ClaimLineOptions['fill'] = choice => choice(),
  ) {
    // The line is not touched before the accounts are here, so it keeps its former budget if the
    // request fails.
    const accounts = await ask(() => findClaimAccounts(entry.activity!.id, budget.firSubId))
    const [first] = accounts
    if (!first) {
      const name = `“${budget.firSubjectName ?? ''}”`
      // If this was the only budget on offer, no other choice can help, so the whole activity is
      // cleared. Otherwise only the budget of this line is.
      if (parts.value?.budgets.length === 1) {
        write(setActivity)
        return toast(`${name}没有二级项目,请重新选择活动名称！`)
      }
      write(() => Object.assign(line, { budget: undefined, account: undefined, accounts: undefined }))
      return toast(`${name}没有二级项目,请重新选择一级项目！`)
    }
    const others = otherLines(line)
    // True if other lines hold all accounts of this budget. With the accounts 11 and 12, lines
    // that hold 11 and 12 make it true, and a line with 11 alone doesn't.
    const areTaken = accounts.every(({ secSubId }) =>
      others.some(({ account }) => account?.secSubId === secSubId),
    )
    const account = onlyItem(accounts)
    // Checks now only if the user has no real choice of account left. In the other cases
    // `chooseAccount` makes the same check once an account is picked.
    if (account || areTaken) {
      // The check takes a single account, so the names are joined into one, such as "A,B".
      const secSubjectName = accounts.map(({ secSubjectName: name }) => name).join()
      const refusal = accountAdditionProblem('claim', { ...first, secSubjectName }, others)
      if (refusal) return showWarning(refusal)
    }
    const isUsedUp = account && remainingMoney(account) <= 0
    // Budget and accounts are set even if the only account is used up. That account itself is left
    // out, so `add` still asks for one.
    write(() => Object.assign(line, { budget, accounts, account: isUsedUp ? undefined : account }))
    return isUsedUp ? warnOfUsedUp(account.secSubjectName) : warnOfTooMuch(line)
  }

  const { run: chooseBudget } = useAction(async (line: ClaimFormLine) => {
    const gap = missingForLines()
    if (gap) return toast(gap.text)
    const found = await findChoices()
    if (!found) return undefined
    // A single line can take any of the loaded budgets. With several lines, only the ids that
    // `add` last got from the server are open, or all of them if it got none.
    const isOpen = ({ firSubId }: ClaimBudget) =>
      entry.lines.length === 1 || !addable || addable.includes(firSubId)
    const budget = await pickAnotherItem(view, 'claim', {
      title: '一级项目',
      list: found.budgets.filter(isOpen),
      read: ({ firSubId, firSubjectName }) => ({ id: firSubId, name: firSubjectName }),
      chosen: line.budget?.firSubId,
    })
    return budget && setBudget(line, budget)
  }, options)

  // Keeps the answer on the line, so a second call doesn't ask again. The line needs a budget,
  // which both callers check first.
  const findAccounts = async (line: ClaimFormLine) =>
    (line.accounts ??= await ask(() => findClaimAccounts(entry.activity!.id, line.budget!.firSubId)))

  const { run: chooseAccount } = useAction(async (line: ClaimFormLine) => {
    const gap = missingForLines() ?? firstMissingEntryProblem([[line.budget, '请选择一级项目！']])
    if (gap) return toast(gap.text)
    // Looks at this line as well, so the account it already has isn't offered again.
    const isTaken = (id: number) => entry.lines.some(({ account }) => account?.secSubId === id)
    const free = (await findAccounts(line)).filter(({ secSubId }) => !isTaken(secSubId))
    if (!free.length) return toastNothingToChoose('claim', '二级项目')
    const [picked] =
      (await pickOneOrSeveralItems(view, {
        title: '二级项目',
        list: free.map(account => {
          const { secSubId, secSubjectName: name = '' } = account
          const left = remainingMoney(account)
          // A used-up account stays in the list with its amount and a reason, so that the user can
          // see why it is no choice.
          const refusal = left > 0 ? undefined : `“${name}”剩余金额为0，不能报销此项目！`
          return { id: secSubId, name, note: `(剩余金额：${yuan(left)} )`, refusal }
        }),
      })) ?? []
    // The picker gives back an id, not the account. If it returns nothing, `picked` is undefined,
    // no account matches and the line stays as it is.
    const account = free.find(({ secSubId }) => secSubId === picked?.id)
    if (!account) return undefined
    // Compares with the other lines only, so the former account of this line doesn't count against
    // the new one.
    const refusal = accountAdditionProblem('claim', account, otherLines(line))
    if (refusal) return showWarning(refusal)
    line.account = account
    return warnOfTooMuch(line)
  }, options)

  const { run: add } = useAction(async () => {
    // New lines go to the front, so the first line is the newest.
    const newest = entry.lines[0]!
    const gap =
      missingForLines() ??
      firstMissingEntryProblem([
        [newest.budget, '请选择一级项目！'],
        [newest.account, '请选择二级项目！'],
      ])
    if (gap) return toast(gap.text)
    const found = await findChoices()
    if (!found) return undefined
    const { id, activityName = '' } = entry.activity!
    const only = onlyItem(found.budgets)
    // One budget with one account can fill only one line.
    if (only?.secondLevelSubjectList?.length === 1)
      return toast(`"${activityName}",只有一个一级项目、一个二级项目，不能新增项目！`)

    const flow = approvalFlowId(entry.lines)
    let isFull: boolean
    if (only) {
      // With one budget, its accounts are enough to decide without another question. Only those
      // with the approval flow of the present lines count: if two of three accounts fit, a second
      // line can be added, but no third.
      const fitting = (await findAccounts(newest)).filter(({ auditId }) => auditId === flow)
      isFull = entry.lines.length >= fitting.length
    } else {
      const taken = entry.lines.map(({ budget, account }) => ({
        firSubId: budget?.firSubId,
        secSubId: account?.secSubId,
      }))
      const open = await withDefaultReason(
        ask(() => findAddableBudgetIds(id, flow, taken)),
        noneAddable,
      )
      isFull = !open.length
      // An empty answer leaves the former ids in place, so `chooseBudget` still offers those for
      // the present lines.
      if (!isFull) addable = open
    }
    if (isFull) return toast(noneAddable)
    return entry.lines.unshift(emptyClaimLine(customersAtFirst()))
  }, options)

  // Customers

  const { run: chooseCustomers } = useAction(async (line: ClaimFormLine) => {
    const gap = missingForLines()
    if (gap) return toast(gap.text)
    const found = await findChoices()
    if (!found) return undefined
    if (!found.customers.length) return toastNothingToChoose('claim', '报销客户')
    // The account has to come before the customers, because its remaining money is the limit that
    // the picker gets below.
    if (!line.account) return toast(line.budget ? '请先选择二级项目！' : '请先选择一级项目！')
    const former = (customer: ActivityCustomer) =>
      line.customers.find(one => customerStoreKey(one) === customerStoreKey(customer))
    const picked = await pickOneOrSeveralItems(view, {
      title: '报销客户',
      list: found.customers.map(customer => ({
        id: customerStoreKey(customer),
        name: customer.storeName || '--',
        money: former(customer)?.money,
      })),
      chosen: line.customers.map(customerStoreKey),
      several: true,
      maxMoney: remainingMoney(line.account),
    })
    if (!picked) return undefined
    // Goes through the loaded customers, so the line follows their order and drops customers that
    // the activity doesn't have any more. Fields of the former entry stay, unless the loaded
    // customer or the picked amount replaces them.
    line.customers = found.customers.flatMap(customer => {
      const choice = picked.find(({ id }) => id === customerStoreKey(customer))
      return choice ? [{ ...former(customer), ...customer, money: choice.money ?? '' }] : []
    })
    return undefined
  }, options)

  function clearCustomers(line: ClaimFormLine) {
    if (line.customers.length) line.customers = []
    else toast('您还没选择报销客户哦！')
  }

  // Compares objects, so `removed` must come from `line.customers` itself. When the last one goes,
  // an activity with few customers shows all of them again without amounts.
  function removeCustomer(line: ClaimFormLine, removed: ActivityCustomer) {
    const left = line.customers.filter(customer => customer !== removed)
    line.customers = left.length ? left : customersAtFirst()
  }

  function checkAmount(line: ClaimFormLine, customer: ClaimFormLine['customers'][number]) {
    // A function and not a value, so that each call judges the amounts and the remaining money as
    // they are at that time.
    const findRefusal = () => {
      const refusal = claimAmountProblem(line)
      return refusal && `输入${refusal}`
    }
    return clearAmountIfTooHigh(customer, findRefusal, renew)
  }

  return {
    hasFew,
    /** Sets the activity and clears the lines. Without an activity, the user must choose one again. */
    setActivity,
    findChoices,
    loadChoices: useAction(findChoices, options).run,
    renew,
    chooseBudget,
    chooseAccount,
    add,
    remove: (line: ClaimFormLine) => (entry.lines = otherLines(line)),
    chooseCustomers,
    clearCustomers,
    removeCustomer,
    checkAmount,
  }
}

export type ClaimLines = ReturnType<typeof useClaimLines>
