import { Network, type ConnectionStatus } from '@capacitor/network'
import { toast, toasts } from './dialogs'
import { Phone } from './phone'

async function networkText({ connected, connectionType }: ConnectionStatus) {
  if (connectionType === 'wifi') return '当前使用：WIFI!'
  if (connectionType === 'cellular') {
    const { generation = '移动' } = await Phone.getGeneration().catch((): { generation?: string } => ({}))
    return `当前使用：${generation}网络!`
  }
  return connected ? '当前使用：有线网络!' : '您的网络断开了，请检查网络连接状态!'
}

/** Returns whether the phone uses mobile data, which can cost the user money. */
export const isOnCellular = async () => (await Network.getStatus()).connectionType === 'cellular'

/**
 * In milliseconds: the user reads about a new network only if it lasts this long. On a building site the connection
 * comes and goes.
 */
const announceDelay = 3000

/** Shows a message whenever the phone changes to another network. Call this once, when the app starts. */
export async function toastNetworkChanges() {
  let lastText = await networkText(await Network.getStatus())
  let timer: ReturnType<typeof setTimeout> | undefined

  function announceLater() {
    clearTimeout(timer)
    timer = setTimeout(announce, announceDelay)
  }
  async function announce() {
    // Waits while another message is open: it may be about a payment.
    if (toasts.length) return announceLater()
    const text = await networkText(await Network.getStatus())
    // The phone also reports when only the strength of the signal has changed. The text is then the same.
    if (text !== lastText) toast(text)
    lastText = text
  }
  await Network.addListener('networkStatusChange', announceLater)
}

/** Calls `action` whenever the phone is connected again. Returns a function that stops this. */
export function onConnected(action: () => void) {
  const listener = Network.addListener('networkStatusChange', ({ connected }) => {
    if (connected) action()
  })
  return () => void listener.then(({ remove }) => remove())
}
