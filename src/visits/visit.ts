import { textOfMoment } from '@/core/texts/dates'
import { tidyRemark } from '@/core/texts/format'
import { postPictures } from '@/core/server/pictures'
import { orNothing, postForEnvelope } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import { dayOf, type Proof } from './photo'
import type { Visited, VisitTarget } from './targets'
import { isOnSpot, type Way } from './ways'

/** No record is older. */
export const firstVisitDay = new Date(2017, 0, 1)

/**
 * What was asked and said, by the kind of visit. A prospect: his feedback, and the next step. A customer: his type, and
 * how many owners, opportunities and referrals the visit brought.
 */
export type VisitAnswers = Partial<Record<`attribute${1 | 2 | 3 | 4 | 5 | 6}`, string>>

/** A visit on record. */
export interface Visit extends VisitAnswers {
  id: number
  visitTime?: string
  visitType?: string
  visitPosition?: string
  remarks?: string
  /** Several are joined by commas. */
  visitImgUrl?: string
  createName?: string
  createTime?: string
  /** Empty or "APP" when it was noted here. */
  source?: string
}

/** All visits to somebody. */
export interface VisitHistory extends Visited {
  totalVisitNumber?: number
  lastVisitTime?: string
  detailsrDOList?: Visit[]
}

/** With what the server says when there are none. */
export function askForVisits({ memberId: cusId = '', memberType: cusType = '', ...visited }: Visited) {
  const { memberName: cusName = '', memberPhone: cusPhone = '' } = visited
  return postForEnvelope<VisitHistory | undefined>('/app/user/query/member/visit/detailsr', {
    ...me(),
    cusId,
    cusType,
    cusName,
    cusPhone,
  })
}
export const findVisits = async (visited: Visited) => (await askForVisits(visited)).content

interface NewVisit {
  /** A day like "2026-03-05" that the user has chosen, also an earlier one; else empty. */
  day: string
  way: Way
  remarks: string
  /** Counts only on the spot. */
  photo?: Proof
  answers?: VisitAnswers
}

/** Who sends a visit on another day than that of its photo was there with the photo. */
function timeOf(day: string, photo: Proof | undefined) {
  const now = textOfMoment(undefined, 'isHM')
  if (day) return `${day}${now.slice(10)}`
  return photo && dayOf(photo) !== textOfMoment() ? photo.time : now
}

/** Records a visit. */
export async function addVisit(targets: VisitTarget[], { day, way, ...visit }: NewVisit) {
  const isThere = isOnSpot(way)
  const photo = isThere ? visit.photo : undefined
  const answers = Object.entries(visit.answers ?? {}).map(([name, text]) => [name, tidyRemark(text)])
  const details = {
    visitTime: timeOf(day, photo),
    visitType: way,
    remarks: tidyRemark(visit.remarks),
    visitPosition: photo?.place.addresses ?? '',
    ...Object.fromEntries(answers),
  }
  const fields = { ...me(), clockHeaderList: writeJson(targets), clockDetailsr: writeJson(details) }
  await postPictures('/app/user/add/member/visit', fields, photo ? { file: photo.path } : {})
  if (isThere) countVisit()
}

// The phone counts the visits of a day on the spot, whoever uses it: the photo of each says which one it is.

interface Counted {
  /** Like "20260305". */
  visitDate: string
  visitCount: number
}

declare module '@/platform/store' {
  interface Stored {
    visitInfo: Counted
  }
}

const dayKey = (day: string) => day.replaceAll('-', '')

/** The number of the next visit of this day. */
export function nextVisit(day: string) {
  const { visitDate, visitCount } = store.record('visitInfo') ?? {}
  return visitDate === dayKey(day) ? (Number(visitCount) || 0) + 1 : 1
}

function countVisit() {
  const today = textOfMoment()
  const counted: Counted = { visitDate: dayKey(today), visitCount: nextVisit(today) }
  store.set('visitInfo', counted)
}

/** The number of the next visit to somebody, by those on record. */
export async function nextVisitTo(visited: Visited) {
  const history = await orNothing(() => findVisits(visited))
  return (history?.detailsrDOList?.length ?? 0) + 1
}
