import { yuan } from '../company/catalogue'
import { cities, type Store } from '../company/company'
import { callerOf } from '../company/people'
import { book, sellerOf, type BookedCustomer } from '../customers/book'
import { deliveryTexts } from '../orders/texts'
import { isAmong, momentText, pageOf, refuse, type Area, type Call, type Fields } from '../world'
import {
  amountOf,
  barrelFigures,
  lineFields,
  partsOf,
  quantityOf,
  salesFigures,
  type Wanted,
} from './figures'
import {
  cityOf,
  companiesAmong,
  customerTypes,
  named,
  periodFields,
  periodOf,
  salesOf,
  sellersAt,
  storesFor,
  storeTypes,
  unique,
  within,
  type ProductLine,
  type Sale,
} from './sales'

// What stores sell to their customers, by product line and by grade, with the orders beneath; and who these are.

/** Work on walls, with the fields of its orders and its area. */
const effects = {
  MV: ['mvOrderNum', 'mvQty'],
  QDRXG: ['qdrxgOrderNum', 'qdrxgQty'],
  WV: ['wvOrderNum', 'wvQty'],
  SN: ['snOrderNum', 'snQty'],
  YJ: ['yjOrderNum', 'yjQty'],
} satisfies Partial<Record<ProductLine, [orders: string, area: string]>>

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
      structureCodeList: companiesAmong(storesFor(user)),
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

const storeName = ({ id, name }: Store) => ({ storeId: id, storeName: name })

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

const ownRows = Object.fromEntries(Object.keys(lineFields).map(line => [line, line as ProductLine]))

function sold(call: Call) {
  const { fields } = call
  const { sales, lists } = choose(call)
  const period = periodOf(fields)
  const found = within(sales, period)
  const works = found.filter(({ parts }) => parts.some(({ line }) => line in effects))
  return {
    ...salesFigures(sales, period, ownRows),
    ...Object.fromEntries(
      Object.entries(effects).flatMap(([line, [orders, area]]) => {
        const wanted = { lines: [line as ProductLine] }
        return [
          [orders, works.filter(one => partsOf(one, wanted).length).length],
          [area, quantityOf(works, wanted)],
        ]
      }),
    ),
    // An order can be for several lines.
    allOrderNum: works.length,
    gqPrimaryTessaryMoney: workersShare(fields, found, { lines: ['TL'] }),
    wvPrimaryTessaryMoney: workersShare(fields, found, { lines: ['WVTL'] }),
    mvPrimaryTessaryMoney: workersShare(fields, found, { lines: ['MV'] }),
    ...lists,
  }
}

function barrels(call: Call) {
  const { fields } = call
  const { sales } = choose(call)
  const period = periodOf(fields)
  const found = within(sales, period)
  return {
    ...barrelFigures(sales, period),
    zdPrimaryTessaryMoney: workersShare(fields, found, { grade: '1' }),
    gdPrimaryTessaryMoney: workersShare(fields, found, { grade: '2' }),
  }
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
  const { flag, gradeType, XLProductType = 'TL' } = fields
  const line = XLProductType as ProductLine
  const wanted = flag === 'TS' ? { grade: gradeType } : { lines: [line] }
  const [, , amount] = lineFields[line] ?? refuse('产品线错误')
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
  const figures: Record<string, (call: Call) => object> = { XL: sold, TS: barrels, HYS: members }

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
