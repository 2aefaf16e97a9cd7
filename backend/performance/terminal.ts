import type { ComparedSales } from '../../src/performance/companies'
import type { SalesSourceOrder } from '../../src/performance/terminal'
import { callerOf } from '../company/people'
import type { Seller } from '../company/sellers'
import { franchiseStores } from '../franchise/stores'
import { matchesFilter, pageOf, refuse, type Area, type Call, type Fields, type World } from '../world'
import { soldAmount, matchingParts, soldQuantity, type SalesSelection } from './figures'
import {
  companiesOfStores,
  namesByCode,
  requestedPeriod,
  storeSales,
  sellersAt,
  visibleStores,
  storeTypes,
  inPeriod,
  type SalesLine,
  type Sold,
} from './sales'
import { wholesaleSales } from './wholesale'

// Two kinds of sales. `terminal` is what stores sell to their customers. `examine` is what the company sells, in its
// own stores and to franchise stores.

type Kind = 'terminal' | 'examine'

/**
 * The rows of the report: the field of each, and the product lines whose sales it adds up. `MM` rows count art paint
 * that is sold as paint, `XG` rows finished walls.
 */
const rows: Record<string, [field: string, ...SalesLine[]]> = {
  TL: ['tlfinancialSales', 'TL'],
  ZP: ['zpFinancialSales', 'ZPCL'],
  MV_MM: ['mvMainMaterialPrice', 'MVTL'],
  MV_XG: ['mvPrice', 'MV', 'QDRXG'],
  SN_MM: ['snMainMaterialPrice'],
  SN_XG: ['snPrice', 'SN'],
  WV_MM: ['wvMainMaterialPrice', 'WVTL'],
  WV_XG: ['wvPrice', 'WV'],
  YJ_MM: ['yjMainMaterialPrice'],
  YJ_XG: ['yjPrice', 'YJ'],
  QDR: ['qdrFinancialSales', 'QDR'],
  TSF: ['tsPrice', 'TSF'],
  FWF: ['fwPrice', 'FWF'],
}

/** Requests that compare companies have other codes for these rows. */
const comparedRows: Record<string, string> = {
  QDR_TL: 'TL',
  QDR_ZP: 'ZP',
  QDR_FL: 'QDR',
  MV_XG: 'MV_XG',
  MV_ZC: 'MV_MM',
  SN_XG: 'SN_XG',
  SN_ZC: 'SN_MM',
  WV_XG: 'WV_XG',
  WV_ZC: 'WV_MM',
  TS: 'TSF',
  FW: 'FWF',
}

const linesOfRow = (row = '') => (rows[row] ?? refuse('产品线错误')).slice(1) as SalesLine[]

/** The beginning of the field names for each grade of paint. */
const grades = { 2: 'gd', 1: 'zd', 0: 'dd', 7: 'cdd', 6: 'wdy' }
const barrelsOf = (grade?: string): SalesSelection => ({ grade, lines: ['TL'] })
const materialsOf = (grade: string): SalesSelection => ({ grade, lines: ['WVTL'] })

interface SaleOfKind extends Sold {
  seller?: Seller
  customer?: 'MEMBER' | 'CASH'
}

const isFlagship = (id: number) => id === 301 || franchiseStores.some(one => one.id === id && one.isFlagship)

/** Returns all sales of a kind, the newest first. Sales to large decoration companies belong to neither kind. */
function allSales(world: World, kind: Kind, { salesType }: Fields): SaleOfKind[] {
  if (salesType !== 'FINANCE_SALES' && salesType !== 'PK_SALES') refuse('销量类型错误')
  const areShipped = salesType === 'FINANCE_SALES'
  const own = storeSales(world)
    .filter(
      ({ customerType, isShipped, store }) =>
        customerType !== 'DZ' && (isShipped || !areShipped) && (kind === 'terminal' || store.type === 'ZY'),
    )
    .map((sale): SaleOfKind => ({ ...sale, customer: sale.customerType === 'XZ' ? 'CASH' : 'MEMBER' }))
  const wholesale = kind === 'examine' ? wholesaleSales(world, areShipped) : []
  return [...own, ...wholesale].toSorted((one, other) => other.time - one.time)
}

/** A request sends one choice in a field such as `storeId`, and several choices in `storeIds`. */
const filterValue = (fields: Fields, one: string, several = `${one}s`) => fields[one] || fields[several]

/**
 * Returns the sales that fit all filters, and the values that each filter offers. A choice in one filter limits the
 * values of the filters below it.
 */
function applyFilters(call: Call, kind: Kind) {
  const { world, fields } = call
  const { user } = callerOf(call)
  const isOwn = user.postType === 'SALES_POST_STORE' && ['SELLER', 'DESIGNER'].includes(user.sellerType ?? '')
  const all = visibleStores(user)
  const ofCompany = all.filter(({ company }) => matchesFilter(filterValue(fields, 'structureCode'), company))
  const heads = sellersAt(world, ofCompany).filter(({ sellerType }) =>
    ['SUPERVISOR', 'MANAGER'].includes(sellerType),
  )
  const managed = new Map(franchiseStores.map(({ id, manager }) => [id, manager]))
  const managersOf = (id: number) => {
    const manager = kind === 'examine' ? managed.get(id) : undefined
    return [...(manager ? [manager] : []), ...heads.filter(({ storeId }) => storeId === id)]
  }
  const managerId = filterValue(fields, 'managerId')
  const ofManager = ofCompany.filter(
    ({ id }) => !managerId || managersOf(id).some(({ empId }) => matchesFilter(managerId, empId)),
  )
  const ofType = ofManager.filter(
    ({ id, type }) =>
      matchesFilter(filterValue(fields, 'storeType'), type) &&
      matchesFilter(fields.flagshipStore, isFlagship(id)),
  )
  const stores = ofType.filter(({ id }) => matchesFilter(filterValue(fields, 'storeId'), id))
  const sellers = sellersAt(world, stores).filter(({ empId }) => !isOwn || empId === user.userId)
  const empId = filterValue(fields, 'empId')
  const sales = allSales(world, kind, fields).filter(
    ({ store, seller, customer }) =>
      stores.some(({ id }) => id === store.id) &&
      (seller ? sellers.some(one => one.empId === seller.empId) : !isOwn) &&
      matchesFilter(empId, seller?.empId) &&
      matchesFilter(fields.customerType, customer),
  )
  return {
    sales: inPeriod(sales, requestedPeriod(fields)),
    conditions: {
      structureListResponse: companiesOfStores(all),
      managerListResponse: ofCompany
        .flatMap(({ id }) => managersOf(id))
        .map(one => ({ empId: one.empId, name: one.name })),
      storeTypeListResponse: namesByCode(
        ofManager.map(({ type }) => type),
        storeTypes,
      ),
      appStoreListResponse: ofType.map(({ id, name }) => ({ storeId: id, storeName: name })),
      employeeListResponse: sellers.map(one => ({ empId: one.empId, name: one.name })),
    },
  }
}

function figures(sales: Sold[]) {
  const amounts = Object.entries(rows).map(([row, [field]]) => [
    field,
    soldAmount(sales, { lines: linesOfRow(row) }),
  ])
  const barrels = Object.entries(grades).flatMap(([grade, name]) => [
    [`${name}Qty`, soldQuantity(sales, barrelsOf(grade))],
    [`zc${name[0]!.toUpperCase()}${name.slice(1)}Qty`, soldQuantity(sales, materialsOf(grade))],
    [`${name}Price`, soldAmount(sales, barrelsOf(grade))],
  ])
  return Object.fromEntries([...amounts, ...barrels])
}

/** Lists the orders behind a figure. The figures of a grade count only paint of the line `TL`. */
function ordersOfFigure(call: Call, kind: Kind) {
  const { findType, goodsGrade, goodsType } = call.fields
  const wanted = findType === 'TS' ? barrelsOf(goodsGrade) : { lines: linesOfRow(goodsType) }
  const found = applyFilters(call, kind).sales.filter(one => matchingParts(one, wanted).length)
  return pageOf(found, call.fields, 'pages').list.map((one): SalesSourceOrder => ({
    orderNumber: one.number,
    date: one.time,
    customerName: one.customerName,
    price: soldAmount([one], wanted),
    qty: soldQuantity([one], wanted),
    orderType: one.isReturn ? -1 : 1,
    sourceType: one.seller ? '零售' : '批发',
    manageId: one.seller?.empId,
  }))
}

/** Returns a function that adds up both kinds of sales for the stores that `isMeant` selects. */
function compareSales(call: Call) {
  const { productLines } = call.fields
  const wanted = productLines
    ? { lines: productLines.split(',').flatMap(line => linesOfRow(comparedRows[line])) }
    : {}
  const terminal = applyFilters(call, 'terminal').sales
  const examined = applyFilters(call, 'examine').sales
  return (isMeant: (store: Sold['store']) => boolean): ComparedSales => ({
    zdPrice: soldAmount(
      terminal.filter(({ store }) => isMeant(store)),
      wanted,
    ),
    khPrice: soldAmount(
      examined.filter(({ store }) => isMeant(store)),
      wanted,
    ),
  })
}

export const main: Area = server => {
  const common = ['userId', 'identityType', 'startTime', 'endTime', 'flagshipStore', 'salesType']
  const pairs = ['structureCode', 'managerId', 'storeType', 'storeId'].flatMap(name => [name, `${name}s`])
  const fields = [...common, ...pairs, 'empIds']
  const row = (sent: Fields) => ['findType', sent.findType === 'TS' ? 'goodsGrade' : 'goodsType']
  const paging = ['page', 'size']

  for (const kind of ['terminal', 'examine'] as const) {
    const path = `/app/new/sales/get/${kind}Sales`
    // Only requests for the orders of `terminal` sales have the field `empId`.
    const ofOrders = kind === 'terminal' ? ['empId'] : []
    const ofConditions = kind === 'examine' ? ['customerType'] : []
    server.route(
      `${path}/condition`,
      { fields: [...fields, 'empId', ...ofConditions] },
      call => applyFilters(call, kind).conditions,
    )
    server.route(`${path}/data`, { fields: [...fields, 'empId', 'customerType'] }, call =>
      figures(applyFilters(call, kind).sales),
    )
    server.route(
      `${path}OrderList/data`,
      { fields: sent => [...fields, ...ofOrders, 'customerType', ...row(sent), ...paging] },
      call => ordersOfFigure(call, kind),
    )
  }

  server.route(
    '/app/new/sales/find/sales/statistical/structure',
    { fields: [...common, 'productLines'] },
    call => {
      const salesOfStores = compareSales(call)
      return companiesOfStores(visibleStores(callerOf(call).user)).map(({ number, structureName }) => ({
        structureCode: number,
        structureName,
        ...salesOfStores(({ company }) => company === number),
      }))
    },
  )
  server.route(
    '/app/new/sales/find/sales/statistical/store',
    { fields: [...common, 'productLines', 'structureCode', ...paging] },
    call => {
      const salesOfStores = compareSales(call)
      const stores = visibleStores(callerOf(call).user).filter(
        ({ company }) => company === call.fields.structureCode,
      )
      return pageOf(stores, call.fields, 'pages').list.map(({ id, name }) => ({
        storeName: name,
        ...salesOfStores(store => store.id === id),
      }))
    },
  )
}
