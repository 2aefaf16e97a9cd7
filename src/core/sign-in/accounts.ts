import { protect, reveal } from '@/platform/secrets'
import { store } from '@/platform/store'
import type { LoginFields } from '../credential'
import { settings } from '../settings'
import { identities, type User } from '../user'

/** A staff account that was signed in with its password on this phone, offered for the next login. */
export interface SavedAccount {
  account: string
  /** Encrypted; `passwordOf` gives it as it was typed. */
  password: string
  userId: number
  name: string
  mobile: string
  type: number | string
  runEnv: '正式账号' | '测试账号'
}

const key = 'locationLoginList'

/** The oldest first. */
export const savedAccounts = () => store.json<SavedAccount[]>(key) ?? []

export const passwordOf = ({ password }: SavedAccount) => reveal(password)

/** Login names don't tell capitals from small letters. */
const isSame = (account: string, other: string) => account.toLowerCase() === other.toLowerCase()

export const forgetAccount = (account: string) =>
  store.setJson(
    key,
    savedAccounts().filter(saved => !isSame(saved.account, account)),
  )

export async function saveLoginInfoToLocation({ name, password }: LoginFields['staffAccount'], user: User) {
  const entry: SavedAccount = {
    account: name,
    password: await protect(fromBase64(password)),
    userId: user.userId,
    name: user.userName ?? '',
    mobile: user.mobile ?? '',
    type: user.type ?? identities.member,
    runEnv: settings.isReleaseServer ? '正式账号' : '测试账号',
  }
  const accounts = savedAccounts()
  const at = accounts.findIndex(saved => isSame(saved.account, name))
  accounts.splice(at < 0 ? accounts.length : at, 1, entry)
  store.setJson(key, accounts)
}

/** Puts the holder's name, learnt after the login, to the saved account. */
export function saveLoginInfoWithName({ number, name }: { number?: string; name?: string }) {
  const accounts = savedAccounts()
  if (!number || !accounts.length) return
  store.setJson(
    key,
    accounts.map(saved => (isSame(saved.account, number) ? { ...saved, name: name ?? '' } : saved)),
  )
}

/** Passwords travel as Base64 of their UTF-8 form. */
export const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)))
export const fromBase64 = (text: string) =>
  new TextDecoder().decode(Uint8Array.from(atob(text), character => character.charCodeAt(0)))
