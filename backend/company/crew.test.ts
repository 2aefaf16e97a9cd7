/*
 * Plays one project manager's session against the test app. The steps depend on each other: the
 * code must be sent before it can be read, and the invited person can sign in only once the
 * invitation has gone through.
 */
import { expect, test } from 'vitest'
import {
  findInvitedPlacers,
  inviteOrderPlacer,
  searchWorkers,
  findWorkers,
} from '../../src/company/people/people'
import { post } from '../../src/core/server/request'
import { startTestApp } from '../../test/app'
import { lastCode, signInAs } from '../../test/sign-in'

test('a project manager finds his workers, and invites nobody without the code or twice', async () => {
  await startTestApp()
  await signInAs('foreman')
  // One worker with an account and eleven without make twelve, which is two pages of ten.
  expect(await findWorkers(1)).toMatchObject({ pages: 2, list: { length: 10 } })
  expect(await searchWorkers('吴师傅')).toMatchObject([{ id: 103 }])

  const placer = {
    orderPeopleName: '孟采购',
    orderPeopleMobile: '13700001234',
    orderPeopleType: '采购',
  } as const
  await expect(inviteOrderPlacer(placer, '000')).rejects.toThrow('验证码错误')
  const sms = { mobile: placer.orderPeopleMobile, type: 'YQXDR' }
  await post('/app/sms/verifyCode/send/new', sms, { token: false })
  const code = await lastCode()
  await inviteOrderPlacer(placer, code)
  // The code still matches here, so this call gets past that check and fails on the phone number.
  await expect(inviteOrderPlacer(placer, code)).rejects.toThrow('已注册')
  expect((await findInvitedPlacers())?.[0]).toMatchObject(placer)
  // The invited person orders for the project manager's company.
  expect(await signInAs(placer.orderPeopleMobile)).toMatchObject({ name: '孟采购', storeId: 30001 })
})
