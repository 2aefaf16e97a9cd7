import { uniqueByKeys } from '@/core/texts/format'

/** A delivery address as the server keeps it. */
export interface SavedAddress {
  /** "coupon-…" for one that came with the product coupons of an order. */
  id: number | string
  deliveryName: string
  deliveryPhone: string
  /** The owner of the home. */
  ownerName?: string
  ownerPhone?: string
  /** Project managers and workers give it. */
  contractNo?: string
  deliveryProvince: string
  deliveryCity: string
  /** The district. */
  deliveryCounty: string
  deliveryStreet?: string
  /** The residential compound. It has become a part of the detailed address; only older records have it apart. */
  villageName?: string
  detailedAddress?: string
  estateInfo?: string
  isDefault?: boolean
}

/** A delivery address as the ordering screens take it over. */
export interface Address {
  id: number | string
  person: string
  phone: string
  ownerName?: string
  ownerPhone?: string
  /** As it is shown: empty where it only repeats the city. */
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
  province1: shownProvince(saved),
  province: saved.deliveryProvince,
  city: saved.deliveryCity,
  country: saved.deliveryCounty,
  street: saved.deliveryStreet,
  contractNo: saved.contractNo,
  villageName: saved.villageName,
  address: saved.detailedAddress ?? '',
  estateInfo: saved.estateInfo,
})

/** A place as orders name it. */
export interface OrderPlace {
  deliveryProvince?: string
  deliveryCity?: string
  /** The district. */
  deliveryCounty?: string
  deliveryStreet?: string
  /** The residential compound. */
  residenceName?: string
  detailedAddress?: string
}

type KnownPlace = OrderPlace & Pick<Address, 'ownerName' | 'ownerPhone' | 'estateInfo'>

/** The place of an order that exists, for the next one, and who receives there. */
export const addressAt = (place: KnownPlace, person = '', phone = '') =>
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

/** Who receives an order, and where. What the address lacks is missing, or empty. */
export const placeFields = (address?: Address, none?: '') => ({
  receiver: address?.person ?? none,
  receiverPhone: address?.phone ?? none,
  deliveryProvince: address?.province ?? none,
  deliveryCity: address?.city ?? none,
  deliveryCounty: address?.country ?? none,
  deliveryStreet: address?.street ?? none,
  residenceName: address?.villageName ?? none,
  detailedAddress: address?.address ?? none,
})

/** Stands for a street that nobody gave. */
export const noStreet = '城区'

/** The province by which an address is shown: none where it only repeats the city. */
function shownProvince({ deliveryProvince: province, deliveryCity: city }: SavedAddress) {
  const isRepeated = province && city && (city.includes(province) || province.includes(city))
  return isRepeated ? '' : province
}

/** What lies in a compound, after its name: 1305 in "环球中心E2" is no E21305. */
export const inCompound = (compound: string, detail: string) =>
  compound + (/\d$/.test(compound) && /^\d/.test(detail) ? '-' : '') + detail

/** Some records name the compound apart, and once more in the detailed address. */
const withCompound = (compound = '', detail = '') =>
  detail.includes(compound) ? detail : inCompound(compound, detail)

/** An address on one line. */
export const addressLine = ({ province1, city, country, street, villageName, address }: Address) =>
  [province1, city, country, street === noStreet ? '' : street, withCompound(villageName, address)].join('')

/** Older records keep the compound apart, where no order looks for it. */
export const joinCompound = <T extends Pick<SavedAddress, 'villageName' | 'detailedAddress'>>(saved: T) => ({
  ...saved,
  villageName: '',
  detailedAddress: withCompound(saved.villageName, saved.detailedAddress),
})

/** What an address says of its place belongs together: nobody's street with another's district. */
export const placeParts: Exclude<keyof SavedAddress, 'id'>[] = [
  'deliveryProvince',
  'deliveryCity',
  'deliveryCounty',
  'deliveryStreet',
  'villageName',
  'detailedAddress',
  'estateInfo',
]

/** Leaves out the addresses that say the same as an earlier one. */
export const distinctAddresses = (addresses: SavedAddress[]) =>
  uniqueByKeys(addresses, ['deliveryName', 'deliveryPhone', 'ownerName', 'ownerPhone', ...placeParts])
