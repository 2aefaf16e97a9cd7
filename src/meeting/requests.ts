import { textOfMoment } from '@/core/texts/dates'
import { post, postForEnvelope, Refusal, type Envelope } from '@/core/server/request'
import { me, userId } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { SheetRow } from './sheet'

/** Whose figures are meant: those of stores, of one seller, or the user's own. */
export type Scope = 'MD' | 'DG' | 'ME'

/** To which companies, kinds of stores and stores the figures are narrowed; each a list of codes, joined by commas. */
export interface Narrowing {
  structureNumber?: string
  storeType?: string
  storeIds?: string
}

export interface Question {
  empId: string | number
  /** Like "2026-03-05". */
  day: string
  scope?: Scope
  narrowing?: Narrowing
}

const storeId = () => store.get('storeId') ?? ''

const fieldsOf = ({ empId, day, scope, narrowing }: Question) => ({
  ...me(),
  storeId: storeId(),
  empId,
  sellerType: store.get('sellerType') ?? '',
  selectTime: day,
  operationType: scope,
  ...narrowing,
})

const query = { as: 'query' } as const

/** The rows of a day's sheet. The server says why when there are none. */
export async function findSheet(question: Question) {
  const path = '/app/customer/rest/findEmpTodaySchedule'
  const { content = [], message } = await postForEnvelope<SheetRow[]>(path, fieldsOf(question), query)
  return { rows: content, message }
}

/** Replaces what the user has submitted for this day before. One without a date counts for today. */
export function sendSheet(day: string, rows: SheetRow[], isDated: boolean) {
  const now = textOfMoment(undefined, 'isHMS')
  return post('/app/customer/rest/empTodaySchedule', {
    empId: userId(),
    storeId: storeId(),
    subTime: isDated || !now.startsWith(day) ? `${day} ${now.slice(11)}` : undefined,
    empTodaySchedules: writeJson(rows),
  })
}

/** What the server counts by itself, from orders and accounts. */
export interface SystemFigures {
  monthRegisterNumber?: number | string
  firstSmallPackNumber?: number | string
  firstBargainPackAmount?: number | string
  yearsRegisterNumber?: number | string
  monthOrderCustomerNumber?: number | string
  monthOrderNumber?: number | string
  monthBargainCollectionAmount?: number | string
}

export const findSystemFigures = (question: Question) =>
  findContent(
    postForEnvelope<SystemFigures>('/app/employee/rest/findEmpTodaySchedule', fieldsOf(question), query),
  )

export interface Seller {
  empId: number | string
  name?: string
  mobile?: string
  structureName?: string
  structureNumber?: string
  storeId?: number | string
  storeName?: string
  storeType?: string
}

/** The sellers whom the user oversees, and where they work. */
export interface Organisation {
  employeeList?: Seller[]
  structureCodeList?: { structureName?: string; number?: string; structureNumber: string }[]
  /** Names by their codes. */
  storeTypeList?: Record<string, string>[]
  storeList?: {
    storeId: number | string
    storeName?: string
    structureNumber?: string
    storeType?: string
  }[]
}

export const findOrganisation = () =>
  findContent(
    postForEnvelope<Organisation>('/app/employee/rest/findEmployeeList', {
      sellerId: userId(),
      identityType: me().identityType,
    }),
  )

/** An answer without content says why there is none. */
async function findContent<T>(answer: Promise<Envelope<T>>) {
  const envelope = await answer
  if (!envelope.content) throw new Refusal(envelope)
  return envelope.content
}
