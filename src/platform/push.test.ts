/*
 * Follows a push message from its arrival to the tap on it, with both notification plugins
 * replaced by mocks. The listeners that `onPushTap` adds land in `phone.listeners`, where the test
 * calls them as the phone would.
 */
import { expect, test, vi } from 'vitest'
import { onPhone } from '../../test/phone'
import { onPushTap } from './push'
import { store } from './store'

const phone = vi.hoisted(() => ({
  listeners: {} as Record<string, (event: object) => void>,
  addListener: async (event: string, listener: (event: object) => void) =>
    void (phone.listeners[event] = listener),
  isRegistered: false,
  shown: [] as string[],
}))

// An Android phone with an app that was built without the company's key for push messages.
vi.mock('./phone', () => ({ Phone: { canReceivePush: async () => ({ value: false }) } }))
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    addListener: phone.addListener,
    // Permission is granted, so only `canReceivePush` can keep the app from registering.
    requestPermissions: async () => ({ receive: 'granted' }),
    register: async () => (phone.isRegistered = true),
  },
}))
vi.mock('@capacitor/local-notifications', () => ({
  LocalNotifications: {
    addListener: phone.addListener,
    // A notification counts as exact unless it says otherwise. If the app left the flag out,
    // "settings for alarms" would appear instead of the title.
    schedule: async ({
      notifications,
    }: {
      notifications: { title: string; isExactNotification?: boolean }[]
    }) =>
      phone.shown.push(
        ...notifications.map(({ title, isExactNotification = true }) =>
          isExactNotification ? 'settings for alarms' : title,
        ),
      ),
  },
}))

test('a message is shown while the app runs, and an app that can get none never asks for them', async () => {
  onPhone()
  const tapped = vi.fn()
  onPushTap(tapped)
  // This listener is added last, so the one for taps is there as well.
  await vi.waitFor(() => expect(phone.listeners.pushNotificationReceived).toBeDefined())
  phone.listeners.pushNotificationReceived!({ title: '发货通知', data: { payload: '{"banner":"order&7"}' } })
  expect(phone.shown).toEqual(['发货通知'])
  const tap = { notification: { id: 1, extra: { payload: '{"banner":"order&7"}' } } }
  phone.listeners.localNotificationActionPerformed!(tap)
  // The id is stored only after the handler has finished. A second tap before that would open the
  // message again.
  await vi.waitFor(() => expect(store.list('openedMessages')).toEqual([1]))
  // Android reports the same tap again after it has closed the app.
  phone.listeners.localNotificationActionPerformed!(tap)
  expect(tapped.mock.calls).toEqual([[{ banner: 'order&7' }]])
  expect(phone.isRegistered).toBe(false)
})
