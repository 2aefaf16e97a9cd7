import { todayNumber, dayNumber } from '@/core/texts/dates'
import { hasEarlyHolidayNotice } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { store } from '@/platform/store'
import type { Asker } from '@/platform/use-view'

// During the Spring Festival nothing is sent. Whoever begins an order then, or shortly before, reads that first.

declare module '@/platform/store' {
  interface Stored {
    /** When the notice was read, in seconds. */
    firstShowViewTime: string
  }
}

const pause = ['2026年02月11日', '2026年02月23日'] as const
const repeatAfter = 24 * 60 * 60

/** Also when the pause is announced. */
function isHoliday() {
  const today = todayNumber()
  const [first, last] = pause.map(dayNumber) as [number, number]
  return today === (hasEarlyHolidayNotice() ? 20260209 : 20260210) || (today >= first && today <= last)
}

/** True when the user may begin an order: at once, or when he has read the notice. */
export async function showYearTipsAction(view: Asker) {
  const now = Math.floor(Date.now() / 1000)
  const shown = Number(store.get('firstShowViewTime') ?? -Infinity)
  if (!isHoliday() || now - shown < repeatAfter) return true
  const tempInfo = {
    noticeType: 'isNewYear' as const,
    title: `Quendry于${pause.join('～')}暂停发货，Quendry全体同仁祝福大家新春快乐，年年发大财！`,
    bgImageURL: `${settings.storageUrl}/cms/images/0NewYear${hasEarlyHolidayNotice() ? '-2' : ''}.png`,
  }
  if (!(await view.ask({ view: 'qdrCustomNoticeView', extrasobj: { tempInfo } }))) return false
  store.set('firstShowViewTime', String(now))
  return true
}
