import { Capacitor } from '@capacitor/core'
import { onPause, onResume, systemName } from './device'
import { uncoverAppWhile } from './dialogs'

/**
 * Apps that this app opens or looks for: their package names on Android, and their URL schemes on an iPhone. The native
 * projects must list them, too.
 */
export const otherApps = {
  alipay: { Android: 'com.eg.android.AlipayGphone', iOS: 'alipay://' },
  qq: { Android: 'com.tencent.mobileqq', iOS: 'mqq://' },
}

export async function isAppInstalled(name: keyof typeof otherApps) {
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.canOpenUrl({ url: otherApps[name][systemName()] })).value
}

/**
 * Waits for the answer of another app. Returns `noAnswer` if the user has been back for two seconds without an answer.
 * The phone may show this app for a moment before it opens the other app: this doesn't end the wait.
 */
export async function waitForOtherApp<T>(answer: Promise<T>, noAnswer: T): Promise<T> {
  const patience = Capacitor.isNativePlatform() ? 2000 : 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let stopListeners: (() => void)[] = []
  const userIsBack = new Promise<T>(resolve => {
    stopListeners = [
      onResume(() => (timer = setTimeout(resolve, patience, noAnswer))),
      onPause(() => clearTimeout(timer)),
    ]
  })
  try {
    return await uncoverAppWhile(Promise.race([answer, userIsBack]))
  } finally {
    clearTimeout(timer)
    stopListeners.forEach(end => end())
  }
}
