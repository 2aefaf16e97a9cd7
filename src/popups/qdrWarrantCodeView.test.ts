/*
 * Checks how a coupon code gets into the field, typed, pasted or scanned, and when it becomes the
 * answer. Confirming sends the code to the server for a check, and the popup closes with it only
 * if the check succeeds. Scanning merely fills the field.
 */
import { expect, test } from 'vitest'
import { inView, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { post } from '@/core/server/request'
import { toasts } from '@/platform/dialogs'
import { findView, goBack, replyAndClose } from '@/platform/views'

const id = 'qdrWarrantCodeView'

test.each([
  { type: 'CASH_COUPONS_CODE', title: '优惠券核销', text: '1234 5678' },
  { type: 'GOODS_COUPONS_CODE', title: '产品券核销', text: '您的产品券核销码为：12345678，24小时内有效' },
])('$title answers only a valid code, which can come as "$text"', async ({ type, title, text }) => {
  const app = await startTestApp()
  await signInAs('seller')
  // The code is issued to customer 600, the same one the popup is opened for and later sends
  // along.
  const code = await post<string>('/app/cusWarrantRecord/generate', { userId: 600, identityType: 6, type })
  const cusInfo = { cusId: 600, cusName: '李业主' }
  const { popup, answer } = await app.ask({ view: id, extrasobj: { type, cusInfo } })
  await popup.findByText(title)
  const field = popup.getByPlaceholderText('请输入核销码')
  const confirm = async (typed: string) => {
    await app.user.clear(field)
    // Pasting goes to the focused element, so the field is clicked first.
    await app.user.click(field)
    await app.user.paste(typed)
    await app.user.click(popup.getByRole('button', { name: '确认' }))
  }

  await confirm('')
  expect(toasts[0]?.text).toBe('请输入核销码！')
  // The request itself succeeds here, but null content means that no such code was found. The
  // popup has to stay open for another try.
  app.world.answer('/app/cusWarrantRecord/getCusWarrant', { body: { code: 0, content: null } })
  await confirm('1')
  // The earlier toast may still be there until the server has replied, hence the polling.
  await expect.poll(() => toasts[0]?.text).toBe('核销码校验失败，请检查重试！')
  expect(findView(id)).toBeDefined()

  // Puts the halves of the real code in place of 1234 and 5678. The answer must be the bare code,
  // without the space or the sentence around it, which has the digits 24 in it too.
  await confirm(text.replace('1234', code.slice(0, 4)).replace('5678', code.slice(4)))
  expect(await answer).toBe(code)
  expect(app.sent('/app/cusWarrantRecord/getCusWarrant').at(-1)).toEqual({
    userId: '100',
    identityType: '0',
    type,
    warrantCode: code,
    cusId: '600',
  })
})

test('a scanned code stands in the field until the user confirms it; turning back keeps the former one', async () => {
  const app = await startTestApp()
  const question = { type: 'CASH_COUPONS_CODE', warrantCode: '12345678' }
  const { popup } = await app.ask({ view: id, extrasobj: question })
  const scan = () => app.user.click(popup.getByRole('button', { name: '扫一扫' }))
  await popup.findByDisplayValue('12345678')
  await scan()
  await inView('scanCode')
  goBack()
  await popup.findByDisplayValue('12345678')
  await scan()
  // Plays the part of the scanner. The space in the scanned text doesn't reach the field.
  replyAndClose(findView('scanCode'), '6J8K 2M1P')
  await popup.findByDisplayValue('6J8K2M1P')
  expect(app.sent('/app/cusWarrantRecord/getCusWarrant')).toEqual([])
})
