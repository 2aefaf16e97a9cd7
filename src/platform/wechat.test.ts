/*
 * Pins down which sentence the user reads when a WeChat login fails, and that silence from WeChat
 * counts as cancelling. The tests replace `auth` of the simulated WeChat, on which
 * `getWeChatLoginCode` relies here.
 */
import { expect, test, vi } from 'vitest'
import { comeBack, onPhone, pluginError, noAnswer } from '../../test/phone'
import * as simulated from './simulated'
import { getWeChatLoginCode } from './wechat'

test.each([
  ['您尚未安装微信客户端', pluginError('WeChat is not installed on this device.')],
  ['登录认证失败：用户取消', pluginError('User cancelled', '-2')],
  ['登录认证失败：用户取消', pluginError('User cancelled the WeChat operation.')],
  ['登录认证失败：授权失败', pluginError('Authorization denied', '-4')],
  // The answer belongs to a login that another app has started.
  ['登录认证失败：授权失败', { code: 'code', state: 'foreign' }],
])('the user reads "%s" when WeChat answers with %s', async (text, answer) => {
  const login = vi.spyOn(simulated.weChat, 'auth')
  if (answer instanceof Error) login.mockRejectedValue(answer)
  else login.mockResolvedValue(answer)
  await expect(getWeChatLoginCode()).rejects.toThrow(text)
})

test('who comes back from the login without a word has cancelled it; the next gives its code', async () => {
  vi.useFakeTimers()
  onPhone('ios')
  const login = vi.spyOn(simulated.weChat, 'auth').mockImplementationOnce(noAnswer)
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes.
  const cancelled = expect(getWeChatLoginCode()).rejects.toThrow('登录认证失败：用户取消')
  await vi.advanceTimersByTimeAsync(0)
  comeBack()
  await vi.advanceTimersByTimeAsync(2000)
  await cancelled

  // Sends back the `state` it was given, since a different one is refused.
  login.mockImplementationOnce(async ({ state }) => ({ code: 'code', state }))
  expect(await getWeChatLoginCode()).toBe('code')
})
