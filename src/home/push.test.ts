/*
 * Calls `openPushTarget` directly and compares the path and extras of the views on the stack with
 * what the message named. The stack fills up within a test, so it is emptied after signing in.
 */
import { beforeEach, expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { viewStack } from '@/platform/views'
import { openPushTarget } from './push'

beforeEach(() => startTestApp())

const opened = () => viewStack.map(({ path, extras }) => ({ path, extras }))

test('a push message opens a web page for everybody', () => {
  openPushTarget({ banner: 'HTTPS://example.com/a?b=1&c=2', info: '活动' })
  expect(opened()).toEqual([
    { path: 'bannerTpl', extras: { bannerUrl: 'HTTPS://example.com/a?b=1&c=2', bannerName: '活动' } },
  ])
})

test('a push message opens a screen with its ids, for users who are signed in', async () => {
  openPushTarget({ banner: 'opener&7' })
  expect(opened()).toEqual([{ path: 'identify', extras: {} }])
  expect(toasts[0]?.text).toBe('请登录')

  await signInAs('finance')
  viewStack.splice(0)
  openPushTarget({ banner: 'opener&true&12' })
  openPushTarget({ banner: 'opener' })
  openPushTarget({ banner: 'page/unknown&1' })
  openPushTarget({})
  // `opener&true&12` puts 'true' under all five names and '12' in `auditId`. Plain `opener` leaves
  // the five undefined, which `toEqual` ignores, and `auditId` at the number -1.
  const ids = { type: 'true', orderNo: 'true', goodId: 'true', tradeId: 'true', isAudit: 'true' }
  expect(opened()).toEqual([
    { path: 'opener', extras: { ...ids, auditId: '12' } },
    { path: 'opener', extras: { auditId: -1 } },
  ])
})
