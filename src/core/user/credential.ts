import { encryptText, decryptText } from '@/platform/secrets'
import { store, type StoreKey } from '@/platform/store'
import { settings } from '../app/settings'

// The login data with which the app signs the user in again. The store holds one login at a time, encrypted.

/** The ways to log in, each with the fields that its request takes. */
export interface LoginFields {
  /** The password in Base64, as it is sent. */
  staffAccount: { name: string; password: string }
  staffWeChat: { openId: string }
  /** `password` is the code from the text message. */
  staffCode: { phone: string; password: string }
  memberWeChat: { openId: string }
  memberCode: { mobile: string; password: string }
}

export type LoginKind = keyof LoginFields
export type Credential = { [Kind in LoginKind]: { kind: Kind; fields: LoginFields[Kind] } }[LoginKind]

/** A login with its encrypted text from the store. */
export type StoredCredential = Credential & { secret: string }

declare module '@/platform/store' {
  interface Stored {
    // The stored login, encrypted
    Acc_pass: string
    qdrOpenIdE: string
    openId: string
    loginSMSCode: string
    credentialKind: LoginKind | 'visitor'
    /** Set when the server has refused the stored login for good. */
    isLoginRefused: 'true'
  }
}

const keys = {
  staffAccount: 'Acc_pass',
  staffWeChat: 'qdrOpenIdE',
  staffCode: 'loginSMSCode',
  memberWeChat: 'openId',
  memberCode: 'loginSMSCode',
} as const satisfies Record<LoginKind, StoreKey>

/** The kind of login is stored unencrypted: some rules need it at once and can't wait until the login is decrypted. */
const kindKey = 'credentialKind'

export async function encryptCredential(credential: Credential): Promise<StoredCredential> {
  return { ...credential, secret: await encryptText(JSON.stringify(credential.fields)) }
}

/** Stores this login in place of any other. */
export function storeCredential({ kind, fields, secret }: StoredCredential) {
  removeCredential()
  store.set(keys[kind], secret)
  store.set(kindKey, 'openId' in fields && isVisitorIdentity(fields.openId) ? 'visitor' : kind)
}

export const saveCredential = async (credential: Credential) =>
  storeCredential(await encryptCredential(credential))

export async function readCredential(): Promise<StoredCredential | undefined> {
  const kind = storedLoginKind()
  const secret = kind && store.get(keys[kind])
  const fields = secret && (await decryptText(secret))
  return fields ? ({ kind, fields: JSON.parse(fields), secret } as StoredCredential) : undefined
}

export const removeCredential = () => store.remove(...Object.values(keys), kindKey, 'isLoginRefused')

export const isLoginStillStored = ({ kind, secret }: Pick<StoredCredential, 'kind' | 'secret'>) =>
  store.get(keys[kind]) === secret

/**
 * Tells whether the server has refused the stored login for good. The user must then sign in before the app
 * shows anything.
 */
export const isStoredLoginRefused = () => store.get('isLoginRefused') !== undefined

export const storedLoginKind = () =>
  (hasVisitorCredential() ? 'memberWeChat' : store.get(kindKey)) as LoginKind | undefined

export const hasVisitorCredential = () => store.get(kindKey) === 'visitor'

const isVisitorIdentity = (openId: string) => settings.visitors.some(visitor => visitor.openId === openId)
