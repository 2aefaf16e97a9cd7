/*
 * Drives the photo order screens as users do and compares what they show with the requests that
 * reach a simulated server. openAs starts a fresh app, signs in, opens one view and adds helpers
 * for filling and sending the form. The tests then go through refused input, double submission,
 * lost answers, drafts that outlive a look at the list, cancelling, and a role that may not order.
 * Answers set on app.world have to be in place before the click that sends the request.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, findView, viewStack } from '@/platform/views'

const path = '/app/photoOrder/add'
const thanks = '您的订单已提交，客服会尽快跟您联系！'
const noAnswer = '没有收到服务器的确认，操作可能已经成功，请核对后再试！'

async function openAs(account: string, view: string) {
  const app = await startTestApp()
  await signInAs(account)
  store.set('permissionGallery', '1')
  store.set('customerInfo', { cusId: 600, cusName: '李业主', cusPhone: '13800000006' })
  const form = await app.open({ view, id: view === 'page/order/pzOrder' ? 'pzOrder' : 'pzOrderList' })
  return {
    ...app,
    form,
    submit: async () => app.user.click(await form.findByRole('button', { name: '提交' })),
    async write(field: string, text: string) {
      const input = form.getByPlaceholderText(field)
      await app.user.clear(input)
      // An empty text only clears the field, which is how a test gets the message about a missing
      // name.
      if (text) await app.user.type(input, text)
    },
    async addPictures(...names: string[]) {
      await app.user.click(await form.findByRole('button', { name: '添加图片' }))
      await app.user.click(await screen.findByText('相册选择'))
      await givePhotos(...names)
      // Counts all the pictures in the form, so the form must have none before: two names added to
      // one picture would give three and never match.
      await vi.waitFor(() => expect(form.getAllByRole('img')).toHaveLength(names.length))
    },
  }
}

// The same typed name arrives with its spaces from the seller's view, but without them from the
// member's.
test.each([
  { account: 'seller', view: 'page/order/pzOrder', own: '林晓', contactName: ' 王 工 ' },
  { account: 'member', view: 'page/personal/pzOrderAddAndList', own: '李业主', contactName: '王工' },
])('$account sends pictures once, and finds the order in the list', async ({ own, contactName, ...who }) => {
  const app = await openAs(who.account, who.view)
  const { form, submit, write } = app
  await form.findByDisplayValue(own)
  // The checks run in the order pictures, name, phone, and each refusal names the first failure.
  // The entries are therefore corrected one at a time in this order.
  await submit()
  await screen.findByText('请选择至少一张图片')
  await app.addPictures('list.jpg', 'wall.jpg', 'floor.jpg')
  await app.user.click(form.getAllByRole('button', { name: '删除图片' })[0]!)
  await write('请输入联系人姓名', '')
  await submit()
  await screen.findByText('请填写联系人姓名')
  await write('请输入联系人姓名', ' 王 工 ')
  await write('请输入手机号码', '2380000 4001')
  await submit()
  await screen.findByText('请填写正确的手机号码!')
  await write('请输入手机号码', '138 0000 4001')
  // Enter puts a line break into the remark, which withoutBreaks turns into a space before
  // sending.
  await write('请输入数量、颜色等要求', '浅灰{Enter}两桶')
  expect(app.sent(path)).toEqual([])

  // The answer is held back until answer() is called, so the second click falls into the time when
  // the first request is still open. One request must come of both.
  const answer = app.world.answer(path, { delay: Infinity })
  await submit()
  await submit()
  answer()
  expect(await readAlert()).toBe(thanks)
  expect(app.sent(path)).toEqual([
    expect.objectContaining({ contactName, contactPhone: '13800004001', remark: '浅灰 两桶', cityId: '1' }),
  ])
  const list = await inView('pzOrderList')
  await app.user.click(await list.findByText('浅灰 两桶'))
  expect(app.sent('/app/photoOrder/pending/list')).toHaveLength(1)
  const detail = await inView('pzOrderInfo')
  // Three pictures were added and one was deleted, which leaves two.
  expect(await detail.findAllByRole('img')).toHaveLength(2)
  expect(viewStack.map(({ id }) => id)).toEqual(['pzOrderList', 'pzOrderInfo'])
})

test('without an answer the list tells, and the pictures wait for a second try', async () => {
  const app = await openAs('foreman', 'page/order/pzOrder')
  await app.form.findByDisplayValue('周工长')
  await app.addPictures('list.jpg')
  app.world.answer(path, { status: 503, body: { error: 'Service Unavailable' } })
  await app.submit()
  await screen.findByText('上传图片较大，请修改图片再试！！')
  // Submits after an attempt with an unknown result. The form must first ask whether to send
  // again; no opens the list of orders instead.
  const again = async (answer: 'yes' | 'no') => {
    await app.submit()
    await vi.waitFor(() => expect(questions[0]?.text).toContain('确认再次提交吗'))
    questions[0]!.answer(answer)
  }
  // The first fetch fails without reaching the server, later ones go through to the real function,
  // which was passed in before the stub replaced it.
  vi.stubGlobal('fetch', vi.fn(fetch).mockRejectedValueOnce(new TypeError('cut off')))
  await again('yes')
  expect(await readAlert()).toBe(noAnswer)
  await inView('pzOrderList')

  closeView('pzOrderList')
  await again('no')
  await inView('pzOrderList')
  closeView('pzOrderList')
  expect(await app.form.findAllByRole('img')).toHaveLength(1)
  // The one recorded request is that with the 503. The broken fetch never arrived, and answering
  // no sends nothing.
  expect(app.sent(path)).toHaveLength(1)
  await again('yes')
  expect(await readAlert()).toBe(thanks)
  await vi.waitFor(() => expect(findView('pzOrder')).toBeUndefined())
})

test('what a member has put together waits while he looks at his orders, until it is sent', async () => {
  const app = await openAs('member', 'page/personal/pzOrderAddAndList')
  const { form, user } = app
  const leaveAndReturn = async () => {
    await user.click(form.getByText('已处理'))
    await user.click(form.getByText('新增'))
  }
  await app.addPictures('list.jpg')
  await leaveAndReturn()
  expect(form.getAllByRole('img')).toHaveLength(1)
  app.world.answer(path, { status: 502 })
  await app.submit()
  await screen.findByText('图片上传失败，请稍后重试！')
  await leaveAndReturn()
  expect(form.getAllByRole('img')).toHaveLength(1)

  // The user has seen that the order did not arrive, and sends another one.
  await user.click(form.getByText('未处理'))
  await form.findAllByRole('article')
  await user.click(form.getByText('新增'))
  await user.click(form.getByRole('button', { name: '重新填写' }))
  // Starting afresh also ends the doubt about the failed order, so the next submit goes out
  // without a question.
  expect(form.queryByRole('img')).toBeNull()
  await app.addPictures('other.jpg')
  await app.submit()
  expect(await readAlert()).toBe(thanks)
  await user.click(form.getByText('新增'))
  expect(form.queryByRole('img')).toBeNull()
  // Sending has marked the emptied form as saved, so leaving it needs no warning.
  expect(await turnBack()).toBe(false)
})

test('a remark for a photo order is not lost without a word', async () => {
  const { form, write } = await openAs('seller', 'page/order/pzOrder')
  // Waits for the name to be filled in, so that only the remark typed afterwards makes the form
  // unsaved.
  await form.findByDisplayValue('林晓')
  await write('请输入数量、颜色等要求', '浅灰')
  expect(await turnBack()).toBe(true)
})

test('an order can be cancelled until it is handled', async () => {
  const app = await openAs('worker', 'page/personal/pzOrderList')
  const list = app.form
  await app.user.click(await list.findByRole('button', { name: '取消' }))
  await app.user.click(await screen.findByRole('button', { name: '确定' }))
  await screen.findByText('已取消')
  await list.findByText('暂无数据')
  await app.user.click(list.getByText('已处理'))
  await list.findByText(/吴师傅/)
  expect(list.queryByRole('button', { name: '取消' })).toBeNull()
  // The click on the button must not also count as a click on the card, which would open the
  // details.
  expect(findView('pzOrderInfo')).toBeUndefined()
})

// openAs grants permissionGallery here too, yet the role alone keeps the submit button away.
test('who may switch price lists sends no photo orders', async () => {
  const { form } = await openAs('finance', 'page/order/pzOrder')
  await screen.findByText('没有为您开放拍照下单的功能哦！')
  await form.findByDisplayValue('郑会计')
  expect(form.queryByRole('button', { name: '提交' })).toBeNull()
})
