import { askYesOrNo, toast } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import type { SavedAddress } from './address'

/** `isUpdate`: the user has chosen a street. `isEdit`: no place was found, and the user wants to edit the address. */
export interface StreetCheckAnswer {
  doType: 'isUpdate' | 'isEdit'
  addressInfo: SavedAddress
}

/** Lets the user choose the missing street from places with the same name. */
export async function askForStreet(view: Asker, saved: SavedAddress) {
  const question = '为提高地址的准确性，请先补充街道信息！'
  if ((await askYesOrNo(question, { title: '', yes: '更新街道' })) !== 'yes') return undefined
  if (!saved.villageName && !saved.detailedAddress) return void toast('请输入小区或详细地址！')
  return view.ask({ view: 'qdrAddressCheckStreet', extrasobj: { addressInfo: saved } })
}
