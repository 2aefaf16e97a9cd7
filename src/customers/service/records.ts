import { formatDateParts, type DateParts } from '@/core/texts/dates'
import { post, Refusal, type ListPage } from '@/core/server/request'
import type { ServedCustomer } from '@/core/user/staff'
import { currentUser, me } from '@/core/user'
import type { Fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import {
  serviceAnswers,
  craftsmanNameField,
  craftsmanPhoneField,
  memberKindField,
  type Answers,
  type AnswerField,
} from './answers'

// Records of what sellers have talked about with members and craftsmen.

const listPath = '/app/cusServeRecord/list/page'

export interface ServiceRecord extends Partial<Answers> {
  id: number | string
  /** A member's id, or the store id of a decoration company. */
  cusId?: number | string
  name?: string
  createTime?: DateParts
  modifyTime?: DateParts
}

const timeOf = (time?: DateParts) => formatDateParts(time, 'isHMS') || '-'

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

/** Returns what a card shows about the craftsman, and when the record was created and changed. */
export const craftsmanFacts = (record: ServiceRecord): Fact[] => [
  {
    label: '技师姓名',
    value: record[craftsmanNameField] || '-',
    ...(record[craftsmanPhoneField]
      ? { phone: record[craftsmanPhoneField] }
      : { beside: { label: '电话', value: '-' } }),
  },
  ordersAndPrice(record.attribute8, record.attribute10),
  { label: '创建时间', value: timeOf(record.createTime) },
  { label: '更新时间', value: timeOf(record.modifyTime) },
]

export async function loadServiceRecord(id: string) {
  const record = await post<ServiceRecord | undefined>('/app/cusServeRecord/detail', { ...me(), id })
  if (!record) throw new Refusal({ code: 0 })
  return record
}

export interface ServiceEntry extends Answers {
  customer?: { cusId: number | string; storeId?: number | string; name: string }
}

/** The answer that marks the customer as a decoration company. */
const companyKind = '小装'

/** For a decoration company, the record's `cusId` is a store id. */
const customerOf = ({ cusId = '', name = '', [memberKindField]: kind }: ServiceRecord) => ({
  cusId,
  storeId: kind === companyKind ? cusId : undefined,
  name,
})

export const toServiceEntry = (record?: ServiceRecord): ServiceEntry => ({
  customer: record && customerOf(record),
  ...serviceAnswers(record),
})

/** Enters the customer whom the seller has chosen, and answers the question about the kind of member. */
export function enterCustomer(entry: ServiceEntry, { cusId, cusName, storeId, ...customer }: ServedCustomer) {
  entry.customer = { cusId, storeId, name: cusName }
  const { customerType, customerType2 } = customer
  if (customerType === 'COMPANY') entry[memberKindField] = companyKind
  else if (customerType2 === 'RETAIL') entry[memberKindField] = '工长'
  else if (customerType === 'MEMBER') entry[memberKindField] = '设计师'
}

export function findServiceProblem(
  entry: ServiceEntry,
): [text: string, field: AnswerField | 'customer'] | undefined {
  if (!entry.customer) return ['请选择服务会员', 'customer']
  if (!entry[craftsmanNameField]?.trim()) return ['请输入技师姓名', craftsmanNameField]
  return entry[craftsmanPhoneField]?.length === 11 ? undefined : ['请输入技师有效电话', craftsmanPhoneField]
}

export function saveServiceRecord({ customer, ...answers }: ServiceEntry, id?: number | string) {
  const { userId: creatorId, userName: creatorName } = currentUser() ?? {}
  const { cusId, storeId = '', name } = customer!
  // A company is saved by its store id. This id is missing if the seller has only marked a member as a company. The
  // member's own id can't replace it: it may be the store id of another company.
  const number = answers[memberKindField] === companyKind ? storeId : cusId
  const fields = { creatorId, creatorName, name, cusId: number, ...answers, id }
  return post(id === undefined ? '/app/cusServeRecord/save' : '/app/cusServeRecord/update', fields)
}

/** Returns the newest record about the same customer and the same craftsman. */
export async function findPossibleDuplicateRecord({ customer, ...answers }: ServiceEntry) {
  const keywords = answers[craftsmanPhoneField]
  const found = await post<ListPage<ServiceRecord>>(listPath, { ...me(), page: 1, size: 50, keywords })
  const same = (found.list ?? []).filter(
    record => record.name === customer?.name && record[craftsmanPhoneField] === keywords,
  )
  return same.sort((one, other) => timeOf(other.createTime).localeCompare(timeOf(one.createTime)))[0]
}
