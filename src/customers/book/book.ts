import { millisecondsOf } from '@/core/texts/dates'
import { post, type Page } from '@/core/server/request'
import { isOfRetailUnit } from '@/core/rules'
import { me } from '@/core/user'
import { store } from '@/platform/store'
import type { Customer } from '../customer'
import { filterFields, type Filters } from './filters'

// The customers of a seller, and for the heads of some stores those of their sellers.

interface Question {
  filters: Filters
  /** The tab's code. */
  memberType?: string
  /** "A" for those of colleagues: of one, or of all. */
  type?: 'A'
  sellerId?: number
  keywords?: string
  page?: number
}

/** A page of customers, the newest first. */
export async function findCustomers({ filters, page = 1, memberType = '', ...more }: Question) {
  const whose = { ...me(), storeId: store.get('storeId') ?? '', cityId: store.get('userCity') ?? '' }
  const fields = { ...whose, ...filterFields(filters), ...more, memberType, page, size: 5 }
  const reply = await post<Page<Customer> | undefined>('/app/user/customer/list', fields)
  return { ...reply, list: newestFirst(reply?.list ?? []) }
}

const newestFirst = (customers: Customer[]) =>
  customers
    .filter(({ cusId }) => cusId)
    .sort(({ createTime: one = '' }, { createTime: other = '' }) => other.localeCompare(one))

const newFor = 90 * 24 * 60 * 60 * 1000
const isNew = ({ createTime }: Customer) =>
  Boolean(createTime) && Date.now() - millisecondsOf(createTime) <= newFor

/** The tabs that a company's customers are sorted into, by their codes. */
export const tabsOfBook = (): Record<string, string> =>
  isOfRetailUnit()
    ? { ALL: '全部', FZG: '零售', DZ: '大装公司', ZHY: '未下单', XZC: '新注册' }
    : { ALL: '全部', MEMBER: 'VIP', RETAIL: '零售', XZ: '小装公司', ZHY: '未下单', XZC: '新注册' }

/** Whether a customer stands in a tab. */
function isIn(tab: string, customer: Customer) {
  if (tab === 'ALL') return true
  if (tab === 'ZHY') return Boolean(customer.memberTypes)
  if (tab === 'XZC') return isNew(customer)
  return customer.customerType === (tab === 'FZG' ? 'RETAIL' : tab)
}

export const countOf = (tab: string, customers: Customer[]) =>
  customers.filter(customer => isIn(tab, customer)).length

/** What a tab shows. The server sorts the customers, but for the new ones. */
export async function findInTab(tab: string, question: Question) {
  const { list } = await findCustomers({ ...question, memberType: tab === 'XZC' ? '' : tab })
  if (tab === 'XZC') return list.filter(isNew)
  return tab === 'ZHY' ? list.map(customer => ({ ...customer, memberTypes: 'ZHY' })) : list
}
