/*
 * Mounts a `ViewHost` around a screen whose drawing depends on the shared `order` ref, breaks that
 * screen while it is shown, and checks that the error message gives way to the screen after a
 * retry.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { page, registerScreens } from './screens'
import ViewHost from './ViewHost.vue'
import { View } from './views'

test('a screen that can’t be drawn any more offers a way out, and may work the next time', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const order = ref<{ lines: string[] } | undefined>({ lines: ['漆'] })
  const Order = { render: () => h('p', order.value!.lines.join()) }
  registerScreens({ order: page(async () => ({ default: Order })) })
  const view = new View('order', 'order', {}, undefined)
  const app = createApp(() => h(ViewHost, { view, visible: true, top: true }))
  // In a test, Vue throws the error of the screen again. The built app only logs it and keeps running.
  app.config.errorHandler = () => {}
  app.mount(document.body.appendChild(document.createElement('div')))
  await screen.findByText('漆')

  // The screen reads `lines` of this value, so its next render throws.
  order.value = undefined
  await screen.findByText('页面加载失败')
  // The data must be back before the tap, or the retry would fail in the same render.
  order.value = { lines: ['砂纸'] }
  await userEvent.click(screen.getByText('重试'))
  await screen.findByText('砂纸')
  expect(screen.queryByText('页面加载失败')).toBeNull()
})
