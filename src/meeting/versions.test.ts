/*
 * Checks who sees which segments of the meeting page and with which scope each one asks for its
 * figures, by calling `meetingRole` and `segmentsOf` directly. The last test opens the real page
 * as someone without a role.
 */
import { expect, test, vi } from 'vitest'
import { readAlert, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { User } from '@/core/user'
import { findView } from '@/platform/views'
import { meetingRole, meetingVersions } from './versions'

const ofStores = '明细统计 MD, 日报统计 MD, 系统数据 MD, 导购列表'

// In the last row the post outweighs the seller type: `meetingRole` looks at `postType` first, so
// a `SELLER` with a retail post gets the segments of office staff.
test.each<[Partial<User>, string]>([
  [{ sellerType: 'SELLER' }, '流程表 DG, 明细统计 ME, 日报统计 ME, 系统数据 DG'],
  [{ sellerType: 'MANAGER', postType: 'SALES_POST_STORE' }, `流程表 ME, ${ofStores}`],
  [{ sellerType: 'SUPERVISOR', postType: 'MANAGEMENT_POST' }, ofStores],
  [{ sellerType: 'SELLER', postType: 'SALES_POST_RETAIL' }, ofStores],
])('%o sees his parts of the page, and asks for each in its own way', (user, expected) => {
  const segments = meetingVersions.own.segmentsOf(meetingRole(user as User))
  const asked = segments.map(({ title, scope }) => (scope ? `${title} ${scope}` : title))
  expect(asked.join(', ')).toBe(expected)
})

test('whoever has nothing to do with the meeting is told so, and turns back', async () => {
  const app = await startTestApp()
  await signInAs('operations')
  await app.open({ view: 'page/dailyStatistics/sellerLog' })
  expect(await readAlert()).toBe('您目前无法查看日会流程信息，请咨询客服人员！')
  await vi.waitFor(() => expect(findView('sellerLog')).toBeUndefined())
})
