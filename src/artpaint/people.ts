import { addressAt, addressLine, type OrderPlace } from '@/address/address'
import { withoutDoubledCity } from '@/address/municipalities'
import { maskedPhone, maskedName } from '@/core/texts/format'
import {
  isAmong,
  canLeaveToFinance,
  hasShowroom,
  isChengduWestvale,
  isShowroom,
  isShowroomOrder,
} from '@/core/rules'
import { facts, type Fact } from '@/ui/facts'
import { roleIn, type ArtPaintOrder, type OrderOpener } from './order'

// Who has to do with an art-paint order, and where the walls are.

/** A store, and who serves the customer there. */
interface Service {
  store?: string
  name?: string
  phone?: string
}

/** Whose order it is. Details and lists name the stores' people in ways of their own. */
export interface Parties extends Pick<
  ArtPaintOrder,
  | 'storeId'
  | 'structureCode'
  | 'cusType'
  | 'customerName'
  | 'customerPhone'
  | 'designerName'
  | 'designerPhone'
  | 'zsStoreName'
  | 'zsEmpName'
  | 'zsEmpNamePhone'
  | 'ownerName'
  | 'ownerPhone'
  | 'contactPeople'
  | 'contactPhone'
  | 'referrer'
  | 'referrerPhone'
  | 'recommender'
  | 'recommenderPhone'
> {
  /** Where the order was placed. */
  placed: Service
  /** The customer's own store. */
  home: Service
}

/** Whether the showroom serves the customer of another store: everybody but its own staff reads it so. */
export const isServedByShowroom = ({ storeId }: Pick<ArtPaintOrder, 'storeId'>) =>
  isShowroomOrder(storeId) && !isShowroom()

export const partiesOf = (order: ArtPaintOrder): Parties => ({
  ...order,
  placed: isServedByShowroom(order)
    ? { store: order.storeName, name: order.sellerName, phone: order.sellerPhone }
    : { store: order.storeName, name: order.empName, phone: order.empNamePhone },
  home: { store: order.gstoreName, name: order.gempName, phone: order.gempNamePhone },
})

const fact = (label: string, value?: string, phone?: string) => value && { label, value, phone }

/** `masked`: the phones of all but the stores' people are dialled, but not shown whole. */
export function peopleFacts(parties: Parties, { masked = false } = {}): Fact[] {
  const others = facts([
    fact('业主姓名', parties.ownerName, parties.ownerPhone),
    ...customerFacts(parties),
    parties.referrerPhone && fact('引推人', parties.referrer, parties.referrerPhone),
    parties.recommenderPhone && fact('推荐人', parties.recommender, parties.recommenderPhone),
    fact('联系人', parties.contactPeople, parties.contactPhone),
  ])
  const mask = (one: Fact) => ({ ...one, shownPhone: maskedPhone(one.phone) })
  return [...facts(storeFacts(parties)), ...(masked ? others.map(mask) : others)]
}

function storeFacts(parties: Parties) {
  const { placed, home, storeId, structureCode, cusType } = parties
  // Large decoration firms belong to no store.
  const storeOf = (service: Service) => (cusType === 'DZ' ? undefined : service.store)
  if (isServedByShowroom(parties))
    return [
      fact('门店名称', storeOf(home)),
      fact('客户经理', home.name, home.phone),
      fact('服务门店', placed.store),
      fact('服务经理', placed.name, placed.phone),
    ]
  const isWestvale = isChengduWestvale(storeId)
  const managerTitle = isWestvale ? '服务经理' : '归属经理'
  return [
    fact('门店名称', storeOf(placed)),
    fact('客户经理', placed.name, placed.phone),
    !isWestvale && fact(isAmong(structureCode, 'zhengzhou') ? '服务门店' : '归属门店', storeOf(home)),
    fact(hasShowroom(structureCode) ? '服务经理/方案设计师' : managerTitle, home.name, home.phone),
  ]
}

function customerFacts(parties: Parties) {
  const { cusType, customerName, customerPhone, designerName, designerPhone } = parties
  switch (cusType) {
    case 'LS':
      return [fact('会员姓名', customerName, customerPhone), fact('设计师', designerName, designerPhone)]
    case 'HY':
      return [fact('设计师', customerName, customerPhone)]
    case 'XZ':
    case 'DZ':
      return [
        fact('装饰公司', parties.zsStoreName),
        fact('项目经理', parties.zsEmpName, parties.zsEmpNamePhone),
      ]
    default:
      return [cusType && fact('顾客', customerName, customerPhone)]
  }
}

/** Where the walls are. */
export const siteLine = (order: OrderPlace) => withoutDoubledCity(addressLine(addressAt(order)))

/** A former version of the app wrote this word into remarks. */
const leftover = 'undefined'
export const remarkText = ({ remark = '' }: Pick<ArtPaintOrder, 'remark'>) =>
  (remark.startsWith(leftover) ? remark : remark.replace(leftover, '')) || '无'

/** Whoever only pays for finance learns in part who the people are. */
export const isOnlyPayer = ({ configArtInfo }: OrderOpener) =>
  Boolean(configArtInfo?.unpaidinfo && canLeaveToFinance())

/** The order as this user may read it. */
export function readableOrder(order: ArtPaintOrder, opener: OrderOpener): ArtPaintOrder {
  if (!isOnlyPayer(opener) || roleIn(order, opener).isCreator) return order
  return {
    ...order,
    customerName: maskedName(order.customerName),
    customerPhone: maskedPhone(order.customerPhone),
    cashStoreName: maskedName(order.cashStoreName),
    contactPeople: maskedName(order.contactPeople),
    contactPhone: maskedPhone(order.contactPhone),
    ownerName: maskedName(order.ownerName),
    ownerPhone: maskedPhone(order.ownerPhone),
  }
}
