import { postPictures } from '@/core/server/pictures'
import { toastIfRefused } from '@/core/server/refusals'
import { post, Refusal } from '@/core/server/request'
import { is, me } from '@/core/user'
import { store } from '@/platform/store'
import type { Review } from './edit-lock'

// The personal data that users can change themselves.

export interface ProfileInformation {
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

/** A member's customer manager, and the store of this manager. Fields are missing if the server doesn't know them. */
export interface MemberManager {
  empId?: number | string
  name?: string
  storeId?: number | string
  storeName?: string
}

export interface LoadedProfile {
  information: ProfileInformation
  /** Empty if the user isn't a member. */
  manager: MemberManager
  /** The member may choose another customer manager. */
  choosesManager: boolean
}

/** Loads everything that the form saves. Throws if a part is missing: saving the form would delete it on the server. */
export async function loadProfile(): Promise<LoadedProfile> {
  const [information, bound] = await Promise.all([
    post<ProfileInformation | undefined>('/app/user/setting/get/information', me()),
    is('member') ? loadManager() : undefined,
  ])
  if (!information) throw new Refusal({ code: 0, content: information })
  if (!bound) return { information, manager: {}, choosesManager: false }
  const manager = { ...bound.manager, storeName: information.storeName }
  return { information, manager, choosesManager: bound.choosesManager }
}

export interface ManagerBinding {
  isPassable?: boolean
  sellerId?: number
  storeId?: number
}

async function loadManager() {
  const fields = { ...me(), cityId: ownCityId() }
  const binding = await post<ManagerBinding | undefined>('/app/user/setting/storeSeller/get', fields)
  const { isPassable = false, sellerId: empId, storeId } = binding ?? {}
  // The colleagues are only needed for the manager's name. If the server refuses to list them, the form opens
  // nevertheless: members of a closed store choose another manager there.
  const colleagues = storeId ? await toastIfRefused(loadStoreSellers(storeId)) : []
  const name = colleagues?.find(({ sellerId }) => String(sellerId) === String(empId))?.sellerName
  return { manager: { empId, name, storeId }, choosesManager: isPassable }
}

const loadStoreSellers = async (storeId: number) =>
  (await post<{ sellerId: number; sellerName: string }[] | undefined>('/app/user/setting/seller/get', {
    ...me(),
    storeId,
  })) ?? []

export const ownCityId = () => store.get('userCity') ?? ''

export interface ProfileForm {
  /** The path of a new picture on the phone. */
  picture?: string
  nikeName: string
  name: string
  sex: string
  idNumber: string
  birthday: string
  profession: string
  manager: MemberManager
}

export const filledProfileForm = ({
  information,
  manager,
}: Pick<LoadedProfile, 'information' | 'manager'>): ProfileForm => ({
  nikeName: information.nikeName ?? '',
  name: information.name ?? '',
  sex: knownSexes.find(sex => sex === information.sex) ?? undisclosedSex,
  idNumber: information.idnumber ?? '',
  birthday: information.birthday ?? '',
  profession: String(information.profession ?? ''),
  manager,
})

/** While the company reviews picture, nickname and name, the request leaves them out. */
export function saveProfile({ picture, name, nikeName, ...form }: ProfileForm, isUnderReview: boolean) {
  const fields = {
    ...me(),
    ...(isUnderReview ? {} : { name, nikeName }),
    IDNumber: form.idNumber,
    storeId: form.manager.storeId ?? '',
    salesConsultId: form.manager.empId ?? '',
    profession: form.profession,
    birthday: form.birthday,
    sex: knownSexes.includes(form.sex) ? form.sex : undefined,
  }
  const pictures: Record<string, string> = picture && !isUnderReview ? { headPic: picture } : {}
  return postPictures('/app/user/setting/set/information', fields, pictures)
}

/** The only values that the server accepts. If the user has chosen neither, the request leaves out the sex. */
export const knownSexes = ['男', '女']
export const undisclosedSex = '保密'
