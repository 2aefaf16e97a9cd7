import type { User } from '@/core/user'
import { toast } from '@/platform/dialogs'
import {
  companiesIn,
  flagshipTypes,
  idsOf,
  namedByCode,
  useFilters,
  valuesIn,
  type Choices,
  type Filter,
  type Filters,
} from './filters'

// What narrows sales by where they were made. What there is to choose comes before the figures.

/** What stores sell to their customers, and what the company sells to customers and stores, which staff are assessed by. */
export type Source = 'terminal' | 'examine'

interface Offers {
  structureListResponse?: { number?: string; structureName?: string }[]
  managerListResponse?: { empId?: number; name?: string }[]
  storeTypeListResponse?: Record<string, string>[]
  appStoreListResponse?: { storeId?: number; storeName?: string }[]
  employeeListResponse?: { empId?: number; name?: string }[]
}

export const flagshipStores: Filter = {
  name: 'flagshipStore',
  label: '门店类别',
  fixed: flagshipTypes,
}

const paidAndShipped = { id: 'FINANCE_SALES', name: '财务销量' }
export const salesTypes: Filter = {
  name: 'salesType',
  label: '销量类型',
  first: paidAndShipped,
  fixed: [paidAndShipped, { id: 'PK_SALES', name: '收款销量' }],
  help: '财务销量：已收全款订单并且出货;\n收款销量：已收全款订单！',
}

const filtersFor = (source: Source): Filter[] => [
  {
    name: 'structureCode',
    label: '分公司',
    read: ({ structureListResponse }: Offers) => companiesIn(structureListResponse, { withoutOwn: true }),
    several: true,
    empties: ['managerId', 'storeType', 'storeId', 'empId'],
    none: '无公司信息',
  },
  {
    name: 'managerId',
    label: '管理人员',
    read: ({ managerListResponse }: Offers) => valuesIn(managerListResponse, 'empId', 'name'),
    several: true,
    empties: ['storeType', 'storeId', 'empId'],
  },
  {
    name: 'storeType',
    label: '门店类型',
    read: ({ storeTypeListResponse }: Offers) => namedByCode(storeTypeListResponse),
    several: true,
    empties: ['storeId', 'empId'],
  },
  flagshipStores,
  {
    name: 'storeId',
    label: '门店名称',
    read: ({ appStoreListResponse }: Offers) => valuesIn(appStoreListResponse, 'storeId', 'storeName'),
    several: true,
    empties: ['empId'],
    list: { from: 3, title: '门店信息', prompt: '请选择门店' },
    none: '无门店信息！',
  },
  {
    name: 'empId',
    label: '客户经理',
    read: ({ employeeListResponse }: Offers) => valuesIn(employeeListResponse, 'empId', 'name'),
    several: true,
    empties: source === 'terminal' ? ['customerType'] : [],
    none: '无客户经理信息！',
  },
  {
    name: 'customerType',
    label: '会员类型',
    fixed: [
      { id: 'MEMBER', name: '会员' },
      { id: 'CASH', name: '小装' },
    ],
  },
  salesTypes,
]

/** The rows that a role doesn't see, and what is chosen for it among the values offered. */
export function givenTo(
  { postType, positionType }: Partial<User>,
  source: Source,
  offered: Partial<Choices>,
): { hidden: string[]; values: Choices } {
  const { structureCode = [], storeType = [], storeId = [] } = offered
  const sole = (lists: Choices) =>
    Object.fromEntries(Object.entries(lists).filter(([, list]) => list.length === 1))

  if (postType === 'SALES_POST_STORE' && source === 'terminal') {
    const values = { ...sole({ structureCode }), ...(storeId.length && { storeId: storeId.slice(0, 1) }) }
    return { hidden: ['managerId', 'storeType', 'flagshipStore', ...Object.keys(values)], values }
  }
  if (postType === 'SALES_POST_STORE') {
    const ofStores = storeId.length > 1 ? [] : ['storeId', 'flagshipStore']
    return {
      hidden: ['structureCode', 'managerId', 'storeType', ...ofStores],
      values: sole({ structureCode, storeType, storeId }),
    }
  }
  const ofCustomers = ['customerType', 'empId']
  if (postType === 'SALES_POST_HOME') return { hidden: ['flagshipStore', ...ofCustomers], values: {} }
  const keepsBooks =
    postType === 'FUNCTIONAL_POSITION' && (positionType === 'CWJL' || positionType === 'DDZY')
  return { hidden: keepsBooks || postType === 'MANAGEMENT_POST' ? ofCustomers : [], values: {} }
}

export function useTerminalFilters(source: Source, viewer: User | undefined) {
  const all = filtersFor(source)
  const filters = useFilters(all)
  const { chosen, offered } = filters
  const given = () => givenTo(viewer ?? {}, source, offered)

  /** One value goes into a field of its own, several into another. */
  const sent = (choices: Choices) =>
    Object.fromEntries(
      all
        .filter(({ name }) => choices[name])
        .flatMap(({ name, several }) => {
          const ids = idsOf(choices[name]!)
          if (!several) return [[name, ids]]
          const areMany = choices[name]!.length > 1
          return [
            [`${name}s`, areMany ? ids : ''],
            [name, areMany ? '' : ids],
          ]
        }),
    )

  const choose: Filters['choose'] = (filter, values) =>
    filter.name === 'managerId' && chosen.structureCode!.length > 1
      ? toast('暂不支持多分公司多选，请先选择一个分公司查询哦！')
      : filters.choose(filter, values)

  return {
    ...filters,
    choose,
    shown: () => filters.shown().filter(({ name }) => !given().hidden.includes(name)),
    /** What the user has chosen. */
    fields: () => sent(chosen),
    /** What his role leaves him no choice of. */
    givenFields: () => sent(given().values),
  }
}
