import { credentialKind, readCredential, type LoginFields } from '@/core/user/credential'
import { checkFingerprint } from '@/platform/fingerprint'
import { PhoneFailure } from '@/platform/phone-failure'
import { protect, reveal } from '@/platform/secrets'
import { store } from '@/platform/store'

// A copy of a staff login, encrypted, that outlives the sign-out: the phone's owner signs in with it again.

declare module '@/platform/store' {
  interface Stored {
    fingerprint: string
  }
}

export const hasFingerprintLogin = () => store.get('fingerprint') !== undefined

/** Only a login with account and password can be kept. One that was kept before can be forgotten. */
export const canAllowFingerprint = () => credentialKind() === 'staffAccount' || hasFingerprintLogin()

/** For the switch in the settings: keeps a copy of the login with which staff are signed in, or forgets it. */
export async function allowFingerprintLogin(allowed: boolean) {
  store.remove('fingerprint')
  const login = allowed ? await readCredential() : undefined
  if (login?.kind !== 'staffAccount') return
  const { name, password: psd } = login.fields
  store.set('fingerprint', await protect(JSON.stringify({ name, psd })))
}

/** The login, once the phone has recognised its owner. Throws a `PhoneFailure`. */
export async function fingerprintLogin(): Promise<LoginFields['staffAccount']> {
  await checkFingerprint()
  const copy = await reveal(store.get('fingerprint') ?? '')
  if (!copy) throw new PhoneFailure('missing', '指纹登录已失效，请使用密码登录')
  const { name, psd: password } = JSON.parse(copy)
  return { name, password }
}
