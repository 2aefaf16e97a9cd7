import { uniqueByKeys } from '@/core/texts/format'
import { orNothing, post } from '@/core/server/request'
import { me, type Hotline } from '@/core/user'
import { openView } from '@/platform/views'

/** Shows the user's own hotlines if none are given. */
export const showHotlines = (hotlineList?: Hotline[], tipsInfo?: string) =>
  openView({ view: 'consultTel', extrasobj: { hotlineList, tipsInfo } })

/** Tells store staff that they can't order before their store's account has more money. */
export const showLowStoreBalance = (extrasobj: { itemType: 'storePreDeposit' }) =>
  openView({ view: 'consultTel', extrasobj })

/** Returns the hotlines to show, without duplicates. If loading fails, the list is empty and no error is shown. */
export async function findHotlines(given?: Hotline[]) {
  const own = () => orNothing(() => post<Hotline[] | undefined>('/app/customer/supportHotline', me()))
  const hotlines = given?.length ? given : ((await own()) ?? [])
  return uniqueByKeys(hotlines, ['name', 'supportHotline']).filter(line => line.name || line.supportHotline)
}

/**
 * Returns whether an entry of the hotlines is a store: the user's own one, or the one of the user's art-paint order.
 * Its `supportHotline` contains the address of the store, not a phone number.
 */
export const isStoreAddress = ({ type }: Hotline) => type === '3' || type === '4'
