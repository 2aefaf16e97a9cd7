import { confirm, toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { SavedAddress } from './address'
import type { Region } from './regions'

/** What the street check sends to its opener; "isEdit": it found no place, and the user wants to change the address. */
export interface StreetAnswer {
  doType: 'isUpdate' | 'isEdit'
  addressInfo: Partial<SavedAddress>
}

/** For forms: gives a function that asks for a missing street. `take` gets the one that the user finds. */
export function useStreetCheck(take: (street: string) => void) {
  const view = useView()
  view.on<StreetAnswer>('qdrAddressCheckStreet', ({ doType, addressInfo }) => {
    if (doType === 'isUpdate') take(addressInfo.deliveryStreet ?? '')
  })

  return async ({ province, city, county }: Region, villageName: string) => {
    const question = '为提高地址的准确性，请先补充街道信息！'
    if ((await confirm(question, { yes: '更新街道' })) !== 'yes') return
    if (!villageName) return toast('请输入小区或详细地址！')
    const addressInfo: Partial<SavedAddress> = {
      deliveryProvince: province,
      deliveryCity: city,
      deliveryCounty: county,
      deliveryStreet: '',
      villageName,
      detailedAddress: '',
    }
    view.open({
      view: 'qdrAddressCheckStreet',
      extrasobj: { addressInfo: JSON.stringify(addressInfo) },
    })
  }
}
