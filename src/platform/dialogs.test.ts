/*
 * Checks how dialogs and waits, which live in lists shared by the whole module, decide what the
 * back key does and whether the app is covered. The lists outlast a test, so each test ends
 * whatever it has opened.
 */
import { expect, test } from 'vitest'
import {
  alert,
  pickOptionIndex,
  askYesOrNo,
  dismissDialog,
  isAppCovered,
  questions,
  uncoverAppWhile,
  coverAppWhile,
} from './dialogs'

test('the back key closes one thing at a time, from the top, and waits for what goes on', async () => {
  let end = () => {}
  const work = coverAppWhile(new Promise<void>(resolve => (end = resolve)))
  const choice = pickOptionIndex(['相册选择', '拍照'])
  const first = askYesOrNo('删除？')
  const second = alert('已删除')
  expect(questions.map(({ text }) => text)).toEqual(['删除？', '已删除'])

  // Questions go before the sheet of options, the oldest question first.
  expect(dismissDialog()).toBe(true)
  expect(await first).toBe('dismissed')
  expect(dismissDialog()).toBe(true)
  await second
  expect(dismissDialog()).toBe(true)
  expect(await choice).toBeUndefined()

  // The work is now the newest wait. Without a `stopWaiting`, the key is used up and nothing ends.
  expect(dismissDialog()).toBe(true)
  end()
  await work
  expect(dismissDialog()).toBe(false)
})

test('work covers the app, but not while it waits for the user, unless what he does there is work again', async () => {
  /**
   * Starts a wait with `coverAppWhile` or `uncoverAppWhile`. Returns a function that ends the wait, with an answer or
   * with an error.
   */
  const begin = (wait: typeof coverAppWhile) => {
    let end!: (answer: Promise<void>) => void
    // The wait is listed before its first `await`, so `isAppCovered` can be checked right after
    // `begin`.
    const done = wait(new Promise<void>(resolve => (end = resolve))).catch(() => {})
    return (answer = Promise.resolve()) => {
      end(answer)
      return done
    }
  }

  const endOrder = begin(coverAppWhile)
  expect(isAppCovered.value).toBe(true)
  const closePopup = begin(uncoverAppWhile)
  expect(isAppCovered.value).toBe(false)
  const endSearch = begin(coverAppWhile)
  expect(isAppCovered.value).toBe(true)
  await endSearch()
  expect(isAppCovered.value).toBe(false)
  // A wait that fails leaves the list too, so the order's wait is the newest again.
  await closePopup(Promise.reject(new Error('no answer')))
  expect(isAppCovered.value).toBe(true)
  await endOrder()
  expect(isAppCovered.value).toBe(false)
})
