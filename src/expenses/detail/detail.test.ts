/*
 * Tests the detail pages of activities and claims in a running test app. A test signs in with a
 * role, opens a record by its id, presses buttons as a user would, and then compares the messages
 * and the requests that were sent. The app starts anew before each test, while the badge functions
 * are mocks that all tests share. The last test needs no page and calls `awaitedApprovers`
 * directly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { loseAnswersOf } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { lowerBadgeBy, setBadgeCount } from '@/platform/badge'
import { questions } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { cancelExpenseRecord } from '../requests'
import { awaitedApprovers } from './facts'

vi.mock('@/platform/badge')
// An automatic mock returns undefined. These two return promises, so that callers can wait for
// them.
vi.mocked(lowerBadgeBy).mockResolvedValue()
vi.mocked(setBadgeCount).mockResolvedValue()

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  // Forgets the calls of the test before, but keeps the promise set above. Otherwise a check that
  // the badge was not lowered could fail because of another test.
  vi.mocked(lowerBadgeBy).mockClear()
  app = await startTestApp()
})

const paths = {
  filing: { audit: '/activity/filing/auditActivityFilling', close: '/activity/filing/complete/activit' },
  claim: { audit: '/reimbursement/apply/auditReimbursementApply' },
}
const open = (screen: 'activityDetails' | 'reimbursementDetails', auditId: number, opener = {}) =>
  app.open({ view: `page/Audit/${screen}`, extrasobj: { auditId, ...opener } })
const toAudit = { isAudit: true, auditStatus: '待审批' }
const passed = { isAudit: true, isLook: true }

type Page = Awaited<ReturnType<typeof inView>>
/**
 * Waits for the button to appear, so a test can press it right after opening the page.
 */
const tap = async (page: Page, name: string) => app.user.click(await page.findByRole('button', { name }))
const waitUntilClosed = (id: string) => vi.waitFor(() => expect(findView(id)).toBeUndefined())

test('an approver passes no activity without attachments, and rejects it for a reason', async () => {
  await signInAs('region')
  const page = await open('activityDetails', 8102, toAudit)
  await tap(page, '通过')
  expect(await readAlert()).toBe('请等【林晓】上传完附件，再来审核吧！')
  await tap(page, '不通过')
  await screen.findByText('请输入审批不通过原因!')
  // Stands before the remark is typed, to prove that neither the refused approval nor the
  // rejection without a reason sent a request.
  expect(app.sent(paths.filing.audit)).toEqual([])
  await app.user.type(page.getByLabelText('审批备注'), '没有附件')
  await tap(page, '不通过')
  await waitUntilClosed('activityDetails')
  // Matching an array also compares its length, so this proves that exactly one decision was sent.
  expect(app.sent(paths.filing.audit)).toMatchObject([
    { activityId: '8102', status: 'AUDIT_NO_PASSED', remarks: '没有附件' },
  ])
  expect(lowerBadgeBy).not.toHaveBeenCalled()
})

test('a decision that got no answer is taken once', async () => {
  await signInAs('region')
  const page = await open('reimbursementDetails', 8201, toAudit)
  // Set once the page is open and before the press, so that the decision is what goes without an
  // answer.
  loseAnswersOf(paths.claim.audit)
  await tap(page, '通过')
  expect(await readAlert()).toContain('操作可能已经成功')
  await page.findByText('审核中')
  // The record now waits for the next approval level.
  await vi.waitFor(() => expect(page.queryByRole('button', { name: '通过' })).toBeNull())
  // Repeating the request after the lost answer would make this two.
  expect(app.sent(paths.claim.audit)).toHaveLength(1)
})

test('what was taken back while an approver looked at it can not be decided any more', async () => {
  await signInAs('region')
  // The flag is the text 'true' here and not a boolean as in `toAudit`, so the page has to accept
  // both.
  const page = await open('activityDetails', 8101, { isAudit: 'true' })
  // Waits until the page shows the record as it was. Without this, the page could load the changed
  // record, and there would be no outdated button to press.
  await page.findByRole('button', { name: '通过' })
  await signInAs('seller')
  await cancelExpenseRecord('filing', 8101)
  await signInAs('region')
  await tap(page, '通过')
  await screen.findByText('单据已变更，请核对后再操作！')
  expect(page.queryByRole('button', { name: '通过' })).toBeNull()
  expect(app.sent(paths.filing.audit)).toEqual([])
})

test('an activity is closed once no claim waits; the page follows what becomes of its claims', async () => {
  await signInAs('seller')
  const page = await open('activityDetails', 8104)
  await page.findByText('¥2,300.00')
  await tap(page, '关闭活动')
  expect(await readAlert()).toContain('还有报销单在审批中')

  await app.user.click(page.getByText('品鉴会场地费'))
  const claim = await inView('reimbursementDetailsOther')
  await claim.findByText('“品鉴会场地费”详情')
  await tap(claim, '作废')
  await waitUntilClosed('reimbursementDetailsOther')
  expect(lowerBadgeBy).toHaveBeenCalledWith(1)
  // Cancelling the claim raises the amount from ¥2,300 to ¥3,000 while the page stays open. The
  // selector accepts only the last cell of a table row.
  await page.findByText('¥3,000.00', { selector: 'td:last-child' })

  await tap(page, '关闭活动')
  expect(await readAlert()).toContain('不可以在进行报销申请')
  await waitUntilClosed('activityDetails')
  // The button was pressed twice, but the press during the open claim must not send anything.
  expect(app.sent(paths.filing.close)).toHaveLength(1)
})

test('whoever approves or only looks can not take back the claims beside a record', async () => {
  await signInAs('region')
  const page = await open('reimbursementDetails', 8204, passed)
  await app.user.click(await page.findByText('联合促销礼品'))
  const claim = await inView('reimbursementDetailsOther')
  await claim.findByText('“联合促销礼品”详情')
  // The content must be there before the buttons are looked for, because `queryByRole` doesn't
  // wait and would find none on a page that is still loading.
  await claim.findByText('客户礼品')
  for (const name of ['作废', '通过', '短信']) expect(claim.queryByRole('button', { name })).toBeNull()
})

test('those for whom a record waits are reminded, or called', async () => {
  await signInAs('seller')
  // The server can send a single phone as a number.
  const field = 'content.activityAuditDetailsList.auditorPhone'
  // Has to be set before the page opens, since it changes the answer that the page loads.
  app.world.rough = [{ path: '/activity/filing/detail', field, as: 'other type' }]
  const page = await open('activityDetails', 8103)
  await tap(page, '短信')
  await screen.findByText('已短信通知审核人，请耐心等待！')
  expect(app.sent('/activity/filing/send/news')).toMatchObject([{ activityId: '8103', type: 'SMS' }])
  await tap(page, '电话')
  await app.user.click(await page.findByText('13900000110'))
  // Reading the text throws while there is no question, which makes `waitFor` try again.
  expect(await vi.waitFor(() => questions[0]!.text)).toBeTruthy()
})

test.each([
  ['王一,李二', '1,2,3', '王一 1,李二 2,-- 3'],
  ['王一,李二', undefined, ''],
])('%s with the phones %s can be called as %s', (auditorName, auditorPhone, expected) => {
  // The approver of the first level has already decided, so the phone 9 must not appear in any
  // result.
  const levels = [
    { status: '通过', auditorPhone: '9' },
    { status: '待审核', auditorName, auditorPhone },
  ]
  expect(
    awaitedApprovers(levels)
      .map(({ name, phone }) => `${name} ${phone}`)
      .join(),
  ).toBe(expected)
})
