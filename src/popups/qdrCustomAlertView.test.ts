import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { givePhotos } from '../../test/photos'

const id = 'artPaintDetailFinance'

async function openSheet(extrasobj: object) {
  const app = await startTestApp()
  const opener = openOpener(id, id)
  const sheet = await app.open({ view: 'qdrCustomAlertView', extrasobj })
  return { app, sheet, opener, answered: () => opener.answered('qdrCustomAlertView') }
}

test('each picture from the album is an answer of its own; an abandoned pick is none', async () => {
  const { app, sheet, opener, answered } = await openSheet({ maxCount: 3, infoId: '5', tempId: '1' })
  await app.user.click(await sheet.findByText('相册'))
  const album = await vi.waitFor(() => document.querySelector('input[type=file]') ?? Promise.reject())
  fireEvent(album, new Event('cancel'))
  await screen.findByText('用户取消')
  expect(opener.heard).toEqual([])

  await app.user.click(sheet.getByText('相册'))
  await givePhotos('1.jpg', '2.jpg', '3.jpg')
  const target = expect.stringMatching(/^_doc\//)
  expect(await answered()).toEqual(Array(3).fill([id, { infoId: '5', tempId: '1', target }]))
})

test('pictures on the server are offered by their address', async () => {
  const sellerCerInfoList = [{ title: '没有图片' }, { title: '收据', apiPath: 'https://example.com/1.jpg' }]
  const { app, sheet, answered } = await openSheet({ title: '选择图片来源', sellerCerInfoList })
  await app.user.click(await sheet.findByText('收据'))
  expect(sheet.queryByText('没有图片')).toBeNull()
  expect(await answered()).toEqual([[id, { infoId: '', tempId: '', target: 'https://example.com/1.jpg' }]])
})
