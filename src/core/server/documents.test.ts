/*
 * Requests a bill against three server answers in turn, a refusal, an expired token and the file
 * itself, then opens the file in the browser.
 */
import { expect, test, vi } from 'vitest'
import { findDownloadedFile, openFile } from '@/platform/downloads'
import { readFile } from '@/platform/files'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { downloadDocument } from './documents'
import { settings } from '../app/settings'

test('a bill comes in spite of an expired token, and a browser saves it under its name', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const path = '/app/goods/uploadImg'
  const bill = { address: `${settings.serverUrl}${path}?type=4`, name: '1月账单.pdf' }
  app.world.answer(path, { body: { code: -1, message: '暂无账单' } })
  await expect(downloadDocument(bill)).rejects.toThrow('暂无账单')
  // The refusal arrived in place of the file, but it must not be kept as the bill.
  expect(await findDownloadedFile(bill)).toBeUndefined()

  app.world.answer(path, { body: { code: 1000, message: 'TOKEN过期' } })
  app.world.answer(path, { body: '%PDF-1.4' })
  const file = await downloadDocument(bill)
  expect(await (await readFile(file)).text()).toBe('%PDF-1.4')
  // One request was refused, one met the expired token, and one repeated it with success.
  expect(app.sent(path)).toHaveLength(3)

  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  await openFile(file)
  expect(saved.mock.contexts[0]).toMatchObject({ download: '1月账单.pdf' })
})
