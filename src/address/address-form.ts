import { mobilePattern, tidyAddress, tidyName } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { is } from '@/core/user'
import { store } from '@/platform/store'
import { joinCompoundAndDetail, moveCompoundIntoDetail, type SavedAddress } from './address'
import type { AddressOwner, AddressOwnerExtras } from './address-book'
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

export interface AddressFormExtras extends AddressOwnerExtras {
  /** The address to change. Missing for a new address. */
  addressInfo?: SavedAddress
  forArtPaint?: boolean
  /** Opens the map first. The order that has opened the form uses the new address at once. */
  startsOnMap?: boolean
}

export interface AddressFormKind {
  isNew?: boolean
  /** The older form has fields for the compound and the estate, and allows only short names. */
  older?: boolean
  needsOwner?: boolean
}

export function toAddressForm(saved: Partial<SavedAddress>, { older }: AddressFormKind): AddressForm {
  const names = Object.keys(emptyForm) as (keyof AddressForm)[]
  const form = Object.fromEntries(names.map(name => [name, saved[name] ?? emptyForm[name]])) as AddressForm
  return older ? form : { ...moveCompoundIntoDetail(form), estateInfo: '' }
}

/**
 * Returns the name and phone of the person who probably receives an order: the customer whom a seller serves, or the
 * signed-in member.
 */
export function likelyReceiver(): Partial<SavedAddress> {
  if (!is('seller', 'member')) return {}
  const { cusName, cusPhone } = store.record('customerInfo') ?? {}
  return { deliveryName: cusName, deliveryPhone: cusPhone }
}

/** A new place replaces the old street and details, so that two places don't mix. */
export function fieldsFromPastedText(found: ParsedAddress): Partial<AddressForm> {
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

/** Keeps a house number that the user has typed, behind the name of the place. */
export const mapPlaceWithHouseNumber = (detail: string, place: string) => {
  const typed = tidyAddress(detail)
  if (typed.startsWith(place)) return typed
  return houseNumber.test(typed) ? joinCompoundAndDetail(place, typed) : place
}

export const tidyAddressForm = (form: AddressForm): AddressForm => ({
  ...form,
  deliveryName: tidyName(form.deliveryName),
  ownerName: tidyName(form.ownerName),
  detailedAddress: tidyAddress(form.detailedAddress),
})

/** Returns the first mistake, and the field that the user must correct. */
export function addressFormProblem(
  form: AddressForm,
  { isNew, older, needsOwner }: AddressFormKind,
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
  // A new address needs more than the words "栋单元号". A saved address may consist of them: the user must be able to
  // change its other fields.
  if (!detailedAddress || (isNew && detailedAddress === '栋单元号'))
    return [isNew ? '还未填写详细地址!' : '详细地址不能为空!', 'detailedAddress']
  if (detailedAddress.length > 40) return ['详细地址超过了40个字，请重新编辑 !', 'detailedAddress']
  return undefined
}

export const saveAddress = (owner: AddressOwner, form: AddressForm, id?: SavedAddress['id']) =>
  id === undefined
    ? post<{ id?: number } | undefined>('/app/user/setting/deliveryAddress/add', { ...owner, ...form })
    : post<undefined>('/app/user/setting/deliveryAddress/edit', { ...owner, id, ...form })
