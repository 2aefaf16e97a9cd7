import { listIn } from '@/core/server/list-in'
import { maskedPhone } from '@/core/texts/masks'
import type { ServedCustomer } from '@/core/user/staff'
import { is } from '@/core/user'

// The material list as the server sends it.

export interface ListedLine {
  /** The line's own id. */
  id: number
  goodsId: number
  skuName: string
  sku?: string
  goodsUnit?: string
  goodsSpecification?: string
  coverImageUri?: string
  markPrice?: number
  qty: number
  /** "A": special supply. */
  priceType?: string
  /** 0 invalid, 1 enabled, 2 sold while stocks last. */
  goodsStatus?: number | string
  /** In spite of its name: true while the goods are on the market. */
  isDelist?: boolean
  /** The product coupon that became this line, its kind and its owner. */
  couponId?: number
  materialListType?: string
  cusId?: number
}

export interface MaterialList {
  couponListRes?: {
    couponsList?: ListedLine[]
    /** The owner of the coupons; of a decoration company the id and name. */
    cusId?: number
    customer?: string
    mobile?: string
    cusType?: string
    /** False: the owner belongs to another customer manager. */
    ascriptionSeller?: boolean
  }
  /** A worker's material list that his project manager has approved. */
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
  /** The address proposed for the order; 0 or -1 for none. */
  deliveryId?: number
  /** What the back office noted for the order. */
  remark?: string
}

export const sections = ['coupon', 'audited', 'goods'] as const

export interface CartLine extends ListedLine {
  section: (typeof sections)[number]
  isDelisted: boolean
}

/** To the coupon cart (`buysCoupons`) the state of the goods and the coupons behind them don't matter. */
const withoutOrigin = (line: ListedLine): ListedLine => ({
  ...line,
  goodsStatus: 1,
  couponId: undefined,
  materialListType: undefined,
})

/** All lines, section by section. */
export function linesOf(list: MaterialList, buysCoupons = false): CartLine[] {
  const listed = {
    coupon: list.couponListRes?.couponsList,
    audited: list.auditListRes?.goodsList,
    goods: list.materialListRes,
  }
  return sections.flatMap(section =>
    listIn<ListedLine>(listed[section] ?? []).map(sent => {
      const line = buysCoupons ? withoutOrigin(sent) : sent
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

/** Coupons were paid for by the piece. */
export const canChange = ({ section, isDelisted }: CartLine) => section !== 'coupon' && !isDelisted

/** A customer manager sees no more of a customer who is not his own. */
export const ownerPhone = ({ couponListRes: coupons }: MaterialList) =>
  maskedPhone(coupons?.mobile, is('seller') && coupons?.ascriptionSeller === false)

/** Whose product coupons are in the list: staff can choose no other customer meanwhile. */
export function couponOwner(list: MaterialList) {
  const { couponsList, cusId, cusType, customer: cusName, mobile: cusPhone } = list.couponListRes ?? {}
  if (!couponsList?.length || !cusId) return undefined
  const kind: Partial<ServedCustomer> =
    cusType === 'COMPANY'
      ? { identityType: '2', storeId: cusId, storeName: cusName }
      : { identityType: cusType ? '6' : undefined }
  return { cusId, cusName, cusPhone, mobile1: cusPhone && ownerPhone(list), ...kind }
}
