/*
 * Works the quantity field in two lists of goods as a user would, and checks both the number shown
 * and the requests sent. One list takes its numbers from the app's keypad, the other from the
 * keyboard. `openList` leaves the first goods in the material list with quantity 1, and both tests
 * start from there.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { questions } from '@/platform/dialogs'
import { goBack } from '@/platform/views'
import { inView, screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'

/** Opens a list of goods and adds its first goods to the material list. */
async function openList(view: string) {
  const app = await startTestApp()
  await signInAs('member')
  const list = await app.open({ view })
  const add = await list.findAllByRole('button', { name: '加入下料清单' })
  await app.user.click(add[0]!)
  // Looked up anew each time, because the field disappears when the goods are removed; `shows()`
  // then waits for undefined.
  const field = () => list.queryByRole<HTMLInputElement>('spinbutton')
  const shows = (quantity?: string) => vi.waitFor(() => expect(field()?.value).toBe(quantity))
  await shows('1')
  return { ...app, field, shows }
}

test('a tap on the quantity opens the keypad; an emptied one removes the goods without a question', async () => {
  const { user, field, shows, sent } = await openList('page/goodsOilList')
  const type = async (...keys: string[]) => {
    await user.click(field()!)
    const keypad = await inView('qdrCustomKeyBoardView')
    for (const key of [...keys, '完成']) await user.click(await keypad.findByRole('button', { name: key }))
  }
  // The keys are added after the 1 that is already there, which gives 12345.
  await type('2', '3', '4', '5')
  await shows('12345')
  await user.click(field()!.parentElement!.querySelector('.van-stepper__minus')!)
  await shows('12344')
  await type('清空')
  await shows(undefined)
  expect(sent('/app/materialList/goods/delete')).toHaveLength(1)
})

test('a typed quantity counts when the user leaves the field or the screen; an emptied one asks first, once', async () => {
  const { user, field, shows, sent } = await openList('page/goodList')
  const edits = () =>
    sent('/app/materialList/edit/batch').map(({ goodsList }) => JSON.parse(goodsList!)[0].qty)
  // Here typing replaces the 1, and nothing is sent before Enter.
  await user.type(field()!, '25')
  expect(edits()).toEqual([])
  await user.keyboard('{Enter}')
  await shows('25')
  await user.clear(field()!)
  // Leaving the emptied field only asks; declining brings back the 25.
  await user.tab()
  await user.click(await screen.findByRole('button', { name: '取消' }))
  await shows('25')
  await user.type(field()!, '1{Enter}')
  await vi.waitFor(() => expect(edits()).toEqual(['25', '1']))
  // A barcode scanner acts like a keyboard.
  await user.type(field()!, '6901234567892{Enter}')
  await screen.findByText('这像是条码，没有填入，请核对数量！')
  await shows('1')
  // Click as fast as a button that is held down.
  for (let taps = 0; taps < 3; taps++)
    fireEvent.click(field()!.parentElement!.querySelector('.van-stepper__minus')!)
  // The quick clicks at quantity 1 must not pile up one question each.
  expect(questions).toHaveLength(1)
  questions[0]!.answer('no')

  // Without Enter, leaving the screen has to send the 30.
  await user.type(field()!, '30')
  goBack()
  await vi.waitFor(() => expect(edits()).toEqual(['25', '1', '30']))
})
