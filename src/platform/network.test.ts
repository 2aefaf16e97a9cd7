import { expect, test, vi } from 'vitest'
import { toasts } from './dialogs'
import { announceNetworks } from './network'

const phone = vi.hoisted(() => ({ generation: undefined as string | undefined }))
vi.mock('./phone', () => ({ Phone: { getGeneration: async () => phone } }))

test('the user reads which network the phone changes to, once a change', async () => {
  const connection = { type: 'wifi' }
  vi.stubGlobal('navigator', { ...navigator, onLine: true, connection })
  await announceNetworks()
  const change = async (type: string, event = 'online') => {
    toasts.splice(0)
    connection.type = type
    dispatchEvent(new Event(event))
    await new Promise(resolve => setTimeout(resolve, 10))
    return toasts[0]?.text
  }
  expect(await change('wifi')).toBeUndefined()
  expect(await change('cellular')).toBe('当前使用：移动网络!')
  expect(await change('cellular')).toBeUndefined()
  phone.generation = '5G'
  expect(await change('cellular')).toBe('当前使用：5G网络!')
  expect(await change('none', 'offline')).toBe('您的网络断开了，请检查网络连接状态!')
  expect(await change('other')).toBe('当前使用：有线网络!')
  expect(await change('wifi')).toBe('当前使用：WIFI!')
})
