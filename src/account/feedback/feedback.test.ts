/*
 * Fills in the feedback form as a seller would, from an empty form to an accepted one. Each
 * attempt to submit mends the fault that the last message named, so the steps depend on the order
 * of the form's checks: words, phone, picture. Nothing may reach the server until all three are
 * there.
 */
import { expect, test, vi } from 'vitest'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'
import { screen, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'

const path = '/app/user/setting/feedback/add'

test('a feedback needs words, a phone and a picture, and outlasts a failure', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  store.set('permissionGallery', '1')
  const form = await app.open({ view: 'page/personal/teasing' })
  const submit = async () => app.user.click(await form.findByRole('button', { name: '提交' }))
  const phone = await form.findByPlaceholderText('请输入电话号码')
  const words = form.getByPlaceholderText(/请输入反馈内容/)

  // Line breaks alone don't count as words.
  await app.user.type(words, '{Enter}{Enter}')
  await submit()
  await screen.findByText('还未填写内容呢！')
  await app.user.type(words, '颜色很准{Enter}谢谢')
  // Both numbers have eleven digits, like the accepted 17700000000, so the length alone doesn't
  // decide.
  for (const number of ['16600000000', '19900000000']) {
    await app.user.clear(phone)
    await app.user.type(phone, number)
    await submit()
    await screen.findByText('请填写正确的电话号码！')
  }
  await app.user.clear(phone)
  await app.user.type(phone, '17700000000')
  await submit()
  await screen.findByText('请添加图片')
  expect(app.sent(path)).toEqual([])

  await app.user.click(form.getByRole('button', { name: '添加图片' }))
  await givePhotos('wall.jpg')
  await form.findByRole('img')
  // Going back brings up a question first. 取消 keeps the form and its contents for the steps below.
  goBack()
  await app.user.click(await screen.findByText('取消'))
  await app.user.click(form.getByRole('button', { name: '色彩' }))
  app.world.answer(path, { status: 503 })
  await submit()
  await screen.findByText('上传图片较大，请修改图片再试！！')
  await submit()
  await screen.findByText('反馈成功！')
  // Index 1 is the second attempt, after the one that got 503. The leading line breaks are gone,
  // and the one between the words has become a space.
  expect(app.sent(path)[1]).toMatchObject({ type: 'SC', phone: '17700000000', content: '颜色很准 谢谢' })
  await vi.waitFor(() => expect(findView('teasing')).toBeUndefined())
})
