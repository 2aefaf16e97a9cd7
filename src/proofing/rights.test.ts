/*
 * Checks the rights for sample board requests at two levels. The first table calls
 * `sampleRequestRights` with made-up roles and needs no app. The second signs in with real test
 * accounts, so that `roleInRequest` derives the role from the user and the stored rights before
 * `sampleRequestProgress` judges the request.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { ArtOrderStatus } from '@/artpaint/order'
import { store } from '@/platform/store'
import type { RequestFacts, RequestStatus } from './request'
import { sampleRequestRights, sampleRequestProgress, type RequestRole } from './rights'

/**
 * The base for every case: a case names only the roles that are true.
 */
const nobody: RequestRole = {
  isCreator: false,
  isAuditor: false,
  isChiefAuditor: false,
  isDispatcher: false,
  isStorePayer: false,
}
const creator = { isCreator: true }
const auditor = { isAuditor: true }
/**
 * Both flags are needed, as in `roleInRequest`: `isChiefAuditor` is only looked at once
 * `isAuditor` is true.
 */
const chief = { isAuditor: true, isChiefAuditor: true }
const dispatcher = { isDispatcher: true }
const payer = { isStorePayer: true }

/**
 * Once a way of collection is set, users who can't enter it may read it. Without it, `collection`
 * stays undefined for them.
 */
const sent = { deliveryType: '自费快递' as const }
const tied = { fwOrderNo: 'FW1' }

// The third entry lists the texts of the buttons, then "|", then the other rights in a fixed
// order. With several roles the order of the checks decides: in `AUDIT_WAIT` the auditor comes
// before the creator, in `UNPAID` the creator before the auditor.
test.each<[RequestStatus, Partial<RequestRole>, offered: string, Partial<RequestFacts>?, ArtOrderStatus?]>([
  ['AUDIT_WAIT', { ...creator, ...auditor }, '取消打样 驳回 通过 | audits fees 审核备注'],
  ['AUDIT_WAIT', auditor, '驳回 通过 | audits fees 审核备注'],
  ['AUDIT_WAIT', { ...creator, ...dispatcher }, '取消打样 | fees'],
  ['AUDIT_WAIT', dispatcher, '|'],
  ['AUDIT_WAIT', payer, '| fees'],
  ['UNPAID', { ...creator, ...auditor }, '取消打样 付款 | fees all'],
  ['UNPAID', auditor, '付款 | fees withoutDeposits'],
  ['UNPAID', chief, '付款 | fees all'],
  ['UNPAID', { ...dispatcher, ...payer }, '|'],
  ['UNPAID', payer, '付款 | fees all'],
  ['UNPAID', {}, '| fees'],
  ['TO_BE_CONFIRMED', { ...creator, ...dispatcher }, '取消打样 确认打样 | fees 确认打样备注 enter'],
  ['TO_BE_CONFIRMED', creator, '取消打样 | fees'],
  ['PROOFING', dispatcher, '取消打样 打样完成 | fees read'],
  ['PROOFING', creator, '| fees'],
  ['FINISHED', { ...creator, ...dispatcher }, '确认领取 | fees enterCourier', sent],
  ['FINISHED', creator, '提交取样信息 | fees enter', sent],
  ['FINISHED', { ...creator, ...auditor }, '提交取样信息 | fees read', sent],
  ['FINISHED', auditor, '| fees read', sent],
  ['FINISHED', auditor, '| fees'],
  ['CLOSED', creator, '再来一单 生成效果单 | fees read', sent],
  ['CLOSED', creator, '更新效果单 | fees', tied],
  ['CLOSED', creator, '更新效果单 | fees', tied, 'PENDING_INSPECTION'],
  // The work on the walls has begun.
  ['CLOSED', creator, '| fees', tied, 'NOT_CONSTRUCTION'],
  ['CLOSED', { ...auditor, ...dispatcher }, '| fees read', sent],
  ['CANCELED', creator, '再来一单 | fees'],
  ['AUDIT_NO_PASSED', creator, '再来一单 | fees'],
  ['AUDIT_NO_PASSED', auditor, '| fees'],
  ['UNHEARD_OF' as RequestStatus, creator, '| fees'],
])('%s: what %o may do', (status, role, offered, facts = {}, orderStatus = undefined) => {
  const { buttons, audits, fees, ways, remark, makers, collection } = sampleRequestRights(
    { ...facts, status },
    { ...nobody, ...role },
    orderStatus,
  )
  const parts = [audits && 'audits', fees && 'fees', ways, remark, makers, collection]
  // Rights that are false or undefined drop out below, but "|" stays, so a user without any rights
  // gives just "|".
  const told = [...buttons.map(({ text }) => text), '|', ...parts]
  expect(told.filter(Boolean).join(' ')).toBe(offered)
})

// A request waits for the user if he has a primary button. The seller can only cancel in
// `AUDIT_WAIT`, which is a default button, so that status is missing from his row.
test.each<[account: string, rights: object, waiting: RequestStatus[]]>([
  ['seller', {}, ['UNPAID', 'FINISHED']],
  ['operations', {}, ['AUDIT_WAIT', 'UNPAID']],
  ['artcentre', { dispatch_MV: true }, ['TO_BE_CONFIRMED', 'PROOFING', 'FINISHED']],
  ['member', {}, []],
])('%s sees at once which requests wait for him', async (account, rights, waiting) => {
  await startTestApp()
  await signInAs(account)
  store.set('configArtInfo', rights)
  // `CLOSED` and `AUDIT_NO_PASSED` are never expected, even though the creator has primary buttons
  // there: requests that are over are sorted out first.
  const all: RequestStatus[] = [
    'AUDIT_WAIT',
    'UNPAID',
    'TO_BE_CONFIRMED',
    'PROOFING',
    'FINISHED',
    'CLOSED',
    'AUDIT_NO_PASSED',
  ]
  // 100 is the id of the seller, so only his account is the creator here.
  const ofSeller = { proofingNo: 'DY1', creatorId: 100 }
  // `filter` keeps the order of `all`, so the expected statuses must be listed in that order.
  expect(all.filter(status => sampleRequestProgress({ ...ofSeller, status }) === 'act')).toEqual(waiting)
})
