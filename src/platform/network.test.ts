/*
 * Plays network changes to the app with fake timers and reads the first toast after each. The
 * steps build on each other: whether a change is announced depends on the network that the steps
 * before it left behind.
 */
import { expect, test, vi } from 'vitest'
import { toast, toasts } from './dialogs'
import { toastNetworkChanges } from './network'

/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory uses has to be hoisted
 * too.
 */
const phone = vi.hoisted(() => ({ generation: undefined as string | undefined }))
vi.mock('./phone', () => ({ Phone: { getGeneration: async () => phone } }))

test('the user reads which network the phone changes to once it lasts, and after what he is reading', async () => {
  vi.useFakeTimers()
  const line = { ...navigator, onLine: true, connection: { type: 'wifi' } }
  vi.stubGlobal('navigator', line)
  await toastNetworkChanges()
  const shownText = () => toasts[0]?.text
  function change(type: string) {
    line.connection.type = type
    line.onLine = type !== 'none'
    dispatchEvent(new Event(line.onLine ? 'online' : 'offline'))
  }
  async function changeFor(type: string) {
    await vi.advanceTimersByTimeAsync(10_000)
    change(type)
    await vi.advanceTimersByTimeAsync(4000)
    return shownText()
  }
  expect(await changeFor('wifi')).toBeUndefined()
  expect(await changeFor('cellular')).toBe('当前使用：移动网络!')
  expect(await changeFor('cellular')).toBeUndefined()
  // The type stays `cellular`, but the new generation changes the text, and so the user is told.
  phone.generation = '5G'
  expect(await changeFor('cellular')).toBe('当前使用：5G网络!')
  expect(await changeFor('none')).toBe('您的网络断开了，请检查网络连接状态!')
  expect(await changeFor('other')).toBe('当前使用：有线网络!')
  expect(await changeFor('wifi')).toBe('当前使用：WIFI!')

  await vi.advanceTimersByTimeAsync(10_000)
  // Each state lasts one second, too short for a toast. The series ends on `wifi`, where it began,
  // so nothing is left to announce afterwards.
  for (const type of ['none', 'wifi', 'none', 'wifi']) {
    change(type)
    await vi.advanceTimersByTimeAsync(1000)
    expect(shownText()).toBeUndefined()
  }
  expect(await changeFor('wifi')).toBeUndefined()

  // The connection breaks at 0 s and another toast comes at 2 s. That one still shows at 4 s, and
  // the network's message has followed by 7 s.
  change('none')
  await vi.advanceTimersByTimeAsync(2000)
  toast('支付成功')
  await vi.advanceTimersByTimeAsync(2000)
  expect(shownText()).toBe('支付成功')
  await vi.advanceTimersByTimeAsync(3000)
  expect(shownText()).toBe('您的网络断开了，请检查网络连接状态!')
})
