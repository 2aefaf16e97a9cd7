import type { ArtRights } from '@/core/server/feeds'
import { post } from '@/core/server/request'
import { is, me, userId } from '@/core/user'
import { isUserNamedIn, isDispatchFor, isUnknownDispatch } from '../../dispatch'
import { productLineOrAll, productLineOrAllName } from '../../lines'
import { mayDispatch, isArtWorker, type DispatchKind } from '../../order'

// The schedule: who works at which art-paint order on which day.

type Id = number | string

/** The work at an order on one day. */
export interface ScheduledWork {
  fwOrderNo?: string
  /** A product line, or several joined by commas. */
  companyFlag?: string
  dispatchType?: DispatchKind
  /** The ids of the workers, joined by commas. A single id can be a number. */
  constructorIds?: Id
  sellerId?: Id
  /** Whether all users may open the order. */
  isSpecialJurisdiction?: boolean
}

export interface ScheduledWorker {
  constructorId?: Id
  constructorName?: string
  constructorPhone?: string
  fwDispatchedWorkerListResponse?: ScheduledDay[]
}

export interface ScheduledDay {
  /** The text begins with a date, such as "2026-03-05". */
  workTime?: string
  fwDispatchedWorkerInfoVOList?: ScheduledWork[]
}

/**
 * What the schedule contains: the work that the user dispatches, the user's own work, or the orders of the user's
 * customers.
 */
type ScheduleType = 'dispatch' | 'constructor' | 'seller'

export function userScheduleType(configArtInfo: ArtRights | undefined): ScheduleType {
  if (!configArtInfo) return 'seller'
  if (mayDispatch({ configArtInfo })) return 'dispatch'
  if (!is('artCentre')) return 'seller'
  return isArtWorker() ? 'constructor' : 'dispatch'
}

/** The server decides how many days it sends. */
export async function loadSchedule(scheduleType: ScheduleType, startTime: string) {
  const question = { ...me(), scheduleType, startTime }
  const workers = await post<ScheduledWorker[] | undefined>('/app/employee/query/schedule', question)
  return workers?.filter(({ constructorId, constructorName }) => constructorId && constructorName)
}

const dayLength = '2026-03-05'.length
const workerDays = ({ fwDispatchedWorkerListResponse: days = [] }: ScheduledWorker) =>
  days.map(({ workTime = '', fwDispatchedWorkerInfoVOList: work = [] }) => ({
    day: workTime.slice(0, dayLength),
    work,
  }))

/** Returns the days of the schedule, sorted and without repeats. */
export const scheduleDays = (workers: ScheduledWorker[]) =>
  [...new Set(workers.flatMap(workerDays).map(({ day }) => day))]
    .filter(day => day.length === dayLength)
    .sort()

const knownWorkRows = [
  { title: '基检', holds: (kind?: DispatchKind) => isDispatchFor('inspection', kind) },
  { title: '施工', holds: (kind?: DispatchKind) => isDispatchFor('construction', kind) },
]
/** Shows work that this version of the app doesn't know. Otherwise the worker would seem to be free. */
const otherWorkRow = { title: '其他', holds: isUnknownDispatch }

type WorkRow = (typeof knownWorkRows)[number]

export const workInRow = (worker: ScheduledWorker, day: string, { holds }: WorkRow) =>
  workerDays(worker)
    .filter(one => one.day === day)
    .flatMap(({ work }) => work)
    .filter(({ dispatchType, fwOrderNo = '' }) => holds(dispatchType) && fwOrderNo.length >= 4)

/** Returns the rows of a worker, one for each kind of work. */
export const scheduleRows = (worker: ScheduledWorker): WorkRow[] =>
  workerDays(worker).some(({ day }) => workInRow(worker, day, otherWorkRow).length)
    ? [...knownWorkRows, otherWorkRow]
    : knownWorkRows

/** Returns the product line and the last four digits of the order's number. */
export const scheduledWorkName = (work: ScheduledWork) =>
  `${productLineOrAllName(productLineOrAll(work)) ?? ''}#${work.fwOrderNo?.slice(-4)}`

/**
 * Whether the user may open an order from the schedule. Dispatchers may open all orders, other users only their own and
 * those that are open to all.
 */
export function mayOpenScheduledOrder(work: ScheduledWork, type: ScheduleType) {
  if (work.isSpecialJurisdiction || type === 'dispatch') return true
  return type === 'constructor' ? isUserNamedIn(work) : String(work.sellerId) === String(userId())
}
