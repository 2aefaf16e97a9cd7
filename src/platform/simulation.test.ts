/*
 * Checks that production mode rejects requests for phone services in a browser.
 */
import { expect, test, vi } from 'vitest'
import { choices } from './dialogs'
import { installedPaymentApps } from './payment'
import { installedShareApps } from './sharing'
import { getWeChatLoginCode } from './wechat'

test('a release simulates no service of the phone in a browser', async () => {
  // `loadSimulation` reads the mode at each call, so setting it after the imports suffices.
  vi.stubEnv('MODE', 'production')
  for (const ask of [getWeChatLoginCode, installedPaymentApps, installedShareApps])
    await expect(ask()).rejects.toThrow('此功能不支持')
  expect(choices).toEqual([])
})
