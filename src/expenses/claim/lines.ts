import { shallowRef } from 'vue'
import { yuan } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { withFreshToken } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { findGap, placeGaps } from '../form/entry'
import { mayStay, renewAccounts } from '../form/lines'
import { pickChoices, pickOther, sayNone, soleOf } from '../picker'
import { storeOf, type ClaimedActivity, type Customer } from '../records'
import { findActivityParts, findAddable, findClaimAccounts, type ClaimBudget } from '../requests'
import { claimedTooMuch, flowOf, leftOf, refusalOf } from '../subjects'
import { warn } from '../warn'
import { emptyLine, type ClaimEntry, type Line } from './claim'

/** With fewer of them all stand in every line from the start. */
const manyCustomers = 3

const noneAddable = '没有可新增的项目了！'
const warnOfUsedUp = (name = '') => warn(`"${name}"可报预算为0，请更换项目或活动名称！`)

interface Surroundings {
  isDraft: boolean
  /** Chooses for the user, who has entered nothing by it. */
  fill: (choice: () => unknown) => unknown
}

/** The budgets and accounts of an activity for which money is claimed, customer by customer. */
export function useLines(entry: ClaimEntry, { isDraft, fill }: Surroundings) {
  const view = useView()
  const options = { fallback: '数据初始化失败，请重试！' }
  const ask = <T>(question: () => Promise<T>) => view.still(withFreshToken(question))

  /** Of the chosen activity. Nothing while they are not known: whatever needs them asks again. */
  const parts = shallowRef<{ customers: Customer[]; budgets: ClaimBudget[] }>()
  /** What the lines may take once there are several. */
  let addable: number[] | undefined
  let isAsLoaded = isDraft

  const hasFew = () => Boolean(parts.value && parts.value.customers.length < manyCustomers)
  const customersAtFirst = () =>
    hasFew() ? parts.value!.customers.map(customer => ({ ...customer, money: '' })) : []
  const besides = (line: Line) => entry.lines.filter(({ key }) => key !== line.key)

  function choose(activity?: ClaimedActivity) {
    entry.activity = activity
    entry.lines = [emptyLine()]
    parts.value = addable = undefined
    isAsLoaded = false
  }

  // What belongs to the activity

  async function findParts() {
    if (!parts.value) await (isAsLoaded ? complete() : begin())
    return parts.value
  }

  async function begin() {
    const { id, activityName = '' } = entry.activity!
    const { customers, budgets, reason } = await ask(() => findActivityParts(id))
    if (!customers.length || !budgets.length) {
      fill(choose)
      if (customers.length) return toast(`"${activityName}"无一级项目信息，请重新选择活动名称！`)
      if (budgets.length) return toast(`"${activityName}"无报销客户信息，请重新选择活动名称！`)
      return toast(reason || `“${activityName}”没有客户、项目信息，请更换活动名称重试！`)
    }
    const usable = budgets.filter(budget => leftOf(budget) > 0)
    parts.value = { customers, budgets: usable }
    const line = entry.lines[0]!
    fill(() => (line.customers = customersAtFirst()))
    if (!usable.length) return toast('该活动预算已报完，请选择其他活动！')
    const budget = soleOf(budgets)
    return budget && takeBudget(line, budget, fill)
  }

  /** What is left of the accounts by now; the lines stay. */
  async function findLeft() {
    const { id } = entry.activity!
    const [found] = await Promise.all([
      ask(() => findActivityParts(id)),
      renewAccounts(entry.lines, budget => ask(() => findClaimAccounts(id, budget))),
    ])
    parts.value = found
  }
  const { run: renew } = useAction(findLeft, options)

  /** The same for a draft, whose lines may not fit any more. */
  async function complete() {
    await findLeft()
    for (const line of entry.lines) {
      const isMissing = (customer: Customer) =>
        !line.customers.some(one => storeOf(one) === storeOf(customer))
      fill(() => line.customers.push(...customersAtFirst().filter(isMissing)))
      if (line.account && leftOf(line.account) <= 0) await warnOfUsedUp(line.account.secSubjectName)
      else await warnOfTooMuch(line)
    }
  }

  async function warnOfTooMuch(line: Line) {
    const refusal = line.account && claimedTooMuch(line)
    if (refusal) await warn(refusal)
  }

  // Budgets and accounts

  const activityGap = () => findGap([...placeGaps(entry), [entry.activity, '请选择活动名称！']])

  /** The user has chosen it, unless the app does with `fill`. */
  async function takeBudget(
    line: Line,
    budget: ClaimBudget,
    write: Surroundings['fill'] = choice => choice(),
  ) {
    const accounts = await ask(() => findClaimAccounts(entry.activity!.id, budget.firSubId))
    const [first] = accounts
    if (!first) {
      const name = `“${budget.firSubjectName ?? ''}”`
      if (parts.value?.budgets.length === 1) {
        write(choose)
        return toast(`${name}没有二级项目,请重新选择活动名称！`)
      }
      write(() => Object.assign(line, { budget: undefined, account: undefined, accounts: undefined }))
      return toast(`${name}没有二级项目,请重新选择一级项目！`)
    }
    const others = besides(line)
    const areTaken = accounts.every(({ secSubId }) =>
      others.some(({ account }) => account?.secSubId === secSubId),
    )
    const account = soleOf(accounts)
    if (account || areTaken) {
      const secSubjectName = accounts.map(({ secSubjectName: name }) => name).join()
      const refusal = refusalOf('claim', { ...first, secSubjectName }, others)
      if (refusal) return warn(refusal)
    }
    const isUsedUp = account && leftOf(account) <= 0
    write(() => Object.assign(line, { budget, accounts, account: isUsedUp ? undefined : account }))
    return isUsedUp ? warnOfUsedUp(account.secSubjectName) : warnOfTooMuch(line)
  }

  const { run: chooseBudget } = useAction(async (line: Line) => {
    const gap = activityGap()
    if (gap) return toast(gap.text)
    const found = await findParts()
    if (!found) return undefined
    const isOpen = ({ firSubId }: ClaimBudget) =>
      entry.lines.length === 1 || !addable || addable.includes(firSubId)
    const budget = await pickOther(view, 'claim', {
      title: '一级项目',
      list: found.budgets.filter(isOpen),
      read: ({ firSubId, firSubjectName }) => ({ id: firSubId, name: firSubjectName }),
      chosen: line.budget?.firSubId,
    })
    return budget && takeBudget(line, budget)
  }, options)

  const findAccounts = async (line: Line) =>
    (line.accounts ??= await ask(() => findClaimAccounts(entry.activity!.id, line.budget!.firSubId)))

  const { run: chooseAccount } = useAction(async (line: Line) => {
    const gap = activityGap() ?? findGap([[line.budget, '请选择一级项目！']])
    if (gap) return toast(gap.text)
    const isTaken = (id: number) => entry.lines.some(({ account }) => account?.secSubId === id)
    const free = (await findAccounts(line)).filter(({ secSubId }) => !isTaken(secSubId))
    if (!free.length) return sayNone('claim', '二级项目')
    const [picked] =
      (await pickChoices(view, {
        title: '二级项目',
        list: free.map(account => {
          const { secSubId, secSubjectName: name = '' } = account
          const left = leftOf(account)
          const refusal = left > 0 ? undefined : `“${name}”剩余金额为0，不能报销此项目！`
          return { id: secSubId, name, note: `(剩余金额：${yuan(left)} )`, refusal }
        }),
      })) ?? []
    const account = free.find(({ secSubId }) => secSubId === picked?.id)
    if (!account) return undefined
    const refusal = refusalOf('claim', account, besides(line))
    if (refusal) return warn(refusal)
    line.account = account
    return warnOfTooMuch(line)
  }, options)

  const { run: add } = useAction(async () => {
    const newest = entry.lines[0]!
    const gap =
      activityGap() ??
      findGap([
        [newest.budget, '请选择一级项目！'],
        [newest.account, '请选择二级项目！'],
      ])
    if (gap) return toast(gap.text)
    const found = await findParts()
    if (!found) return undefined
    const { id, activityName = '' } = entry.activity!
    const only = soleOf(found.budgets)
    if (only?.secondLevelSubjectList?.length === 1)
      return toast(`"${activityName}",只有一个一级项目、一个二级项目，不能新增项目！`)

    const flow = flowOf(entry.lines)
    let isFull: boolean
    if (only) {
      const fitting = (await findAccounts(newest)).filter(({ auditId }) => auditId === flow)
      isFull = entry.lines.length >= fitting.length
    } else {
      const taken = entry.lines.map(({ budget, account }) => ({
        firSubId: budget?.firSubId,
        secSubId: account?.secSubId,
      }))
      const open = await saidIfRefused(
        ask(() => findAddable(id, flow, taken)),
        noneAddable,
      )
      isFull = !open.length
      if (!isFull) addable = open
    }
    if (isFull) return toast(noneAddable)
    return entry.lines.unshift(emptyLine(customersAtFirst()))
  }, options)

  // Customers

  const { run: chooseCustomers } = useAction(async (line: Line) => {
    const gap = activityGap()
    if (gap) return toast(gap.text)
    const found = await findParts()
    if (!found) return undefined
    if (!found.customers.length) return sayNone('claim', '报销客户')
    if (!line.account) return toast(line.budget ? '请先选择二级项目！' : '请先选择一级项目！')
    const former = (customer: Customer) => line.customers.find(one => storeOf(one) === storeOf(customer))
    const picked = await pickChoices(view, {
      title: '报销客户',
      list: found.customers.map(customer => ({
        id: storeOf(customer),
        name: customer.storeName || '--',
        money: former(customer)?.money,
      })),
      chosen: line.customers.map(storeOf),
      several: true,
      maxMoney: leftOf(line.account),
    })
    if (!picked) return undefined
    line.customers = found.customers.flatMap(customer => {
      const choice = picked.find(({ id }) => id === storeOf(customer))
      return choice ? [{ ...former(customer), ...customer, money: choice.money ?? '' }] : []
    })
    return undefined
  }, options)

  function clearCustomers(line: Line) {
    if (line.customers.length) line.customers = []
    else toast('您还没选择报销客户哦！')
  }

  function removeCustomer(line: Line, removed: Customer) {
    const left = line.customers.filter(customer => customer !== removed)
    line.customers = left.length ? left : customersAtFirst()
  }

  function check(line: Line, customer: Line['customers'][number]) {
    const findRefusal = () => {
      const refusal = claimedTooMuch(line)
      return refusal && `输入${refusal}`
    }
    return mayStay(customer, findRefusal, renew)
  }

  return {
    hasFew,
    /** Another activity, with all that belongs to it; without one the user begins anew. */
    choose,
    findParts,
    complete: useAction(findParts, options).run,
    renew,
    chooseBudget,
    chooseAccount,
    add,
    remove: (line: Line) => (entry.lines = besides(line)),
    chooseCustomers,
    clearCustomers,
    removeCustomer,
    check,
  }
}

export type Lines = ReturnType<typeof useLines>
