import { isShown } from '@/core/hidden'
import { userHas } from '@/core/rules'
import { store } from '@/platform/store'
import { fire } from '@/platform/views'
import { noStreet, type Address, type SavedAddress } from './address'

// A chosen address lies in the store until the screen that asked for it takes it. The extra `goType` names that screen.

export type AddressKey =
  '$addressStorageOrder' | '$addressStorage' | '$addressStorageTH1' | '$addressStorageY2'

interface Receiver {
  key: AddressKey
  views: string[]
  event?: string
}

const artPaint: Receiver = { key: '$addressStorageOrder', views: ['artPaintSureOrder'] }
const receivers: Record<string, Receiver> = {
  gorder: { key: '$addressStorageOrder', views: ['order'] },
  artPaintOrder: artPaint,
  proofing: artPaint,
  order: { key: '$addressStorage', views: ['workerMaterial'] },
  toReturn: { key: '$addressStorageTH1', views: ['myOrderReturns', 'myOrderReturnsold'] },
  pzOrder: { key: '$addressStorageY2', views: ['pzOrder'] },
  addAddress: { key: '$addressStorageOrder', views: ['qdrSelectAddress'], event: 'updateAddressInfo' },
}

const isForArtPaint = (goType = '') => receivers[goType] === artPaint

/** Workers who come to the home call its owner. */
export const needsOwner = (goType?: string) =>
  isForArtPaint(goType) && !(userHas('number', 'TWK001') && userHas('postType', 'SALES_POST_HOME'))

/** Whether the screen that asked takes the address only once its street is found. */
export const needsStreet = ({ deliveryStreet }: Pick<SavedAddress, 'deliveryStreet'>, goType?: string) =>
  isShown.artPaintStreets && isForArtPaint(goType) && (deliveryStreet || noStreet).includes(noStreet)

/** What keeps a saved address from the screen that asked. */
export function findPickProblem(
  { detailedAddress, estateInfo, ownerName, ownerPhone }: SavedAddress,
  goType?: string,
) {
  if (detailedAddress.length > 40) return '详细地址超过了40个字，请重新编辑 !'
  if ((estateInfo ?? '').length > 40) return '楼盘信息超过了40个字，请重新编辑 !'
  return needsOwner(goType) && !(ownerName && ownerPhone) ? '请先填写业主信息 !' : ''
}

export function handOver(address: Address, goType = '', asker?: string) {
  if (asker === 'proofing' && isForArtPaint(goType))
    return fire(asker, 'updateData', { addressInfo: address })
  const receiver = receivers[goType]
  if (!receiver) return
  store.setJson(receiver.key, [address])
  for (const view of receiver.views) fire(view, receiver.event ?? 'readdstorage')
}

/** For the screen that asked: the address that the user has chosen, once. */
export function takeOver(key: AddressKey) {
  const first = store.json<Address[]>(key)?.[0]
  store.remove(key)
  return first
}
