import { addressFromOrder, addressLine, type OrderPlace } from '@/address/address'
import { withoutDoubledCity } from '@/address/municipalities'
import { maskedPhone, maskedName } from '@/core/texts/format'
import {
  isCodeOfCompany,
  canLeaveArtPaymentsToFinance,
  isServedByShowroom,
  isChengduWestvale,
  isShowroomUser,
  isShowroomOrder,
} from '@/core/rules'
import { facts, type Fact } from '@/ui/facts'
import { userRoleIn, type ArtPaintOrder, type OrderOpener } from './order'

// The people and stores of an art-paint order, and the place of the walls.

/** A store, and the seller who serves the customer there. */
interface StoreContact {
  store?: string
  name?: string
  phone?: string
}

/**
 * The people and stores of an order. Orders, payments and lists name the stores' staff in different fields: `placed`
 * and `home` replace these fields.
 */
export interface OrderParties extends Pick<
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
  /** The store in which the order was placed. */
  placed: StoreContact
  /** The customer's own store. */
  home: StoreContact
}

/** Whether the showroom served a customer of another store. Always false for the showroom's own staff. */
export const isShowroomOrderOfOthers = ({ storeId }: Pick<ArtPaintOrder, 'storeId'>) =>
  isShowroomOrder(storeId) && !isShowroomUser()

export const orderParties = (order: ArtPaintOrder): OrderParties => ({
  ...order,
  placed: isShowroomOrderOfOthers(order)
    ? { store: order.storeName, name: order.sellerName, phone: order.sellerPhone }
    : { store: order.storeName, name: order.empName, phone: order.empNamePhone },
  home: { store: order.gstoreName, name: order.gempName, phone: order.gempNamePhone },
})

const fact = (label: string, value?: string, phone?: string) => value && { label, value, phone }

/** With `masked`, the phone numbers of all but the stores' staff are shown in part. They can still be dialled. */
export function peopleFacts(parties: OrderParties, { masked = false } = {}): Fact[] {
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

function storeFacts(parties: OrderParties) {
  const { placed, home, storeId, structureCode, cusType } = parties
  // Large decoration firms belong to no store.
  const storeOf = (service: StoreContact) => (cusType === 'DZ' ? undefined : service.store)
  if (isShowroomOrderOfOthers(parties))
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
    !isWestvale && fact(isCodeOfCompany(structureCode, 'zhengzhou') ? '服务门店' : '归属门店', storeOf(home)),
    fact(isServedByShowroom(structureCode) ? '服务经理/方案设计师' : managerTitle, home.name, home.phone),
  ]
}

function customerFacts(parties: OrderParties) {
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

export const siteAddressLine = (order: OrderPlace) => withoutDoubledCity(addressLine(addressFromOrder(order)))

/** Remarks of old orders contain this word by mistake. */
const leftover = 'undefined'
export const remarkText = ({ remark = '' }: Pick<ArtPaintOrder, 'remark'>) =>
  (remark.startsWith(leftover) ? remark : remark.replace(leftover, '')) || '无'

/**
 * Whether the user may settle payments that were left to finance. Such users see names and phone numbers only in part.
 */
export const maySettleFinancePayments = ({ configArtInfo }: OrderOpener) =>
  Boolean(configArtInfo?.unpaidinfo && canLeaveArtPaymentsToFinance())

/** Hides the names and phone numbers that this user may not read. */
export function maskOrder(order: ArtPaintOrder, opener: OrderOpener): ArtPaintOrder {
  if (!maySettleFinancePayments(opener) || userRoleIn(order, opener).isCreator) return order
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
