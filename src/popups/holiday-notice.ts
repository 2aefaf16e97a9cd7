import { formatDateWithCurrentDate, formatDateWithYMDDate } from '@/core/dates'
import { userHas } from '@/core/rules'
import { settings } from '@/core/settings'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'

// During the Spring Festival nothing is sent. Whoever begins an order then, or shortly before, reads that first.

const pause = ['2026年02月11日', '2026年02月23日'] as const
const repeatAfter = 24 * 60 * 60

/** Also announces the pause: in Zhengzhou two days ahead, elsewhere one. */
function isHoliday() {
  const today = formatDateWithCurrentDate()
  const [first, last] = pause.map(formatDateWithYMDDate) as [number, number]
  return today === (userHas('cityId', 2) ? 20260209 : 20260210) || (today >= first && today <= last)
}

/** Call it in the screen's setup; `showYearTipsAction` goes on at once, or when the user has read the notice. */
export function useHolidayNotice() {
  const view = useView()
  let waiting: { goOn: () => unknown; since: number } | undefined

  view.on('closeNotcieView', () => {
    if (!waiting) return
    const { goOn, since } = waiting
    waiting = undefined
    store.set('firstShowViewTime', String(since))
    goOn()
  })

  function showYearTipsAction(goOn: () => unknown) {
    const now = Math.floor(Date.now() / 1000)
    const shown = Number(store.get('firstShowViewTime') ?? -Infinity)
    if (!isHoliday() || now - shown < repeatAfter) return void goOn()
    waiting = { goOn, since: now }
    const tempInfo = {
      noticeType: 'isNewYear',
      title: `Quendry于${pause.join('～')}暂停发货，Quendry全体同仁祝福大家新春快乐，年年发大财！`,
      bgImageURL: `${settings.storageUrl}/cms/images/0NewYear${userHas('cityId', 2) ? '-2' : ''}.png`,
    }
    view.open({ view: 'qdrCustomNoticeView', extrasobj: { tempInfo } })
  }

  return { showYearTipsAction }
}
