import { confirm, toast } from '@/platform/dialogs'
import type { Asker } from '@/platform/use-view'
import type { SavedAddress } from './address'

/** "isEdit": the check found no place, and the user wants to change the address. */
export interface StreetAnswer {
  doType: 'isUpdate' | 'isEdit'
  addressInfo: SavedAddress
}

/** The user looks for an address's street among the places of its name. */
export async function askForStreet(view: Asker, saved: SavedAddress) {
  const question = '为提高地址的准确性，请先补充街道信息！'
  if ((await confirm(question, { title: '', yes: '更新街道' })) !== 'yes') return undefined
  if (!saved.villageName && !saved.detailedAddress) return void toast('请输入小区或详细地址！')
  return view.ask({ view: 'qdrAddressCheckStreet', extrasobj: { addressInfo: saved } })
}
