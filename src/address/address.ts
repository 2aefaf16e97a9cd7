import { uniqueByKeys } from '@/core/texts/format'

/** A delivery address as the server keeps it. */
export interface SavedAddress {
  /** An id such as "coupon-…" belongs to an address from an order's product coupons. */
  id: number | string
  deliveryName: string
  deliveryPhone: string
  /** The owner of the home. */
  ownerName?: string
  ownerPhone?: string
  /** Only project managers and workers enter this number. */
  contractNo?: string
  deliveryProvince: string
  deliveryCity: string
  /** The district. */
  deliveryCounty: string
  deliveryStreet?: string
  /**
   * The residential compound. Only older records have it in this field; in newer ones, `detailedAddress` contains it.
   */
  villageName?: string
  detailedAddress?: string
  estateInfo?: string
  isDefault?: boolean
}

/** A delivery address as the ordering screens use it. */
export interface Address {
  id: number | string
  person: string
  phone: string
  ownerName?: string
  ownerPhone?: string
  /** The province for display. Empty if it only repeats the city. */
  province1: string
  province: string
  city: string
  /** The district. */
  country: string
  street?: string
  contractNo?: string
  villageName?: string
  address: string
  estateInfo?: string
}

export const toAddress = (saved: SavedAddress): Address => ({
  id: saved.id,
  person: saved.deliveryName,
  phone: saved.deliveryPhone,
  ownerName: saved.ownerName,
  ownerPhone: saved.ownerPhone,
  province1: provinceToShow(saved),
  province: saved.deliveryProvince,
  city: saved.deliveryCity,
  country: saved.deliveryCounty,
  street: saved.deliveryStreet,
  contractNo: saved.contractNo,
  villageName: saved.villageName,
  address: saved.detailedAddress ?? '',
  estateInfo: saved.estateInfo,
})

export interface OrderPlace {
  deliveryProvince?: string
  deliveryCity?: string
  deliveryCounty?: string
  deliveryStreet?: string
  /** The residential compound. */
  residenceName?: string
  detailedAddress?: string
}

type KnownPlace = OrderPlace & Pick<Address, 'ownerName' | 'ownerPhone' | 'estateInfo'>

export const addressFromOrder = (place: KnownPlace, person = '', phone = '') =>
  toAddress({
    id: '',
    deliveryName: person,
    deliveryPhone: phone,
    ownerName: place.ownerName,
    ownerPhone: place.ownerPhone,
    deliveryProvince: place.deliveryProvince ?? '',
    deliveryCity: place.deliveryCity ?? '',
    deliveryCounty: place.deliveryCounty ?? '',
    deliveryStreet: place.deliveryStreet,
    villageName: place.residenceName,
    detailedAddress: place.detailedAddress,
    estateInfo: place.estateInfo,
  })

/**
 * Returns the fields of a request that say who receives an order, and where. A field that the address lacks gets the
 * value `missing`.
 */
export const deliveryAddressFields = (address?: Address, missing?: '') => ({
  receiver: address?.person ?? missing,
  receiverPhone: address?.phone ?? missing,
  deliveryProvince: address?.province ?? missing,
  deliveryCity: address?.city ?? missing,
  deliveryCounty: address?.country ?? missing,
  deliveryStreet: address?.street ?? missing,
  residenceName: address?.villageName ?? missing,
  detailedAddress: address?.address ?? missing,
})

export const unknownStreet = '城区'

function provinceToShow({ deliveryProvince: province, deliveryCity: city }: SavedAddress) {
  const isRepeated = province && city && (city.includes(province) || province.includes(city))
  return isRepeated ? '' : province
}

/**
 * Joins a compound's name and a house number. A hyphen keeps digits apart: "环球中心E2" and "1305" must not become
 * "环球中心E21305".
 */
export const joinCompoundAndDetail = (compound: string, detail: string) =>
  compound + (/\d$/.test(compound) && /^\d/.test(detail) ? '-' : '') + detail

/** Puts the compound's name before the detailed address, unless the address already contains the name. */
const addCompoundIfMissing = (compound = '', detail = '') =>
  detail.includes(compound) ? detail : joinCompoundAndDetail(compound, detail)

export const addressLine = ({ province1, city, country, street, villageName, address }: Address) =>
  [
    province1,
    city,
    country,
    street === unknownStreet ? '' : street,
    addCompoundIfMissing(villageName, address),
  ].join('')

/** Older records have the compound's name in a field of its own. */
export const moveCompoundIntoDetail = <T extends Pick<SavedAddress, 'villageName' | 'detailedAddress'>>(
  saved: T,
) => ({
  ...saved,
  villageName: '',
  detailedAddress: addCompoundIfMissing(saved.villageName, saved.detailedAddress),
})

/**
 * The fields that name the place of an address. They are only replaced together: otherwise a street could end up in the
 * wrong district.
 */
export const placeFieldNames: Exclude<keyof SavedAddress, 'id'>[] = [
  'deliveryProvince',
  'deliveryCity',
  'deliveryCounty',
  'deliveryStreet',
  'villageName',
  'detailedAddress',
  'estateInfo',
]

export const distinctAddresses = (addresses: SavedAddress[]) =>
  uniqueByKeys(addresses, ['deliveryName', 'deliveryPhone', 'ownerName', 'ownerPhone', ...placeFieldNames])
