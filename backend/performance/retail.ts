/*
 * Answers the requests for personal sales statistics: figures by product line, figures by grade,
 * counts of customers, and the orders behind a figure. Each handler starts with `applyFilters`,
 * which narrows the stores that the caller may see down to sellers and then to their sales.
 * Figures and order lists share this step and the requested period, which keeps a total equal to
 * the sum of its orders. Nothing is stored between requests.
 */
import { yuan } from '../company/catalogue'
import { cities, type Store } from '../company/company'
import { callerOf } from '../company/people'
import { allCustomers, customerSeller, type BookedCustomer } from '../customers/book'
import { deliveryTexts } from '../orders/texts'
import { matchesFilter, momentText, pageOf, refuse, type Area, type Call, type Fields } from '../world'
import {
  soldAmount,
  barrelFigures,
  lineFields,
  matchingParts,
  soldQuantity,
  salesFigures,
  type SalesSelection,
} from './figures'
import {
  cityIdOf,
  companiesOfStores,
  buyerTypes,
  namesByCode,
  periodFields,
  requestedPeriod,
  storeSales,
  sellersAt,
  visibleStores,
  storeTypes,
  unique,
  inPeriod,
  type SalesLine,
  type Sale,
} from './sales'

// The sales of stores to their customers, by product line and by grade, with the orders of each figure. Also counts the
// customers.

/** The product lines of finished walls, with their fields for the number of orders and for the area. */
const effects = {
  MV: ['mvOrderNum', 'mvQty'],
  QDRXG: ['qdrxgOrderNum', 'qdrxgQty'],
  WV: ['wvOrderNum', 'wvQty'],
  SN: ['snOrderNum', 'snQty'],
  YJ: ['yjOrderNum', 'yjQty'],
} satisfies Partial<Record<SalesLine, [orders: string, area: string]>>

/**
 * Returns the sales that fit all filters, and the values that each filter offers. A choice in one filter limits the
 * values of the filters below it.
 */
function applyFilters(call: Call) {
  // The steps run from company to store type, city, store and seller. Each list below is taken
  // from the step before its own filter, so choosing one store still leaves the other stores of
  // the city on offer.
  const { world, fields } = call
  const { user } = callerOf(call)
  // Sellers and designers see only their own sales. Anybody else sees the sales of all sellers in
  // the chosen stores.
  const isOwn = user.sellerType === 'SELLER' || user.sellerType === 'DESIGNER'
  const ofCompany = visibleStores(user).filter(({ company }) => matchesFilter(fields.structureCode, company))
  const ofType = ofCompany.filter(({ type }) => matchesFilter(fields.storeType, type))
  const ofCity = ofType.filter(store => matchesFilter(fields.cityId, cityIdOf(store)))
  const chosen = ofCity.filter(({ id }) => matchesFilter(fields.storeId, id))
  const sellers = sellersAt(world, chosen).filter(({ empId }) => !isOwn || empId === user.userId)
  // Somebody counts if they are among the sellers found above and fit the employee filter.
  // `countCustomers` uses the same test, so customers and sales are limited to the same people.
  const isSeller = (empId?: number) =>
    sellers.some(one => one.empId === empId) && matchesFilter(fields.empId, empId)
  // Finance counts only shipped orders. The assessment of staff (`version` "new") counts all paid ones.
  const sales = storeSales(world).filter(
    ({ seller, isShipped }) => isSeller(seller.empId) && (isShipped || fields.version === 'new'),
  )
  // The filters for delivery and customer type come last and aren't applied to `lists`. Those two
  // lists therefore keep offering the other types after one is chosen.
  return {
    sales: sales.filter(
      one =>
        matchesFilter(fields.deliveryTypes, one.deliveryType) &&
        matchesFilter(fields.cusTypes, one.customerType),
    ),
    isSeller,
    lists: {
      structureCodeList: companiesOfStores(visibleStores(user)),
      storeTypeList: namesByCode(
        ofCompany.map(({ type }) => type),
        storeTypes,
      ),
      cityList: unique(ofType.map(cityIdOf)).map(cityId => ({
        cityId,
        name: cities.find(({ id }) => id === cityId)?.name,
      })),
      storeList: ofCity.map(storeName),
      employeeList: sellers.map(({ empId, name }) => ({ empId, name })),
      deliveryTypeMapList: namesByCode(
        sales.map(({ deliveryType }) => deliveryType),
        deliveryTexts,
      ),
      cusTypeMapList: namesByCode(
        sales.map(({ customerType }) => customerType),
        buyerTypes,
      ),
    },
  }
}

const storeName = ({ id, name }: Store) => ({ storeId: id, storeName: name })

/**
 * Returns the part of the sales to decoration companies that goes to their workers. Only the assessment of staff shows
 * this figure.
 */
const workersShare = ({ version }: Fields, sales: Sale[], wanted: SalesSelection) =>
  version === 'new'
    ? yuan(
        soldAmount(
          sales.filter(({ customerType }) => customerType === 'XZ' || customerType === 'DZ'),
          wanted,
        ) * 0.05,
      )
    : undefined

/**
 * The personal report shows each line under its own name, so the map is `TL` to `TL`, `MV` to `MV`
 * and so on.
 */
const ownRows = Object.fromEntries(Object.keys(lineFields).map(line => [line, line as SalesLine]))

function figuresByLine(call: Call) {
  const { fields } = call
  const { sales, lists } = applyFilters(call)
  const period = requestedPeriod(fields)
  // `found` is for the counts and shares below. `salesFigures` gets the uncut `sales`, because it
  // passes them to `targetFor` and selects the period itself.
  const found = inPeriod(sales, period)
  // Keeps an order if at least one of its parts is a finished wall. The order may hold other goods
  // too, so the parts are matched again for each line.
  const works = found.filter(({ parts }) => parts.some(({ line }) => line in effects))
  return {
    ...salesFigures(sales, period, ownRows),
    ...Object.fromEntries(
      Object.entries(effects).flatMap(([line, [orders, area]]) => {
        // An order with parts of `MV` and `WV` adds one to `mvOrderNum` and one to `wvOrderNum`,
        // but only one to `allOrderNum`.
        const wanted = { lines: [line as SalesLine] }
        return [
          [orders, works.filter(one => matchingParts(one, wanted).length).length],
          [area, soldQuantity(works, wanted)],
        ]
      }),
    ),
    // Counts an order with several product lines only once, so this isn't the sum of the lines.
    allOrderNum: works.length,
    gqPrimaryTessaryMoney: workersShare(fields, found, { lines: ['TL'] }),
    wvPrimaryTessaryMoney: workersShare(fields, found, { lines: ['WVTL'] }),
    mvPrimaryTessaryMoney: workersShare(fields, found, { lines: ['MV'] }),
    ...lists,
  }
}

function figuresByGrade(call: Call) {
  const { fields } = call
  const { sales } = applyFilters(call)
  const period = requestedPeriod(fields)
  const found = inPeriod(sales, period)
  // In the assessment, the share is 5% of what customers of type `XZ` and `DZ` bought: 1000 of
  // grade 1 gives 50. For other versions both fields are undefined. The rates from `barrelFigures`
  // are 0 if there is no target.
  return {
    ...barrelFigures(sales, period),
    zdPrimaryTessaryMoney: workersShare(fields, found, { grade: '1' }),
    gdPrimaryTessaryMoney: workersShare(fields, found, { grade: '2' }),
  }
}

/** Counts everybody who was a customer by the end of the period. */
function countCustomers(call: Call) {
  const { world, fields } = call
  // Only the choice of sellers matters here. The filters for goods have no effect, and the path
  // doesn't ask for them with `HYS`.
  const { isSeller } = applyFilters(call)
  const { to } = requestedPeriod(fields)
  // Compares the first ten characters of the creation time, the day, with the last day of the
  // period as text. The start of the period plays no part. A customer without a creation time
  // counts in any period, as an empty text sorts before any day.
  const known = allCustomers(world).filter(
    one => isSeller(customerSeller(world, one)?.empId) && (one.createTime ?? '').slice(0, 10) <= to,
  )
  // The counts overlap: one customer can add to a count by member type and to another by customer
  // type, so they don't add up to the number of customers.
  const count = (isCounted: (one: BookedCustomer) => boolean) => known.filter(isCounted).length
  return {
    zgCustomerQty: count(({ memberType }) => memberType === 'ZG'),
    vipCustomerQty: count(({ memberType }) => memberType === 'FZG'),
    cashCompanyQty: count(({ customerType }) => customerType === 'XZ'),
    lsCustomerQty: count(({ customerType }) => customerType === 'RETAIL'),
    monthlyCompanyQty: count(({ customerType }) => customerType === 'DZ'),
  }
}

function ordersOfFigure(call: Call) {
  const { fields } = call
  // Requests for a grade don't send a product line. The default `TL` then gives them the plain
  // field `price` for their amounts.
  const { flag, gradeType, XLProductType = 'TL' } = fields
  const line = XLProductType as SalesLine
  const wanted = flag === 'TS' ? { grade: gradeType } : { lines: [line] }
  // The type cast above checks nothing, so an unknown product line is refused here, where its
  // fields are looked up.
  const [, , amount] = lineFields[line] ?? refuse('产品线错误')
  // Orders without matching goods are dropped before the list is cut into pages, so they take up
  // no places on a page.
  const found = inPeriod(applyFilters(call).sales, requestedPeriod(fields)).filter(
    one => matchingParts(one, wanted).length,
  )
  const { list } = pageOf(found, fields, 'pages')
  // Quantity and amount cover only the matching goods. An order with 300 of `TL` and 500 of `MV`
  // is listed with 300 under `TL`, which is what it adds to that figure.
  return list.map(sale => ({
    ordNo: sale.number,
    date: momentText(sale.time),
    empId: sale.seller.empId,
    qty: soldQuantity([sale], wanted),
    [amount]: soldAmount([sale], wanted),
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
  // The `flag` of a request picks the handler, and an unknown one is refused when the path looks
  // it up.
  const figures: Record<string, (call: Call) => object> = {
    XL: figuresByLine,
    TS: figuresByGrade,
    HYS: countCustomers,
  }

  server.route(
    '/app/statistics/personal/new',
    { fields: sent => [...scope, ...(sent.flag === 'HYS' ? [] : goods), ...periodFields(sent)] },
    call => (figures[call.fields.flag!] ?? (() => refuse('查询类型错误')))(call),
  )

  server.route(
    '/app/statistics/personal/XLDetail',
    {
      // The expected fields depend on `flag`: a request names either a grade or a product line,
      // matching what `ordersOfFigure` selects by.
      fields: sent => [
        ...scope,
        ...goods,
        ...periodFields(sent),
        sent.flag === 'TS' ? 'gradeType' : 'XLProductType',
        'page',
        'size',
      ],
    },
    ordersOfFigure,
  )
}
