/*
 * Opens the sheet that asks where pictures come from, acts as the user in it and checks what the
 * answer resolves to. The answer is handed back still pending, so a test can pick, abandon and
 * pick again before awaiting it.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { givePhotos } from '../../test/photos'

async function openSheet(extrasobj: object) {
  const app = await startTestApp()
  const { popup: sheet, answer } = await app.ask({ view: 'qdrCustomAlertView', extrasobj })
  return { app, sheet, answer }
}

test('pictures from the album are the answer; an abandoned pick is none', async () => {
  const { app, sheet, answer } = await openSheet({ maxCount: 3 })
  await app.user.click(await sheet.findByText('相册'))
  const album = await vi.waitFor(() => document.querySelector('input[type=file]') ?? Promise.reject())
  // A cancelled file chooser must leave the sheet open and the answer pending, otherwise the
  // second tap on the album would find nothing.
  fireEvent(album, new Event('cancel'))
  await screen.findByText('用户取消')

  await app.user.click(sheet.getByText('相册'))
  await givePhotos('1.jpg', '2.jpg', '3.jpg')
  expect(await answer).toEqual(Array(3).fill(expect.stringMatching(/^_doc\//)))
})

test('pictures on the server are offered by their address', async () => {
  const sellerCerInfoList = [{ title: '没有图片' }, { title: '收据', apiPath: 'https://example.com/1.jpg' }]
  const { app, sheet, answer } = await openSheet({ title: '选择图片来源', maxCount: 1, sellerCerInfoList })
  await app.user.click(await sheet.findByText('收据'))
  // Without an apiPath there is no address to answer with, so that entry isn't offered.
  expect(sheet.queryByText('没有图片')).toBeNull()
  expect(await answer).toEqual(['https://example.com/1.jpg'])
})
