import type { Region } from '@/core/texts/cities'
import { tidyAddress } from '@/core/texts/format'
import { isSameId } from '@/core/server/answers'
import { unlessRefused } from '@/core/server/refusals'
import { post, withFreshToken, type Page } from '@/core/server/request'
import { me } from '@/core/user'
import { joinCompound, type SavedAddress } from './address'

/** Whose addresses they are: the user's own, or those of a customer whom staff serve. */
export interface Owner {
  userId: number | string
  identityType: number | string
}

/** The extras that name a customer: `userId` where a saved address is changed. */
export interface OwnerExtras {
  userId?: number | string
  ConeId?: number | string
  CidentityT?: number | string
}

export function ownerOf({ userId, ConeId, CidentityT }: OwnerExtras): Owner {
  const own = me()
  return { userId: userId || ConeId || own.userId, identityType: CidentityT ?? own.identityType }
}

const search = async (owner: Owner, fields: object) =>
  (await post<SavedAddress[] | undefined>('/app/user/setting/search/deliveryAddress', {
    ...owner,
    ...fields,
  })) ?? []

/** A page of the addresses, or all that hold the keywords. */
export async function findAddresses(
  owner: Owner,
  page: number,
  keywords: string,
): Promise<Page<SavedAddress>> {
  const paging = { page, size: 10 }
  if (!keywords) return post('/app/user/setting/deliveryAddress/list', { ...owner, ...paging })
  const list = await search(owner, { ...paging, keywords })
  return { list, total: list.length }
}

/** The saved addresses that hold a typed text, in its region if there is one. */
export async function findSimilar(owner: Owner, { province, city, county }: Region, text: string) {
  const typed = tidyAddress(text)
  if (!typed) return []
  const isInRegion = (saved: SavedAddress) =>
    !county ||
    (saved.deliveryProvince === province && saved.deliveryCity === city && saved.deliveryCounty === county)
  return (await search(owner, { keywords: typed }))
    .map(joinCompound)
    .filter(saved => isInRegion(saved) && saved.detailedAddress.includes(typed))
    .filter(saved => saved.detailedAddress !== typed)
}

export const loadAddress = (owner: Owner, deliveryId: SavedAddress['id']) =>
  post<SavedAddress | undefined>('/app/user/get/deliveryAddress', { ...owner, deliveryId })

/** Looks up in the list whether a saved address is the default one. */
async function findIsDefault(owner: Owner, { id, detailedAddress = '' }: SavedAddress) {
  const { list = [] } = await findAddresses(owner, 1, detailedAddress)
  return list.find(one => isSameId(one.id, id))?.isDefault
}

/** A saved address as it stands by now, before a change is sent. One that the server doesn't find stays as it is known. */
export async function asItIsNow(owner: Owner, saved: SavedAddress) {
  const found = await unlessRefused(withFreshToken(() => loadAddress(owner, saved.id)))
  if (!found) return saved
  // What others have emptied is named without a value. Whether it is the default one need not be told here.
  const now = { ...saved, ...found }
  const isDefault = found.isDefault ?? (await unlessRefused(withFreshToken(() => findIsDefault(owner, now))))
  return { ...now, isDefault: isDefault ?? saved.isDefault }
}

export const deleteAddress = (owner: Owner, id: SavedAddress['id']) =>
  post('/app/user/setting/deliveryAddress/delete', { ...owner, deliveryAddressId: id })

export async function findStreets(region: Region) {
  const { regionCode } = await import('./regions')
  return (
    (await post<string[] | undefined>('/app/areaManagement/getStreet', { code: regionCode(region) })) ?? []
  )
}
