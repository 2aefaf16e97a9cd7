/*
 * Has the phone check its owner's fingerprint and turns a failure into a `PhoneFailure` with a
 * text for the user. In a browser, a simulation stands in for the phone's dialog.
 */
import { Capacitor } from '@capacitor/core'
import { uncoverAppWhile } from './dialogs'
import { PhoneFailure } from './phone-failure'
import { loadSimulation } from './simulation'

const texts: Record<string, string> = {
  authenticationFailed: '指纹匹配失败，请重新输入',
  biometryLockout: '指纹识别失败次数超出限制，请使用其它方式进行认证',
}

/** Waits until the phone has recognised its owner's fingerprint. Throws a `PhoneFailure`. */
export async function mustMatchFingerprint() {
  try {
    await authenticate()
  } catch (error) {
    // Passes on a failure that already has its final form; the code below would replace its text.
    if (error instanceof PhoneFailure) throw error
    const { code } = error as { code: string }
    // A code without its own text appears in the message, so `userCancel` gives
    // "指纹识别失败(userCancel)，请重试".
    throw new PhoneFailure('failed', texts[code] ?? `指纹识别失败(${code})，请重试`)
  }
}

async function authenticate() {
  if (!Capacitor.isNativePlatform()) return (await loadSimulation()).simulateFingerprint()
  const { BiometricAuth } = await import('@aparajita/capacitor-biometric-auth')
  const dialog = { reason: '登录Quendry', androidTitle: '指纹登录', cancelTitle: '取消' }
  return uncoverAppWhile(BiometricAuth.authenticate(dialog))
}
