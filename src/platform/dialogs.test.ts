import { expect, test } from 'vitest'
import { alert, choose, confirm, dismissDialog, questions, whileWaiting } from './dialogs'

test('the back key closes one thing at a time, from the top, and waits for what goes on', async () => {
  let end = () => {}
  const work = whileWaiting(new Promise<void>(resolve => (end = resolve)))
  const choice = choose(['相册选择', '拍照'])
  const first = confirm('删除？')
  const second = alert('已删除')
  expect(questions.map(({ text }) => text)).toEqual(['删除？', '已删除'])

  expect(dismissDialog()).toBe(true)
  expect(await first).toBe('dismissed')
  expect(dismissDialog()).toBe(true)
  await second
  expect(dismissDialog()).toBe(true)
  expect(await choice).toBeUndefined()

  expect(dismissDialog()).toBe(true)
  end()
  await work
  expect(dismissDialog()).toBe(false)
})
