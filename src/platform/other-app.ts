import { Capacitor } from '@capacitor/core'
import { onPause, onResume, systemName } from './device'
import { whileUserActs } from './dialogs'

/** Android knows an app by its package, an iPhone by the addresses that it opens. The native projects name them, too. */
export const apps = {
  alipay: { Android: 'com.eg.android.AlipayGphone', iOS: 'alipay://' },
  qq: { Android: 'com.tencent.mobileqq', iOS: 'mqq://' },
}

/** Whether the phone has an app. */
export async function hasApp(name: keyof typeof apps) {
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.canOpenUrl({ url: apps[name][systemName()] })).value
}

/**
 * What another app answers, in which the user now acts. Whoever comes back by himself brings no answer: `silence` takes its
 * place once he has been here for a moment. An answer comes shortly before him or after, and on the way to the other app
 * the phone may show this one once more.
 */
export async function inOtherApp<T>(answer: Promise<T>, silence: T): Promise<T> {
  const moment = Capacitor.isNativePlatform() ? 2000 : 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let ends: (() => void)[] = []
  const isBack = new Promise<T>(resolve => {
    ends = [
      onResume(() => (timer = setTimeout(resolve, moment, silence))),
      onPause(() => clearTimeout(timer)),
    ]
  })
  try {
    return await whileUserActs(Promise.race([answer, isBack]))
  } finally {
    clearTimeout(timer)
    ends.forEach(end => end())
  }
}
