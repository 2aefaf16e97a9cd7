import { expect, test, vi } from 'vitest'
import { choices } from './dialogs'
import { payChannels } from './payment'
import { shareServices } from './sharing'
import { signInWithWeChat } from './wechat'

test('a release simulates no service of the phone in a browser', async () => {
  vi.stubEnv('MODE', 'production')
  for (const ask of [signInWithWeChat, payChannels, shareServices])
    await expect(ask()).rejects.toThrow('此功能不支持')
  expect(choices).toEqual([])
})
