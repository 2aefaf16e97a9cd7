/*
 * Presses the keys of the keypad by their names and checks what reaches the opener and the answer.
 * An ID number travels to the opener as updateData events while it is typed, whereas a quantity is
 * the answer itself. An empty keypad gives neither.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { toasts } from '@/platform/dialogs'

const id = 'qdrCustomKeyBoardView'

async function openKeypad(extrasobj: object) {
  const app = await startTestApp()
  const opener = openEmptyScreen('form', 'updateData')
  const { popup: keypad, answer } = await app.ask({ view: id, extrasobj })
  const press = async (...keys: string[]) => {
    for (const name of keys) await app.user.click(await keypad.findByRole('button', { name }))
  }
  return { press, heard: opener.heard, answer }
}

test('an ID number is reported key by key and completed only when it is valid', async () => {
  const { press, heard, answer } = await openKeypad({
    keyboardType: 'IDCard',
    IDNumber: '510104 19900307 12X',
  })
  // Without its spaces the given number has 17 characters, so 3 completes the 18 and 4 is one too
  // many.
  await press('3')
  await press('4')
  expect(toasts[0]?.text).toBe('身份证位数异常！')
  await press('完成')
  expect(toasts[0]?.text).toBe('请输入有效的身份证号！')
  await press('删除', '删除', '3', 'X', '完成')
  const numbers = ['12X3', '12X', '12', '123', '123X'].map(end => ({ IDNumber: `51010419900307${end}` }))
  await answer
  // Five changes of the number and the completion make six events. The surplus 4 and the first,
  // refused completion report nothing.
  await vi.waitFor(() => expect(heard).toHaveLength(6))
  expect(heard).toEqual(
    [...numbers, { ...numbers.at(-1), isDone: true }].map(detail => ['updateData', detail]),
  )
})

test.each([
  ['IDCard', '完成'],
  ['IDCard', '取消'],
  ['GoodsQty', '关闭'],
])('an empty %s keypad closed by %s answers nothing', async (keyboardType, button) => {
  const { press, heard, answer } = await openKeypad({ keyboardType })
  await press(button)
  expect(await answer).toBeUndefined()
  expect(heard).toEqual([])
})

test('a quantity takes one point behind a digit', async () => {
  const { press, answer } = await openKeypad({
    keyboardType: 'GoodsQty',
    GoodsQty: '12',
    isUseDecimal: true,
  })
  // After clearing, a point with no digit before it is ignored, and so is the second point: 0.
  // remains, which can't be completed. Then 5, 7 and one deletion give the number 0.5.
  await press('清空', '.', '0', '.', '.', '完成')
  expect(toasts[0]?.text).toBe('最后一位不能是“.”，请重新输入')
  await press('5', '7', '删除', '完成')
  expect(await answer).toBe(0.5)
})
