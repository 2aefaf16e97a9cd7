import { toTimestamp } from '@/core/texts/dates'
import { post, type ListPage } from '@/core/server/request'
import { userCountsMembersAsRetail } from '@/core/rules'
import { me } from '@/core/user'
import { store } from '@/platform/store'
import type { Customer } from '../customer'
import { purchaseFilterFields, type PurchaseFilters } from './filters'

/** Which customers of a seller to load. The heads of some stores can also load the customers of their sellers. */
interface CustomerQuery {
  filters: PurchaseFilters
  /** The code of the tab. */
  memberType?: string
  /** `A`: only the customers of colleagues. `sellerId` names one of the colleagues. */
  type?: 'A'
  sellerId?: number
  keywords?: string
  page?: number
}

/** The newest customer comes first. */
export async function findCustomerPage({ filters, page = 1, memberType = '', ...more }: CustomerQuery) {
  const whose = { ...me(), storeId: store.get('storeId') ?? '', cityId: store.get('userCity') ?? '' }
  const fields = { ...whose, ...purchaseFilterFields(filters), ...more, memberType, page, size: 5 }
  const reply = await post<ListPage<Customer> | undefined>('/app/user/customer/list', fields)
  return { ...reply, list: newestFirst(reply?.list ?? []) }
}

const newestFirst = (customers: Customer[]) =>
  customers
    .filter(({ cusId }) => cusId)
    .sort(({ createTime: one = '' }, { createTime: other = '' }) => other.localeCompare(one))

const newFor = 90 * 24 * 60 * 60 * 1000
const isNew = ({ createTime }: Customer) =>
  Boolean(createTime) && Date.now() - toTimestamp(createTime) <= newFor

/** Returns the titles of the tabs by their codes. Some companies have other tabs. */
export const customerTabs = (): Record<string, string> =>
  userCountsMembersAsRetail()
    ? { ALL: '全部', FZG: '零售', DZ: '大装公司', ZHY: '未下单', XZC: '新注册' }
    : { ALL: '全部', MEMBER: 'VIP', RETAIL: '零售', XZ: '小装公司', ZHY: '未下单', XZC: '新注册' }

function belongsToTab(tab: string, customer: Customer) {
  if (tab === 'ALL') return true
  if (tab === 'ZHY') return Boolean(customer.memberTypes)
  if (tab === 'XZC') return isNew(customer)
  return customer.customerType === (tab === 'FZG' ? 'RETAIL' : tab)
}

export const countInTab = (tab: string, customers: Customer[]) =>
  customers.filter(customer => belongsToTab(tab, customer)).length

/**
 * Loads the customers of a tab. The server filters them, except in the tab for new customers (`XZC`): there, the app
 * itself finds those who registered in the last 90 days.
 */
export async function findCustomersInTab(tab: string, question: CustomerQuery) {
  const { list } = await findCustomerPage({ ...question, memberType: tab === 'XZC' ? '' : tab })
  if (tab === 'XZC') return list.filter(isNew)
  return tab === 'ZHY' ? list.map(customer => ({ ...customer, memberTypes: 'ZHY' })) : list
}
