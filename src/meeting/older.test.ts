import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, pressBack, screen } from '../../test/app'
import { setNow } from '../../test/clock'
import { openMeeting, sheetsPath, submissionsPath } from '../../test/meeting'
import { isShown } from '@/core/app/hidden'
import { findView, topView } from '@/platform/views'

const organisations = '/app/employee/rest/findEmployeeList'

/** With extras, opens the older page of a seller. */
async function startOlderMeeting(who: string, extrasobj?: object) {
  const view = `page/personal/sellerLog/${extrasobj ? 'sellerDetail' : 'sellerLog'}` as const
  const meeting = await openMeeting(who, { view, extrasobj })
  return {
    ...meeting,
    asked: () => meeting.sent(sheetsPath).at(-1),
    pullDown() {
      const content = meeting.day().closest('.page')!.querySelector('.van-pull-refresh__track')!
      vi.stubGlobal('scrollTop', 0)
      fireEvent.touchStart(content, { touches: [{ clientX: 9, clientY: 100 }] })
      fireEvent.touchMove(content, { touches: [{ clientX: 9, clientY: 400 }] })
      fireEvent.touchEnd(content, { touches: [] })
    },
  }
}

test('a pull leads a seller back to today, and to what he has typed', async () => {
  const { page, user, field, choose, pullDown, day, asked, sent } = await startOlderMeeting('seller')
  await page.findByText('提交')
  expect(page.queryByText('导购列表')).toBeNull()
  await user.type(field('当日达成（元）'), '12')
  await choose('17')
  await page.findByText('六、明日工作安排')
  pullDown()
  await page.findByText('提交')
  expect(day().value).toBe('2026年03月18日')
  expect(asked()).toMatchObject({ selectTime: '2026-03-18', operationType: 'DG' })
  expect(field('当日达成（元）').value).toBe('12')

  // A sheet with unsent entries keeps its day until it is submitted.
  setNow('2026-03-19 00:10')
  pullDown()
  await vi.waitFor(() => expect(sent(sheetsPath)).toHaveLength(4))
  expect(day().value).toBe('2026年03月18日')
  await user.click(page.getByText('提交'))
  await screen.findByText('您的会议流程表提交成功！')
  pullDown()
  await vi.waitFor(() => expect(day().value).toBe('2026年03月19日'))
})

test('office staff share nothing; a pull takes their filter back, and the sellers are asked for anew', async () => {
  const { page, tap, lookAt, pullDown, choose, asked, sent } = await startOlderMeeting('region')
  await page.findByText('集团统计信息如下：')
  await tap('筛选')
  await tap('加盟')
  await tap('确定')
  await vi.waitFor(() => expect(asked()).toMatchObject({ storeType: 'JM', operationType: 'MD' }))
  await lookAt('导购列表')
  await page.findByText('13900000113')
  expect(page.queryByText('13900000100')).toBeNull()
  expect(page.queryByText('分享')).toBeNull()

  // The list of sellers stays open when the user chooses another day.
  const search = page.getByPlaceholderText<HTMLInputElement>('请输入客户经理姓名或电话')
  await choose('17')
  expect(page.getByPlaceholderText('请输入客户经理姓名或电话')).toBe(search)
  // Pulling the page down removes the filter and goes back to today.
  pullDown()
  await page.findByText('13900000100')
  expect(sent(organisations)).toHaveLength(2)
  await lookAt('门店统计')
  await page.findByText('集团统计信息如下：')
  await vi.waitFor(() => expect(asked()).toMatchObject({ selectTime: '2026-03-18', operationType: 'MD' }))
  expect(asked()).not.toHaveProperty('storeType')
})

test('the sellers of a store lead to the older page, and on from one to the next', async () => {
  const { page, lookAt, choose, asked, user } = await startOlderMeeting('head')
  await choose('17')
  await lookAt('导购列表')
  await user.click(await page.findByText('罗浩'))
  const sheet = await inView('sellerDetail')
  await sheet.findByText('【罗浩】日会流程表')
  await sheet.findByText(/完成老客户电话回访/)
  expect(asked()).toMatchObject({ empId: '1202', selectTime: '2026-03-17', operationType: 'DG' })

  await user.click(sheet.getByRole('tab', { name: '导购列表' }))
  await user.click(await sheet.findByText('唐敏'))
  await screen.findByText('查看客户经理信息...')
  await vi.waitFor(() =>
    expect(asked()).toMatchObject({ empId: '1201', selectTime: '2026-03-18', operationType: 'DG' }),
  )
  pressBack()
  expect(topView.value?.id).toBe('sellerDetail')
  expect(sheet.getByText('陈店长')).toBeTruthy()
})

test('the figures of the store are shared without a title, and the list of its sellers not at all', async () => {
  const { page, lookAt, user } = await startOlderMeeting('head', {
    empId: 1202,
    empName: '罗浩',
    tempDate: '2026年03月17日',
  })
  await lookAt('门店统计')
  await page.findAllByText('当日达成（元）')
  await user.click(page.getByText('分享'))
  await inView('shareSheet')
  expect(findView('shareSheet')!.extras).toMatchObject({
    title: '',
    text: expect.stringMatching(/^\n\n1\.业绩达成（销量）[^]*明日计划跟进：\d+个；$/),
  })
  pressBack()
  await lookAt('导购列表')
  expect(page.queryByText('分享')).toBeNull()
})

test('only the own sheet of today can be submitted there, once every figure is filled in', async () => {
  isShown.fullSheets = true
  const { page, lookAt, field, choose, user, sent } = await startOlderMeeting('seller', { empId: 100 })
  const submit = async () => user.click(await page.findByText('提交'))
  await submit()
  await screen.findByText('请输入本月销量目标！')
  expect(document.activeElement).toBe(field('月目标（元）'))
  const fillIn = async () => {
    for (const empty of page.getAllByPlaceholderText<HTMLInputElement>('请输入'))
      if (empty.inputMode && !empty.value) await user.type(empty, '1')
  }
  for (const tab of ['销量', '成交', '开发', '收集', '总结']) {
    await lookAt(tab)
    await fillIn()
  }
  await submit()
  await screen.findByText('请输入今日计划上门跟进数量！')
  expect(document.activeElement).toBe(field('上门跟进计划（个）'))
  await fillIn()
  expect(sent(submissionsPath)).toHaveLength(0)
  await submit()
  await screen.findByText('您的会议流程表提交成功！')
  expect(sent(submissionsPath)[0]).not.toHaveProperty('subTime')

  await choose('17')
  await page.findByText('六、明日工作安排')
  expect(page.queryByText('提交')).toBeNull()
})
