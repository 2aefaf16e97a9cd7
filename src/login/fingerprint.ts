import { storedLoginKind, readCredential, type LoginFields } from '@/core/user/credential'
import { mustMatchFingerprint } from '@/platform/fingerprint'
import { PhoneFailure } from '@/platform/phone-failure'
import { encryptText, decryptText } from '@/platform/secrets'
import { store } from '@/platform/store'

// An encrypted copy of a staff login. It stays on the phone after the user has signed out: the user signs in again with
// a fingerprint.

declare module '@/platform/store' {
  interface Stored {
    fingerprint: string
  }
}

export const hasFingerprintLogin = () => store.get('fingerprint') !== undefined

/** Only a login with account and password can be stored, but an older copy can always be deleted. */
export const canSwitchFingerprintLogin = () => storedLoginKind() === 'staffAccount' || hasFingerprintLogin()

/** Stores a copy of the present staff login for the fingerprint, or deletes the copy. */
export async function setFingerprintLogin(isAllowed: boolean) {
  store.remove('fingerprint')
  const login = isAllowed ? await readCredential() : undefined
  if (login?.kind !== 'staffAccount') return
  const { name, password: psd } = login.fields
  store.set('fingerprint', await encryptText(JSON.stringify({ name, psd })))
}

/**
 * Asks for the fingerprint, then returns the stored login. Throws a `PhoneFailure` if the phone doesn't recognise the
 * user.
 */
export async function readFingerprintLogin(): Promise<LoginFields['staffAccount']> {
  await mustMatchFingerprint()
  const copy = await decryptText(store.get('fingerprint') ?? '')
  if (!copy) throw new PhoneFailure('missing', '指纹登录已失效，请使用密码登录')
  const { name, psd: password } = JSON.parse(copy)
  return { name, password }
}
