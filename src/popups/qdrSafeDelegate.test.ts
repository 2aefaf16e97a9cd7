/*
 * Answers the privacy policy both ways and checks what is left in the store and what the opening
 * screen hears. Both answers go into disAgreeAppDelegateTime, as the time of refusal in seconds or
 * as isAgree, and mayAskForLocation follows it. Refusing also ends the session and sends
 * refreshpage to the index screen; consent sends nothing.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { isStored } from '../../test/store'
import { readCredential } from '@/core/user/credential'
import { mayAskForLocation } from '@/core/user/privacy'
import { store } from '@/platform/store'
import { findView, goBack } from '@/platform/views'

const openPolicy = async () => {
  const app = await startTestApp()
  const { answered } = openEmptyScreen('index', 'refreshpage')
  const popup = await app.open({ view: 'qdrSafeDelegate' })
  return { tap: app.user.click, popup, answered: () => answered('qdrSafeDelegate') }
}

test('who refuses the privacy policy is signed out, and the app begins anew', async () => {
  const { tap, popup, answered } = await openPolicy()
  await signInAs('seller')
  store.set('customerInfo', {})
  await tap(await popup.findByText('不同意'))
  expect(await answered()).toEqual([['refreshpage', undefined]])
  // A precision of -1 allows a difference of less than 5 seconds.
  expect(Number(store.get('disAgreeAppDelegateTime'))).toBeCloseTo(Date.now() / 1000, -1)
  expect(mayAskForLocation()).toBe(false)
  expect(await readCredential()).toBeUndefined()
  const former = ['oldToken', '$userId', '$identityType', 'userInfo', 'customerInfo'] as const
  // Filtering names the keys that are still stored, so a failure shows which ones were left
  // behind.
  expect(former.filter(isStored)).toEqual([])
})

test('the texts can be read before the answer; consent replaces an earlier refusal', async () => {
  store.set('disAgreeAppDelegateTime', '1780000000')
  const { tap, popup, answered } = await openPolicy()
  await tap(await popup.findByText('《用户(注册)协议》'))
  await vi.waitFor(() => expect(findView('agreement')).toBeDefined())
  // Closes the agreement alone; the policy below it is still waiting for its answer.
  goBack()
  await tap(popup.getByText('同意'))
  expect(await answered()).toEqual([])
  expect(store.get('disAgreeAppDelegateTime')).toBe('isAgree')
  expect(mayAskForLocation()).toBe(true)
})
