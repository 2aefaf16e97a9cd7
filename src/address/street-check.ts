import { confirm, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { SavedAddress } from './address'

/** What the street check sends to its opener; "isEdit": it found no place, and the user wants to change the address. */
export interface StreetAnswer {
  doType: 'isUpdate' | 'isEdit'
  addressInfo: SavedAddress
}

/** Gives a function that asks for an address's street. `take` gets the address with the one that the user finds. */
export function useStreetCheck(take: (saved: SavedAddress) => void, edit?: (saved: SavedAddress) => void) {
  const view = useView()
  view.on<StreetAnswer>('qdrAddressCheckStreet', ({ doType, addressInfo }) =>
    doType === 'isUpdate' ? take(addressInfo) : edit?.(addressInfo),
  )

  return async (saved: Partial<SavedAddress>) => {
    const question = '为提高地址的准确性，请先补充街道信息！'
    if ((await confirm(question, { title: '', yes: '更新街道' })) !== 'yes') return
    if (!saved.villageName && !saved.detailedAddress) return toast('请输入小区或详细地址！')
    view.open({ view: 'qdrAddressCheckStreet', extrasobj: { addressInfo: JSON.stringify(saved) } })
  }
}
