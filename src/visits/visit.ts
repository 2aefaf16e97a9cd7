import { formatMoment } from '@/core/texts/dates'
import { tidyRemark } from '@/core/texts/format'
import { postPictures } from '@/core/server/pictures'
import { orNothing, postForEnvelope } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import { photoDay, type ClockInPhoto } from './photo'
import type { VisitedPerson, VisitTarget } from './targets'
import { isVisitInPerson, type VisitWay } from './ways'

/** The first day that the user can choose: there are no older visits. */
export const earliestVisitDay = new Date(2017, 0, 1)

/**
 * The answers about a visit.
 * Prospects: `attribute1` is the feedback, `attribute2` the next step.
 * Customers: `attribute3` is the customer's type. `attribute4`, `attribute5` and `attribute6` count the owners,
 * business opportunities and referrals that the visit brought.
 */
export type VisitAnswers = Partial<Record<`attribute${1 | 2 | 3 | 4 | 5 | 6}`, string>>

export interface Visit extends VisitAnswers {
  id: number
  visitTime?: string
  visitType?: string
  visitPosition?: string
  remarks?: string
  /** The addresses of the photos, separated by commas. */
  visitImgUrl?: string
  createName?: string
  createTime?: string
  /** Empty or "APP" if the visit was recorded in this app. */
  source?: string
}

export interface VisitHistory extends VisitedPerson {
  totalVisitNumber?: number
  lastVisitTime?: string
  detailsrDOList?: Visit[]
}

/** The server's message says why there are no visits. */
export function findVisitsWithMessage({
  memberId: cusId = '',
  memberType: cusType = '',
  ...visited
}: VisitedPerson) {
  const { memberName: cusName = '', memberPhone: cusPhone = '' } = visited
  return postForEnvelope<VisitHistory | undefined>('/app/user/query/member/visit/detailsr', {
    ...me(),
    cusId,
    cusType,
    cusName,
    cusPhone,
  })
}
export const findVisits = async (visited: VisitedPerson) => (await findVisitsWithMessage(visited)).content

interface NewVisit {
  /** The day that the user has chosen, like "2026-03-05". Empty if the user has chosen none. */
  day: string
  way: VisitWay
  remarks: string
  /** Only sent if the user visits the customer in person. */
  photo?: ClockInPhoto
  answers?: VisitAnswers
}

/**
 * If the user has chosen no day and the photo is from an earlier day, the photo's time counts: the user was there then.
 */
function visitTimeText(day: string, photo: ClockInPhoto | undefined) {
  const now = formatMoment(undefined, 'isHM')
  if (day) return `${day}${now.slice(10)}`
  return photo && photoDay(photo) !== formatMoment() ? photo.time : now
}

export async function addVisit(targets: VisitTarget[], { day, way, ...visit }: NewVisit) {
  const isThere = isVisitInPerson(way)
  const photo = isThere ? visit.photo : undefined
  const answers = Object.entries(visit.answers ?? {}).map(([name, text]) => [name, tidyRemark(text)])
  const details = {
    visitTime: visitTimeText(day, photo),
    visitType: way,
    remarks: tidyRemark(visit.remarks),
    visitPosition: photo?.place.addresses ?? '',
    ...Object.fromEntries(answers),
  }
  const fields = { ...me(), clockHeaderList: writeJson(targets), clockDetailsr: writeJson(details) }
  await postPictures('/app/user/add/member/visit', fields, photo ? { file: photo.path } : {})
  if (isThere) countVisit()
}

// The phone counts the visits in person on each day, for all its users together. The number is written on the photo.

interface DailyVisitCount {
  /** Like "20260305". */
  visitDate: string
  visitCount: number
}

declare module '@/platform/store' {
  interface Stored {
    visitInfo: DailyVisitCount
  }
}

const dayKey = (day: string) => day.replaceAll('-', '')

export function nextDailyVisitNumber(day: string) {
  const { visitDate, visitCount } = store.record('visitInfo') ?? {}
  return visitDate === dayKey(day) ? (Number(visitCount) || 0) + 1 : 1
}

function countVisit() {
  const today = formatMoment()
  const counted: DailyVisitCount = { visitDate: dayKey(today), visitCount: nextDailyVisitNumber(today) }
  store.set('visitInfo', counted)
}

export async function findNextVisitNumber(visited: VisitedPerson) {
  const history = await orNothing(() => findVisits(visited))
  return (history?.detailsrDOList?.length ?? 0) + 1
}
