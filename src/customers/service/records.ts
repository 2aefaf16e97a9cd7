import { recordMomentText, type DateRecord } from '@/core/texts/dates'
import { post, Refusal, type Page } from '@/core/server/request'
import type { ServedCustomer } from '@/core/user/staff'
import { currentUser, me } from '@/core/user'
import type { Fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { answersIn, craftsmanName, craftsmanPhone, memberKind, type Answers, type Field } from './answers'

// What sellers note of the members whom they serve, and of the craftsmen who work with them.

const listPath = '/app/cusServeRecord/list/page'

export interface ServiceRecord extends Partial<Answers> {
  id: number | string
  /** A member's id; the store's id of a decoration company. */
  cusId?: number | string
  name?: string
  createTime?: DateRecord
  modifyTime?: DateRecord
}

const timeOf = (time?: DateRecord) => recordMomentText(time, 'isHMS') || '-'

export const listing: Listing<ServiceRecord> = {
  title: '会员服务记录',
  search: { placeholder: '会员姓名或技师姓名/电话', look: 'inSight', goesOn: true },
  request: ({ keywords }) => ({
    path: listPath,
    fields: { ...me(), ...(keywords && { keywords }) },
    size: 5,
  }),
  end: 'total',
  key: ({ id }) => id,
  card: ({ name, attribute1, attribute3, attribute4 }) => ({
    facts: [
      {
        label: '会员姓名',
        value: name || '-',
        leads: true,
        beside: { label: '会员性质', value: attribute4 || '-' },
      },
      ordersAndPrice(attribute1, attribute3),
    ],
  }),
  empty: '还没有服务信息哦!',
  kind: 'serviceRecord',
}

const ordersAndPrice = (orders?: string, price?: string): Fact => ({
  label: '年接单量',
  value: orders || '-',
  beside: { label: '墙工价格', value: `¥${price || '-'}` },
})

/** What a card also tells: of the craftsman, and how old the record is. */
export const craftsmanFacts = (record: ServiceRecord): Fact[] => [
  {
    label: '技师姓名',
    value: record[craftsmanName] || '-',
    ...(record[craftsmanPhone]
      ? { phone: record[craftsmanPhone] }
      : { beside: { label: '电话', value: '-' } }),
  },
  ordersAndPrice(record.attribute8, record.attribute10),
  { label: '创建时间', value: timeOf(record.createTime) },
  { label: '更新时间', value: timeOf(record.modifyTime) },
]

export async function loadRecord(id: string) {
  const record = await post<ServiceRecord | undefined>('/app/cusServeRecord/detail', { ...me(), id })
  if (!record) throw new Refusal({ code: 0 })
  return record
}

/** What the seller enters. */
export interface Entry extends Answers {
  customer?: { cusId: number | string; storeId?: number | string; name: string }
}

/** As which decoration companies are marked. */
const company = '小装'

/** A company's number is that of its store. */
const customerOf = ({ cusId = '', name = '', [memberKind]: kind }: ServiceRecord) => ({
  cusId,
  storeId: kind === company ? cusId : undefined,
  name,
})

export const entryOf = (record?: ServiceRecord): Entry => ({
  customer: record && customerOf(record),
  ...answersIn(record),
})

/** Takes whom the seller has chosen, and what he is. */
export function serve(entry: Entry, { cusId, cusName, storeId, ...customer }: ServedCustomer) {
  entry.customer = { cusId, storeId, name: cusName }
  const { customerType, customerType2 } = customer
  if (customerType === 'COMPANY') entry[memberKind] = company
  else if (customerType2 === 'RETAIL') entry[memberKind] = '工长'
  else if (customerType === 'MEMBER') entry[memberKind] = '设计师'
}

/** What is missing first, and where. */
export function findProblem(entry: Entry): [text: string, field: Field | 'customer'] | undefined {
  if (!entry.customer) return ['请选择服务会员', 'customer']
  if (!entry[craftsmanName]?.trim()) return ['请输入技师姓名', craftsmanName]
  return entry[craftsmanPhone]?.length === 11 ? undefined : ['请输入技师有效电话', craftsmanPhone]
}

/** Adds a record, or changes the one with this id. */
export function save({ customer, ...answers }: Entry, id?: number | string) {
  const { userId: creatorId, userName: creatorName } = currentUser() ?? {}
  const { cusId, storeId = '', name } = customer!
  // Of whom the user has marked as a company, it may be unknown: a member's own would be another store's.
  const number = answers[memberKind] === company ? storeId : cusId
  const fields = { creatorId, creatorName, name, cusId: number, ...answers, id }
  return post(id === undefined ? '/app/cusServeRecord/save' : '/app/cusServeRecord/update', fields)
}

/** The newest record of the same customer and craftsman. */
export async function findSame({ customer, ...answers }: Entry) {
  const keywords = answers[craftsmanPhone]
  const found = await post<Page<ServiceRecord>>(listPath, { ...me(), page: 1, size: 50, keywords })
  const same = (found.list ?? []).filter(
    record => record.name === customer?.name && record[craftsmanPhone] === keywords,
  )
  return same.sort((one, other) => timeOf(other.createTime).localeCompare(timeOf(one.createTime)))[0]
}
