/*
 * Drives the screen that notes visits to a single customer, from the form to the list of earlier
 * notes. `openLog` opens it for one fixed customer, and `enter` fills in what a note needs before
 * it is submitted. The tests then let the saving or the reloading of the list fail, and count the
 * requests in `sent` to show that no note is lost or doubled.
 */
import { expect, test, vi } from 'vitest'
import { readAlert, screen, startTestApp } from '../../../test/app'
import { loseAnswersOf } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { questions, toasts } from '@/platform/dialogs'

const path = '/app/user/customer/add/interview'
const recordsPath = '/app/user/customer/query/interview'

async function openLog() {
  const app = await startTestApp()
  await signInAs('seller')
  const cusInfo = '{"name":"王女士","mobile":"13800004001"}'
  const extrasobj = { cusInfo, cusId: 4001, cusType: 6 }
  const log = await app.open({ view: 'page/guide/visitMyCustomer', extrasobj })
  const tap = async (text: string) => app.user.click(await log.findByText(text))
  // Confirming the date picker untouched takes the day that it proposes.
  async function enter(remark: string) {
    await app.user.click(await log.findByPlaceholderText('请选择拜访日期'))
    await app.user.click(await screen.findByText('确认'))
    await app.user.type(log.getByPlaceholderText('请输入备注内容'), remark)
  }
  return { ...app, log, tap, enter }
}

test('a visit that is noted stands among those to the same customer', async () => {
  const { log, tap, user, sent } = await openLog()
  await tap('记录')
  await log.findByText(/现在就拜访一下.*王女士 13800004001/)
  await tap('新增')
  await tap('提交')
  await screen.findByText('请选择拜访日期哦！')
  await user.click(await screen.findByText('确认'))
  await tap('工地')
  // The space between Chinese characters goes and the line break becomes a space, so the list
  // shows "量了 客厅".
  await user.type(log.getByPlaceholderText('请输入备注内容'), '量 了{Enter}客厅')
  await tap('提交')
  await screen.findByText('请输入工地地址哦！')
  await user.type(log.getByPlaceholderText('请输入工地地址'), '天府大道 200号')
  await tap('提交')
  await log.findByText('量了 客厅')
  expect(sent(path)).toMatchObject([
    { cusId: '4001', cusType: '6', interviewType: '工地', address: '天府大道200号' },
  ])
  expect(await turnBack()).toBe(false)
})

test('records that fail are not called none, and the next visit is noted all the same', async () => {
  const { log, tap, enter, world, sent } = await openLog()
  await tap('记录')
  await log.findByText(/现在就拜访一下/)
  await tap('新增')
  for (const remark of ['量房', '报价']) {
    await enter(remark)
    // Set just before the tap, so that the note is saved and only the list loaded after it fails.
    world.answer(recordsPath, { status: 504 })
    await tap('提交')
    await log.findByText('重试')
    expect(toasts[0]?.text).toBe('操作成功')
    expect(log.queryByText(/现在就拜访一下/)).toBeNull()
    await tap('新增')
  }
  expect(sent(path)).toHaveLength(2)
})

test('a visit without an answer is noted once more only if the user wants it', async () => {
  const { log, tap, enter, sent } = await openLog()
  // The request still arrives and only its answer is lost: after `reconnect` the list contains 量房.
  const reconnect = loseAnswersOf(path)
  await enter('量房')
  await tap('提交')
  expect(await readAlert()).toContain('操作可能已经成功')
  reconnect()
  await log.findByText('量房')
  await tap('新增')
  await tap('提交')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('请先核对拜访记录'))
  questions[0]!.answer('no')
  await log.findByText('量房')
  // "no" shows the records and sends nothing, so the first request remains the only one.
  expect(sent(path)).toHaveLength(1)
})
