import { Capacitor } from '@capacitor/core'
import { readJson } from './json'
import { Phone } from './phone'
import { isPhoneSimulated } from './simulation'
import { store } from './store'

declare module './store' {
  interface Stored {
    /** The ids of the messages that the user has opened, the newest last. */
    openedMessages: (string | number)[]
  }
}

/**
 * Says what a tap on a push message opens. `banner` is a web address, or names a screen. `info` is the title of the web
 * page.
 */
export interface PushPayload {
  banner?: string
  info?: string
}

let tapHandler: (payload: PushPayload) => unknown = () => {}
let isListening = false

/**
 * Calls `handler` when the user taps a push message. A later call replaces the handler. The first call asks the user to
 * allow push messages.
 * The handler must not return before the screen is open: the message then counts as opened. To simulate a tap in a
 * browser, dispatch the event "push" with the payload as `detail`.
 */
export function onPushTap(handler: typeof tapHandler) {
  tapHandler = handler
  if (isListening) return
  isListening = true
  if (Capacitor.isNativePlatform()) void listenToPlugins()
  else if (isPhoneSimulated())
    addEventListener('push', event => tapHandler((event as CustomEvent<PushPayload>).detail))
}

async function listenToPlugins() {
  const { PushNotifications, LocalNotifications } = await loadPlugins()
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification: { id, data } }) =>
    openOnce(id, data),
  )
  await LocalNotifications.addListener(
    'localNotificationActionPerformed',
    ({ notification: { id, extra } }) => openOnce(id, extra),
  )
  // While the app is open, the phone doesn't show push messages: the app shows them itself. The ids of these messages
  // count up from the current time, so that no id comes twice.
  let id = Math.trunc(Date.now() / 1000)
  await PushNotifications.addListener(
    'pushNotificationReceived',
    ({ title = '', body = '', data: extra }) => {
      // For an exact notification, the user would first have to allow alarms in the phone's settings.
      const notification = { id: ++id, title, body, extra, isExactNotification: false }
      void LocalNotifications.schedule({ notifications: [notification] })
    },
  )
  if ((await PushNotifications.requestPermissions()).receive !== 'granted') return
  if (Capacitor.getPlatform() === 'ios' || (await Phone.canReceivePush()).value)
    await PushNotifications.register()
}

/**
 * Opens a message that the user has tapped, but only once: Android reports the same tap again if it has closed the app
 * and the user comes back.
 */
async function openOnce(message: string | number, data: Parameters<typeof payloadIn>[0]) {
  const opened = () => store.list('openedMessages')
  if (opened().includes(message)) return
  await tapHandler(payloadIn(data))
  store.set('openedMessages', [...opened(), message].slice(-20))
}

/**
 * Returns the payload from the data of a message. The data is the payload itself, or contains it in `payload`, as a
 * record or as JSON.
 */
function payloadIn(data?: { payload?: PushPayload | string } & PushPayload): PushPayload {
  const payload = data?.payload ?? data ?? {}
  return typeof payload === 'string' ? (readJson<PushPayload>(payload) ?? {}) : payload
}

export async function removeNotifications() {
  if (!Capacitor.isNativePlatform()) return
  const { PushNotifications, LocalNotifications } = await loadPlugins()
  await Promise.all([
    PushNotifications.removeAllDeliveredNotifications(),
    LocalNotifications.removeAllDeliveredNotifications(),
  ])
}

const loadPlugins = async () => ({
  ...(await import('@capacitor/push-notifications')),
  ...(await import('@capacitor/local-notifications')),
})
