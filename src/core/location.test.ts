/*
 * Runs `locateUser` in a test app with a stubbed geolocation and checks its three outcomes: a
 * place with names, no place, and a question to the user. `phoneAnswers` must come before
 * `locateUser`, which gets its position from the stub.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { questions } from '@/platform/dialogs'
import { locateUser } from './location'

const coords = { longitude: 104.06, latitude: 30.57, accuracy: 20 }

/**
 * An answer with `coords` goes to the success callback, one with `code` to the error callback,
 * both at once.
 */
const phoneAnswers = (answer: { coords: typeof coords } | { code: number }) =>
  vi.stubGlobal('navigator', {
    ...navigator,
    geolocation: {
      getCurrentPosition: (found: (answer: object) => void, failed: (error: object) => void) =>
        'coords' in answer ? found(answer) : failed(answer),
    },
  })

test('the place of the phone has a province and a city', async () => {
  await startTestApp()
  phoneAnswers({ coords })
  await expect(locateUser()).resolves.toMatchObject({ ...coords, province: '四川省', city: '成都市' })
})

test('without a readable answer there is no place', async () => {
  const { world } = await startTestApp()
  phoneAnswers({ coords })
  // The position is found here, but coordinates without a readable address don't count as a place.
  world.answer('/map/geocoder', { body: '<html>' })
  await expect(locateUser()).resolves.toBeUndefined()
})

test('who refused the position is offered the settings', async () => {
  await startTestApp()
  phoneAnswers({ code: 1 })
  // Not awaited yet, because the question is only answered further down.
  const place = locateUser()
  await vi.waitFor(() => expect(questions[0]?.text).toBe('您还没有开启定位权限'))
  questions[0]!.answer('no')
  await expect(place).resolves.toBeUndefined()
})
