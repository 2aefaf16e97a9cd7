import { Capacitor } from '@capacitor/core'
import { readJson } from './json'
import { Phone } from './phone'
import { isSimulated } from './simulation'
import { store } from './store'

declare module './store' {
  interface Stored {
    /** By their ids, the newest last. */
    openedMessages: (string | number)[]
  }
}

/** Where a tap on a push message leads. */
export interface PushPayload {
  banner?: string
  info?: string
}

let tapped: (payload: PushPayload) => unknown = () => {}
let listening = false

/**
 * Reports the taps on push messages; the newest handler gets them, and answers once it has opened what they lead to. The
 * first call asks the user whether the app may notify him. In a browser the event "push" stands for a tap, with the payload
 * as its detail.
 */
export function onPushTap(handler: typeof tapped) {
  tapped = handler
  if (listening) return
  listening = true
  if (Capacitor.isNativePlatform()) void listen()
  else if (isSimulated())
    addEventListener('push', event => tapped((event as CustomEvent<PushPayload>).detail))
}

async function listen() {
  const { PushNotifications, LocalNotifications } = await plugins()
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification: { id, data } }) =>
    openOnce(id, data),
  )
  await LocalNotifications.addListener(
    'localNotificationActionPerformed',
    ({ notification: { id, extra } }) => openOnce(id, extra),
  )
  // The system shows no message that comes while the app runs.
  let id = Math.trunc(Date.now() / 1000)
  await PushNotifications.addListener(
    'pushNotificationReceived',
    ({ title = '', body = '', data: extra }) => {
      // As an exact one it would first send the user to the phone's settings for alarms.
      const notification = { id: ++id, title, body, extra, isExactNotification: false }
      void LocalNotifications.schedule({ notifications: [notification] })
    },
  )
  if ((await PushNotifications.requestPermissions()).receive !== 'granted') return
  if (Capacitor.getPlatform() === 'ios' || (await Phone.canReceivePush()).value)
    await PushNotifications.register()
}

/** Android hands a tap over again when it has ended the app since, and the user comes back to it. */
async function openOnce(message: string | number, data: Parameters<typeof payloadOf>[0]) {
  const opened = () => store.list('openedMessages')
  if (opened().includes(message)) return
  await tapped(payloadOf(data))
  store.set('openedMessages', [...opened(), message].slice(-20))
}

/** The payload stands in the message's data or, as a record or as JSON, in a field of its own there. */
function payloadOf(data?: { payload?: PushPayload | string } & PushPayload): PushPayload {
  const payload = data?.payload ?? data ?? {}
  return typeof payload === 'string' ? (readJson<PushPayload>(payload) ?? {}) : payload
}

/** Takes the app's messages out of the phone's list. */
export async function removeNotifications() {
  if (!Capacitor.isNativePlatform()) return
  const { PushNotifications, LocalNotifications } = await plugins()
  await Promise.all([
    PushNotifications.removeAllDeliveredNotifications(),
    LocalNotifications.removeAllDeliveredNotifications(),
  ])
}

const plugins = async () => ({
  ...(await import('@capacitor/push-notifications')),
  ...(await import('@capacitor/local-notifications')),
})
