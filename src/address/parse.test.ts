/*
 * Runs `parseAddress` inside a test app that records requests and supplies the answers. The tests
 * cover what is sent for a pasted text, how its numbers are grouped, and the results of a missing
 * login, a refusal and an empty answer.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { parseAddress } from './parse'

const text = '张伟 138-1234-5678 四川省成都市武侯区桂溪街道天府花园3栋501'

test('a pasted text is taken apart by way of the company, which signs the request', async () => {
  // The signature of the request depends on the exact time.
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00Z'), toFake: ['Date'] })
  const app = await startTestApp()
  await signInAs('member')
  await expect(parseAddress(text)).resolves.toEqual({
    name: '张伟',
    phone: '13812345678',
    province: '四川省',
    city: '成都市',
    county: '武侯区',
    street: '桂溪街道',
    detail: '天府花园3栋501',
  })
  // With the clock frozen, `ts` is the milliseconds of 2026-01-01T00:00:00Z, so `sign` can be
  // compared with a fixed value.
  const [request] = app.sent('/courier/api')
  expect(request).toMatchObject({
    method: 'cloud.address.resolve',
    ts: '1767225600000',
    sign: 'c2b7158275e634b56460d0196db9b7ac',
  })
  expect(JSON.parse(request!.data!)).toEqual({
    multimode: false,
    text: text.replaceAll('-', ''),
    resolveTown: 2,
  })
})

// The phone must be joined before the house numbers: otherwise "1203 138" in the second text would
// become "1203-138".
test.each([
  ['张伟 +86 138 1234 5678\n成都市武侯区天府花园5 2 301', '天府花园5-2-301'],
  ['成都市武侯区天府花园5栋1203 138-1234-5678 张伟', '天府花园5栋1203'],
  ['138-1234-5678 5栋2单元301 张伟', '5栋2单元301'],
])('the numbers of a house stay apart, and those of a phone come together: %s', async (pasted, detail) => {
  await startTestApp()
  await signInAs('member')
  await expect(parseAddress(pasted)).resolves.toMatchObject({ phone: '13812345678', detail })
})

test('without a login, or when the platform refuses, nobody gets an answer', async () => {
  const { world } = await startTestApp()
  await expect(parseAddress(text)).rejects.toThrow('登录信息失效，请重试！')
  await signInAs('member')
  world.answer('/courier/api', { body: { code: 500 } })
  await expect(parseAddress(text)).rejects.toThrow('地址解析失败!')
  // An empty list is a successful answer without a contact, so the result is `undefined` and not
  // an error.
  world.answer('/courier/api', { body: { code: 0, data: [] } })
  await expect(parseAddress('你好')).resolves.toBeUndefined()
})
