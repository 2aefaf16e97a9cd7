import { postPictures } from '@/core/server/pictures'
import { toldIfRefused } from '@/core/server/refusals'
import { post, Refusal } from '@/core/server/request'
import { is, me } from '@/core/user'
import { store } from '@/platform/store'
import type { Review } from './edit-lock'

// What the user tells about himself.

export interface Information {
  picUrl?: string
  nikeName?: string
  name?: string
  sex?: string
  cityName?: string
  idnumber?: string
  birthday?: string
  storeName?: string
  profession?: number | string
  customerUpdateReviewDO?: Review
}

/** A customer manager and his store, as far as they are known. */
export interface Manager {
  empId?: number | string
  name?: string
  storeId?: number | string
  storeName?: string
}

export interface LoadedProfile {
  information: Information
  /** Only members have one. */
  manager: Manager
  /** The member may choose another one. */
  choosesManager: boolean
}

/** All that the form saves: what had not been loaded would be emptied. */
export async function loadProfile(): Promise<LoadedProfile> {
  const [information, bound] = await Promise.all([
    post<Information | undefined>('/app/user/setting/get/information', me()),
    is('member') ? findManager() : undefined,
  ])
  if (!information) throw new Refusal({ code: 0, content: information })
  if (!bound) return { information, manager: {}, choosesManager: false }
  const manager = { ...bound.manager, storeName: information.storeName }
  return { information, manager, choosesManager: bound.choosesManager }
}

export interface Binding {
  isPassable?: boolean
  sellerId?: number
  storeId?: number
}

async function findManager() {
  const fields = { ...me(), cityId: cityId() }
  const binding = await post<Binding | undefined>('/app/user/setting/storeSeller/get', fields)
  const { isPassable = false, sellerId: empId, storeId } = binding ?? {}
  // Only the name comes from them. Who leaves a store that has closed must get here.
  const colleagues = storeId ? await toldIfRefused(findSellersOf(storeId)) : []
  const name = colleagues?.find(({ sellerId }) => String(sellerId) === String(empId))?.sellerName
  return { manager: { empId, name, storeId }, choosesManager: isPassable }
}

const findSellersOf = async (storeId: number) =>
  (await post<{ sellerId: number; sellerName: string }[] | undefined>('/app/user/setting/seller/get', {
    ...me(),
    storeId,
  })) ?? []

export const cityId = () => store.get('userCity') ?? ''

export interface ProfileForm {
  /** A new one, on the phone. */
  picture?: string
  nikeName: string
  name: string
  sex: string
  idNumber: string
  birthday: string
  profession: string
  manager: Manager
}

export const formOf = ({
  information,
  manager,
}: Pick<LoadedProfile, 'information' | 'manager'>): ProfileForm => ({
  nikeName: information.nikeName ?? '',
  name: information.name ?? '',
  sex: sexes.find(sex => sex === information.sex) ?? notGiven,
  idNumber: information.idnumber ?? '',
  birthday: information.birthday ?? '',
  profession: String(information.profession ?? ''),
  manager,
})

/** Sends the form; without what the company is looking at, which can't be changed meanwhile. */
export function saveProfile({ picture, name, nikeName, ...form }: ProfileForm, isUnderReview: boolean) {
  const fields = {
    ...me(),
    ...(isUnderReview ? {} : { name, nikeName }),
    IDNumber: form.idNumber,
    storeId: form.manager.storeId ?? '',
    salesConsultId: form.manager.empId ?? '',
    profession: form.profession,
    birthday: form.birthday,
    sex: sexes.includes(form.sex) ? form.sex : undefined,
  }
  const pictures: Record<string, string> = picture && !isUnderReview ? { headPic: picture } : {}
  return postPictures('/app/user/setting/set/information', fields, pictures)
}

/** What the server takes; anything else means that the user has not said. */
export const sexes = ['男', '女']
export const notGiven = '保密'
