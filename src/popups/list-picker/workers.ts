import { artLines, brandInfo, type ArtLine } from '@/core/trade/art-lines'
import { withoutSpaces } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { holds } from '@/core/entry/search'
import { me } from '@/core/user'

// Who works on art paint. Work groups take product lines, and each line of an order is worked by one group only.

export interface Person {
  id: number | string
  name?: string
  mobile?: string
  groupLeader?: boolean
}

/** A member of a work group; who belongs to two groups is two workers. */
export interface Worker extends Person {
  /** The phone number as it is shown. */
  mobile1?: string
  workerGroupId?: number | string
  workerGroupName?: string
  groupType?: string
  /** The codes of the lines that the group may work on, with commas. */
  companyFlags?: string
  /** The codes of the lines that this worker was chosen for, with commas. */
  companyFlag?: string
}

export interface WorkGroup {
  id: string
  name: string
  type?: string
  lines: ArtLine[]
  members: Worker[]
}

/** The product lines whose codes a text holds, in their usual order, each once. */
export const linesIn = (codes?: string) => artLines.filter(line => codes?.includes(line))

export const groupId = ({ workerGroupId }: Worker) => String(workerGroupId ?? '')
const key = (worker: Worker) => `${worker.id}-${groupId(worker)}`

export const includes = (list: Worker[], worker: Worker) => list.some(other => key(other) === key(worker))

/** The list without the worker, or with him when he was not in it. */
export const toggle = <T extends Worker>(list: T[], worker: T) =>
  includes(list, worker) ? list.filter(other => key(other) !== key(worker)) : [...list, worker]

export function workGroups(workers: Worker[]): WorkGroup[] {
  const groups = new Map<string, Worker[]>()
  for (const worker of workers) groups.set(groupId(worker), [...(groups.get(groupId(worker)) ?? []), worker])
  return Array.from(groups, ([id, members]) => {
    const { workerGroupName, groupType, companyFlags } = members.at(-1)!
    return { id, name: workerGroupName ?? '', type: groupType, lines: linesIn(companyFlags), members }
  })
}

export function findPeople<T extends Person>(people: T[], typed: string) {
  const text = withoutSpaces(typed)
  return text ? people.filter(({ name, mobile }) => holds([name, mobile], text)) : people
}

/** A group found by its name stays whole; of the others only the workers stay who are found themselves. */
export const findWorkers = (groups: WorkGroup[], typed: string) =>
  groups.map(group =>
    group.name.includes(withoutSpaces(typed))
      ? group
      : { ...group, members: findPeople(group.members, typed) },
  )

/** What speaks against these workers together; nothing when they can be chosen. */
export function groupProblem(workers: Worker[]) {
  const contested = artLines.find(line => {
    const groups = workers.filter(({ companyFlag }) => linesIn(companyFlag).includes(line)).map(groupId)
    return new Set(groups).size > 1
  })
  return contested && `多个施工团队不能共同作业【${brandInfo[contested].name}】哦，请修改！`
}

/** What speaks against confirming the choice. An order that is being distributed needs workers for all its lines. */
export function choiceProblem(chosen: Worker[], brandTypeList: string[], orderStatus = '') {
  if (brandTypeList.length > 1 && chosen.some(({ companyFlag }) => !companyFlag))
    return '请选择作业的产品线！'
  const problem = groupProblem(chosen)
  if (problem || !['DISTRIBUTION', 'NOT_CONSTRUCTION'].includes(orderStatus)) return problem
  const staffed = chosen.flatMap(({ companyFlag }) => linesIn(companyFlag))
  const missing = brandTypeList.flatMap(code => linesIn(code)).find(line => !staffed.includes(line))
  return missing && `请选择${brandInfo[missing].name}施工人员！`
}

/** Hands an art-paint order over to other dispatchers. */
export function changeDispatcher(
  dispatchers: Person[],
  order: { fwOrderNo?: string; depositOrderNo?: string },
) {
  const known = dispatchers.filter(({ id }) => id)
  return post('/app/artLacquer/changeDispatcher', {
    ...me(),
    fwOrderNo: order.fwOrderNo ?? '',
    orderNumber: order.depositOrderNo ?? '',
    dispatcherIds: known.map(({ id }) => id).join(),
    dispatcherNames: known.map(({ name }) => name).join(),
  })
}
