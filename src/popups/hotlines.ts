import { uniqueByKeys } from '@/core/texts/format'
import { orNothing, post } from '@/core/server/request'
import { me, type Hotline } from '@/core/user'
import { openview } from '@/platform/views'

/** Shows whom the user can call: these hotlines, or his own when there are none. */
export const showHotlines = (hotlineList?: Hotline[], tipsInfo?: string) =>
  openview({ view: 'consultTel', extrasobj: { hotlineList, tipsInfo } })

/** Tells store staff that the order needs more money on their store's account. */
export const showMissingDeposit = (extrasobj: { itemType: 'storePreDeposit' }) =>
  openview({ view: 'consultTel', extrasobj })

/** The hotlines to show, each once. Who looks for help learns nothing from a failure: it counts as no hotline. */
export async function findHotlines(given?: Hotline[]) {
  const own = () => orNothing(() => post<Hotline[] | undefined>('/app/customer/supportHotline', me()))
  const hotlines = given?.length ? given : ((await own()) ?? [])
  return uniqueByKeys(hotlines, ['name', 'supportHotline']).filter(line => line.name || line.supportHotline)
}

/** The user's own store and the one of his art-paint order name their address in place of a number. */
export const isStore = ({ type }: Hotline) => type === '3' || type === '4'
