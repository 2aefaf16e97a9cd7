/*
 * Tests which delivery days remain in the week of the warehouse move, and which time is selected
 * when the days are loaded again.
 */
import { expect, test } from 'vitest'
import type { User } from '@/core/user'
import { store } from '@/platform/store'
import { startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { withoutWarehouseMoveDays, renewDeliveryDays } from './slots'

const day = (day: string) => ({ day, deliveryTime: ['08:00-13:00', '13:00-18:00'] })
const week = ['07月25日(周一)', '07月26日(周二)', '07月27日(周三)', '07月30日(周六)', '07月31日(周日)'].map(
  day,
)
const { 0: monday, 4: sunday } = week

// Only the first case has both the year 2022 and a customer of the moved warehouse: 26 July keeps
// its morning, 27 and 30 July go, 25 and 31 July stay.
test.each<[number, Partial<User>, unknown]>([
  [
    2022,
    { type: 0, number: 'ASC001' },
    [monday, { day: '07月26日(周二)', deliveryTime: ['08:00-13:00'] }, sunday],
  ],
  [2022, { type: 0, number: 'ZZC001', cityId: 1 }, week],
  [2026, { type: 0, number: 'ASC001' }, week],
])('days of delivery in July %s for %o', (year, userInfo, days) => {
  setNow(`${year}-07-24 00:00`)
  store.set('$identityType', { identityType: 0 })
  store.set('userInfo', userInfo)
  expect(withoutWarehouseMoveDays(week)).toEqual(days)
})

test('a time without its day can’t be ordered', async () => {
  const { world } = await startTestApp()
  const deliveryTime = ['08:00-13:00']
  // If the entry without `day` weren't filtered out, its time would come first and be selected as
  // "undefined 08:00-13:00".
  const content = [{ deliveryTime }, { day: '07月26日(周日)', deliveryTime }]
  world.answer('/app/city/get/order/deliveryTime', { body: { code: 0, content } })
  const delivery = { way: undefined, days: [], time: '' }
  await renewDeliveryDays({ delivery })
  expect(delivery.time).toBe('07月26日(周日) 08:00-13:00')
})
