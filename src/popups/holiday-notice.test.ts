import { afterEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { inView, startTestApp } from '../../test/app'
import { page, registerScreens } from '@/platform/screens'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'
import { useHolidayNotice } from './holiday-notice'

const ordered = vi.fn()
const Shop = {
  setup() {
    const { showYearTipsAction } = useHolidayNotice()
    return () => h('button', { onClick: () => showYearTipsAction(ordered) }, '下单')
  },
}
registerScreens({ holidayNoticeTest: page(async () => ({ default: Shop })) })

afterEach(() => void vi.useRealTimers())

async function order(day: string, cityId = 1) {
  vi.useFakeTimers({ now: new Date(`${day}T10:00:00`), toFake: ['Date'] })
  ordered.mockClear()
  const app = await startTestApp()
  store.setJson('userInfo', { userId: 1, cityId })
  const shop = await app.open({ view: 'holidayNoticeTest' })
  const tap = async () => app.user.click(await shop.findByText('下单'))
  await tap()
  return { ...app, tap }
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
  await order(day, cityId)
  expect(findView('qdrCustomNoticeView') !== undefined).toBe(waits)
  expect(ordered).toHaveBeenCalledTimes(waits ? 0 : 1)
})

test('the order goes on once the notice was read, and for a day without it', async () => {
  const { tap, user } = await order('2026-02-12')
  goBack()
  await tap()
  const notice = await inView('qdrCustomNoticeView')
  await user.click(await notice.findByText('知道了'))
  await vi.waitFor(() => expect(ordered).toHaveBeenCalledTimes(1))
  await tap()
  expect(ordered).toHaveBeenCalledTimes(2)
  vi.setSystemTime(new Date('2026-02-13T10:00:00'))
  await tap()
  expect(ordered).toHaveBeenCalledTimes(2)
})
