/*
 * Checks on which days an order has to wait for the notice about the Spring Festival, and for how
 * long reading it counts. `startOrder` sets the clock and the city and begins an order; `ordered`
 * is called only if `confirmHolidayNotice` lets the order go on.
 */
import { expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { store } from '@/platform/store'
import { askPopup, findView, goBack } from '@/platform/views'
import { confirmHolidayNotice } from './holiday-notice'

const ordered = vi.fn()

async function startOrder(day: string, cityId = 1) {
  setNow(`${day} 10:00`)
  ordered.mockClear()
  const app = await startTestApp()
  store.set('userInfo', { userId: 1, cityId })
  const begin = async () => (await confirmHolidayNotice({ ask: askPopup })) && ordered()
  void begin()
  // Gives the pending promises time to settle, so that an uncalled `ordered` really means waiting.
  await new Promise(resolve => setTimeout(resolve))
  return { ...app, begin }
}

test.each([
  ['2026-02-09', 1, false],
  ['2026-02-09', 2, true],
  ['2026-02-10', 1, true],
  ['2026-02-10', 2, false],
  ['2026-02-11', 1, true],
  ['2026-02-23', 2, true],
  ['2026-02-24', 1, false],
])('on %s in city %i an order waits for the notice: %s', async (day, cityId, waits) => {
  await startOrder(day, cityId)
  expect(findView('qdrCustomNoticeView') !== undefined).toBe(waits)
  expect(ordered).toHaveBeenCalledTimes(waits ? 0 : 1)
})

test('the order goes on once the notice was read, and for a day without it', async () => {
  const { begin, user } = await startOrder('2026-02-12')
  await inView('qdrCustomNoticeView')
  goBack()
  await vi.waitFor(() => expect(document.querySelector('[data-view]')).toBeNull())
  void begin()
  const notice = await inView('qdrCustomNoticeView')
  await user.click(await notice.findByText('知道了'))
  await vi.waitFor(() => expect(ordered).toHaveBeenCalledTimes(1))
  await begin()
  expect(ordered).toHaveBeenCalledTimes(2)
  setNow('2026-02-13 10:00')
  // From 10:00 to 10:00 are 86400 seconds, which is no longer less than `repeatAfter`, so the
  // notice is due again.
  void begin()
  await inView('qdrCustomNoticeView')
  expect(ordered).toHaveBeenCalledTimes(2)
})
