import { protect, reveal } from '@/platform/secrets'
import { store } from '@/platform/store'
import type { LoginFields } from '../credential'
import { presentAddress, settings } from '../../app/settings'
import { identities, userId, type User } from '..'

/** A staff account that was signed in with its password on this phone, offered for the next login. */
export interface SavedAccount {
  account: string
  /** Encrypted; `passwordOf` gives it as it was typed. */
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

/** Without a name there is nothing to sign in with. */
const allAccounts = () => store.list('locationLoginList').filter(({ account }) => account)

/** Of all servers only the one in use may learn of its accounts. */
const isKnownHere = ({ server }: SavedAccount) => presentAddress(server) === settings.serverUrl

/** Those of the server in use, the oldest first. */
export const savedAccounts = () => allAccounts().filter(isKnownHere)

export const passwordOf = ({ password }: SavedAccount) => reveal(password)

/** Login names don't tell capitals from small letters. */
const isOf = (account: string) => (saved: SavedAccount) =>
  isKnownHere(saved) && saved.account.toLowerCase() === account.toLowerCase()

export function forgetAccount(account: string) {
  const isForgotten = isOf(account)
  store.set(
    'locationLoginList',
    allAccounts().filter(saved => !isForgotten(saved)),
  )
}

export async function saveLoginInfoToLocation({ name, password }: LoginFields['staffAccount'], user: User) {
  const entry: SavedAccount = {
    account: name,
    password: await protect(fromBase64(password)),
    userId: user.userId,
    name: user.userName ?? '',
    mobile: user.mobile ?? '',
    type: user.type ?? identities.member,
    server: settings.serverUrl,
  }
  const accounts = allAccounts()
  const at = accounts.findIndex(isOf(name))
  accounts.splice(at < 0 ? accounts.length : at, 1, entry)
  store.set('locationLoginList', accounts)
}

/** The user has a new password: the next login with his saved account takes it. */
export async function savePassword(typed: string) {
  const password = await protect(typed)
  const isOwn = (saved: SavedAccount) => isKnownHere(saved) && String(saved.userId) === userId()
  store.set(
    'locationLoginList',
    allAccounts().map(saved => (isOwn(saved) ? { ...saved, password } : saved)),
  )
}

/** Puts the holder's name, learnt after the login, to the saved account. */
export function saveLoginInfoWithName({ number, name }: { number?: string; name?: string }) {
  const accounts = allAccounts()
  if (!number || !accounts.length) return
  const isHis = isOf(number)
  store.set(
    'locationLoginList',
    accounts.map(saved => (isHis(saved) ? { ...saved, name: name ?? '' } : saved)),
  )
}

/** Passwords travel as Base64 of their UTF-8 form. */
export const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)))
export const fromBase64 = (text: string) =>
  new TextDecoder().decode(Uint8Array.from(atob(text), character => character.charCodeAt(0)))
