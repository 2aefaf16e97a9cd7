/*
 * Mounts `Loaded.vue` over a `useLoad` source whose requests the test answers, and checks where a
 * failure appears and when the source asks again. The last test calls `useLoad` alone and compares
 * its data across repeated loads.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h } from 'vue'
import { expect, test, vi } from 'vitest'
import { Refusal, TransportFailure } from '@/core/server/request'
import { useLoad, type Load } from '@/core/server/work'
import { toasts } from '@/platform/dialogs'
import Loaded from './Loaded.vue'

const refuse = async () => Promise.reject(new Refusal({ code: -1, message: '系统繁忙', content: null }))

/**
 * Vue runs `setup` during `mount`, so `load` is set before it is returned.
 */
function show(ask: () => Promise<string[]>) {
  let load!: Load<string[]>['load']
  const app = createApp({
    setup() {
      const list = useLoad(ask)
      load = list.load
      return () => h(Loaded<string[]>, { of: list }, { default: ({ data }: { data: string[] }) => data })
    },
  })
  app.mount(document.body.appendChild(document.createElement('div')))
  return load
}

test('what was loaded stays when a refresh fails, and only then a toast tells why', async () => {
  const ask = vi.fn<() => Promise<string[]>>(refuse)
  const load = show(ask)
  await screen.findByText('系统繁忙')
  expect(toasts).toHaveLength(0)

  // Holds for one call only. After it `ask` refuses again, so the `load()` below fails while 漆 is
  // shown.
  ask.mockResolvedValueOnce(['漆'])
  await userEvent.click(screen.getByText('重试'))
  await screen.findByText('漆')
  await load()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('系统繁忙'))
  screen.getByText('漆')

  ask.mockResolvedValueOnce([])
  await load()
  await screen.findByText('暂无数据')
})

test('what the phone could not ask for without a connection comes once it has one, what was refused does not', async () => {
  const ask = vi.fn<() => Promise<string[]>>(refuse)
  ask.mockRejectedValueOnce(new TransportFailure('abort'))
  show(ask)
  await screen.findByText('网络连接中断，请重试！')
  dispatchEvent(new Event('online'))
  await screen.findByText('系统繁忙')
  // The refusal came from a server that was reached, so a new connection asks nothing: the count
  // stays at two.
  dispatchEvent(new Event('online'))
  await Promise.resolve()
  expect(ask).toHaveBeenCalledTimes(2)
})

test('an answer that says the same as before takes the place of what the screen has changed since', async () => {
  const { data, load } = useLoad(async () => ['漆'])
  await load()
  const before = data.value
  await load()
  // `ask` makes a new array each time, yet an equal answer leaves the old one in place.
  expect(data.value).toBe(before)
  data.value = []
  await load()
  expect(data.value).toEqual(['漆'])
})
