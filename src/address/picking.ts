import { isShown } from '@/core/app/hidden'
import { sellsToLargeFirms } from '@/core/rules'
import { noStreet, type Address, type SavedAddress } from './address'
import type { OwnerExtras } from './address-book'

/** What a screen needs of an address: `await view.ask({ view: 'page/personal/address', extrasobj })`. */
export interface AddressQuestion extends OwnerExtras {
  /** For whom the goods are, by name. The user's other customers have addresses in the list, too. */
  buyer?: string
  /** The one that the screen has. Whoever corrects it and turns back need not choose it again. */
  chosen?: Address['id']
  /** Workers come there: the owner of the home must be named. */
  forArtPaint?: boolean
  /** People of the partner firm Corvale choose among the firm's building projects. */
  isCorvaleStore?: boolean
  /** Addresses that came with the product coupons of the order. */
  deliveryAddressResponse?: SavedAddress[]
}

/** Workers who come to the home call its owner. */
export const needsOwner = (forArtPaint = false) => forArtPaint && !sellsToLargeFirms()

/** Whether an address counts only once its street is found. */
export const needsStreet = ({ deliveryStreet }: Pick<SavedAddress, 'deliveryStreet'>, forArtPaint = false) =>
  isShown.artPaintStreets && forArtPaint && (deliveryStreet || noStreet).includes(noStreet)

/** What keeps a saved address from the screen that asked. */
export function findPickProblem(
  { detailedAddress, estateInfo, ownerName, ownerPhone }: SavedAddress,
  forArtPaint?: boolean,
) {
  if ((detailedAddress ?? '').length > 40) return '详细地址超过了40个字，请重新编辑 !'
  if ((estateInfo ?? '').length > 40) return '楼盘信息超过了40个字，请重新编辑 !'
  return needsOwner(forArtPaint) && !(ownerName && ownerPhone) ? '请先填写业主信息 !' : ''
}
