import { Capacitor, registerPlugin } from '@capacitor/core'
import type { LiveUpdatePlugin } from '@capawesome/capacitor-live-update'
import { simulation } from './simulation'
import { store } from './store'
import { transfer, untilSent } from './transfer'

// The app's own screens come with it, or in a package that it has loaded since. A package counts only with the company's
// signature. It runs from the next start on, and one that can't start gives way to what came with the app.

const Packages = registerPlugin<LiveUpdatePlugin>('LiveUpdate', { web: simulation })

/** The packages by their ids. */
export async function knownPackages() {
  const [running, next, failed] = await Promise.all([
    Packages.getCurrentBundle(),
    Packages.getNextBundle(),
    Packages.getBlockedBundles(),
  ])
  return {
    /** Nothing when what runs came with the app. */
    running: running.bundleId,
    /** What the next start runs. */
    next: next.bundleId,
    /** They could not start on this phone. */
    failed: failed.bundleIds,
  }
}

/** Loads a package and checks its signature, which lies beside it. The id names a folder on the phone. */
export async function loadPackage(bundleId: string, address: string) {
  const url = new URL(address)
  if (url.protocol !== 'https:') throw new Error(`Not a safe address: ${address}`)
  const signature = Capacitor.isNativePlatform() ? await signatureOf(url) : undefined
  await Packages.downloadBundle({ bundleId, url: url.href, signature })
}

async function signatureOf(address: URL) {
  const beside = new URL(address)
  beside.pathname += '.sig'
  return transfer(beside.href, { timeout: 30_000 }, async answer => {
    if (!answer.ok) throw new Error(`No signature at ${beside}`)
    return (await answer.text()).trim()
  })
}

/** The next start runs this package, or what came with the app. */
export const installPackage = (bundleId: string | null) => Packages.setNextBundle({ bundleId })

/** Starts the app anew, with the package that waits for it, once all that the user has changed is on its way. */
export async function restartIntoPackage() {
  await untilSent()
  await store.written()
  await Packages.reload()
}

/** Says that the app has started: the package that runs may stay. */
export const confirmStart = () => Packages.ready()
