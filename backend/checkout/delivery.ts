/*
 * Answers the checkout's questions about delivery: which warehouses and stores can supply the
 * goods, whether they have enough, on which days goods can arrive, and what freight or pickup
 * discount applies. Most routes combine the request's fields with the caller's user record, whose
 * city and store fill in what the request leaves out. Stock isn't counted anywhere: a shortage is
 * a fixed limit on the quantity of one category. A check that passes answers with nothing, or with
 * the address of the caller's store if the goods go there. The routes change no data themselves,
 * and the pickup discount is also used when an order is created.
 */
import type { StoresReply } from '../../src/checkout/delivery/places'
import type { ReceivingStore } from '../../src/checkout/delivery/stock'
import type { DeliveryDay, SupplyingStore, Warehouse } from '../../src/checkout/order-draft'
import { findGoods, types, type categories } from '../company/catalogue'
import { cities, findBranchCompany, findStore, stores } from '../company/company'
import { checkShipmentsLeft } from '../contracts/detail'
import { isStoreStaff } from '../cart/material-list'
import { callerOf } from '../company/people'
import { refuse, type Area, type Call, type Fields, type World } from '../world'
import { depots } from './depots'
import { freightLines } from './freight'

// The ways of delivery: from which warehouse or store, when, and at what price.

const cityOf = (call: Call) => cities.find(({ id }) => id === callerOf(call).user.cityId)?.name ?? ''

/**
 * Returns the stores where the goods can be collected: for staff their own store, for others up to three in their city.
 */
function pickupStores(call: Call): SupplyingStore[] {
  // Staff whose store can't be found get the same list as other users. That list has the stores of
  // type ZY whose branch company is in the user's city, so it depends on the company's city and
  // not on the store's address.
  const { cityId, storeId } = callerOf(call).user
  const own = findStore(storeId ?? 0)
  const shops = stores.filter(
    ({ type, company }) => type === 'ZY' && findBranchCompany(company).cityId === cityId,
  )
  return (own && isStoreStaff(call.session) ? [own] : shops.slice(0, 3)).map(
    ({ id, name, address }): SupplyingStore => ({
      storeId: id,
      storeName: name,
      detailedAddress: address,
    }),
  )
}

/** This store has only little electric wire. */
const storeShortOfWire = 510

/**
 * Refuses the request at the first line of the given category whose quantity is above the limit.
 * The limit itself still passes: with the default of 5, a line of 5 is accepted and a line of 6
 * refused. Each line is compared by itself, and goods of other categories are ignored.
 */
function refuseShortage(
  world: World,
  goodsList: string,
  category: keyof typeof categories,
  text: string,
  inStock = 5,
) {
  const lines = JSON.parse(goodsList) as { id: string; qty: string | number }[]
  for (const { id, qty } of lines) {
    const { name, type } = findGoods(world, id)
    if (types[type].category === category && Number(qty) > inStock) refuse(`${text}：${name}`)
  }
}

/**
 * An unknown number is refused. A warehouse without shortOf accepts everything, and its goodsList
 * isn't even parsed. Warehouse 102 is short of 找平基材, so 6 units of such goods are refused there,
 * while warehouse 101 accepts them.
 */
function checkWarehouse(world: World, { wareHouseNo, goodsList = '' }: Fields) {
  const { shortOf } = depots.find(one => one.wareHouseNo === Number(wareHouseNo)) ?? refuse('仓库不存在')
  if (shortOf) refuseShortage(world, goodsList, shortOf, '该仓库库存不足')
}

/** Returns the caller's store as the address, for goods that are brought to a store. */
function receivingStore(call: Call): ReceivingStore {
  const { user } = callerOf(call)
  const { name, address } = findStore(user.storeId ?? 0) ?? refuse('门店不存在')
  // Splits the address after the first 市 and then after the first 区: 甲市乙区丙路 gives 甲市, 乙区 and 丙路.
  // If the pattern doesn't match, city, county and province are empty and detailedAddress is
  // undefined. The province is found by the city's name, so that name must be written as in
  // cities.
  const [, deliveryCity = '', deliveryCounty = '', detailedAddress] =
    /^(.*?市)(.*?区)(.*)$/.exec(address) ?? []
  return {
    receiver: name,
    receiverPhone: user.mobile ?? '',
    deliveryProvince: cities.find(city => city.name === deliveryCity)?.province ?? '',
    deliveryCity,
    deliveryCounty,
    deliveryStreet: '',
    detailedAddress,
  }
}

/** Returns the discount for levelling goods that the customer collects at a warehouse: 1 yuan for each unit. */
export const warehousePickupDiscount = (
  world: World,
  deliveryType: string | undefined,
  goods: { id: number | string; goodsQty: number | string }[],
) =>
  deliveryType === 'STOREHOUSE_SELF'
    ? goods
        .filter(({ id }) => types[findGoods(world, id).type].category === '找平基材')
        .reduce((sum, { goodsQty }) => sum + Number(goodsQty), 0)
    : 0

/**
 * The position matches Date.getDay, where Sunday is 0.
 */
const weekdays = '日一二三四五六'

/** Returns the next five days with their delivery times. After 18:00, the next day has none. */
function deliveryDays(world: World) {
  const now = world.now()
  return [1, 2, 3, 4, 5].map((ahead): DeliveryDay => {
    // Date carries days past the end of a month into the next one: three days after 30 January is
    // day 33, which becomes 2 February. Adding to the day of the month is therefore enough.
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() + ahead)
    const [month, day] = [date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0'))
    // At 18:00 exactly it already counts as late. The next day stays in the list with no times, so
    // the list has five days at every hour.
    const isLate = ahead === 1 && now.getHours() >= 18
    return {
      day: `${month}月${day}日(周${weekdays[date.getDay()]})`,
      deliveryTime: isLate ? [] : ['08:00-13:00', '13:00-18:00'],
    }
  })
}

export const main: Area = server => {
  const me = ['userId', 'identityType']
  const places = [...me, 'deliveryType', 'goodsIds', 'promotionIds?', 'contractId']

  server.route(
    '/app/settlement/warehouse/list',
    { fields: [...places, 'province?', 'city?', 'area?'] },
    call => {
      // Without a city in the request, the caller's city is used; if that is unknown too, the
      // empty text matches every address and all warehouses pass this filter.
      const { deliveryType, city, area = '', contractId } = call.fields
      checkShipmentsLeft(call.world, contractId, deliveryType)
      const isCollected = deliveryType === 'STOREHOUSE_SELF'
      // These two types and collection by the customer can use every warehouse in the city, and
      // other types need a central one. In 成都市, HOUSE_DELIVERY offers 101 and 102, but
      // STOREHOUSE_LOGISTICS only 101. The area merely preselects: with 成华区, 102 is marked, and
      // without an area none is.
      const isForAddress = deliveryType === 'HOUSE_DELIVERY' || deliveryType === 'DELIVERY_STORE'
      return depots
        .filter(({ warehouseAddress }) => warehouseAddress.includes(city || cityOf(call)))
        .filter(({ isCentral }) => isCentral || isCollected || isForAddress)
        .map(({ wareHouseNo, wareHouseName, warehouseAddress, counties }): Warehouse => ({
          wareHouseNo,
          wareHouseName,
          warehouseAddress,
          isSelect: counties.includes(area),
        }))
    },
  )

  server.route('/app/settlement/get/selfTakeStore/available', { fields: places }, (call): StoresReply => {
    checkShipmentsLeft(call.world, call.fields.contractId, call.fields.deliveryType)
    return { storeList: pickupStores(call), isSelfTakePermitted: true }
  })

  server.route(
    '/app/settlement/warehouseInventory/verification/new',
    { fields: [...me, 'goodsList', 'wareHouseNo', 'deliveryType', 'isEngineeringOrder', 'contractId'] },
    call => {
      // The stock check comes first, so a shortage is reported instead of an address. Only
      // delivery to a store gets an address in reply.
      checkWarehouse(call.world, call.fields)
      return call.fields.deliveryType === 'DELIVERY_STORE' ? receivingStore(call) : undefined
    },
  )

  // Checks the stock of one warehouse, for older screens.
  server.route(
    '/app/settlement/warehouseInventory/verification',
    { fields: [...me, 'goodsList', 'wareHouseNo', 'contractId'] },
    ({ world, fields }) => checkWarehouse(world, fields),
  )
  // Checks the stock of all warehouses in the city, for older screens.
  server.route(
    '/app/settlement/cityInventory/verification',
    {
      fields: [...me, 'goodsList', 'isEngineeringOrder', 'contractId', 'deliveryType', 'promotionIds?'],
    },
    call => {
      const { goodsList = '', deliveryType } = call.fields
      // For the whole city the limit is 500 units a line instead of 5, and it applies to 找平基材
      // alone.
      refuseShortage(call.world, goodsList, '找平基材', '本市仓库库存不足', 500)
      return deliveryType === 'DELIVERY_STORE' ? receivingStore(call) : undefined
    },
  )

  server.route(
    '/app/settlement/selfTakeStore/choose',
    { fields: [...me, 'goodsList', 'storeId', 'contractId'] },
    ({ world, fields: { storeId, goodsList = '' } }) => {
      // Other stores accept any quantity. At this one, a line of more than 5 units of 电线 is
      // refused.
      if (Number(storeId) === storeShortOfWire) refuseShortage(world, goodsList, '电线', '该门店商品不足')
    },
  )

  server.route(
    '/app/order/deliveryFee',
    {
      fields: [
        ...me,
        'cityId',
        'cityName',
        'countyName',
        'goodsList',
        'totalOrderAmount',
        'type',
        'cusId?',
        'wareHouseNo?',
        'contractId',
        'priRepmentOrdNo?',
      ],
    },
    call => {
      const { type, cityName, countyName = '', totalOrderAmount, contractId, priRepmentOrdNo } = call.fields
      // Type 0 stands for delivery to a store; for other types freightLines gets no delivery type.
      // The order and contract numbers serve only as yes or no: an absent or empty one counts as
      // no.
      return freightLines({
        deliveryType: type === '0' ? 'DELIVERY_STORE' : undefined,
        // If the request names no city, the goods are delivered in the caller's city.
        city: cityName || cityOf(call),
        county: countyName,
        amount: Number(totalOrderAmount),
        isReplenishment: Boolean(priRepmentOrdNo),
        isOfContract: Boolean(contractId),
      })
    },
  )

  // Uses the same function as the creation of the order, so the rule for this discount is the same
  // in both places. The lines must carry goodsQty here, not the qty that the stock checks read.
  server.route(
    '/app/order/calculationGdsPreferentialConfiguration',
    { fields: [...me, 'goodsList', 'deliveryType', 'wareHouseNo'] },
    ({ world, fields: { deliveryType, goodsList = '' } }) =>
      warehousePickupDiscount(world, deliveryType, JSON.parse(goodsList)),
  )

  // The days follow from the clock of the world alone; the city and the user type don't change
  // them.
  server.route('/app/city/get/order/deliveryTime', { fields: ['cityId', 'userType'] }, ({ world }) =>
    deliveryDays(world),
  )
}
