/*
 * Checks what users are offered: tiles and filing types by their positions, and actions on a
 * record by its status and by where it was opened. The tables write each expected result as a
 * short text, and the tests flatten the returned objects into the same form. Positions and the
 * right to close are passed in, so these checks don't depend on a signed-in user.
 */
import { expect, test } from 'vitest'
import {
  allowedFilingTypes,
  relatedClaimExtras,
  expenseRights,
  expenseHomeSections,
  type RecordOrigin,
} from './rights'

/**
 * An empty text would still give one position with an empty name, so the test without positions
 * passes `[]` instead.
 */
const holding = (names: string) => names.split(' ').map((position, positionId) => ({ position, positionId }))

const passed = '查看:活动备案,报销'
const audits = '我审批的:活动备案,报销'
const own = '我发起的:活动备案,报销'
const create = '创建:活动备案,报销,草稿'

test.each<[positions: string, sections: string[], types?: string]>([
  ['运营经理', [passed, own, create]],
  ['分公司总经理', [passed, audits]],
  ['财务经理', [passed, audits, '我发起的:活动备案', '创建:活动备案,草稿'], '特殊申请'],
  ['运营经理 区域经理', [passed, audits, own, create]],
  ['运营经理 财务经理', [passed, audits, own, create], '市场活动 特殊申请'],
  // The second position adds no tiles: the first one has already filled the section for approvers.
  ['分公司总经理 区域经理', [passed, audits]],
  ['财务经理 区域主管', [passed, audits, '我发起的:活动备案', '创建:活动备案,草稿'], '特殊申请'],
  ['出纳', [passed]],
])('%s: the home and the filings that can be made', (names, expected, types = '市场活动') => {
  const sections = expenseHomeSections(holding(names))
  expect(sections.map(({ title, tiles }) => `${title}:${tiles.map(tile => tile.title).join()}`)).toEqual(
    expected,
  )
  expect(allowedFilingTypes(holding(names)).join(' ')).toBe(types)
})

test('without a position the home is empty', () => expect(expenseHomeSections([])).toEqual([]))

const approver: RecordOrigin = { isAudit: true, auditStatus: '待审批' }
const viewer: RecordOrigin = { isAudit: false, isLook: true }
/**
 * The flag is a text here, and without `auditStatus` the record's status alone settles whether the
 * user may decide.
 */
const fromPush: RecordOrigin = { isAudit: 'true' }

// `offered` has the action buttons before the bar and the other rights after it. `left` is the
// money still to be claimed: at 0.01 the activity can be closed, at 0 it can't.
test.each<[kind: 'filing' | 'claim', status: string, opener: RecordOrigin, offered: string, left?: number]>([
  ['filing', '待审核', {}, '作废 | reminds'],
  ['filing', '审核中', {}, '| reminds'],
  ['filing', '通过', {}, '关闭活动 | claims', 0.01],
  ['filing', '通过', {}, '| claims', 0],
  ['filing', '完结', {}, '| claims', 5],
  ['filing', '不通过', {}, '|'],
  ['filing', '通过', viewer, '| claims', 5],
  ['filing', '待审核', approver, '| audits'],
  ['filing', '待审核', { ...approver, auditStatus: '已审批' }, '|'],
  ['claim', '待审核', {}, '作废 | reminds claims'],
  ['claim', '通过', {}, '| claims'],
  ['claim', '审核中', { isAudit: true, isLook: true }, '| claims'],
  // The user can open an old push message, so the record can have any status.
  ['claim', '审核中', fromPush, '| audits claims'],
  ...['通过', '不通过', '作废', '自动作废', '完结', '草稿'].map(
    status => ['filing', status, fromPush, '|', 5] as ['filing', string, RecordOrigin, string, number],
  ),
])('%s %s, opened with %o: %s', (kind, status, opener, offered, left = 0) => {
  // With `left` at 0.01, 99.99 of the 100 counts as used.
  const subjects = [{ firSubId: 1, secSubId: 2, activityMoney: 100, usedReimbursementMoney: 100 - left }]
  const record = kind === 'filing' ? { kind, status, subjects } : { kind, status }
  // The `false` stands for a user who can't close the activities of others, so a viewer gets no
  // close button even with 5 left.
  const { actions, mayDecide, mayRemind, seesRelatedClaims } = expenseRights(record, opener, false)
  const parts = [mayDecide && 'audits', mayRemind && 'reminds', seesRelatedClaims && 'claims']
  // The filter removes the rights that are false, while the bar stays even if nothing is offered.
  expect([...actions.map(({ text }) => text), '|', ...parts].filter(Boolean).join(' ')).toBe(offered)
})

test('an operations manager closes the activities of others; nobody cancels their claims', () => {
  const subjects = [{ firSubId: 1, secSubId: 2, activityMoney: 100 }]
  const filing = { kind: 'filing' as const, status: '通过', subjects }
  // The same viewer gets the button once the third argument is true, as the whole 100 is left.
  expect(expenseRights(filing, viewer, true).actions).toMatchObject([{ id: 'close' }])
  // The extras set both flags for these three openers. `isAudit` rules out the actions and
  // `isLook` the decision, although the claim is still waiting.
  for (const opener of [approver, viewer, fromPush])
    expect(
      expenseRights({ kind: 'claim', status: '待审核' }, relatedClaimExtras(opener), true),
    ).toMatchObject({
      actions: [],
      mayDecide: false,
    })
  // From the user's own record no flag is passed on, so the claim opens as the user's own.
  expect(relatedClaimExtras({})).toEqual({})
})
