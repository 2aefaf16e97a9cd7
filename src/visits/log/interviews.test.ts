import { expect, test } from 'vitest'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'

test('a visit that is noted stands among those to the same customer', async () => {
  const { open, user, sent } = await startTestApp()
  await signInAs('seller')
  const cusInfo = '{"name":"王女士","mobile":"13800004001"}'
  const extrasobj = { cusInfo, cusId: 4001, cusType: 6 }
  const log = await open({ view: 'page/guide/visitMyCustomer', extrasobj })
  const tap = async (text: string) => user.click(await log.findByText(text))
  await tap('记录')
  await log.findByText(/现在就拜访一下.*王女士 13800004001/)
  await tap('新增')
  await tap('提交')
  await screen.findByText('请选择拜访日期哦！')
  await user.click(await screen.findByText('确认'))
  await tap('工地')
  await user.type(log.getByPlaceholderText('请输入备注内容'), '量 了{Enter}客厅')
  await tap('提交')
  await screen.findByText('请输入工地地址哦！')
  await user.type(log.getByPlaceholderText('请输入工地地址'), '天府大道 200号')
  await tap('提交')
  await log.findByText('量了 客厅')
  expect(sent('/app/user/customer/add/interview')).toMatchObject([
    { cusId: '4001', cusType: '6', interviewType: '工地', address: '天府大道200号' },
  ])
  expect(await turnBack()).toBe(false)
})
