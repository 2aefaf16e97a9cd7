/*
 * Runs the expense lists in a test app, signed in as users with different roles, and checks the
 * visible texts, the requests sent and the views opened. The first tests cover approving, tabs,
 * search and drafts. The last two submit copies of a rejected filing while the connection or an
 * answer fails, and check when the app asks before it submits again. That depends on whether the
 * user's own list has loaded since.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, pressBack, readAlert, screen, waitUntilSettled, startTestApp } from '../../../test/app'
import { breakLineAfter, loseAnswersOf } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { questions } from '@/platform/dialogs'
import { closeView, findView } from '@/platform/views'

let app: Awaited<ReturnType<typeof startTestApp>>
// Some tests count all requests to a path, so requests from an earlier test must not be among
// them.
beforeEach(async () => (app = await startTestApp()))

type Page = Awaited<ReturnType<typeof inView>>
const tap = async (page: Page, name: string | RegExp) =>
  app.user.click(await page.findByRole('button', { name }))
const lists = { filing: '/activity/filing/list', claim: '/reimbursement/apply/list' }

test('an approver sees what waits for him; once he has decided, home and list have one less', async () => {
  await signInAs('region')
  const home = await app.open({ view: 'page/Audit/auditHome' })
  await tap(home, /^2\s*活动备案/)
  const list = await inView('myAuditList')
  await list.findByText('我审批的活动备案')
  await app.user.click(await list.findByText('社区团购节'))
  await tap(await inView('activityDetails'), '通过')
  await vi.waitFor(() => expect(list.queryByText('社区团购节')).toBeNull())
  // The check above would also pass while the list is empty during loading. The record that still
  // waits shows that the list is really there.
  await list.findByText('老客户答谢')
  pressBack()
  await home.findByRole('button', { name: /^1\s*活动备案/ })
})

test('who approves nothing is not told what waits', async () => {
  await signInAs('seller')
  const home = await app.open({ view: 'page/Audit/auditHome' })
  expect(home.queryByText('我审批的')).toBeNull()
  // The count must not even be requested, so hiding the number on the screen would not be enough.
  expect(app.sent('/reimbursement/apply/countAuditWaitNumber')).toEqual([])
})

// `COMPLETE` is missing in the first row because claims ask for it only in the list of approved
// records, as in the last row. An empty tab name means that the list has no tabs to tap.
test.each<
  [user: string, path: string, title: string, tab: string, name: string, states: string, extras: object]
>([
  [
    'seller',
    'reimbursementList',
    '我发起的报销',
    '全部',
    '品鉴会用车',
    'AUDIT_WAIT,AUDITING,AUDIT_PASSED,AUDIT_NO_PASSED,AUTO_CANCEL,CANCEL',
    {},
  ],
  [
    'region',
    'myAuditList',
    '我审批的报销',
    '待审批',
    '联合促销礼品',
    'AUDIT_WAIT',
    { isAudit: true, auditStatus: '待审批' },
  ],
  [
    'finance',
    'lookAuditList',
    '查看已通过的活动',
    '',
    '开年团购',
    'AUDIT_PASSED,COMPLETE',
    { isAudit: false, isLook: true },
  ],
  [
    'finance',
    'lookAuditList',
    '查看已通过的报销',
    '',
    '开年团购物料',
    'AUDIT_PASSED,COMPLETE',
    { isAudit: true, isLook: true },
  ],
])('%s opens from %s (%s)', async (user, path, title, tab, name, status, extras) => {
  await signInAs(user)
  const list = await app.open({ view: `page/Audit/${path}`, extrasobj: { title } })
  if (tab) await app.user.click(await list.findByText(tab))
  await app.user.click(await list.findByText(name))
  const kind = title.includes('报销') ? 'claim' : 'filing'
  // Tapping a tab can send another request, so only the last one tells which states the visible
  // list asked for.
  expect(app.sent(lists[kind]).at(-1)).toMatchObject({ status })
  const detail = findView(kind === 'claim' ? 'reimbursementDetails' : 'activityDetails')
  expect(detail?.extras).toEqual({ auditId: expect.any(Number), ...extras })
})

test('what is searched for holds in all tabs, until the search is closed', async () => {
  await signInAs('seller')
  const list = await app.open({ view: 'page/Audit/activityList' })
  await list.findByText('社区团购节')
  await tap(list, '搜索')
  // The text begins with a space, yet names such as 开年团购, which contain no space, must be found.
  await app.user.type(list.getByPlaceholderText('请输入名称或编号'), ' 团购{Enter}')
  await vi.waitFor(() => expect(list.queryByText('老客户答谢')).toBeNull())
  await app.user.click(list.getByText('全部'))
  // Waits for the results of the new tab first, since a list that is still loading would also lack
  // 新品品鉴会.
  await list.findByText('开年团购')
  expect(list.queryByText('新品品鉴会')).toBeNull()
  await app.user.click(list.getByText('取消'))
  await list.findByText('新品品鉴会')
})

test('drafts are offered of the kinds that the user creates; a deleted one is gone', async () => {
  await signInAs('seller')
  await tap(await app.open({ view: 'page/Audit/auditHome' }), '草稿')
  const drafts = await inView('draftList')
  await app.user.click(await drafts.findByText('报销申请'))
  await drafts.findByText('促销人员补贴')
  await app.user.click(drafts.getByText('活动备案'))
  await app.user.click(await drafts.findByText('设计师下午茶'))
  await tap(await inView('createActivity'), '删除')
  expect(await readAlert()).toBe('确定删除草稿吗？')
  await drafts.findByText('暂无数据')

  await signInAs('finance')
  const own = await app.open({ view: 'page/Audit/draftList', id: 'ownDrafts' })
  // With a single kind, the list names it in the title, which is how this user's list differs from
  // the seller's with its two tabs.
  await own.findByText('活动备案草稿')
  expect(own.queryByText('报销申请')).toBeNull()
})

const filing = '/activity/filing/add/activity'
/** Submits a copy of a rejected filing. */
async function submitCopy(id: string) {
  const extrasobj = { auditId: 8106, isRepeatEdit: true }
  const form = await app.open({ view: 'page/Audit/createActivity', id, extrasobj })
  // The form loads the rejected record first. Submitting before its content is there would test an
  // empty form.
  await form.findByDisplayValue('户外广告')
  await app.user.click(form.getByText('提交'))
}

test('a rejected filing is not submitted twice without a question while the list beneath can’t show the new one', async () => {
  await signInAs('seller')
  const own = await app.open({ view: 'page/Audit/activityList' })
  await own.findByText('社区团购节')
  const reconnect = breakLineAfter(filing)
  await submitCopy('first')
  // The submission itself succeeds, but the own list can't load afterwards, so the user has not
  // seen the new filing there.
  await own.findByText('加载失败，点击重试')
  screen.getByText('提交成功！')
  reconnect()
  await submitCopy('second')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('刚刚已经保存或提交成功，请先核对'))
  questions[0]!.answer('no')
  // A second request could still be on its way after the answer, so the count is only reliable
  // once the app has settled.
  await waitUntilSettled()
  expect(app.sent(filing)).toHaveLength(1)
})

test('only the own list shows whether a filing exists that got no answer', async () => {
  await signInAs('seller')
  loseAnswersOf(filing)
  // The own list has to fail here. If it loaded, it would settle whether the filing exists, and
  // the second copy would raise no question.
  app.world.answer(lists.filing, { body: { code: -1, message: '系统繁忙' } })
  await submitCopy('first')
  expect(await readAlert()).toContain('操作可能已经成功')
  await screen.findByText('系统繁忙')
  closeView('activityList')

  // Both lists load, but their `newOf` is false: neither drafts nor approved records can show a
  // filing that was just submitted. The question must therefore still come.
  for (const [path, found] of [
    ['draftList', '设计师下午茶'],
    ['lookAuditList', '新品品鉴会'],
  ] as const) {
    const list = await app.open({ view: `page/Audit/${path}` })
    await list.findByText(found)
    pressBack()
  }
  await submitCopy('second')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('请先核对'))
  questions[0]!.answer('no')
  const own = await inView('activityList')
  await own.findByText('社区团购节')
  await submitCopy('third')
  // The two requests are the first and the third copy. The second was stopped by the answer "no",
  // and the third needs no question because the own list has loaded.
  await vi.waitFor(() => expect(app.sent(filing)).toHaveLength(2))
})
