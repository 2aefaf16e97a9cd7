import { isShown } from '@/core/app/hidden'
import { sellsOnlyToLargeFirms } from '@/core/rules'
import { unknownStreet, type Address, type SavedAddress } from './address'
import type { AddressOwnerExtras } from './address-book'

/**
 * What a screen sends to the address book when it asks for an address: `await view.ask({ view: 'page/personal/address',
 * extrasobj })`.
 */
export interface AddressBookExtras extends AddressOwnerExtras {
  /**
   * The name of the customer who gets the goods. It is shown because the list also has addresses of other customers.
   */
  buyer?: string
  /**
   * The id of the address that the asking screen already has. If the user corrects this address and goes back, the
   * screen gets the corrected one.
   */
  chosen?: Address['id']
  /** The address is for art paint: workers come there, so it must name the owner of the home. */
  forArtPaint?: boolean
  /** Offers the building projects of the partner firm Corvale, even to users who don't belong to this firm. */
  isCorvaleStore?: boolean
  /** Addresses from the product coupons of the order. */
  deliveryAddressResponse?: SavedAddress[]
}

/** Workers for art paint call the owner of the home. */
export const needsHomeOwner = (forArtPaint = false) => forArtPaint && !sellsOnlyToLargeFirms()

export const needsStreet = ({ deliveryStreet }: Pick<SavedAddress, 'deliveryStreet'>, forArtPaint = false) =>
  isShown.artPaintStreets && forArtPaint && (deliveryStreet || unknownStreet).includes(unknownStreet)

export function addressChoiceProblem(
  { detailedAddress, estateInfo, ownerName, ownerPhone }: SavedAddress,
  forArtPaint?: boolean,
) {
  if ((detailedAddress ?? '').length > 40) return '详细地址超过了40个字，请重新编辑 !'
  if ((estateInfo ?? '').length > 40) return '楼盘信息超过了40个字，请重新编辑 !'
  return needsHomeOwner(forArtPaint) && !(ownerName && ownerPhone) ? '请先填写业主信息 !' : ''
}
