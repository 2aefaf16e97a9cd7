import type { SellerType } from '@/core/user/codes'
import type { CompanyChoice } from '@/core/rules'
import type { User } from '@/core/user'
import { companiesIn, namedByCode, useFilters, valuesIn, type Filter } from './filters'

// What narrows the sales of stores, and their members.

/** What there is to choose comes with the figures. */
interface Offers {
  structureCodeList?: { number?: string; structureName?: string }[]
  storeTypeList?: Record<string, string>[]
  cityList?: { cityId?: number; name?: string }[]
  storeList?: { storeId?: number; storeName?: string }[]
  employeeList?: { empId?: number; name?: string }[]
  deliveryTypeMapList?: Record<string, string>[]
  cusTypeMapList?: Record<string, string>[]
}

const heads: SellerType[] = ['SUPERVISOR', 'MANAGER']
export const leadsStore = (viewer?: User) => heads.some(role => role === viewer?.sellerType)
const sellers: SellerType[] = ['SELLER', 'DESIGNER']
const storeStaff = [...heads, ...sellers]

const filtersFor = (choice?: CompanyChoice): Filter[] => [
  {
    name: 'structureCode',
    label: '公司',
    read: ({ structureCodeList }: Offers) => companiesIn(structureCodeList, choice),
    empties: 'below',
    none: '无公司信息',
    hiddenFrom: storeStaff,
  },
  {
    name: 'storeType',
    label: '类型',
    read: ({ storeTypeList }: Offers) => namedByCode(storeTypeList),
    empties: 'below',
    hiddenFrom: storeStaff,
  },
  {
    name: 'cityId',
    label: '城市',
    read: ({ cityList }: Offers) => valuesIn(cityList, 'cityId', 'name'),
    empties: 'below',
    hiddenFrom: storeStaff,
  },
  {
    name: 'storeId',
    label: '门店',
    read: ({ storeList }: Offers) => valuesIn(storeList, 'storeId', 'storeName'),
    empties: 'below',
    list: { from: 2, title: '门店' },
    hiddenFrom: storeStaff,
  },
  {
    name: 'empId',
    label: '经理',
    read: ({ employeeList }: Offers) => valuesIn(employeeList, 'empId', 'name'),
    empties: 'below',
    list: { from: 2, title: '客户经理' },
    hiddenFrom: sellers,
  },
  {
    name: 'deliveryTypes',
    label: '全部',
    read: ({ deliveryTypeMapList }: Offers) => namedByCode(deliveryTypeMapList),
    several: true,
  },
  {
    name: 'cusTypes',
    label: '全部',
    read: ({ cusTypeMapList }: Offers) => namedByCode(cusTypeMapList),
    several: true,
  },
]

/** What they are called there, and what is said when there is nothing to choose. */
const ofMembers: Record<string, [label: string, none?: string]> = {
  structureCode: ['分公司', '无公司信息'],
  storeType: ['门店类型'],
  cityId: ['查询城市', '无城市信息！'],
  storeId: ['门店名称', '无门店信息！'],
  empId: ['客户经理', '无客户经理信息！'],
}

/** Where members have filters of their own, everybody sees all of them, and all values. */
export const useMemberFilters = () =>
  useFilters(
    Object.entries(ofMembers).map(([name, [label, none]]) => {
      const { read, empties } = filtersFor({ withoutOwn: true }).find(filter => filter.name === name)!
      return { name, label, read, empties, none }
    }),
  )

export const useRetailFilters = (viewer: User | undefined, choice?: CompanyChoice) =>
  useFilters(filtersFor(choice), viewer?.sellerType)
