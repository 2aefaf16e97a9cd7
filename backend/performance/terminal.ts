import type { Compared } from '../../src/performance/companies'
import type { TerminalOrder } from '../../src/performance/terminal'
import { callerOf } from '../company/people'
import type { Seller } from '../company/sellers'
import { franchiseStores } from '../franchise/stores'
import { isAmong, pageOf, refuse, type Area, type Call, type Fields, type World } from '../world'
import { amountOf, partsOf, quantityOf, type Wanted } from './figures'
import {
  companiesAmong,
  named,
  periodOf,
  salesOf,
  sellersAt,
  storesFor,
  storeTypes,
  within,
  type ProductLine,
  type Sold,
} from './sales'
import { wholesaleOf } from './wholesale'

// Sales by where they were made: what stores sell to their customers, and what the company sells to customers and stores.

type Kind = 'terminal' | 'examine'

/** The rows of the product lines with the field of each; main materials (MM) stand apart from work on walls (XG). */
const rows: Record<string, [field: string, ...ProductLine[]]> = {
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

/** The same under the names by which companies are compared. */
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

const linesOf = (row = '') => (rows[row] ?? refuse('产品线错误')).slice(1) as ProductLine[]

/** What the fields of a grade begin with: barrels, main materials among them, and the amount. */
const grades = { 2: 'gd', 1: 'zd', 0: 'dd', 7: 'cdd', 6: 'wdy' }
const barrelsOf = (grade?: string): Wanted => ({ grade, lines: ['TL'] })
const materialsOf = (grade: string): Wanted => ({ grade, lines: ['WVTL'] })

interface Terminal extends Sold {
  seller?: Seller
  /** Members or small decoration companies. */
  customer?: 'MEMBER' | 'CASH'
}

const isFlagship = (id: number) => id === 301 || franchiseStores.some(one => one.id === id && one.isFlagship)

/** Large decoration companies count for neither. */
function allSales(world: World, kind: Kind, { salesType }: Fields): Terminal[] {
  if (salesType !== 'FINANCE_SALES' && salesType !== 'PK_SALES') refuse('销量类型错误')
  const areShipped = salesType === 'FINANCE_SALES'
  const own = salesOf(world)
    .filter(
      ({ customerType, isShipped, store }) =>
        customerType !== 'DZ' && (isShipped || !areShipped) && (kind === 'terminal' || store.type === 'ZY'),
    )
    .map((sale): Terminal => ({ ...sale, customer: sale.customerType === 'XZ' ? 'CASH' : 'MEMBER' }))
  const wholesale = kind === 'examine' ? wholesaleOf(world, areShipped) : []
  return [...own, ...wholesale].toSorted((one, other) => other.time - one.time)
}

/** One choice comes in a field of its own, several in another. */
const chosen = (fields: Fields, one: string, several = `${one}s`) => fields[one] || fields[several]

/** What the caller can choose from, each row within the choices above it, and the sales that all choices leave. */
function choose(call: Call, kind: Kind) {
  const { world, fields } = call
  const { user } = callerOf(call)
  const isOwn = user.postType === 'SALES_POST_STORE' && ['SELLER', 'DESIGNER'].includes(user.sellerType ?? '')
  const all = storesFor(user)
  const ofCompany = all.filter(({ company }) => isAmong(chosen(fields, 'structureCode'), company))
  const heads = sellersAt(world, ofCompany).filter(({ sellerType }) =>
    ['SUPERVISOR', 'MANAGER'].includes(sellerType),
  )
  const managed = new Map(franchiseStores.map(({ id, manager }) => [id, manager]))
  const managersOf = (id: number) => {
    const manager = kind === 'examine' ? managed.get(id) : undefined
    return [...(manager ? [manager] : []), ...heads.filter(({ storeId }) => storeId === id)]
  }
  const managerId = chosen(fields, 'managerId')
  const ofManager = ofCompany.filter(
    ({ id }) => !managerId || managersOf(id).some(({ empId }) => isAmong(managerId, empId)),
  )
  const ofType = ofManager.filter(
    ({ id, type }) =>
      isAmong(chosen(fields, 'storeType'), type) && isAmong(fields.flagshipStore, isFlagship(id)),
  )
  const stores = ofType.filter(({ id }) => isAmong(chosen(fields, 'storeId'), id))
  const sellers = sellersAt(world, stores).filter(({ empId }) => !isOwn || empId === user.userId)
  const empId = chosen(fields, 'empId')
  const sales = allSales(world, kind, fields).filter(
    ({ store, seller, customer }) =>
      stores.some(({ id }) => id === store.id) &&
      (seller ? sellers.some(one => one.empId === seller.empId) : !isOwn) &&
      isAmong(empId, seller?.empId) &&
      isAmong(fields.customerType, customer),
  )
  return {
    sales: within(sales, periodOf(fields)),
    conditions: {
      structureListResponse: companiesAmong(all),
      managerListResponse: ofCompany
        .flatMap(({ id }) => managersOf(id))
        .map(one => ({ empId: one.empId, name: one.name })),
      storeTypeListResponse: named(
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
    amountOf(sales, { lines: linesOf(row) }),
  ])
  const barrels = Object.entries(grades).flatMap(([grade, name]) => [
    [`${name}Qty`, quantityOf(sales, barrelsOf(grade))],
    [`zc${name[0]!.toUpperCase()}${name.slice(1)}Qty`, quantityOf(sales, materialsOf(grade))],
    [`${name}Price`, amountOf(sales, barrelsOf(grade))],
  ])
  return Object.fromEntries([...amounts, ...barrels])
}

/** The orders that make up a figure; those of main materials don't stand under a grade. */
function ordersBeneath(call: Call, kind: Kind) {
  const { findType, goodsGrade, goodsType } = call.fields
  const wanted = findType === 'TS' ? barrelsOf(goodsGrade) : { lines: linesOf(goodsType) }
  const found = choose(call, kind).sales.filter(one => partsOf(one, wanted).length)
  return pageOf(found, call.fields, 'pages').list.map((one): TerminalOrder => ({
    orderNumber: one.number,
    date: one.time,
    customerName: one.customerName,
    price: amountOf([one], wanted),
    qty: quantityOf([one], wanted),
    orderType: one.isReturn ? -1 : 1,
    sourceType: one.seller ? '零售' : '批发',
    manageId: one.seller?.empId,
  }))
}

/** Both kinds of sales side by side, of each company or of the stores of one. */
function compared(call: Call) {
  const { productLines } = call.fields
  const wanted = productLines
    ? { lines: productLines.split(',').flatMap(line => linesOf(comparedRows[line])) }
    : {}
  const terminal = choose(call, 'terminal').sales
  const examined = choose(call, 'examine').sales
  return (isMeant: (store: Sold['store']) => boolean): Compared => ({
    zdPrice: amountOf(
      terminal.filter(({ store }) => isMeant(store)),
      wanted,
    ),
    khPrice: amountOf(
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
    // Only the orders of one kind are asked for without it.
    const ofOrders = kind === 'terminal' ? ['empId'] : []
    const ofConditions = kind === 'examine' ? ['customerType'] : []
    server.route(
      `${path}/condition`,
      { fields: [...fields, 'empId', ...ofConditions] },
      call => choose(call, kind).conditions,
    )
    server.route(`${path}/data`, { fields: [...fields, 'empId', 'customerType'] }, call =>
      figures(choose(call, kind).sales),
    )
    server.route(
      `${path}OrderList/data`,
      { fields: sent => [...fields, ...ofOrders, 'customerType', ...row(sent), ...paging] },
      call => ordersBeneath(call, kind),
    )
  }

  server.route(
    '/app/new/sales/find/sales/statistical/structure',
    { fields: [...common, 'productLines'] },
    call => {
      const salesOfStores = compared(call)
      return companiesAmong(storesFor(callerOf(call).user)).map(({ number, structureName }) => ({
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
      const salesOfStores = compared(call)
      const stores = storesFor(callerOf(call).user).filter(
        ({ company }) => company === call.fields.structureCode,
      )
      return pageOf(stores, call.fields, 'pages').list.map(({ id, name }) => ({
        storeName: name,
        ...salesOfStores(store => store.id === id),
      }))
    },
  )
}
