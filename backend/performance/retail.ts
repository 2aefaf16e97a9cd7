import { sum, yuan } from '../company/catalogue'
import { cities, companyOf, type Store } from '../company/company'
import { callerOf } from '../company/people'
import { book, sellerOf, type BookedCustomer } from '../customers/book'
import { deliveryTexts } from '../../src/core/order-status'
import { pageOf, refuse, momentText, type Area, type Call, type Fields } from '../world'
import {
  cityOf,
  customerTypes,
  isAmong,
  periodOf,
  salesOf,
  sellersAt,
  storesFor,
  targetFor,
  within,
  type ProductLine,
  type Sale,
} from './sales'

// What stores sell to their customers, by product line and by grade, with the orders beneath; and who these are.

/** The fields of a product line: its target, its amount, and its amount in an order. */
const lines: Record<ProductLine, [target: string, amount: string, ordered: string]> = {
  TL: ['targetSales', 'finishSales', 'price'],
  MVTL: ['mvtltargetSales', 'mvtlfinancialSales', 'mvtlfPrice'],
  WVTL: ['wvtltargetSales', 'wvtlfinancialSales', 'wvtlfPrice'],
  ZPCL: ['zpTargetSales', 'zpFinishSales', 'zpPrice'],
  MV: ['mvTargetSales', 'mvFinishSales', 'mvPrice'],
  QDRXG: ['qdrxgTargetSales', 'qdrxgFinishSales', 'qdrxgPrice'],
  WV: ['wvTargetSales', 'wvFinishSales', 'wvPrice'],
  SN: ['snTargetSales', 'snFinishSales', 'snPrice'],
  YJ: ['yjTargetSales', 'yjFinishSales', 'yjPrice'],
  QDR: ['qdrTargetSales', 'qdrFinishSales', 'qdrPrice'],
  TSF: ['tsfTargetSales', 'tsfFinishSales', 'tsfPrice'],
  FWF: ['fwfTargetSales', 'fwfFinishSales', 'fwfPrice'],
}
const productLines = Object.keys(lines) as ProductLine[]

/** Work on walls, with the fields of its orders and its area. */
const effects = {
  MV: ['mvOrderNum', 'mvQty'],
  QDRXG: ['qdrxgOrderNum', 'qdrxgQty'],
  WV: ['wvOrderNum', 'wvQty'],
  SN: ['snOrderNum', 'snQty'],
  YJ: ['yjOrderNum', 'yjQty'],
} satisfies Partial<Record<ProductLine, [orders: string, area: string]>>

const grades = {
  1: {
    target: 'middleTargetQty',
    qty: 'middleFinishQty',
    amount: 'zdBarrelsSales',
    rate: 'middleFinishChance',
    share: 'zdPrimaryTessaryMoney',
  },
  2: {
    target: 'targetQty',
    qty: 'finishQty',
    amount: 'gdBarrelsSales',
    rate: 'finishChance',
    share: 'gdPrimaryTessaryMoney',
  },
}

type Wanted = { line?: string; grade?: string }

const partsOf = ({ parts }: Sale, { line, grade }: Wanted) =>
  parts.filter(part => (line ? part.line === line : part.grade === grade))
const amountOf = (sales: Sale[], wanted: Wanted) =>
  sum(sales.flatMap(sale => partsOf(sale, wanted).map(({ amount }) => amount)))
const quantityOf = (sales: Sale[], wanted: Wanted) =>
  sum(sales.flatMap(sale => partsOf(sale, wanted).map(({ qty }) => qty)))

/** What the caller can choose from, each row within the choices above it, and the sales that all choices leave. */
function choose(call: Call) {
  const { world, fields } = call
  const { user } = callerOf(call)
  const isOwn = user.sellerType === 'SELLER' || user.sellerType === 'DESIGNER'
  const ofCompany = storesFor(user).filter(({ company }) => isAmong(fields.structureCode, company))
  const ofType = ofCompany.filter(({ type }) => isAmong(fields.storeType, type))
  const ofCity = ofType.filter(store => isAmong(fields.cityId, cityOf(store)))
  const chosen = ofCity.filter(({ id }) => isAmong(fields.storeId, id))
  const sellers = sellersAt(world, chosen).filter(({ empId }) => !isOwn || empId === user.userId)
  const isSeller = (empId?: number) =>
    sellers.some(one => one.empId === empId) && isAmong(fields.empId, empId)
  // The assessment counts what is paid, finance only what is shipped, too.
  const sales = salesOf(world).filter(
    ({ seller, isShipped }) => isSeller(seller.empId) && (isShipped || fields.version === 'new'),
  )
  return {
    sales: sales.filter(
      one => isAmong(fields.deliveryTypes, one.deliveryType) && isAmong(fields.cusTypes, one.customerType),
    ),
    isSeller,
    lists: {
      structureCodeList: unique(storesFor(user).map(({ company }) => company)).map(number => ({
        number,
        structureName: companyOf(number).name,
      })),
      storeTypeList: named(
        ofCompany.map(({ type }) => type),
        storeTypes,
      ),
      cityList: unique(ofType.map(cityOf)).map(cityId => ({
        cityId,
        name: cities.find(({ id }) => id === cityId)?.name,
      })),
      storeList: ofCity.map(storeName),
      employeeList: sellers.map(({ empId, name }) => ({ empId, name })),
      deliveryTypeMapList: named(
        sales.map(({ deliveryType }) => deliveryType),
        deliveryTexts,
      ),
      cusTypeMapList: named(
        sales.map(({ customerType }) => customerType),
        customerTypes,
      ),
    },
  }
}

const unique = <One>(all: One[]) => [...new Set(all)]
const storeName = ({ id, name }: Store) => ({ storeId: id, storeName: name })
export const storeTypes = { ZY: '直营', JM: '加盟', FX: '分销', ZS: '装饰公司', FXCK: '分销仓库' }

/** Each comes as a record of its own, which has nothing but the name under the code. */
export const named = (codes: string[], names: Record<string, string>) =>
  unique(codes).flatMap(code => {
    // Plain records would all be given the same fields.
    const entry: Record<string, string> = Object.create(null)
    return names[code] ? [Object.assign(entry, { [code]: names[code] })] : []
  })

/** The part of the sales to decoration companies that goes to their workers. Only the assessment tells it. */
const workersShare = ({ version }: Fields, sales: Sale[], wanted: Wanted) =>
  version === 'new'
    ? yuan(
        amountOf(
          sales.filter(({ customerType }) => customerType === 'XZ' || customerType === 'DZ'),
          wanted,
        ) * 0.05,
      )
    : undefined

function salesFigures(call: Call) {
  const { fields } = call
  const { sales, lists } = choose(call)
  const period = periodOf(fields)
  const sold = within(sales, period)
  const works = sold.filter(({ parts }) => parts.some(({ line }) => line in effects))
  return {
    ...Object.fromEntries(
      productLines.flatMap(line => {
        const [target, amount] = lines[line]
        return [
          [target, targetFor(sales, period, some => amountOf(some, { line }))],
          [amount, amountOf(sold, { line })],
        ]
      }),
    ),
    zpQty: quantityOf(sold, { line: 'ZPCL' }),
    ...Object.fromEntries(
      Object.entries(effects).flatMap(([line, [orders, area]]) => [
        [orders, works.filter(one => partsOf(one, { line }).length).length],
        [area, quantityOf(works, { line })],
      ]),
    ),
    allOrderNum: works.length,
    gqPrimaryTessaryMoney: workersShare(fields, sold, { line: 'TL' }),
    wvPrimaryTessaryMoney: workersShare(fields, sold, { line: 'WVTL' }),
    mvPrimaryTessaryMoney: workersShare(fields, sold, { line: 'MV' }),
    ...lists,
  }
}

function barrels(call: Call) {
  const { fields } = call
  const { sales } = choose(call)
  const period = periodOf(fields)
  const sold = within(sales, period)
  return Object.fromEntries(
    Object.entries(grades).flatMap(([grade, names]) => {
      const target = targetFor(sales, period, some => quantityOf(some, { grade }))
      const qty = quantityOf(sold, { grade })
      return [
        [names.target, target],
        [names.qty, qty],
        [names.amount, amountOf(sold, { grade })],
        [names.rate, target ? qty / target : 0],
        [names.share, workersShare(fields, sold, { grade })],
      ]
    }),
  )
}

/** Everybody who was a customer by the end of the period. */
function members(call: Call) {
  const { world, fields } = call
  const { isSeller } = choose(call)
  const { to } = periodOf(fields)
  const known = book(world).filter(
    one => isSeller(sellerOf(world, one)?.empId) && (one.createTime ?? '').slice(0, 10) <= to,
  )
  const count = (isCounted: (one: BookedCustomer) => boolean) => known.filter(isCounted).length
  return {
    zgCustomerQty: count(({ memberType }) => memberType === 'ZG'),
    vipCustomerQty: count(({ memberType }) => memberType === 'FZG'),
    cashCompanyQty: count(({ customerType }) => customerType === 'XZ'),
    lsCustomerQty: count(({ customerType }) => customerType === 'RETAIL'),
    monthlyCompanyQty: count(({ customerType }) => customerType === 'DZ'),
  }
}

/** The orders that make up a figure. */
function ordersBeneath(call: Call) {
  const { fields } = call
  const { flag, gradeType: grade, XLProductType: line } = fields
  const wanted = flag === 'TS' ? { grade } : { line }
  const amount = lines[line as ProductLine]?.[2] ?? 'price'
  const found = within(choose(call).sales, periodOf(fields)).filter(one => partsOf(one, wanted).length)
  const { list } = pageOf(found, fields, 'pages')
  return list.map(sale => ({
    ordNo: sale.number,
    date: momentText(sale.time),
    empId: sale.seller.empId,
    qty: quantityOf([sale], wanted),
    [amount]: amountOf([sale], wanted),
  }))
}

/** A request names either the days or a month. */
export const periodFields = ({ year }: Fields) => (year ? ['year', 'month'] : ['startTime', 'endTime'])

export const main: Area = server => {
  const scope = [
    'sellerId',
    'identityType',
    'cityId',
    'structureCode',
    'storeType',
    'storeId',
    'empId',
    'flag',
  ]
  const goods = ['cusTypes', 'deliveryTypes', 'meberType', 'dzUserId', 'version?']
  const figures: Record<string, (call: Call) => object> = { XL: salesFigures, TS: barrels, HYS: members }

  server.route(
    '/app/statistics/personal/new',
    { fields: sent => [...scope, ...(sent.flag === 'HYS' ? [] : goods), ...periodFields(sent)] },
    call => (figures[call.fields.flag!] ?? (() => refuse('查询类型错误')))(call),
  )

  server.route(
    '/app/statistics/personal/XLDetail',
    {
      fields: sent => [
        ...scope,
        ...goods,
        ...periodFields(sent),
        sent.flag === 'TS' ? 'gradeType' : 'XLProductType',
        'page',
        'size',
      ],
    },
    ordersBeneath,
  )
}
