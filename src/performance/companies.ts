/*
 * Builds the model of a tab that compares companies by two sales figures. The chosen filters
 * become request fields, `askCompanies` loads the companies, and `take` ticks them all, so the
 * headline starts as the total of every row. Opening a row passes its company code to `askStores`,
 * which loads that company's stores page by page in place of orders. The code therefore links
 * rows, ticks and store requests.
 */
import { ref } from 'vue'
import { inYuan, moneyText, sum, type Amount } from '@/core/texts/format'
import { post, postForEnvelope, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import type { SalesModel, SalesSection } from './figures'
import { chosenFilterFields, useFigureFilters, type FigureFilter } from './filters'
import { noOrdersInPeriodText } from './terminal'
import { flagshipFilter, salesTypeFilter } from './terminal-filters'

// Compares the sales of companies, and of the stores of each company.

export interface ComparedSales {
  /** Sales of stores to their customers (终端销量). */
  zdPrice?: Amount
  /** Sales of the company, by which staff are assessed (考核销量). */
  khPrice?: Amount
}

interface Company extends ComparedSales {
  structureCode?: string
  structureName?: string
}

const products: FigureFilter = {
  name: 'productLines',
  label: '产品名称',
  several: true,
  fixed: [
    { id: 'QDR_TL', name: '涂料' },
    { id: 'QDR_ZP', name: '找平' },
    { id: 'QDR_FL', name: '辅料' },
    { id: 'MV_XG', name: '艺术漆效果' },
    { id: 'MV_ZC', name: '艺术漆主材' },
    { id: 'SN_XG', name: '主题墙绘效果' },
    { id: 'SN_ZC', name: '主题墙绘主材' },
    { id: 'WV_XG', name: 'Westvale效果' },
    { id: 'WV_ZC', name: 'Westvale主材' },
    { id: 'TS', name: '调色' },
    { id: 'FW', name: '服务' },
  ],
}

const path = '/app/new/sales/find/sales/statistical'
/**
 * Used both in the request and as the `size` of a full page. The two must agree: ten stores mean
 * that another page may follow, fewer mean the end.
 */
const storesAtATime = 10

export function useCompanySales(): SalesModel<Company[]> & { reset: () => void } {
  const filters = useFigureFilters([flagshipFilter, salesTypeFilter, products])
  const ticked = ref<string[]>([])
  return {
    filters,
    round: filters.round,
    reset: filters.reset,
    fields: () => chosenFilterFields(filters.chosen),
    figures: askCompanies,
    // Replaces the ticks with the companies of this answer, so codes from an earlier answer don't
    // linger, but rows that the user had unticked are ticked again.
    take: companies => (ticked.value = companies.map(codeOf)),
    sections: [overview],
    ticked,
    orders: {
      heads: () => ['门店', '终端销量', '考核销量'],
      ask: askStores,
      size: storesAtATime,
      none: noOrdersInPeriodText,
    },
  }
}

const codeOf = ({ structureCode = '' }: Company) => structureCode

/**
 * Reads the whole envelope because the server's message is needed if there is nothing to show.
 * Companies without a code are dropped first; if none remain, the load fails with that message
 * instead of returning an empty table.
 */
async function askCompanies(fields: object) {
  const asked = { ...me(), ...fields }
  const { content, message } = await postForEnvelope<Company[] | undefined>(`${path}/structure`, asked)
  const companies = content?.filter(codeOf)
  if (!companies?.length) throw new Refusal({ code: 0, message })
  return companies
}

/**
 * The company, page and size come last, so they win over filter fields of the same name. A missing
 * answer counts as a page without stores.
 */
async function askStores(fields: object, structureCode: string, page: number) {
  const asked = { ...me(), ...fields, structureCode, page, size: storesAtATime }
  const stores =
    (await post<(ComparedSales & { storeName?: string })[] | undefined>(`${path}/store`, asked)) ?? []
  return stores.map(store => ({ cells: [store.storeName || '-', ...amounts(store)] }))
}

/**
 * The order must match the last two headings of both tables, companies and stores.
 */
const amounts = ({ zdPrice, khPrice }: ComparedSales) => [moneyText(zdPrice), moneyText(khPrice)]

const totalOf = (label: string, amount: keyof ComparedSales): SalesSection<Company[]>['totals'][number] => ({
  label,
  unknown: '-元',
  // With sales of 100, 50 and 30 and only the first two companies ticked, the sum is 150.
  text: (companies, ticked) =>
    inYuan(sum(companies.filter(one => ticked.includes(codeOf(one))).map(one => one[amount]))),
})

const overview: SalesSection<Company[]> = {
  title: '统计信息',
  totals: [totalOf('合计终端销量', 'zdPrice'), { ...totalOf('合计考核销量', 'khPrice'), aside: () => '。' }],
  heads: ['公司名称', '终端销量', '考核销量'],
  // A function, as the companies are known only from the answer. Each row keeps its own company,
  // so `cells` ignores the figures passed to it.
  rows: companies =>
    companies.map(company => ({
      code: codeOf(company),
      title: company.structureName || '-',
      cells: () => amounts(company),
    })),
  canTick: 'all',
  hasOrders: true,
}
