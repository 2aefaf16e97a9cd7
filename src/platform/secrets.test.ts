/*
 * Checks what becomes of encrypted texts when a phone keeps, loses or can't store the key. The
 * mocked secure storage works on one `storage` object, which outlives every simulated start of the
 * app. The tests share it too, so the second one clears the key first.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'

const storage = vi.hoisted(() => ({ key: null as string | null, isBroken: false, keepsNothing: false }))
vi.mock('@aparajita/capacitor-secure-storage', () => ({
  SecureStorage: {
    getItem: async () => (storage.isBroken ? Promise.reject(new Error('osError')) : storage.key),
    // A successful write also ends the broken state.
    setItem: async (_: string, key: string) =>
      storage.keepsNothing
        ? Promise.reject(new Error('osError'))
        : Object.assign(storage, { key, isBroken: false }),
  },
}))

async function startPhone() {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  // A fresh module holds no key in memory, so it must ask the storage again.
  vi.resetModules()
  return import('./secrets')
}

test('a phone keeps the key, and gets a new one when it can’t give the old one back', async () => {
  const secret = await (await startPhone()).encryptText('demo1234')
  expect(secret).not.toContain('demo1234')
  expect(await (await startPhone()).decryptText(secret)).toBe('demo1234')

  storage.isBroken = true
  const phone = await startPhone()
  expect(await phone.decryptText(secret)).toBeUndefined()
  expect(await phone.decryptText(await phone.encryptText('new'))).toBe('new')
})

test('on a phone that keeps no key secrets can be read until the app ends', async () => {
  Object.assign(storage, { key: null, keepsNothing: true })
  const phone = await startPhone()
  const secret = await phone.encryptText('demo1234')
  expect(await phone.decryptText(secret)).toBe('demo1234')
  // This start creates another random key, which can't decrypt the old text.
  expect(await (await startPhone()).decryptText(secret)).toBeUndefined()
})
