/*
 * Submits the worker's check list with nothing ticked, and then with an answer that reports
 * success but has no content.
 */
import { expect, test, vi } from 'vitest'
import { toasts } from '@/platform/dialogs'
import { readAlert, startTestApp } from '../../../../test/app'
import { signInAs } from '../../../../test/sign-in'

test('a check list that nothing keeps does not pass for saved', async () => {
  const { open, sent, user, world } = await startTestApp()
  await signInAs('painter')
  const path = '/app/artLacquer/findFwPunchClockInfo'
  const list = await open({ view: 'page/artPaint/artPaintWorkerCheckList' })
  const inspection = await list.findByRole('checkbox', { name: /^2.基检墙/, checked: true })
  await user.click(inspection)
  await user.click(list.getByText('提交'))
  expect(await readAlert()).toBe('请勾选此工地需求操作的事项!')
  // Without a tick nothing may reach the server.
  expect(sent(path)).toEqual([])

  await user.click(inspection)
  world.answer(path, { body: { code: 0, message: '操作成功', content: {} } })
  await user.click(list.getByText('提交'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('清单暂不能保存！'))
  expect(list.queryByText('提交')).toBeNull()
  // After the failed attempt the list can no longer be changed, so this click must leave the tick
  // in place. The query below throws if it is gone.
  await user.click(inspection)
  list.getByRole('checkbox', { name: /^2/, checked: true })
})
