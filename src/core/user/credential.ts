import { protect, reveal } from '@/platform/secrets'
import { store, type StoreKey } from '@/platform/store'
import { settings } from '../app/settings'

// What the app signs in with again by itself. One login stands in the store at a time, encrypted.

/** The ways to log in, each with the fields that its request takes. */
export interface LoginFields {
  /** The password in Base64, as it is sent. */
  staffAccount: { name: string; password: string }
  staffWeChat: { openId: string }
  /** The password is the code of the text message. */
  staffCode: { phone: string; password: string }
  memberWeChat: { openId: string }
  memberCode: { mobile: string; password: string }
}

export type LoginKind = keyof LoginFields
export type Credential = { [Kind in LoginKind]: { kind: Kind; fields: LoginFields[Kind] } }[LoginKind]

/** A credential with the encrypted text that stands for it in the store. */
export type StoredCredential = Credential & { secret: string }

declare module '@/platform/store' {
  interface Stored {
    // The stored login, encrypted
    Acc_pass: string
    qdrOpenIdE: string
    openId: string
    loginSMSCode: string
    credentialKind: LoginKind | 'visitor'
    /** The server never takes it again. */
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

/** Readable beside the secret: the rules that ask for the kind of login can't wait for a key. */
const marker = 'credentialKind'

export async function protectCredential(credential: Credential): Promise<StoredCredential> {
  return { ...credential, secret: await protect(JSON.stringify(credential.fields)) }
}

/** Makes it the one stored credential. */
export function storeCredential({ kind, fields, secret }: StoredCredential) {
  removeCredential()
  store.set(keys[kind], secret)
  store.set(marker, 'openId' in fields && isVisitorIdentity(fields.openId) ? 'visitor' : kind)
}

export const saveCredential = async (credential: Credential) =>
  storeCredential(await protectCredential(credential))

export async function readCredential(): Promise<StoredCredential | undefined> {
  const kind = credentialKind()
  const secret = kind && store.get(keys[kind])
  const fields = secret && (await reveal(secret))
  return fields ? ({ kind, fields: JSON.parse(fields), secret } as StoredCredential) : undefined
}

export const removeCredential = () => store.remove(...Object.values(keys), marker, 'isLoginRefused')

/** Whether no other login has taken its place since it was read. */
export const isStored = ({ kind, secret }: Pick<StoredCredential, 'kind' | 'secret'>) =>
  store.get(keys[kind]) === secret

/** Tells whether the server has refused the stored login for good: the user has to sign in before he sees anything. */
export const isLoginRefused = () => store.get('isLoginRefused') !== undefined

export const credentialKind = () =>
  (hasVisitorCredential() ? 'memberWeChat' : store.get(marker)) as LoginKind | undefined

export const hasVisitorCredential = () => store.get(marker) === 'visitor'

const isVisitorIdentity = (openId: string) => settings.visitors.some(visitor => visitor.openId === openId)
