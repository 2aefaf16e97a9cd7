import { artLines, brandInfo, type ArtLine } from '@/core/trade/art-lines'
import { withoutSpaces } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { matchesSearch } from '@/core/entry/search'
import { me } from '@/core/user'

// The workers for art paint. A work group can work on certain product lines. Only one group works on each line of an
// order.

export interface StaffMember {
  id: number | string
  name?: string
  mobile?: string
  groupLeader?: boolean
}

/** A member of a work group. A person in two groups is in the list twice. */
export interface Worker extends StaffMember {
  /** The phone number for display, with some digits hidden. */
  mobile1?: string
  workerGroupId?: number | string
  workerGroupName?: string
  groupType?: string
  /** The codes of the product lines that the group can work on, with commas between them. */
  companyFlags?: string
  /** The codes of the product lines that this worker was chosen for, with commas between them. */
  companyFlag?: string
}

export interface WorkGroup {
  id: string
  name: string
  type?: string
  lines: ArtLine[]
  members: Worker[]
}

/** Returns the product lines whose codes are in the text. They have their usual order, without duplicates. */
export const productLinesFromCodes = (codes?: string) => artLines.filter(line => codes?.includes(line))

export const workGroupId = ({ workerGroupId }: Worker) => String(workerGroupId ?? '')
const workerKey = (worker: Worker) => `${worker.id}-${workGroupId(worker)}`

export const hasWorker = (list: Worker[], worker: Worker) =>
  list.some(other => workerKey(other) === workerKey(worker))

/** Returns a new list to which the worker was added, or from which the worker was removed. */
export const toggleWorker = <T extends Worker>(list: T[], worker: T) =>
  hasWorker(list, worker) ? list.filter(other => workerKey(other) !== workerKey(worker)) : [...list, worker]

export function workGroups(workers: Worker[]): WorkGroup[] {
  const groups = new Map<string, Worker[]>()
  for (const worker of workers)
    groups.set(workGroupId(worker), [...(groups.get(workGroupId(worker)) ?? []), worker])
  return Array.from(groups, ([id, members]) => {
    const { workerGroupName, groupType, companyFlags } = members.at(-1)!
    return {
      id,
      name: workerGroupName ?? '',
      type: groupType,
      lines: productLinesFromCodes(companyFlags),
      members,
    }
  })
}

export function searchStaffList<T extends StaffMember>(people: T[], typed: string) {
  const text = withoutSpaces(typed)
  return text ? people.filter(({ name, mobile }) => matchesSearch([name, mobile], text)) : people
}

/** A group whose name matches keeps all its workers, the others keep only the workers who match. */
export const searchWorkGroups = (groups: WorkGroup[], typed: string) =>
  groups.map(group =>
    group.name.includes(withoutSpaces(typed))
      ? group
      : { ...group, members: searchStaffList(group.members, typed) },
  )

/** Returns why these workers can't work together. */
export function workGroupProblem(workers: Worker[]) {
  const contested = artLines.find(line => {
    const groups = workers
      .filter(({ companyFlag }) => productLinesFromCodes(companyFlag).includes(line))
      .map(workGroupId)
    return new Set(groups).size > 1
  })
  return contested && `多个施工团队不能共同作业【${brandInfo[contested].name}】哦，请修改！`
}

/**
 * Returns why the user can't confirm these workers. An order that still waits for its work needs workers for each of
 * its lines.
 */
export function workerChoiceProblem(chosen: Worker[], brandTypeList: string[], orderStatus = '') {
  if (brandTypeList.length > 1 && chosen.some(({ companyFlag }) => !companyFlag))
    return '请选择作业的产品线！'
  const problem = workGroupProblem(chosen)
  if (problem || !['DISTRIBUTION', 'NOT_CONSTRUCTION'].includes(orderStatus)) return problem
  const staffed = chosen.flatMap(({ companyFlag }) => productLinesFromCodes(companyFlag))
  const missing = brandTypeList
    .flatMap(code => productLinesFromCodes(code))
    .find(line => !staffed.includes(line))
  return missing && `请选择${brandInfo[missing].name}施工人员！`
}

export function giveOrderToDispatchers(
  dispatchers: StaffMember[],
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
