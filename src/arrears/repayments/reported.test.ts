/*
 * Runs the audit screen of reported arrears in a started test app and judges it by what the user
 * reads and by the requests that were sent. `openAudit` signs somebody in but leaves opening the
 * view to the test, so that an answer can be set before the list is first asked for. Decisions go
 * through the buttons of the view, except for the colleague's, which calls `auditReportedArrears`
 * directly.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { sendEvent } from '@/platform/views'
import { readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { auditReportedArrears, type ReportedArrears } from './reported'

const path = '/app/seller/arrearsAudit'

async function openAudit(who: string) {
  const app = await startTestApp()
  await signInAs(who)
  return { ...app, open: () => app.open({ view: 'page/guide/debateAudit' }) }
}

test('the head passes what a driver has reported, once, also when no answer comes at first', async () => {
  const { open, user, world, sent } = await openAudit('head')
  const view = await open()
  // The double click must lead to one question only, and each decision to at most one request.
  const decide = async (answer: string) => {
    await user.dblClick(view.getAllByRole('button', { name: '通过' })[0]!)
    await user.click(await screen.findByRole('button', { name: answer }))
  }
  // Kept as text, because the card itself leaves the list once the decision has succeeded.
  const title = (await view.findAllByText(/^订单编号：/))[0]!.textContent
  await decide('取消')
  expect(sent(`${path}/audit`)).toEqual([])

  world.answer(`${path}/audit`, { status: 504 })
  await decide('确定')
  expect(await readAlert()).toMatch('操作可能已经成功')
  await decide('确定')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('审核成功'))
  await vi.waitFor(() => expect(view.queryByText(title)).toBeNull())
  // One request got the 504 and one succeeded; the cancelled attempt and the double clicks added
  // none.
  expect(sent(`${path}/audit`)).toHaveLength(2)

  await user.click(view.getByText('已审核'))
  const card = (await view.findByText(title)).closest('article')!
  expect(within(card).getByText('审核通过')).toBeTruthy()
  expect(view.queryByRole('button', { name: '通过' })).toBeNull()
  // Only the open tab is loaded again.
  sendEvent('debateAudit', 'refresh')
  await vi.waitFor(() => expect(sent(`${path}/audited/list`)).toHaveLength(2))
})

test('who comes after a colleague has decided reads so, and the application is gone', async () => {
  const { open, user } = await openAudit('head')
  const view = await open()
  const title = (await view.findAllByText(/^订单编号：/))[0]!.textContent
  const pending = { ...me(), page: 1, size: 1 }
  const [first] = (await post<ListPage<ReportedArrears>>(`${path}/auditing/list`, pending)).list!
  // The view has loaded its list by now, so it still offers the application that is decided here
  // behind its back.
  await auditReportedArrears(first!.id, true)
  await user.click(view.getAllByRole('button', { name: '不通过' })[0]!)
  await user.click(await screen.findByRole('button', { name: '确定' }))
  await vi.waitFor(() => expect(toasts[0]?.text).toMatch('已审核'))
  await vi.waitFor(() => expect(view.queryByText(title)).toBeNull())
})

test("a customer manager can't read the phones of others' customers, however the list comes", async () => {
  const { open, world } = await openAudit('seller')
  const one = { orderNumber: 'XS2026030112000000001234', customerName: '李', customerPhone: '13812345678' }
  // The first entry says false and gets a masked phone. The second has no `ascriptionSeller` at
  // all and shows its phone in full.
  const content = [
    { ...one, id: 1, ascriptionSeller: false },
    { ...one, id: 2, customerPhone: '13912345678' },
  ]
  // The content is a bare array here, while the test above reads its entries from `list`.
  world.answer(`${path}/auditing/list`, { body: { code: 0, content } })
  const view = await open()
  expect(await view.findByText('电话 138****5678')).toBeTruthy()
  expect(view.getByText('13912345678')).toBeTruthy()
  expect(view.getAllByText('订单编号：XS202****1234')).toHaveLength(2)
})
