/*
 * Runs uploads and album saves against a test server whose answers a test can replace for a path,
 * then checks what was sent, what the user reads and what is left to send again. Before each test
 * the app starts anew with a session and one stored picture. That picture holds the text
 * "receipt", so a test can recognise it wherever it arrives. An answer has to be set before the
 * call that should meet it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { questions, toasts, waitingText } from '@/platform/dialogs'
import { savePictureInApp } from '@/platform/files'
import { store } from '@/platform/store'
import { expireTokens } from '../../../backend/login/sign-in'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { postPictures, savePictureToAlbum, uploadPictures, uploadPicture } from './pictures'
import { useAction } from './work'

const path = '/app/goods/uploadImg'
let app: Awaited<ReturnType<typeof startTestApp>>
let picture: string

beforeEach(async () => {
  app = await startTestApp()
  app.world.sessions.set('token', { userId: 100, identityType: 0 })
  store.set('oldToken', 'token')
  picture = await savePictureInApp(new Blob(['receipt'], { type: 'image/jpeg' }))
})

test('an uploaded picture can be fetched from the address that the server gave', async () => {
  const address = await uploadPicture(picture, 'paymentVoucher')
  expect(app.sent(path)).toEqual([{ type: '4' }])
  expect(await (await fetch(address)).text()).toBe('receipt')
})

// A readable envelope wins over the status: its message is shown even with 500, and 5003 becomes
// text in `parseAnswer`. Without one, 401 gives the text about large pictures and 404 the general
// one. In the last row the upload succeeds but has no address, so `uploadPicture` itself refuses.
test.each([
  [{ body: { code: -1, message: '格式不支持', content: null } }, '格式不支持'],
  [{ body: { code: -1, message: 5003 } }, '5003'],
  [{ status: 500, body: { code: -1, message: '服务繁忙' } }, '服务繁忙'],
  [{ status: 401 }, '上传图片较大，请修改图片再试！！'],
  [{ status: 404, body: '<html>' }, '图片上传失败，请稍后重试！'],
  [{ body: '<html>' }, '图片上传失败，请稍后重试！'],
  [{ body: { code: 0, message: '操作成功', content: null } }, '图片上传失败，请稍后重试！'],
])('a failed upload gives no address and says why: %j', async (answer, text) => {
  app.world.answer(path, answer)
  expect(await uploadPicture(picture, 'paymentVoucher')).toBe('')
  expect(toasts.map(toast => toast.text)).toEqual([text])
})

// The first body has a message but no `code`, so it is no envelope, and with 500 the outcome stays
// open. 413 has no envelope either, but a status from 300 to 499 counts as a clear no.
test.each([
  [{ status: 500, body: { error: 'Internal Server Error', message: 'Request timed out' } }, true],
  [{ status: 500, body: { code: -1, message: '服务繁忙' } }, false],
  [{ status: 413, body: '<html>' }, false],
])('only an envelope is an answer: after %j it may have happened: %s', async (answer, mayHaveHappened) => {
  app.world.answer(path, answer)
  const reason = mayHaveHappened ? { message: '上传图片较大，请修改图片再试！！' } : {}
  await expect(postPictures(path, { type: 4 }, { file: picture })).rejects.toMatchObject({
    mayHaveHappened,
    ...reason,
  })
})

test('a picture sent with an expired token can be sent again', async () => {
  await signInAs('seller')
  expireTokens(app.world)
  // The upload isn't repeated by itself: this call fails, and the next one goes out with the
  // renewed token.
  expect(await uploadPicture(picture, 'contract')).toBe('')
  expect(toasts[0]?.text).toBe('登录信息失效，已为您更新信息，请重试!')
  expect(await uploadPicture(picture, 'contract')).not.toBe('')
})

test('an upload has the time that a weak line needs, and ends when nobody answers', async () => {
  vi.useFakeTimers()
  const large = await savePictureInApp(new Blob(['.'.repeat(600_000)], { type: 'image/jpeg' }))
  app.world.answer(path, { delay: Infinity })
  let address: string | undefined
  // Not awaited, because the upload can only end once the fake clock moves.
  void uploadPicture(large, 'contract').then(answer => (address = answer))
  await vi.advanceTimersByTimeAsync(80_000)
  expect(address).toBeUndefined()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(address).toBe('')
  vi.useRealTimers()
  // A single picture gets no number in the message, hence the `^`.
  await expect(postPictures(path, { type: 4 }, ['_doc/pictures/gone.jpg'])).rejects.toThrow(/^图片已不存在/)
})

test('of several pictures each that has arrived stays there, and the user reads how far they are', async () => {
  const pictures = [
    picture,
    'http://known',
    await savePictureInApp(new Blob(['second'], { type: 'image/jpeg' })),
  ]
  const { run: send } = useAction(() => uploadPictures(pictures, 'contract'))
  app.world.answer(path, {})
  const answer = app.world.answer(path, { delay: Infinity, status: 500 })
  const sending = send()
  // The count is 2, not 3, because the picture with an http address is left out.
  await vi.waitFor(() => expect(waitingText.value).toBe('正在上传图片 2/2…'))
  answer()
  expect(await sending).toBe(false)
  // The first picture was replaced by its address before the second failed, so the next try sends
  // one picture: 2 + 1 = 3 requests.
  expect(pictures).toEqual([expect.stringMatching('^http'), 'http://known', expect.stringMatching('^_doc')])
  expect(await send()).toBe(true)
  expect(app.sent(path)).toHaveLength(3)
})

test('pictures go under their names, also those that the server has; without one of them nothing is sent', async () => {
  const requests = vi.spyOn(globalThis, 'fetch')
  const uploaded = await uploadPicture(picture, 'contract')
  await postPictures(path, { type: 4 }, { file: picture, files: [picture, `${uploaded}?small`] })
  // Pictures are read before the form goes out, so the last fetch is the upload.
  const form = requests.mock.lastCall![1]!.body as FormData
  const texts = await Promise.all(form.getAll('files').map(file => (file as File).text()))
  expect(texts).toEqual(['receipt', 'receipt'])

  const gone = `${uploaded}0`
  await expect(postPictures(path, { type: 4 }, [picture, gone])).rejects.toThrow('第2张图片已不存在')
  expect(app.world.faults.splice(0)).toHaveLength(1)
  // Here reading fails for another reason than a missing file, so the text names no picture.
  requests.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await expect(postPictures(path, { type: 4 }, [picture, uploaded])).rejects.toThrow('图片上传失败')
  expect(app.sent(path)).toHaveLength(2)
})

test('saving to the album asks until the user has agreed once, and reports a failed download', async () => {
  const downloads = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  const save = async (source: string, answer?: 'yes' | 'no') => {
    toasts.splice(0)
    const saving = savePictureToAlbum(source)
    // The question is already open here, before anything is awaited.
    if (answer) questions[0]!.answer(answer)
    await saving
    return toasts[0]?.text
  }
  expect(await save(picture, 'no')).toBeUndefined()
  expect(downloads).not.toHaveBeenCalled()
  expect(await save(picture, 'yes')).toBe('保存成功')
  expect(await save(`${location.origin}/servers/main/nothing.jpg`)).toBe('保存失败')
  expect(app.world.faults.splice(0)).toHaveLength(1)
  // Only the agreed save got this far: the refusal and the failed download both return before
  // `saveToAlbum`.
  expect(downloads).toHaveBeenCalledTimes(1)
})
