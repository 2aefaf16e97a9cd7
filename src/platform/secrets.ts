import { Capacitor } from '@capacitor/core'

// Encrypts texts that must not be readable in the phone's store. A browser lets the app use the key, but not read it. A
// phone keeps the key in its secure storage.

const cipher = 'AES-GCM'

/** The result is different each time, even for the same text. */
export async function encryptText(text: string) {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const data = await crypto.subtle.encrypt(
    { name: cipher, iv },
    await getKey(),
    new TextEncoder().encode(text),
  )
  return toText(new Uint8Array([...iv, ...new Uint8Array(data)]))
}

/** Returns nothing if the text can't be read, because the phone has lost the key. */
export async function decryptText(secret: string) {
  const currentKey = await getKey()
  try {
    const bytes = toBytes(secret)
    const data = await crypto.subtle.decrypt(
      { name: cipher, iv: bytes.slice(0, 12) },
      currentKey,
      bytes.slice(12),
    )
    return new TextDecoder().decode(data)
  } catch {
    return undefined
  }
}

let loaded: Promise<CryptoKey> | undefined

function getKey() {
  loaded ??= loadKey().catch(error => {
    loaded = undefined
    throw error
  })
  return loaded
}

function loadKey(): Promise<CryptoKey> {
  if (Capacitor.isNativePlatform()) return loadPhoneKey()
  if ('indexedDB' in globalThis) return loadBrowserKey()
  return createKey()
}

const createKey = () =>
  crypto.subtle.generateKey({ name: cipher, length: 256 }, false, ['encrypt', 'decrypt'])

async function loadPhoneKey() {
  const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  // A phone can lose access to its secure storage. Users must then sign in again.
  let stored = await SecureStorage.getItem('key').catch(() => null)
  if (!stored) {
    stored = toText(crypto.getRandomValues(new Uint8Array(32)))
    // Some phones can't store the key. The key is then lost when the app closes, and users must sign in again.
    await SecureStorage.setItem('key', stored).catch(() => {})
  }
  return crypto.subtle.importKey('raw', toBytes(stored), cipher, false, ['encrypt', 'decrypt'])
}

async function loadBrowserKey() {
  const opening = indexedDB.open('secrets')
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const database = await resultOf(opening)
  const keys = (mode: IDBTransactionMode) => database.transaction('keys', mode).objectStore('keys')
  const stored = await resultOf<CryptoKey | undefined>(keys('readonly').get('key'))
  if (stored) return stored
  const created = await createKey()
  await resultOf(keys('readwrite').add(created, 'key'))
  return created
}

const resultOf = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const toText = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))
const toBytes = (text: string) => Uint8Array.from(atob(text), character => character.charCodeAt(0))
