/*
 * Describes the filters for both kinds of sales, decides which of them a role can't use, and turns
 * choices into request fields. `useSalesSourceFilters` gives one list of filters to the shared
 * `useFigureFilters` and narrows what comes back by the viewer's role. The role's values are
 * derived from what the server offered, so the offers must be taken in before `givenFields` is
 * read for a request.
 */
import type { User } from '@/core/user'
import { toast } from '@/platform/dialogs'
import {
  companyFilterValues,
  flagshipTypes,
  joinIds,
  codesToFilterValues,
  useFigureFilters,
  toFilterValues,
  type FigureChoices,
  type FigureFilter,
  type FigureFilters,
} from './filters'

// The filters for 终端销量 and 考核销量. Their values are loaded before the figures.

/**
 * `terminal` means sales of stores to their customers. `examine` means sales of the company to customers and stores, by
 * which staff are assessed.
 */
export type SalesSource = 'terminal' | 'examine'

/**
 * Any list can be missing from an answer. Store types come as records whose keys are the codes,
 * which is why they have a reader of their own.
 */
interface Offers {
  structureListResponse?: { number?: string; structureName?: string }[]
  managerListResponse?: { empId?: number; name?: string }[]
  storeTypeListResponse?: Record<string, string>[]
  appStoreListResponse?: { storeId?: number; storeName?: string }[]
  employeeListResponse?: { empId?: number; name?: string }[]
}

export const flagshipFilter: FigureFilter = {
  name: 'flagshipStore',
  label: '门店类别',
  fixed: flagshipTypes,
}

/**
 * One object is both the first choice and an entry of the list, so the two can't differ.
 */
const paidAndShipped = { id: 'FINANCE_SALES', name: '财务销量' }
export const salesTypeFilter: FigureFilter = {
  name: 'salesType',
  label: '销量类型',
  first: paidAndShipped,
  fixed: [paidAndShipped, { id: 'PK_SALES', name: '收款销量' }],
  help: '财务销量：已收全款订单并且出货;\n收款销量：已收全款订单！',
}

/**
 * The order runs from wide to narrow, and `empties` names only filters further down. `several`
 * also decides the request fields: such a filter is sent under two names, the others under one.
 */
const filtersFor = (source: SalesSource): FigureFilter[] => [
  {
    name: 'structureCode',
    label: '分公司',
    read: ({ structureListResponse }: Offers) =>
      companyFilterValues(structureListResponse, { withoutOwn: true }),
    several: true,
    empties: ['managerId', 'storeType', 'storeId', 'empId'],
    none: '无公司信息',
  },
  {
    name: 'managerId',
    label: '管理人员',
    read: ({ managerListResponse }: Offers) => toFilterValues(managerListResponse, 'empId', 'name'),
    several: true,
    empties: ['storeType', 'storeId', 'empId'],
  },
  {
    name: 'storeType',
    label: '门店类型',
    read: ({ storeTypeListResponse }: Offers) => codesToFilterValues(storeTypeListResponse),
    several: true,
    empties: ['storeId', 'empId'],
  },
  flagshipFilter,
  {
    name: 'storeId',
    label: '门店名称',
    read: ({ appStoreListResponse }: Offers) => toFilterValues(appStoreListResponse, 'storeId', 'storeName'),
    several: true,
    empties: ['empId'],
    list: { from: 3, title: '门店信息', prompt: '请选择门店' },
    none: '无门店信息！',
  },
  {
    name: 'empId',
    label: '客户经理',
    read: ({ employeeListResponse }: Offers) => toFilterValues(employeeListResponse, 'empId', 'name'),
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
  salesTypeFilter,
]

/** Returns the filters that a role doesn't see, and the values that are chosen for this role. */
export function roleFilterRestrictions(
  { postType, positionType }: Partial<User>,
  source: SalesSource,
  offered: Partial<FigureChoices>,
): { hidden: string[]; values: FigureChoices } {
  // A list that wasn't offered counts as empty. `sole` keeps lists with exactly one entry: one
  // company and two store types leave only the company.
  const { structureCode = [], storeType = [], storeId = [] } = offered
  const sole = (lists: FigureChoices) =>
    Object.fromEntries(Object.entries(lists).filter(([, list]) => list.length === 1))

  if (postType === 'SALES_POST_STORE' && source === 'terminal') {
    // The first store is taken even if several are offered, but a company only if it is the sole
    // one. Without stores, `storeId.length` is 0, which spreads to nothing, so the store filter
    // stays visible.
    const values = { ...sole({ structureCode }), ...(storeId.length && { storeId: storeId.slice(0, 1) }) }
    return { hidden: ['managerId', 'storeType', 'flagshipStore', ...Object.keys(values)], values }
  }
  if (postType === 'SALES_POST_STORE') {
    // With two or more stores the user still chooses among them, and `sole` fixes none. With one
    // or none, both filters disappear.
    const ofStores = storeId.length > 1 ? [] : ['storeId', 'flagshipStore']
    return {
      hidden: ['structureCode', 'managerId', 'storeType', ...ofStores],
      values: sole({ structureCode, storeType, storeId }),
    }
  }
  const ofCustomers = ['customerType', 'empId']
  if (postType === 'SALES_POST_HOME') return { hidden: ['flagshipStore', ...ofCustomers], values: {} }
  // The position only matters within this post. Whoever matches none of the cases, also a missing
  // viewer, has nothing hidden and nothing fixed.
  const keepsBooks =
    postType === 'FUNCTIONAL_POSITION' && (positionType === 'CWJL' || positionType === 'DDZY')
  return { hidden: keepsBooks || postType === 'MANAGEMENT_POST' ? ofCustomers : [], values: {} }
}

export function useSalesSourceFilters(source: SalesSource, viewer: User | undefined) {
  const all = filtersFor(source)
  const filters = useFigureFilters(all)
  const { chosen, offered } = filters
  // A function, because `offered` changes with each answer; a result kept from the start would
  // miss the role's values.
  const given = () => roleFilterRestrictions(viewer ?? {}, source, offered)

  /** Returns choices as fields of a request. A single store is sent as `storeId`, several stores as `storeIds`. */
  const sent = (choices: FigureChoices) =>
    Object.fromEntries(
      all
        .filter(({ name }) => choices[name])
        .flatMap(({ name, several }) => {
          // Both names are sent, so one is always blank: A gives `structureCode` A and a blank
          // `structureCodes`; A and B give the reverse, with the ids joined.
          const ids = joinIds(choices[name]!)
          if (!several) return [[name, ids]]
          const areMany = choices[name]!.length > 1
          return [
            [`${name}s`, areMany ? ids : ''],
            [name, areMany ? '' : ids],
          ]
        }),
    )

  const choose: FigureFilters['choose'] = (filter, values) =>
    filter.name === 'managerId' && chosen.structureCode!.length > 1
      ? toast('暂不支持多分公司多选，请先选择一个分公司查询哦！')
      : filters.choose(filter, values)

  // The spread comes first, so that `choose` and `shown` below replace the shared ones.
  return {
    ...filters,
    choose,
    shown: () => filters.shown().filter(({ name }) => !given().hidden.includes(name)),
    fields: () => sent(chosen),
    /** Returns the values that are fixed by the user's role, as fields of a request. */
    givenFields: () => sent(given().values),
  }
}
