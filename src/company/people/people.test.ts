/*
 * Walks a project manager through the search for workers and the form that invites an order
 * placer. The tests act on the pages as a user would, then check the toasts, the requests sent and
 * the stored search history. Those about invitations start with `openInvitation`, whose `enter`
 * fills in the form but leaves the submitting to the test.
 */
import { expect, test, vi } from 'vitest'
import { readAlert, startTestApp } from '../../../test/app'
import { lastCode, signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { inviteOrderPlacer } from './people'

const historyKey = '$searchCustomerStorage'

test('a project manager finds a worker, also by what customers were searched by', async () => {
  const { open, user, world, sent } = await startTestApp()
  store.set(historyKey, ['梁 师傅'])
  await signInAs('foreman')
  const list = await open({ view: 'page/manager/workerList' })
  await list.findByText('吴师傅')
  await user.click(list.getByRole('button', { name: '搜索工人' }))
  expect(findView('searchWorker')).toBeTruthy()

  const page = await open({ view: 'page/manager/searchWorker' })
  const field = await page.findByPlaceholderText('请输入工人姓名、电话')
  const search = async (text: string) => {
    await user.clear(field)
    await user.type(field, `${text}{Enter}`)
  }
  await search(' ')
  expect(toasts.at(-1)?.text).toBe('请输入搜索内容！')
  world.answer('/app/user/search/employee', { body: { code: -1, message: '系统繁忙' } })
  await search('吴 师')
  await page.findByText('系统繁忙')
  await search('吴师')
  await page.findByText('13900000103')
  await search('无此人')
  await page.findByText('暂无搜索结果')
  // The blank text and the failed search for 吴 师 leave no entry, but a search without results
  // does. The older entry keeps its space.
  expect(store.list(historyKey)).toEqual(['梁 师傅', '吴师', '无此人'])

  await user.click(field)
  await user.click(await page.findByRole('button', { name: '梁 师傅' }))
  await vi.waitFor(() => expect(sent('/app/user/search/employee').at(-1)?.keywords).toBe('梁 师傅'))
  expect(store.list(historyKey)).toHaveLength(3)
})

async function openInvitation() {
  const app = await startTestApp()
  await signInAs('foreman')
  const page = await app.open({ view: 'page/manager/createXZEmployee' })
  const field = (what: string) => page.findByPlaceholderText<HTMLInputElement>(`请输入${what}`)
  const tap = async (text: string) => app.user.click(await page.findByText(text))
  async function enter(name: string, phone: string) {
    await app.user.type(await field('下单人姓名'), name)
    await app.user.type(await field('手机号'), phone)
    await tap('获取验证码')
    // The wait for the countdown keeps `lastCode` from being read before the code has been
    // requested.
    await page.findByText(/^倒计时/)
    await app.user.type(await field('验证码'), await lastCode())
    await tap('采购')
  }
  return { ...app, page, field, tap, enter }
}

test('an order placer is invited with the code from his phone, and the next one at once', async () => {
  const { page, field, tap, enter, sent, user } = await openInvitation()
  const said = async (text: string) => vi.waitFor(() => expect(toasts.at(-1)?.text).toBe(text))
  await tap('提交')
  await said('请选择下单人身份')
  await tap('老板')
  await tap('提交')
  await said('请输入下单人验证码')
  await user.type(await field('手机号'), '2370000123')
  await tap('获取验证码')
  await said('请输入正确的手机号')
  // `user.type` appends to what the field holds, so the refused number must go before `enter`
  // types the next one.
  await user.clear(await field('手机号'))

  // The spaces are there on purpose: the request checked below must contain 孟采购 and 13700001234.
  await enter('孟 采购', '137 0000 1234')
  await tap('邀请记录')
  await page.findByText('蒋采购')
  await tap('邀请下单人')
  // A look at the log must not reset the form, because the submission below relies on what was
  // entered before.
  expect(page.getByText(/^倒计时/)).toBeTruthy()
  await tap('提交')
  await said('提交成功！')
  expect(sent('/app/employee/registryOfCashOrderPeople')).toMatchObject([
    { orderPeopleName: '孟采购', orderPeopleMobile: '13700001234', orderPeopleType: '采购' },
  ])
  expect((await field('手机号')).value).toBe('')

  await enter('高采购', '13700001235')
  await tap('邀请记录')
  // The log was already shown before 孟采购 was registered, so his name proves that it has been
  // loaded again.
  await page.findByText('孟采购')
  expect(await turnBack()).toBe(true)
})

test.each([
  ['was registered', true],
  ['was not registered', false],
])('after an invitation without an answer the user sees that somebody %s', async (_, isRegistered) => {
  const { page, field, tap, enter, world } = await openInvitation()
  await enter('孟采购', '13700001234')
  const placer = {
    orderPeopleName: '孟采购',
    orderPeopleMobile: '13700001234',
    orderPeopleType: '采购',
  } as const
  // Registers him directly, as if the form's request had arrived and only its answer was lost.
  // This must come before the 502 is set, which would otherwise meet this call.
  if (isRegistered) await inviteOrderPlacer(placer, await lastCode())
  world.answer('/app/employee/registryOfCashOrderPeople', { status: 502 })
  await tap('提交')
  expect(await readAlert()).toContain('可能已经成功')
  await page.findByText('蒋采购')
  // Counts only once 蒋采购 has appeared: while the log is loading, the name is missing in both
  // cases.
  expect(Boolean(page.queryByText('孟采购'))).toBe(isRegistered)
  await tap('邀请下单人')
  // If the log has the person, the form is empty for the next one. Otherwise the input stays for
  // another attempt.
  expect((await field('手机号')).value).toBe(isRegistered ? '' : '13700001234')
})
