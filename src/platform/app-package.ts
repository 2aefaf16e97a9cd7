import { Capacitor, registerPlugin } from '@capacitor/core'
import type { LiveUpdatePlugin } from '@capawesome/capacitor-live-update'
import { loadSimulation } from './simulation'
import { store } from './store'
import { sendHttpRequest, waitForRequests } from './transfer'

// The app's screens come with the installed app or in an update package, which needs the company's signature.
// A new package runs from the next start. If it can't start, the app returns to the installed screens.

const Packages = registerPlugin<LiveUpdatePlugin>('LiveUpdate', { web: loadSimulation })

export async function packageIdsByState() {
  const [running, next, failed] = await Promise.all([
    Packages.getCurrentBundle(),
    Packages.getNextBundle(),
    Packages.getBlockedBundles(),
  ])
  return {
    /** Null while the app runs the screens that were installed with it. */
    running: running.bundleId,
    /** The package that the next start runs. */
    next: next.bundleId,
    /** Packages that could not start on this phone. */
    failed: failed.bundleIds,
  }
}

/**
 * Downloads an update package and checks its signature. The signature is a file beside the package, with `.sig` after
 * the same name. `bundleId` becomes the name of a folder on the phone.
 */
export async function downloadPackage(bundleId: string, address: string) {
  const url = new URL(address)
  if (url.protocol !== 'https:') throw new Error(`Not a safe address: ${address}`)
  const signature = Capacitor.isNativePlatform() ? await downloadSignature(url) : undefined
  await Packages.downloadBundle({ bundleId, url: url.href, signature })
}

async function downloadSignature(address: URL) {
  const beside = new URL(address)
  beside.pathname += '.sig'
  return sendHttpRequest(beside.href, { timeout: 30_000 }, async answer => {
    if (!answer.ok) throw new Error(`No signature at ${beside}`)
    return (await answer.text()).trim()
  })
}

/** Makes the next start run this package. With `null`, it runs the screens that were installed with the app. */
export const usePackageAtNextStart = (bundleId: string | null) => Packages.setNextBundle({ bundleId })

/**
 * Restarts the app with the package that waits for the next start. Before that, waits until all requests have
 * ended and the store is saved.
 */
export async function restartIntoPackage() {
  await waitForRequests()
  await store.written()
  await Packages.reload()
}

/**
 * Reports that the app has started. Without this report, the phone would take the running package for broken and remove
 * it.
 */
export const reportAppStart = () => Packages.ready()
