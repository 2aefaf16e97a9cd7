import { mobilePattern, tidyAddress, tidyName } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { is } from '@/core/user'
import { store } from '@/platform/store'
import { inCompound, joinCompound, type SavedAddress } from './address'
import type { Owner, OwnerExtras } from './address-book'
import type { ParsedAddress } from './parse'

export type AddressForm = Required<Omit<SavedAddress, 'id'>>

const emptyForm: AddressForm = {
  deliveryName: '',
  deliveryPhone: '',
  contractNo: '',
  ownerName: '',
  ownerPhone: '',
  deliveryProvince: '',
  deliveryCity: '',
  deliveryCounty: '',
  deliveryStreet: '',
  villageName: '',
  detailedAddress: '',
  estateInfo: '',
  isDefault: false,
}

/** What the form begins with. */
export interface FormExtras extends OwnerExtras {
  /** The address to change; without it the form makes a new one. */
  addressInfo?: SavedAddress
  forArtPaint?: boolean
  /** For an order that takes the address at once: the user finds the place on the map first. */
  startsOnMap?: boolean
}

export interface FormKind {
  isNew?: boolean
  /** The older editor has fields for compound and estate, and takes shorter names. */
  older?: boolean
  needsOwner?: boolean
}

export function formOf(saved: Partial<SavedAddress>, { older }: FormKind): AddressForm {
  const names = Object.keys(emptyForm) as (keyof AddressForm)[]
  const form = Object.fromEntries(names.map(name => [name, saved[name] ?? emptyForm[name]])) as AddressForm
  return older ? form : { ...joinCompound(form), estateInfo: '' }
}

/** Who probably receives an order: the customer whom a customer manager serves, or the member himself. */
export function likelyReceiver(): Partial<SavedAddress> {
  if (!is('seller', 'member')) return {}
  const { cusName, cusPhone } = store.record('customerInfo') ?? {}
  return { deliveryName: cusName, deliveryPhone: cusPhone }
}

/** What a pasted text changes in the form. Whatever it says of an address takes the place of the old one as a whole. */
export function parsedFields(found: ParsedAddress): Partial<AddressForm> {
  const { name, phone, province, city, county, street, detail } = found
  return {
    ...(name && { deliveryName: name, ownerName: '', ownerPhone: '' }),
    ...(phone && { deliveryPhone: phone }),
    ...((province || city || county) && {
      deliveryProvince: province,
      deliveryCity: city,
      deliveryCounty: county,
    }),
    ...((province || city || county || detail) && {
      deliveryStreet: street,
      villageName: '',
      detailedAddress: detail,
      estateInfo: '',
    }),
  }
}

const houseNumber = /^[#\da-z一二三四五六七八九十]+(号|栋|幢|座|楼|单元|层|室|户|期|区|弄|[-－—]|$)/i

/** The detailed address once a place was found on the map: a house number typed before stands behind it. */
export const withPlace = (detail: string, place: string) => {
  const typed = tidyAddress(detail)
  if (typed.startsWith(place)) return typed
  return houseNumber.test(typed) ? inCompound(place, typed) : place
}

export const tidyForm = (form: AddressForm): AddressForm => ({
  ...form,
  deliveryName: tidyName(form.deliveryName),
  ownerName: tidyName(form.ownerName),
  detailedAddress: tidyAddress(form.detailedAddress),
})

/** What the user has to change first, and in which field. */
export function findProblem(
  form: AddressForm,
  { isNew, older, needsOwner }: FormKind,
): [text: string, field?: keyof AddressForm] | undefined {
  const { deliveryName, deliveryPhone, ownerName, ownerPhone, detailedAddress } = form
  const longest = older ? 5 : 8

  if (!deliveryName) return ['收货人不能为空!', 'deliveryName']
  if (deliveryName.length > longest)
    return [older ? '收货人最多输入5个汉字' : '收货人最多输入8个字', 'deliveryName']
  if (!mobilePattern.test(deliveryPhone)) return ['请输入正确的手机号码 !', 'deliveryPhone']

  if (needsOwner && !ownerName && !ownerPhone) return ['请先填写业主信息 !', 'ownerName']
  if (ownerName && !ownerPhone) return ['请输入业主手机号码 !', 'ownerPhone']
  if (ownerPhone && !ownerName) return ['请输入业主姓名 !', 'ownerName']
  if (ownerName.length > longest)
    return [older ? '业主姓名最多输入5个字符' : '业主姓名最多输入8个字', 'ownerName']
  if (ownerPhone && !mobilePattern.test(ownerPhone)) return ['请输入业主正确的手机号码 !', 'ownerPhone']

  if (!form.deliveryProvince || !form.deliveryCity || !form.deliveryCounty)
    return ['所在省市区不能为空!', 'deliveryCounty']
  if (older && !form.villageName) return ['所在小区不能为空!', 'villageName']
  // Older addresses may say no more; their people can be changed all the same.
  if (!detailedAddress || (isNew && detailedAddress === '栋单元号'))
    return [isNew ? '还未填写详细地址!' : '详细地址不能为空!', 'detailedAddress']
  if (detailedAddress.length > 40) return ['详细地址超过了40个字，请重新编辑 !', 'detailedAddress']
  return undefined
}

/** Saves a new address, or changes the one with this id. */
export const saveAddress = (owner: Owner, form: AddressForm, id?: SavedAddress['id']) =>
  id === undefined
    ? post<{ id?: number } | undefined>('/app/user/setting/deliveryAddress/add', { ...owner, ...form })
    : post<undefined>('/app/user/setting/deliveryAddress/edit', { ...owner, id, ...form })
