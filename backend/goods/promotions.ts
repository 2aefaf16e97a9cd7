/*
 * Decides what an order earns through promotions and what a customer's deposits can pay.
 * `promotions` holds the rules and `promotionResult` applies one of them to the lines of an order;
 * the gift list, the total discount and the search for an earned promotion all depend on it.
 * Deposits take a separate path: `promotionDeposits` reads the balances, `depositFields` shows how
 * they would cover an amount, and `prepareDepositPayments` checks the amount before it hands back
 * the function that takes the money.
 */
import type {
  DepositPromotion,
  Discount,
  GiftPromotion,
  GiftOffer,
  OfferedGift,
} from '../../src/checkout/gifts'
import type { CheckoutLine, CheckoutOrder } from '../../src/checkout/order-draft'
import type { PromotionRow as GoodsPromotion } from '../../src/goods/promotions'
import { balanceOf, payFromAccount, balanceChanges } from '../wallet/balances'
import {
  catalogue,
  findGoods,
  goodsFields,
  storePrice,
  sum,
  types,
  yuan,
  type Goods,
} from '../company/catalogue'
import { storeIdOf } from '../cart/material-list'
import { records, refuse, type Area, type World } from '../world'
import { listedGoods } from './goods'

/**
 * The terms of a promotion. Buyers get the gifts each time they have bought the quantity `fullNumber`. A `discount` of
 * 9.5 leaves 95 % of the price.
 */
type PromotionTerms = Omit<GoodsPromotion, 'desc' | 'giftImageUri' | 'giftTitle' | 'giftSku'>

interface Promotion {
  promotionId: number
  /**
   * Decides both which order lines count towards the promotion and with which goods it is shown.
   */
  covers: (goods: Goods) => boolean
  /** The names of the goods from which buyers can choose a gift. */
  gifts?: string[]
  act: PromotionTerms
}

export const promotions = records((world): Promotion[] => {
  const year = world.now().getFullYear()
  // The year comes from the world's clock, so the example promotions cover the whole of its
  // current year.
  const time = { beginTime: `${year}-01-01 00:00:00`, endTime: `${year}-12-31 23:59:59` }
  // Builds a `covers` function. Goods know only their type, so the category is looked up in
  // `types`.
  const isIn =
    (...categories: string[]) =>
    ({ type }: Goods) =>
      categories.includes(types[type].category)
  return [
    {
      promotionId: 1,
      covers: ({ type }) => type === '净味漆',
      gifts: ['Telmar 滚筒刷9寸', 'Telmar 羊毛刷4寸', 'Ostrel 美纹纸'],
      act: {
        actCode: 'CX1',
        title: '净味漆买三送一',
        promotionType: '送商品',
        conditionType: '数量',
        fullNumber: 3,
        giftChooseNumber: 1,
        ...time,
      },
    },
    {
      promotionId: 2,
      covers: isIn('找平基材'),
      act: {
        actCode: 'CX2',
        title: '找平基材满千减五十',
        promotionType: '立减金额',
        conditionType: '金额',
        fullAmount: 1000,
        subAmount: 50,
        ...time,
      },
    },
    {
      promotionId: 3,
      covers: isIn('给水', '排水', '电线', '线管及辅料'),
      act: {
        actCode: 'CX3',
        title: '水电材料九五折',
        promotionType: '打折',
        conditionType: '金额',
        fullAmount: 500,
        discount: 9.5,
        ...time,
      },
    },
  ]
})

type Id = number | string

/** Returns what is left of a customer's deposits for promotions: of all, or only of the one with `promotionId`. */
export function promotionDeposits(world: World, customerId?: Id, promotionId?: Id) {
  const year = world.now().getFullYear()
  const customer = Number(customerId)
  // The ids come from the changes to the customer's own money, several of which can belong to one
  // promotion; the `Set` below keeps each id once. A deposit that is used up stays in the result,
  // with a balance of 0.
  const ids = balanceChanges(world, `deposit ${customer}`).map(one => one.promotionId!)
  return [...new Set(ids)]
    .filter(id => !promotionId || id === Number(promotionId))
    .toSorted((one, other) => one - other)
    .map(
      id =>
        ({
          promotionId: id,
          startTime: new Date(year, 0, 1).getTime(),
          endTime: new Date(year + 1, 11, 31).getTime(),
          unCashBalance: balanceOf(world, `deposit ${customer}`, id),
          donationBalance: balanceOf(world, `gift ${customer}`, id),
        }) satisfies DepositPromotion,
    )
}

/**
 * Returns the totals of the customer's deposits for promotions, and how much of this amount they pay. The customer's
 * own money is used before the money that the company has added.
 */
export function depositFields(world: World, amount: number, customerId?: Id, promotionId?: Id) {
  const deposits = promotionDeposits(world, customerId, promotionId)
  const own = sum(deposits.map(({ unCashBalance }) => unCashBalance))
  const given = sum(deposits.map(({ donationBalance }) => donationBalance))
  // With 300 of own money and 100 added, an amount of 350 takes 300 and 50. For an amount of 200
  // the rest would be -100, which `Math.max` turns into 0.
  return {
    cusUnCashPreDeposit: Math.min(own, amount),
    cusDonationPreDeposit: Math.min(given, Math.max(0, yuan(amount - own))),
    totalCusUnCashPreDeposit: own,
    totalCusDonationBalance: given,
  } satisfies CheckoutOrder
}

/**
 * Refuses an amount that is larger than the customer's deposits. Returns the function that takes the money for an
 * order.
 */
export function prepareDepositPayments(world: World, amount: number, customerId?: Id, promotionId?: Id) {
  const deposits = promotionDeposits(world, customerId, promotionId)
  // The order matters, because the loop below uses up the payments from first to last: the
  // customer's own money from all deposits comes before any added money.
  const payments = (['deposit', 'gift'] as const).flatMap(part =>
    deposits.map(one => ({
      account: `${part} ${Number(customerId)}` as const,
      payType: part === 'deposit' ? 'CUS_UN_CASH_PREPAY' : 'CUS_DONATION_PREPAY',
      promotionId: one.promotionId,
      amount: part === 'deposit' ? one.unCashBalance : one.donationBalance,
    })),
  )
  // Lowers each payment from the full balance to the part that is needed. For 120 with balances of
  // 100 and 50, the payments become 100 and 20. What is left after the last one isn't covered.
  let left = amount
  for (const payment of payments) {
    payment.amount = Math.min(left, payment.amount)
    left = yuan(left - payment.amount)
  }
  if (left > 0) refuse('预存款促销余额不足！')
  // The amounts are fixed by now, but no money moves until the caller has an order number and
  // calls this function. Payments of 0 are skipped, so they make no entry in an account.
  return (orderNumber: string) =>
    payments
      .filter(({ amount }) => amount)
      .map(({ account, promotionId, ...paid }) =>
        payFromAccount(world, account, paid, { orderNumber, promotionId }),
      )
}

/**
 * Gifts are matched by their exact names and come in the catalogue's order. A name that the
 * catalogue lacks is left out without an error.
 */
const offeredGifts = (world: World, { gifts = [] }: Promotion) =>
  catalogue(world)
    .filter(({ name }) => gifts.includes(name))
    .map((gift): OfferedGift => ({ id: gift.id, ...goodsFields(gift) }))

/** A promotion with gifts is listed once for each gift. */
export const goodsPromotions = (world: World, goods: Goods) =>
  promotions(world)
    .filter(({ covers }) => covers(goods))
    .flatMap(promotion => {
      const gifts = offeredGifts(world, promotion).map((gift): GoodsPromotion => ({
        ...promotion.act,
        giftTitle: gift.skuName,
        giftSku: gift.sku,
        giftImageUri: gift.coverImageUri,
      }))
      // A promotion without gifts still needs one row, with the bare terms, or it wouldn't be
      // shown at all.
      return gifts.length ? gifts : [promotion.act]
    })

interface OrderLine {
  id: number | string
  /**
   * Can be a string, as the lines may come from a request's JSON; without `Number`, adding it to a
   * sum would join texts.
   */
  qty: number | string
  goodsLineType: string
}

/** Returns what an order earns through a promotion: how many gifts, and which amount off. */
function promotionResult(world: World, lines: OrderLine[], promotion: Promotion, storeId?: number) {
  let [quantity, amount] = [0, 0]
  for (const { id, qty, goodsLineType } of lines) {
    const goods = findGoods(world, id)
    // Goods from product coupons don't count for promotions: they were paid earlier.
    if (goodsLineType !== 'GOODS' || !promotion.covers(goods)) continue
    quantity += Number(qty)
    amount += Number(qty) * storePrice(goods, storeId)
  }
  const { fullNumber, fullAmount = 0, giftChooseNumber = 0, subAmount, discount = 10 } = promotion.act
  // A quantity promotion repeats: 7 pieces with a `fullNumber` of 3 count twice. An amount
  // promotion counts once or not at all, so 2500 with a `fullAmount` of 1000 takes 50 off, not
  // 100. Terms with neither number would count even for an empty order, as 0 >= 0.
  const times = fullNumber ? Math.floor(quantity / fullNumber) : Number(amount >= fullAmount)
  // A `subAmount` takes precedence over `discount`. A `discount` of 9.5 on 600 takes off 600 ×
  // 0.05 = 30. The defaults keep the kinds apart: a `discount` of 10 takes nothing off, and a
  // `giftChooseNumber` of 0 gives no gifts.
  return {
    maxQty: times * giftChooseNumber,
    discountPrice: times * (subAmount ?? yuan(amount * (1 - discount / 10))),
  }
}

const orderLines = (ordered: CheckoutLine[]) =>
  ordered.map(({ id, goodsQty: qty, goodsLineType }) => ({ id, qty, goodsLineType }))

/**
 * Adds up the discounts of all promotions. Levelling goods for 1200 and pipes for 600 earn 50 + 30
 * = 80.
 */
export function promotionsDiscount(world: World, ordered: CheckoutLine[], storeId?: number) {
  const lines = orderLines(ordered)
  return yuan(
    promotions(world).reduce(
      (sum, one) => sum + promotionResult(world, lines, one, storeId).discountPrice,
      0,
    ),
  )
}

/**
 * Returns the first promotion, in the order of the list, that covers these goods and that the
 * whole order has earned. Other goods in the order can help to reach the quantity or the amount.
 */
export const findEarnedPromotion = (world: World, ordered: CheckoutLine[], goodsId: number | string) =>
  promotions(world).find(one => {
    const { maxQty, discountPrice } = promotionResult(world, orderLines(ordered), one)
    return one.covers(findGoods(world, goodsId)) && (maxQty > 0 || discountPrice > 0)
  })

export const main: Area = server => {
  server.route('/app/act/list', { fields: ['userId', 'identityType'] }, call =>
    promotions(call.world).map(({ promotionId, act, covers }) => ({
      promotionId,
      ...act,
      goodsList: listedGoods(call, catalogue(call.world).filter(covers)).map(({ id, ...line }) => ({
        goodsId: id,
        ...line,
      })),
    })),
  )

  const asked = ['userId', 'identityType', 'goodsArray', 'type?', 'cusId?', 'empId?', 'orderType?']
  server.route('/app/gift/list', { fields: asked }, ({ world, fields }): GiftOffer => {
    const lines = JSON.parse(fields.goodsArray!) as OrderLine[]
    const results = promotions(world).map(promotion => ({
      promotion,
      promotionTitle: promotion.act.title,
      ...promotionResult(world, lines, promotion, storeIdOf(world, fields)),
    }))
    // A deposit without money left can't be chosen.
    const deposits = promotionDeposits(world, fields.cusId || fields.userId).filter(
      ({ unCashBalance, donationBalance }) => unCashBalance > 0 || donationBalance > 0,
    )
    // The results are split by what they earn: gifts go to the first list, money off to the
    // second. A promotion that has earned neither appears in none.
    return {
      promotionsGiftList: results
        .filter(({ maxQty }) => maxQty > 0)
        .map(({ promotion, promotionTitle, maxQty }): GiftPromotion<OfferedGift> => ({
          promotionId: promotion.promotionId,
          promotionTitle,
          promotionType: promotion.act.promotionType,
          maxQty,
          overlyingActId: '',
          addAmount: 0,
          giftList: offeredGifts(world, promotion),
        })),
      discountListResponseList: results
        .filter(({ discountPrice }) => discountPrice > 0)
        .map(({ promotionTitle, discountPrice }): Discount => ({ promotionTitle, discountPrice })),
      cusPreDepositPromotionList: deposits,
      useUnCashBalance: deposits.length > 0,
      sysDeliveryType: 'HOUSE_DELIVERY',
    }
  })
}
