import { parseList } from '@/core/server/list-in'
import { maskedPhone } from '@/core/texts/masks'
import type { ServedCustomer } from '@/core/user/staff'
import { is } from '@/core/user'

/** A line of the material list as the server sends it. */
export interface ListedLine {
  /** The id of this line, not of the goods. */
  id: number
  goodsId: number
  skuName: string
  sku?: string
  goodsUnit?: string
  goodsSpecification?: string
  coverImageUri?: string
  markPrice?: number
  qty: number
  /** "A" means special supply. */
  priceType?: string
  /** 0: invalid. 1: enabled. 2: delisted, but sold while stocks last. */
  goodsStatus?: number | string
  /** Despite the name, `true` means that the goods are on the market. */
  isDelist?: boolean
  /** The product coupon from which this line was made. Missing for all other lines. */
  couponId?: number
  /** The kind of the product coupon from which this line was made. */
  materialListType?: string
  /** The owner of the product coupon from which this line was made. */
  cusId?: number
}

export interface MaterialList {
  couponListRes?: {
    couponsList?: ListedLine[]
    /** The id of the owner of the product coupons. If `cusType` is "COMPANY", the owner is a decoration company. */
    cusId?: number
    customer?: string
    mobile?: string
    cusType?: string
    /** False if the owner of the coupons belongs to another customer manager. */
    ascriptionSeller?: boolean
  }
  /** A worker's material list that the project manager has approved. */
  auditListRes?: {
    goodsList?: ListedLine[]
    auditNo?: string
    worker?: string
    remark?: string
    receiver?: string
    receiverPhone?: string
    deliveryCity?: string
    deliveryCounty?: string
    deliveryStreet?: string
    residenceName?: string
    detailedAddress?: string
  }
  materialListRes?: ListedLine[]
  /** The id of the address that the server proposes for the order. 0 and -1 mean that there is none. */
  deliveryId?: number
  /** The back office's remark for the order. */
  remark?: string
}

export const cartSections = ['coupon', 'audited', 'goods'] as const

export interface MaterialListLine extends ListedLine {
  section: (typeof cartSections)[number]
  isDelisted: boolean
}

/** Ignores the goods' status and the coupon of a line: they don't matter in the coupon cart. */
const withoutStatusAndCoupon = (line: ListedLine): ListedLine => ({
  ...line,
  goodsStatus: 1,
  couponId: undefined,
  materialListType: undefined,
})

/** Returns all lines of the material list, sorted by section. `buysCoupons` is set for the coupon cart. */
export function materialListLines(list: MaterialList, buysCoupons = false): MaterialListLine[] {
  const listed = {
    coupon: list.couponListRes?.couponsList,
    audited: list.auditListRes?.goodsList,
    goods: list.materialListRes,
  }
  return cartSections.flatMap(section =>
    parseList<ListedLine>(listed[section] ?? []).map(sent => {
      const line = buysCoupons ? withoutStatusAndCoupon(sent) : sent
      const goodsStatus = Number(line.goodsStatus ?? 1)
      const qty = Number(line.qty) || 0
      return {
        ...line,
        qty,
        section,
        goodsStatus,
        isDelisted: goodsStatus === 0 || String(line.isDelist) !== 'true',
      }
    }),
  )
}

/** Product coupons are already paid, so their quantity is fixed. */
export const canChangeQuantity = ({ section, isDelisted }: MaterialListLine) =>
  section !== 'coupon' && !isDelisted

/**
 * Returns the phone number of the customer who owns the coupons. It is masked if the customer belongs to another
 * customer manager.
 */
export const couponOwnerPhone = ({ couponListRes: coupons }: MaterialList) =>
  maskedPhone(coupons?.mobile, is('seller') && coupons?.ascriptionSeller === false)

/** While the list contains a customer's product coupons, staff can't choose another customer. */
export function couponOwner(list: MaterialList) {
  const { couponsList, cusId, cusType, customer: cusName, mobile: cusPhone } = list.couponListRes ?? {}
  if (!couponsList?.length || !cusId) return undefined
  const kind: Partial<ServedCustomer> =
    cusType === 'COMPANY'
      ? { identityType: '2', storeId: cusId, storeName: cusName }
      : { identityType: cusType ? '6' : undefined }
  return { cusId, cusName, cusPhone, mobile1: cusPhone && couponOwnerPhone(list), ...kind }
}
