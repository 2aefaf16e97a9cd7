import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openOpener } from '../../test/opener'
import { givePhotos } from '../../test/photos'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'

vi.mock('@/platform/beep')

/** A QR code with the text "6J8K", a line feed and "2M1P". */
const code = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAHQAAAB0AQAAAAB84SuKAAAAl0lEQVQ4y+XUsRHFIAwDUG2g/bf0BvqW3STpUIoUP8cFHoXvwDbQ7Sv8nwGQRU+R2aOXnjJ3uN3LjXrn2Uvdo8Db+U4898nH/R7Yn9fX/J64OpYmIDM7UG8BikxDU1ORO5fysSp09R9VSL33aWbeftJUdeKtJxSlzNMPnKZKPRlFbm/h8h4cWVsQzmviaSQ5ICN//X5/6h9XHHxxb4GvdQAAAABJRU5ErkJggg==',
  'base64',
)

async function openScanner(view: string, openerId: string) {
  const app = await startTestApp()
  const files = { album: code, reader: readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm') }
  vi.stubGlobal(
    'fetch',
    async (address: string) => new Response(address.startsWith('blob:') ? files.album : files.reader),
  )
  const opener = openOpener(openerId, 'updateWarrantCode', 'refreshGuideData')
  const scanner = await app.open({ view })
  return {
    files,
    async pickPicture() {
      await app.user.click(await scanner.findByText('相册'))
      await givePhotos('code.png')
    },
    answered: () => opener.answered(view.split('/')[1]!),
  }
}

test.each([
  ['page/scanCode', 'order', ['updateWarrantCode', { noVerifiWarrantCode: '6J8K2M1P' }], undefined],
  ['page/scanCode', 'reg', ['refreshGuideData', undefined], '"6J8K2M1P"'],
  ['page/scanCodeTest', 'reg', ['refreshGuideData', undefined], '6J8K\n2M1P'],
])('%s reads the code in a picture for the view %s', async (view, opener, answer, stored) => {
  const { pickPicture, answered } = await openScanner(view, opener)
  await pickPicture()
  expect(await answered()).toEqual([answer])
  expect(store.get('memberScan')).toBe(stored)
})

test('a picture without a code leaves the scanner open; going back tells the opener that there is none', async () => {
  const { files, pickPicture, answered } = await openScanner('page/scanCode', 'productCouponGoodsList')
  files.album = Buffer.from('no picture')
  await pickPicture()
  await screen.findByText('无法识别此图片')
  expect(findView('scanCode')).toBeDefined()
  goBack()
  expect(await answered()).toEqual([['updateWarrantCode', { cancelScanCode: expect.anything() }]])
})
