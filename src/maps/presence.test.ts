import { expect, test, vi } from 'vitest'
import { trackServices } from '../../backend/maps/amap-tracks'
import { startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { comeBack } from '../../test/phone'
import { storePosition, setPosition } from '../../test/position'
import { questions, toasts } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { usePresenceAtAddress, useTrackedPresenceAtStore, type Presence } from './presence'

const address = '四川省成都市武侯区天府大道中段88号'
const passMinutes = (minutes: number) => setNow(Date.now() + minutes * 60_000)
const away = { latitude: storePosition.latitude + 0.0099 }

let make: () => Presence
let presence: Presence
registerScreens({
  looking: page(async () => ({
    default: {
      setup() {
        presence = make()
        return () => null
      },
    },
  })),
})

async function open(use: () => Presence) {
  make = use
  const app = await startTestApp()
  await app.open({ view: 'looking' })
  return { ...app, presence }
}

test('a screen that looks by itself asks and says nothing, until the user asks', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  setPosition({ code: 1 })
  const { world } = await open(() => usePresenceAtAddress(address))
  const unknown = { status: '404', msg: '无数据' }
  world.answer('/map/geocoder', { body: unknown })
  presence.keepLooking()
  await vi.advanceTimersByTimeAsync(30_000)
  await vi.waitFor(() => expect(world.log).toHaveLength(1))
  expect([questions.length, toasts.length, presence.isLocating.value]).toEqual([0, 0, false])

  const asked = presence.refresh()
  await vi.waitFor(() => expect(questions[0]?.text).toBe('您还没有开启定位权限'))
  setPosition(storePosition)
  questions[0]!.answer('no')
  await asked
  expect(toasts[0]?.text).toBe('定位失败，请重新获取定位信息！')
  await vi.advanceTimersByTimeAsync(30_000)
  await vi.waitFor(() => expect(presence.isThere.value).toBe(true))
  expect(toasts).toHaveLength(1)
})

test('who asks while the screen looks by itself hears what comes of it', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  setPosition(away)
  const { world } = await open(() => usePresenceAtAddress(address))
  const release = world.answer('/map/geocoder', { delay: Infinity })
  presence.keepLooking()
  await vi.advanceTimersByTimeAsync(30_000)
  void presence.refresh()
  release()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('手机定位已更新！'))
  await vi.waitFor(() => expect(presence.isThere.value).toBe(false))
})

test('a position that has grown old is looked for again, and forgotten when there is none', async () => {
  setPosition(storePosition)
  await open(() => usePresenceAtAddress(address))
  await presence.look()
  setPosition(away)
  passMinutes(4)
  comeBack()
  await expect(presence.renew()).resolves.toMatchObject(storePosition)

  passMinutes(6)
  comeBack()
  expect([presence.isThere.value, presence.isLocating.value]).toEqual([undefined, true])
  await vi.waitFor(() => expect(presence.isThere.value).toBe(false))

  setPosition({ code: 3 })
  passMinutes(6)
  await expect(presence.renew()).resolves.toBeUndefined()
  expect(toasts[0]?.text).toBe('定位失败，请重新获取定位信息！')
  setPosition(storePosition)
  await expect(presence.renew()).resolves.toMatchObject(storePosition)

  setPosition(away)
  // The phone's clock is set back, so the last position is outdated.
  passMinutes(-60)
  await expect(presence.renew()).resolves.toMatchObject(away)
})

test('nobody is within reach of a place that is not known', async () => {
  setPosition(storePosition)
  await open(() => usePresenceAtAddress('月球'))
  await presence.look()
  expect(toasts.map(({ text }) => text)).toEqual(['【月球】信息异常，请联系客服检查！'])
  expect([presence.here.value?.province, presence.isThere.value]).toEqual(['四川省', undefined])
})

test("the track service keeps a store's ring; one that it hides counts as reached", async () => {
  setPosition(away)
  const { world } = await open(() => useTrackedPresenceAtStore({ province: '四川省', address }))
  await presence.look()
  expect(presence.isThere.value).toBe(false)
  setPosition(storePosition)
  await presence.look()
  expect(presence.isThere.value).toBe(true)
  expect(trackServices(world)).toMatchObject([{ name: '四川省', rings: [{ name: address }] }])

  setPosition(away)
  const next = await open(() => useTrackedPresenceAtStore({ province: '四川省', address }))
  next.world.answer('/amap/v1/track/geofence/list', { body: { errcode: 10044, errdetail: '额度已用完' } })
  await presence.look()
  expect([presence.isThere.value, toasts.length]).toEqual([true, 0])
})
