import { Network, type ConnectionStatus } from '@capacitor/network'
import { toast, toasts } from './dialogs'
import { Phone } from './phone'

async function describe({ connected, connectionType }: ConnectionStatus) {
  if (connectionType === 'wifi') return '当前使用：WIFI!'
  if (connectionType === 'cellular') {
    const { generation = '移动' } = await Phone.getGeneration().catch((): { generation?: string } => ({}))
    return `当前使用：${generation}网络!`
  }
  return connected ? '当前使用：有线网络!' : '您的网络断开了，请检查网络连接状态!'
}

/** Whether what is loaded now may cost the user money. */
export const isOnCellular = async () => (await Network.getStatus()).connectionType === 'cellular'

/** So long a network lasts before the user reads of it: on a building site the line comes and goes. */
const lasting = 3000

/** From now on the user reads which network the phone changes to. */
export async function announceNetworks() {
  let known = await describe(await Network.getStatus())
  let timer: ReturnType<typeof setTimeout> | undefined

  function tellLater() {
    clearTimeout(timer)
    timer = setTimeout(tell, lasting)
  }
  async function tell() {
    // It can be that he has just paid: he reads that first.
    if (toasts.length) return tellLater()
    const text = await describe(await Network.getStatus())
    // The phone also reports when only the signal changes.
    if (text !== known) toast(text)
    known = text
  }
  await Network.addListener('networkStatusChange', tellLater)
}

/** Runs the action whenever the phone is connected anew; gives the function that ends it. */
export function onConnected(action: () => void) {
  const listener = Network.addListener('networkStatusChange', ({ connected }) => {
    if (connected) action()
  })
  return () => void listener.then(({ remove }) => remove())
}
