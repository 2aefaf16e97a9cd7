/*
 * Checks which reason `currentPosition` gives for a failure, and when it gives up rather than let
 * Android ask the user. The plugin is a mock, while `setPosition` controls the web view's answer,
 * so the two sources can differ.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { onPhone, pluginError } from '../../test/phone'
import { storePosition, setPosition } from '../../test/position'
import { currentPosition } from './position'

/**
 * `vi.mock` runs before the imports, so the mocks that it uses must be hoisted too.
 */
const { checkPermissions, getCurrentPosition } = vi.hoisted(() => ({
  checkPermissions: vi.fn(),
  getCurrentPosition: vi.fn(),
}))
vi.mock('@capacitor/geolocation', () => ({ Geolocation: { checkPermissions, getCurrentPosition } }))

beforeEach(() => setPosition(storePosition))
const precise = { location: 'granted', coarseLocation: 'granted' }
const rough = { location: 'prompt', coarseLocation: 'granted' }
const switchedOff = pluginError('Location services are not enabled.', 'OS-PLUG-GLOC-0007')

test('a phone whose location is switched off says so at once', async () => {
  onPhone('android')
  // Code 3 has no entry in `failureReasons`: if the web view were asked, the reason would be
  // "failed" instead of "switchedOff".
  setPosition({ code: 3 })
  checkPermissions.mockRejectedValueOnce(switchedOff)
  const failure = { reason: 'switchedOff', message: '请检查手机定位（GPS）是否开启' }
  await expect(currentPosition()).rejects.toMatchObject(failure)
  onPhone('ios')
  getCurrentPosition.mockRejectedValueOnce(switchedOff)
  await expect(currentPosition()).rejects.toMatchObject(failure)
})

test('Android asks for the precise position only when the user is waiting for it', async () => {
  onPhone('android')
  checkPermissions.mockResolvedValue(rough)
  await expect(currentPosition({ isQuiet: true })).rejects.toMatchObject({ reason: 'refused' })
  await expect(currentPosition()).resolves.toMatchObject(storePosition)
  // These two answers take precedence over `rough`, one per call. A failed check other than
  // "switchedOff" counts as precise, so even the quiet call goes on to the web view.
  checkPermissions.mockResolvedValueOnce(precise).mockRejectedValueOnce(pluginError('', 'UNIMPLEMENTED'))
  await expect(currentPosition({ isQuiet: true })).resolves.toMatchObject(storePosition)
  await expect(currentPosition({ isQuiet: true })).resolves.toMatchObject(storePosition)
})
