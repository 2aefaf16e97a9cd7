/*
 * Reads codes from album pictures and follows the camera while the app is left and entered again.
 * openScanner replaces fetch so that the picked picture and the WebAssembly code reader come from
 * memory, and returns the answer still pending. The camera test counts the streams handed out:
 * leaving the app must stop the current one, and coming back must request another.
 */
import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { comeBack, leaveApp } from '../../test/phone'
import { givePhotos } from '../../test/photos'
import { questions } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'

vi.mock('@/platform/beep')

/** A QR code with the text "6J8K", a line feed and "2M1P". */
const code = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAHQAAAB0AQAAAAB84SuKAAAAl0lEQVQ4y+XUsRHFIAwDUG2g/bf0BvqW3STpUIoUP8cFHoXvwDbQ7Sv8nwGQRU+R2aOXnjJ3uN3LjXrn2Uvdo8Db+U4898nH/R7Yn9fX/J64OpYmIDM7UG8BikxDU1ORO5fysSp09R9VSL33aWbeftJUdeKtJxSlzNMPnKZKPRlFbm/h8h4cWVsQzmviaSQ5ICN//X5/6h9XHHxxb4GvdQAAAABJRU5ErkJggg==',
  'base64',
)

async function openScanner(view = 'page/scanCode') {
  const app = await startTestApp()
  // fetch looks up the album picture when it is called, so a test can exchange it after the
  // scanner has opened.
  const files = { album: code, reader: readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm') }
  // A blob: address stands for the picked picture; other requests get the code reader.
  vi.stubGlobal(
    'fetch',
    async (address: string) => new Response(address.startsWith('blob:') ? files.album : files.reader),
  )
  // While the code reader loads, it reports an error: Node.js can't compile it in this way.
  vi.spyOn(console, 'error').mockReturnValue()
  const { popup: scanner, answer } = await app.ask({ view })
  return {
    files,
    async pickPicture() {
      await app.user.click(await scanner.findByText('相册'))
      await givePhotos('code.png')
    },
    answer,
  }
}

// The picture's text contains a line feed. The first view removes it from the answer, the second
// keeps it.
test.each([
  ['page/scanCode', '6J8K2M1P'],
  ['page/scanCodeTest', '6J8K\n2M1P'],
])('%s reads the code in a picture', async (view, text) => {
  const { pickPicture, answer } = await openScanner(view)
  await pickPicture()
  expect(await answer).toBe(text)
})

test('a picture without a code leaves the scanner open; going back answers nothing', async () => {
  const { files, pickPicture, answer } = await openScanner()
  files.album = Buffer.from('no picture')
  await pickPicture()
  await screen.findByText('无法识别此图片')
  // An unreadable picture isn't an answer, so the user can pick another.
  expect(findView('scanCode')).toBeDefined()
  goBack()
  expect(await answer).toBeUndefined()
})

test('the camera rests while the user is in another app; back from the settings he sees what it sees', async () => {
  const tracks: { stop: () => void }[] = []
  const getUserMedia = vi.fn(async () => {
    const track = { stop: vi.fn<() => void>() }
    tracks.push(track)
    // jsdom-independent tracks are handed out here, so that the calls of stop can be observed.
    return Object.assign(new MediaStream(), { getTracks: () => [track] })
  })
  Object.assign(navigator, { mediaDevices: { getUserMedia } })
  const refused = Object.assign(new Error(), { name: 'NotAllowedError' })
  // Applies to the first request alone, made as the scanner opens. Later requests succeed unless
  // they are refused in the same way.
  getUserMedia.mockRejectedValueOnce(refused)
  await openScanner()
  await screen.findByText('请检查并开启您的相机权限！')
  expect(questions[0]?.text).toBe('请在应用权限里设置允许使用相机权限')
  questions[0]!.answer('no')

  leaveApp()
  getUserMedia.mockRejectedValueOnce(refused)
  comeBack()
  await vi.waitFor(() => expect(getUserMedia).toHaveBeenCalledTimes(2))
  // The refusal after coming back brings no second question; the user has already answered one.
  expect(questions).toEqual([])
  leaveApp()
  comeBack()
  // The third request is granted. The first track shows that the camera runs, and the hint about
  // the permission has to go.
  await vi.waitFor(() => expect(tracks).toHaveLength(1))
  await vi.waitFor(() => expect(screen.queryByText('请检查并开启您的相机权限！')).toBeNull())
  leaveApp()
  await vi.waitFor(() => expect(tracks[0]!.stop).toHaveBeenCalled())
  comeBack()
  // A stopped track can't be started again, so the return needs a new stream.
  await vi.waitFor(() => expect(tracks).toHaveLength(2))
})
