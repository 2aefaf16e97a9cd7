import type { SellerType } from '@/core/user/codes'
import type { CompanyChoice } from '@/core/rules'
import type { User } from '@/core/user'
import {
  companyFilterValues,
  codesToFilterValues,
  useFigureFilters,
  toFilterValues,
  type FigureFilter,
} from './filters'

// The filters for the sales of stores, and for the members of stores.

/** The values for the filters. They come in the same answer as the figures. */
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
export const isStoreHead = (viewer?: User) => heads.some(role => role === viewer?.sellerType)
const sellers: SellerType[] = ['SELLER', 'DESIGNER']
const storeStaff = [...heads, ...sellers]

const filtersFor = (choice?: CompanyChoice): FigureFilter[] => [
  {
    name: 'structureCode',
    label: '公司',
    read: ({ structureCodeList }: Offers) => companyFilterValues(structureCodeList, choice),
    empties: 'below',
    none: '无公司信息',
    hiddenFrom: storeStaff,
  },
  {
    name: 'storeType',
    label: '类型',
    read: ({ storeTypeList }: Offers) => codesToFilterValues(storeTypeList),
    empties: 'below',
    hiddenFrom: storeStaff,
  },
  {
    name: 'cityId',
    label: '城市',
    read: ({ cityList }: Offers) => toFilterValues(cityList, 'cityId', 'name'),
    empties: 'below',
    hiddenFrom: storeStaff,
  },
  {
    name: 'storeId',
    label: '门店',
    read: ({ storeList }: Offers) => toFilterValues(storeList, 'storeId', 'storeName'),
    empties: 'below',
    list: { from: 2, title: '门店' },
    hiddenFrom: storeStaff,
  },
  {
    name: 'empId',
    label: '经理',
    read: ({ employeeList }: Offers) => toFilterValues(employeeList, 'empId', 'name'),
    empties: 'below',
    list: { from: 2, title: '客户经理' },
    hiddenFrom: sellers,
  },
  {
    name: 'deliveryTypes',
    label: '全部',
    read: ({ deliveryTypeMapList }: Offers) => codesToFilterValues(deliveryTypeMapList),
    several: true,
  },
  {
    name: 'cusTypes',
    label: '全部',
    read: ({ cusTypeMapList }: Offers) => codesToFilterValues(cusTypeMapList),
    several: true,
  },
]

/** The labels of the filters for members, and the texts for filters without values. */
const ofMembers: Record<string, [label: string, none?: string]> = {
  structureCode: ['分公司', '无公司信息'],
  storeType: ['门店类型'],
  cityId: ['查询城市', '无城市信息！'],
  storeId: ['门店名称', '无门店信息！'],
  empId: ['客户经理', '无客户经理信息！'],
}

/**
 * Returns the filters for the number of members. They are separate from the filters for sales. Every user sees all of
 * them, with all their values.
 */
export const useMemberFilters = () =>
  useFigureFilters(
    Object.entries(ofMembers).map(([name, [label, none]]) => {
      const { read, empties } = filtersFor({ withoutOwn: true }).find(filter => filter.name === name)!
      return { name, label, read, empties, none }
    }),
  )

export const useRetailFilters = (viewer: User | undefined, choice?: CompanyChoice) =>
  useFigureFilters(filtersFor(choice), viewer?.sellerType)
