import { Capacitor } from '@capacitor/core'

// Texts that must not stand readable in the phone's store. The platform keeps the key: the browser hands it out for
// use but never its bytes, the phone has its secure storage.

const cipher = 'AES-GCM'

/** Encrypts a text; the same text gives another secret each time. */
export async function protect(text: string) {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const data = await crypto.subtle.encrypt({ name: cipher, iv }, await key(), new TextEncoder().encode(text))
  return toText(new Uint8Array([...iv, ...new Uint8Array(data)]))
}

/** The text of a secret; nothing when it can't be read, because the phone's key was lost. */
export async function reveal(secret: string) {
  const known = await key()
  try {
    const bytes = toBytes(secret)
    const data = await crypto.subtle.decrypt({ name: cipher, iv: bytes.slice(0, 12) }, known, bytes.slice(12))
    return new TextDecoder().decode(data)
  } catch {
    return undefined
  }
}

let loaded: Promise<CryptoKey> | undefined

function key() {
  loaded ??= loadKey().catch(error => {
    loaded = undefined
    throw error
  })
  return loaded
}

function loadKey(): Promise<CryptoKey> {
  if (Capacitor.isNativePlatform()) return phoneKey()
  if ('indexedDB' in globalThis) return browserKey()
  return newKey()
}

const newKey = () => crypto.subtle.generateKey({ name: cipher, length: 256 }, false, ['encrypt', 'decrypt'])

async function phoneKey() {
  const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  // A phone can lose what its secure storage was locked with: users then sign in again.
  let stored = await SecureStorage.getItem('key').catch(() => null)
  if (!stored) {
    stored = toText(crypto.getRandomValues(new Uint8Array(32)))
    // Some phones keep none. The key then lasts until the app ends, and so does what the user has signed in with.
    await SecureStorage.setItem('key', stored).catch(() => {})
  }
  return crypto.subtle.importKey('raw', toBytes(stored), cipher, false, ['encrypt', 'decrypt'])
}

async function browserKey() {
  const opening = indexedDB.open('secrets')
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const database = await done(opening)
  const keys = (mode: IDBTransactionMode) => database.transaction('keys', mode).objectStore('keys')
  const stored = await done<CryptoKey | undefined>(keys('readonly').get('key'))
  if (stored) return stored
  const created = await newKey()
  await done(keys('readwrite').add(created, 'key'))
  return created
}

const done = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const toText = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))
const toBytes = (text: string) => Uint8Array.from(atob(text), character => character.charCodeAt(0))
