/*
 * Gives `downloadPackage` bad and good addresses, with a stubbed `fetch` that knows a single
 * signature file.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { downloadPackage } from './app-package'
import { choices } from './dialogs'

test('a package is loaded only from a safe address, and with the signature that lies beside it', async () => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  const signed = 'https://example.com/signed.zip?from=app'
  const fetch = vi.fn(async (address: string) => {
    // `.sig` belongs after the path and before the query.
    const isThere = address === 'https://example.com/signed.zip.sig?from=app'
    return new Response('c2lnbmF0dXJl\n', { status: isThere ? 200 : 404 })
  })
  vi.stubGlobal('fetch', fetch)
  for (const address of ['', 'app.zip', 'http://example.com/signed.zip', 'https://example.com/other.zip'])
    await expect(downloadPackage('a', address)).rejects.toThrow()
  // The empty and relative addresses fail in `new URL`, the `http:` one at the protocol check.
  // Just `other.zip` gets as far as asking for its signature.
  expect(fetch).toHaveBeenCalledOnce()
  const loaded = downloadPackage('b', signed)
  await vi.waitFor(() => expect(choices).toHaveLength(1))
  choices[0]!.answer(0)
  await loaded
})
