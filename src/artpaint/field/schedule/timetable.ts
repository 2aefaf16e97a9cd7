import type { ArtRights } from '@/core/server/feeds'
import { post } from '@/core/server/request'
import { is, me, userId } from '@/core/user'
import { isAmong, isDispatchFor, isNewDispatch } from '../../dispatch'
import { lineOf, orderName } from '../../lines'
import { dispatches, isArtWorker, type DispatchKind } from '../../order'

// Who works at which art-paint order on which day.

type Id = number | string

/** What is done at an order on one day. */
export interface ScheduledWork {
  fwOrderNo?: string
  /** A product line, or several joined by commas. */
  companyFlag?: string
  dispatchType?: DispatchKind
  /** Joined by commas; a single one can be a number. */
  constructorIds?: Id
  sellerId?: Id
  /** Everybody may open the order. */
  isSpecialJurisdiction?: boolean
}

export interface ScheduledWorker {
  constructorId?: Id
  constructorName?: string
  constructorPhone?: string
  fwDispatchedWorkerListResponse?: ScheduledDay[]
}

export interface ScheduledDay {
  /** Begins like "2026-03-05". */
  workTime?: string
  fwDispatchedWorkerInfoVOList?: ScheduledWork[]
}

/** Whose schedule the user reads: what he hands out, what he works on himself, or what his customers have ordered. */
type ScheduleType = 'dispatch' | 'constructor' | 'seller'

export function scheduleTypeOf(configArtInfo: ArtRights | undefined): ScheduleType {
  if (!configArtInfo) return 'seller'
  if (dispatches({ configArtInfo })) return 'dispatch'
  if (!is('artCentre')) return 'seller'
  return isArtWorker() ? 'constructor' : 'dispatch'
}

/** The workers and what they do from a day on. How many days that are is the server's choice. */
export async function loadSchedule(scheduleType: ScheduleType, startTime: string) {
  const question = { ...me(), scheduleType, startTime }
  const workers = await post<ScheduledWorker[] | undefined>('/app/employee/query/schedule', question)
  return workers?.filter(({ constructorId, constructorName }) => constructorId && constructorName)
}

const dayLength = '2026-03-05'.length
const daysOf = ({ fwDispatchedWorkerListResponse: days = [] }: ScheduledWorker) =>
  days.map(({ workTime = '', fwDispatchedWorkerInfoVOList: work = [] }) => ({
    day: workTime.slice(0, dayLength),
    work,
  }))

/** The days on which any of them works, each once. */
export const daysIn = (workers: ScheduledWorker[]) =>
  [...new Set(workers.flatMap(daysOf).map(({ day }) => day))].filter(day => day.length === dayLength).sort()

const rows = [
  { title: '基检', holds: (kind?: DispatchKind) => isDispatchFor('inspection', kind) },
  { title: '施工', holds: (kind?: DispatchKind) => isDispatchFor('construction', kind) },
]
/** Whoever does what the app doesn't know has no free day. */
const others = { title: '其他', holds: isNewDispatch }

type Row = (typeof rows)[number]

export const workOn = (worker: ScheduledWorker, day: string, { holds }: Row) =>
  daysOf(worker)
    .filter(one => one.day === day)
    .flatMap(({ work }) => work)
    .filter(({ dispatchType, fwOrderNo = '' }) => holds(dispatchType) && fwOrderNo.length >= 4)

/** The rows of a worker: what he does, by its kind. */
export const rowsOf = (worker: ScheduledWorker): Row[] =>
  daysOf(worker).some(({ day }) => workOn(worker, day, others).length) ? [...rows, others] : rows

/** An order's line, and the end of its number. */
export const workName = (work: ScheduledWork) =>
  `${orderName(lineOf(work)) ?? ''}#${work.fwOrderNo?.slice(-4)}`

/** Whether the user may read the order. Dispatchers read all, the others their own. */
export function mayOpen(work: ScheduledWork, type: ScheduleType) {
  if (work.isSpecialJurisdiction || type === 'dispatch') return true
  return type === 'constructor' ? isAmong(work) : String(work.sellerId) === String(userId())
}
