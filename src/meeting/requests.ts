import { formatMoment } from '@/core/texts/dates'
import { post, postForEnvelope, Refusal, type Envelope } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { SheetRow } from './sheet'

/** Whose figures the server returns: those of stores (`MD`), of a seller (`DG`), or the user's own (`ME`). */
export type SheetScope = 'MD' | 'DG' | 'ME'

/**
 * Limits the figures to certain companies, types of stores, and stores. Each field is a list of codes, joined by
 * commas.
 */
export interface Narrowing {
  structureNumber?: string
  storeType?: string
  storeIds?: string
}

export interface SheetQuery {
  empId: string | number
  /** Such as "2026-03-05". */
  day: string
  scope?: SheetScope
  narrowing?: Narrowing
}

const storeId = () => store.get('storeId') ?? ''

const fieldsOf = ({ empId, day, scope, narrowing }: SheetQuery) => ({
  ...me(),
  storeId: storeId(),
  empId,
  sellerType: store.get('sellerType') ?? '',
  selectTime: day,
  operationType: scope,
  ...narrowing,
})

const query = { as: 'query' } as const

/** Returns the rows of a day's sheet. If there are none, `message` is the server's reason. */
export async function findMeetingSheet(question: SheetQuery) {
  const path = '/app/customer/rest/findEmpTodaySchedule'
  const { content = [], message } = await postForEnvelope<SheetRow[]>(path, fieldsOf(question), query)
  return { rows: content, message }
}

/** Replaces the sheet that the user has sent for this day. The server takes a sheet without a date as today's. */
export function sendSheet(day: string, rows: SheetRow[], alwaysSendsDay: boolean) {
  const now = formatMoment(undefined, 'isHMS')
  return post('/app/customer/rest/empTodaySchedule', {
    empId: userId(),
    storeId: storeId(),
    subTime: alwaysSendsDay || !now.startsWith(day) ? `${day} ${now.slice(11)}` : undefined,
    empTodaySchedules: writeJson(rows),
  })
}

/** Figures that the server calculates from orders and accounts. */
export interface SystemFigures {
  monthRegisterNumber?: number | string
  firstSmallPackNumber?: number | string
  firstBargainPackAmount?: number | string
  yearsRegisterNumber?: number | string
  monthOrderCustomerNumber?: number | string
  monthOrderNumber?: number | string
  monthBargainCollectionAmount?: number | string
}

export const findSystemFigures = (question: SheetQuery) =>
  findContent(
    postForEnvelope<SystemFigures>('/app/employee/rest/findEmpTodaySchedule', fieldsOf(question), query),
  )

export interface OverseenSeller {
  empId: number | string
  name?: string
  mobile?: string
  structureName?: string
  structureNumber?: string
  storeId?: number | string
  storeName?: string
  storeType?: string
}

/** The sellers whom the user oversees, with their companies and stores. */
export interface Organisation {
  employeeList?: OverseenSeller[]
  structureCodeList?: { structureName?: string; number?: string; structureNumber: string }[]
  /** The names of the store types, by their codes. */
  storeTypeList?: Record<string, string>[]
  storeList?: {
    storeId: number | string
    storeName?: string
    structureNumber?: string
    storeType?: string
  }[]
}

export const findOverseenSellersAndStores = () =>
  findContent(
    postForEnvelope<Organisation>('/app/employee/rest/findEmployeeList', {
      sellerId: userId(),
      identityType: me().identityType,
    }),
  )

/** Returns the content of an answer. If there is none, throws the reason that the server gives. */
async function findContent<T>(answer: Promise<Envelope<T>>) {
  const envelope = await answer
  if (!envelope.content) throw new Refusal(envelope)
  return envelope.content
}
