import { encryptText, decryptText } from '@/platform/secrets'
import { store } from '@/platform/store'
import type { LoginFields } from '../credential'
import { replaceRetiredServerUrl, settings } from '../../app/settings'
import { identities, userId, type User } from '..'

/** A staff account that has signed in on this phone with its password. The login screen offers it again. */
export interface SavedAccount {
  account: string
  /** Encrypted: read it with `decryptPassword`. */
  password: string
  userId: number
  name: string
  mobile: string
  type: number | string
  /** The address of the server that knows the account. */
  server: string
}

declare module '@/platform/store' {
  interface Stored {
    locationLoginList: SavedAccount[]
  }
}

/** Leaves out entries without an account name, because nobody can sign in with them. */
const allAccounts = () => store.list('locationLoginList').filter(({ account }) => account)

/** Tells whether an account belongs to the server in use. Its data must not be sent to another server. */
const isKnownHere = ({ server }: SavedAccount) => replaceRetiredServerUrl(server) === settings.serverUrl

/** Returns the saved accounts of the server in use, the oldest first. */
export const savedAccounts = () => allAccounts().filter(isKnownHere)

export const decryptPassword = ({ password }: SavedAccount) => decryptText(password)

/** Login names are not case-sensitive. */
const isAccountNamed = (account: string) => (saved: SavedAccount) =>
  isKnownHere(saved) && saved.account.toLowerCase() === account.toLowerCase()

export function forgetAccount(account: string) {
  const isForgotten = isAccountNamed(account)
  store.set(
    'locationLoginList',
    allAccounts().filter(saved => !isForgotten(saved)),
  )
}

export async function saveAccount({ name, password }: LoginFields['staffAccount'], user: User) {
  const entry: SavedAccount = {
    account: name,
    password: await encryptText(textFromBase64(password)),
    userId: user.userId,
    name: user.userName ?? '',
    mobile: user.mobile ?? '',
    type: user.type ?? identities.member,
    server: settings.serverUrl,
  }
  const accounts = allAccounts()
  const at = accounts.findIndex(isAccountNamed(name))
  accounts.splice(at < 0 ? accounts.length : at, 1, entry)
  store.set('locationLoginList', accounts)
}

/** Replaces the password in the user's saved account after the user has changed it. */
export async function updateSavedPassword(typed: string) {
  const password = await encryptText(typed)
  const isOwn = (saved: SavedAccount) => isKnownHere(saved) && String(saved.userId) === userId()
  store.set(
    'locationLoginList',
    allAccounts().map(saved => (isOwn(saved) ? { ...saved, password } : saved)),
  )
}

/** Adds the user's name to the saved account. The app learns the name only after the login. */
export function saveAccountOwnerName({ number, name }: { number?: string; name?: string }) {
  const accounts = allAccounts()
  if (!number || !accounts.length) return
  const isSameAccount = isAccountNamed(number)
  store.set(
    'locationLoginList',
    accounts.map(saved => (isSameAccount(saved) ? { ...saved, name: name ?? '' } : saved)),
  )
}

/** Encodes a password for a request: as Base64 of its UTF-8 bytes. */
export const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)))
export const textFromBase64 = (text: string) =>
  new TextDecoder().decode(Uint8Array.from(atob(text), character => character.charCodeAt(0)))
