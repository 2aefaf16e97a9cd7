import type { Region } from '@/core/texts/cities'
import { tidyAddress } from '@/core/texts/format'
import { isSameId } from '@/core/server/answers'
import { answerUnlessRefused } from '@/core/server/refusals'
import { post, readWithFreshToken, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import { moveCompoundIntoDetail, type SavedAddress } from './address'

/** The person whose addresses are shown and changed: the user, or a customer whom staff serve. */
export interface AddressOwner {
  userId: number | string
  identityType: number | string
}

/**
 * The extras that name the customer whose addresses are shown. Screens that change a saved address send `userId`, the
 * others `ConeId`. Without them, the user's own addresses are shown.
 */
export interface AddressOwnerExtras {
  userId?: number | string
  ConeId?: number | string
  CidentityT?: number | string
}

export function addressOwner({ userId, ConeId, CidentityT }: AddressOwnerExtras): AddressOwner {
  const own = me()
  return { userId: userId || ConeId || own.userId, identityType: CidentityT ?? own.identityType }
}

const searchAddresses = async (owner: AddressOwner, fields: object) =>
  (await post<SavedAddress[] | undefined>('/app/user/setting/search/deliveryAddress', {
    ...owner,
    ...fields,
  })) ?? []

/** Returns one page of the saved addresses. With keywords, returns all addresses that contain them. */
export async function findAddresses(
  owner: AddressOwner,
  page: number,
  keywords: string,
): Promise<ListPage<SavedAddress>> {
  const paging = { page, size: 10 }
  if (!keywords) return post('/app/user/setting/deliveryAddress/list', { ...owner, ...paging })
  const list = await searchAddresses(owner, { ...paging, keywords })
  return { list, total: list.length }
}

/** Finds saved addresses that contain the typed text. If a region is chosen, only its addresses count. */
export async function findSavedAddressesContaining(
  owner: AddressOwner,
  { province, city, county }: Region,
  text: string,
) {
  const typed = tidyAddress(text)
  if (!typed) return []
  const isInRegion = (saved: SavedAddress) =>
    !county ||
    (saved.deliveryProvince === province && saved.deliveryCity === city && saved.deliveryCounty === county)
  return (await searchAddresses(owner, { keywords: typed }))
    .map(moveCompoundIntoDetail)
    .filter(saved => isInRegion(saved) && saved.detailedAddress.includes(typed))
    .filter(saved => saved.detailedAddress !== typed)
}

export const loadAddress = (owner: AddressOwner, deliveryId: SavedAddress['id']) =>
  post<SavedAddress | undefined>('/app/user/get/deliveryAddress', { ...owner, deliveryId })

async function isDefaultInList(owner: AddressOwner, { id, detailedAddress = '' }: SavedAddress) {
  const { list = [] } = await findAddresses(owner, 1, detailedAddress)
  return list.find(one => isSameId(one.id, id))?.isDefault
}

/**
 * Loads the newest version of a saved address before a change is sent. Returns `saved` if the server doesn't find the
 * address.
 */
export async function loadCurrentAddress(owner: AddressOwner, saved: SavedAddress) {
  const found = await answerUnlessRefused(readWithFreshToken(() => loadAddress(owner, saved.id)))
  if (!found) return saved
  // If another person has emptied a field, `found` contains this field as `undefined`, which replaces the old value.
  const now = { ...saved, ...found }
  // If the server leaves out `isDefault` here, the list of addresses may contain it.
  const isDefault =
    found.isDefault ?? (await answerUnlessRefused(readWithFreshToken(() => isDefaultInList(owner, now))))
  return { ...now, isDefault: isDefault ?? saved.isDefault }
}

export const deleteAddress = (owner: AddressOwner, id: SavedAddress['id']) =>
  post('/app/user/setting/deliveryAddress/delete', { ...owner, deliveryAddressId: id })

export async function findStreets(region: Region) {
  const { regionCode } = await import('./regions')
  return (
    (await post<string[] | undefined>('/app/areaManagement/getStreet', { code: regionCode(region) })) ?? []
  )
}
