/*
 * Opens the Durelle pages in the test app and follows a user from a family to its list of colours
 * and on to one colour. The list is narrowed by typing or by speech, for which a replaced
 * recogniser stands in; its running instance sits in a static field, so that a test can speak into
 * it or see that listening has ended. The second test lets the first download fail and then
 * repeats it from the page.
 */
import { expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../../test/app'
import { toasts } from '@/platform/dialogs'
import { closeView } from '@/platform/views'

/** Replaces the browser's speech recognition. `hear` passes on what the user says. */
class Recognition {
  /**
   * The page creates the recogniser itself, so this static field is the test's only way to reach
   * the instance that is listening.
   */
  static running?: Recognition
  onresult?: (event: object) => void
  onend?: () => void
  start() {
    Recognition.running = this
  }
  stop() {
    Recognition.running = undefined
    this.onend?.()
  }
  /**
   * The result comes before the end, so `onend` finds that something was understood. Calling
   * `stop` alone plays the case of silence.
   */
  hear(transcript: string) {
    this.onresult?.({ results: [[{ transcript }]] })
    this.stop()
  }
}

test('colours of a family are found by number or name, typed or spoken', async () => {
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  const { open, user } = await startTestApp()
  const families = await open({ view: 'page/palette/durelle/durelle' })
  await user.click(await families.findByRole('button', { name: 'Teals' }))
  const list = await inView('durelleColorList')
  const numbers = () => list.getAllByRole('button', { name: /1012-/ }).map(({ textContent }) => textContent)
  await vi.waitFor(() => expect(numbers()).toHaveLength(12))

  const field = list.getByRole('searchbox')
  await user.type(field, '1012 - 1 a')
  // Spaces and capitals are dropped on both sides: the field's text becomes `1012-1a`, which is
  // part of `1012-1a` but not of `1012-11b`.
  await vi.waitFor(() => expect(numbers()).toEqual(['Whisper Teal1012-1A']))

  const speak = () => user.click(list.getByRole('button', { name: '语音输入' }))
  await speak()
  Recognition.running!.hear('VELVET TEAL')
  await vi.waitFor(() => expect(numbers()).toEqual(['Velvet Teal1012-11B']))

  // If the phone has understood nothing, the colours that were found before stay in the list.
  await speak()
  await vi.waitFor(() => list.getByRole('button', { name: '结束语音输入' }))
  Recognition.running!.stop()
  await vi.waitFor(() => expect(toasts.at(-1)?.text).toMatch(/没听懂/))
  expect(numbers()).toHaveLength(1)

  await speak()
  await vi.waitFor(() => list.getByRole('button', { name: '结束语音输入' }))
  // Leaving the list while it listens must also end the recognition, or the microphone would stay
  // in use behind other pages.
  closeView('durelleColorList')
  await vi.waitFor(() => expect(Recognition.running).toBeUndefined())
})

test('a workbook that did not come can be asked for again', async () => {
  const { open, user, world } = await startTestApp()
  // The failure serves one request, so the tap on the retry button gets the real workbook.
  world.answer('/storage/app/durelle/colours.xlsx', { status: 502 })
  const list = await open({
    view: 'page/palette/durelle/durelleColorList',
    extrasobj: { colorDic: { id: 1001, name: 'Rosy Reds', urlPath: '' } },
  })
  await user.click(await list.findByRole('button', { name: '重试' }))
  await user.click(await list.findByRole('button', { name: '1001-7A' }))
  const colour = await inView('durelleColorDetail')
  const rows = await colour.findAllByRole('tab')
  expect(rows).toHaveLength(3)
  colour.getByRole('heading', { name: '1001-7A' })
})
