import { todayNumber, chineseDateToNumber } from '@/core/texts/dates'
import { hasEarlyHolidayNotice } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { store } from '@/platform/store'
import type { Asker } from '@/platform/use-view'

// Quendry delivers nothing during the Spring Festival. Users who begin an order during this time, or shortly before it,
// first read a notice.

declare module '@/platform/store' {
  interface Stored {
    /** When the user last read the notice, in seconds since 1970. */
    firstShowViewTime: string
  }
}

const deliveryPause = ['2026年02月11日', '2026年02月23日'] as const
const repeatAfter = 24 * 60 * 60

/** Returns whether today is in the pause or is the day on which the pause is announced. */
function isNoticeDue() {
  const today = todayNumber()
  const [first, last] = deliveryPause.map(chineseDateToNumber) as [number, number]
  return today === (hasEarlyHolidayNotice() ? 20260209 : 20260210) || (today >= first && today <= last)
}

/**
 * Shows the notice about the Spring Festival if it is due. Returns whether the user may begin an order: only `false` if
 * the user hasn't confirmed the notice.
 */
export async function confirmHolidayNotice(view: Asker) {
  const now = Math.floor(Date.now() / 1000)
  const shown = Number(store.get('firstShowViewTime') ?? -Infinity)
  if (!isNoticeDue() || now - shown < repeatAfter) return true
  const tempInfo = {
    noticeType: 'isNewYear' as const,
    title: `Quendry于${deliveryPause.join('～')}暂停发货，Quendry全体同仁祝福大家新春快乐，年年发大财！`,
    bgImageURL: `${settings.storageUrl}/cms/images/0NewYear${hasEarlyHolidayNotice() ? '-2' : ''}.png`,
  }
  if (!(await view.ask({ view: 'qdrCustomNoticeView', extrasobj: { tempInfo } }))) return false
  store.set('firstShowViewTime', String(now))
  return true
}
