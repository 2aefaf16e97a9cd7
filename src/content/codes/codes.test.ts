/*
 * Checks the page with a user's QR code: sharing and saving the picture, the code of the service
 * account, and what is shown if there is no code or the request fails. `open` signs in with the
 * account that a test names and opens the page. The tests then compare the picture on the page
 * with what reaches the share sheet.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { choices, toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { inView, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'

const path = '/app/employee/get/sellerQRcode'

async function open(account: string, extrasobj = {}) {
  const app = await startTestApp()
  await signInAs(account)
  return { app, page: await app.open({ view: 'page/guide/myCode', id: 'qrCode', extrasobj }) }
}

test('a seller shares his code as a picture, and saves it by resting a finger on it', async () => {
  const { app, page } = await open('seller')
  const code = await page.findByAltText<HTMLImageElement>('二维码')
  const { userId } = app.sent(path)[0]!
  expect(decodeURIComponent(code.src)).toContain(`/register/${userId}/SELLER`)

  await app.user.click(page.getByText('分享小程序码'))
  expect(findView('shareSheet')?.extras).toMatchObject({ pictures: [code.src] })

  // The finger is never lifted here, so the menu has to open while it still rests on the picture.
  fireEvent.pointerDown(code, { isPrimary: true })
  await vi.waitFor(() => expect(choices[0]?.options).toEqual(['保存图片']))
  // Lifting the finger must not count as a tap on the menu that has just opened.
  expect(fireEvent.touchEnd(code)).toBe(false)

  // On a bad connection, the picture may fail to load.
  fireEvent.error(code)
  await app.user.click(await page.findByText('加载失败，点击重试'))
  // The retry must put a new image element in place of the failed one, so the elements themselves
  // are compared.
  expect(await page.findByAltText('二维码')).not.toBe(code)
})

test('the service account has a code of its own, which only friends get', async () => {
  const { app, page } = await open('artcentre', { parentId: 'center' })
  const { src } = await page.findByAltText<HTMLImageElement>('二维码')
  await app.user.click(page.getByText('分享Quendry服务号'))
  expect(findView('shareSheet')?.extras).toMatchObject({ title: 'Quendry服务号', pictures: [src] })
  // The picture of the service account has a fixed address, so the user's own code must not be
  // requested.
  expect(app.sent(path)).toEqual([])
})

test('who has no code reads whom to call', async () => {
  const { app, page } = await open('subsidy')
  await app.user.click(await page.findByText('运营或客服人员'))
  await inView('consultTel')
  await app.user.click(page.getByText('分享小程序码'))
  expect(toasts[0]?.text).toBe('您未生成二维码/小程序码，请联系运营或客服人员')
})

test('nobody reads that he has no code while that is not known', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  app.world.answer(path, { status: 502 })
  const page = await app.open({ view: 'page/guide/myCode' })
  const retry = await page.findByText('重试')
  expect(page.queryByText('运营或客服人员')).toBeNull()
  // While the request has failed, sharing is disabled. Otherwise a tap would lead to the toast for
  // users without a code, as in the test above.
  expect(page.getByText('分享小程序码').closest('button')?.disabled).toBe(true)
  await app.user.click(retry)
  await page.findByAltText('二维码')
})
