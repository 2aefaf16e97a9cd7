/*
 * Opens the province map in the running app with a fixed clock and a signed-in seller, then judges
 * it by its circles, tooltips and messages. The map is drawn asynchronously, so the tests wait for
 * the circles before they read them. Failures are provoked by replacing the map key, the district
 * answers or `fetch` between retries.
 */
import { expect, test, vi } from 'vitest'
import { pressBack, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { signInAs } from '../../test/sign-in'
import { settings } from '@/core/app/settings'

const view = 'page/receingMap/receingMap'

async function start() {
  setNow('2026-12-26 10:00')
  const app = await startTestApp()
  await signInAs('seller')
  return app
}

const circles = () => [...document.querySelectorAll('.around')]
const isDrawn = () => vi.waitFor(() => expect(circles()).toHaveLength(21))

test('every city of the province tells what was shipped there; the six with the most stand out', async () => {
  const { user, open } = await start()
  const read = async () => {
    await open({ view })
    await isDrawn()
    const told: string[] = []
    for (const circle of circles()) {
      await user.hover(circle)
      // Takes the last tooltip in the document, so that one left over from an earlier circle isn't
      // read instead.
      told.push([...document.querySelectorAll('.leaflet-tooltip')].at(-1)!.textContent)
    }
    return told
  }
  const told = await read()
  const quantities = told.map(text => Number(/出货数量：(\d+)/.exec(text)![1]))
  expect(new Set(told.map(text => text.split('\n')[0])).size).toBe(21)
  expect(quantities).toEqual(quantities.toSorted((one, other) => other - one))
  // The circles follow the sorted quantities, so indexes 0 to 5 are the largest cities and 6 to 20
  // must lack this text.
  expect(told.map(text => text.includes('收货数量'))).toEqual(quantities.map((_, index) => index < 6))

  pressBack()
  await vi.waitFor(() => expect(circles()).toEqual([]))
  // Each opening draws 21 new quantities between 0 and 1000, so the same texts would mean that the
  // old map was kept.
  expect(await read()).not.toEqual(told)
})

test('another month changes its label alone, and can be taken back', async () => {
  const { user, open, sent } = await start()
  const { findByText, findByLabelText, getByLabelText, queryByLabelText, getByText, queryByText } =
    await open({ view })
  await isDrawn()
  const label = () => getByLabelText<HTMLInputElement>('月份').value
  expect(label()).toBe('2026年12月')
  expect(queryByLabelText('回到本月')).toBeNull()

  await user.click(getByLabelText('月份'))
  await user.click(await findByText('2017'))
  await findByText('02')
  expect(queryByText('01')).toBeNull()
  await user.click(getByText('确认'))
  await vi.waitFor(() => expect(label()).toBe('2017年12月'))
  await user.click(await findByLabelText('回到本月'))
  expect(label()).toBe('2026年12月')
  expect(sent('/amap/v3/config/district')).toHaveLength(1)
})

test('why there is no map is said once, and the user can ask again', async () => {
  const { user, open, world } = await start()
  const { key } = settings.amap
  // `settings` is shared, so the key is put back before the first retry, which would otherwise
  // stop at the same message.
  settings.amap.key = ''
  const { findByText, getByText } = await open({ view })
  await findByText('地图服务尚未开通！')
  settings.amap.key = key

  const retry = () => user.click(getByText('重试'))
  world.answer('/amap/v3/config/district', { body: { status: '0', info: 'INVALID_USER_KEY' } })
  await retry()
  await findByText('INVALID_USER_KEY')
  world.answer('/amap/v3/config/district', { body: { status: '0', info: '' } })
  await retry()
  await findByText('获取四川省经纬度失败!')
  // Only the next call fails. Later calls reach the wrapped `fetch` again, so the last retry can
  // draw the map.
  vi.stubGlobal('fetch', vi.fn(fetch).mockRejectedValueOnce(new TypeError('cut off')))
  await retry()
  await findByText('网络连接中断，请重试！')
  await retry()
  await isDrawn()
})
