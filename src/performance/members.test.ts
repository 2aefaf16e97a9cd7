/*
 * Checks the members tab through the running page, and the counting by kind directly. Both page
 * tests begin on the sales tab with a delivery type chosen, which must not narrow the members.
 * Entering the tab first loads the values for the filters and then, with a `HYS` request, the
 * counts, so the prepared answers stand in that order.
 */
import { expect, test, vi } from 'vitest'
import { successWith, figuresPath as path, openSales } from '../../test/sales'
import { membersByKind } from './members'

async function openMembers() {
  const app = await openSales('operations', successWith({ deliveryTypeMapList: [{ ZT: '自提' }] }))
  const { asked, user, view, tap } = app
  await vi.waitFor(() => expect(asked('TS')).toHaveLength(1))
  await tap('自提')
  await vi.waitFor(() => expect(asked('TS')).toHaveLength(2))
  return { ...app, enter: () => user.click(view.getByRole('tab', { name: '会员' })) }
}

test('members are counted by kind, whatever narrows only sales', async () => {
  const { world, view, asked, enter, tap } = await openMembers()
  world.answer(path, successWith({ storeTypeList: [{ ZY: '直营' }] }))
  world.answer(path, successWith({ zgCustomerQty: 30, vipCustomerQty: '10' }))
  await enter()
  await view.findByText('(合计:40人)')
  // The shares are 30 / 40 and 10 / 40. `cashCompanyQty` isn't in the answer and counts as 0.
  expect(view.getAllByRole('listitem').map(one => one.textContent)).toEqual([
    '专供人数:30占比:75.00%',
    'VIP人数:10占比:25.00%',
    '小装人数:0占比:0.00%',
  ])
  expect(view.queryByText('自提')).toBeNull()

  world.answer(path, successWith({}))
  world.answer(path, successWith({}))
  await tap('直营')
  await view.findByText('(合计:0人)')
  // With a total of 0 there is nothing to divide by, so the share is a plain 0%.
  expect(view.getAllByText('占比:0%')).toHaveLength(3)
  const period = { startTime: '2026-12-01', endTime: '2026-12-26' }
  expect(asked('HYS').at(-1)).toMatchObject({ storeType: 'ZY', ...period })
  expect(asked('HYS').at(-1)).not.toHaveProperty('deliveryTypes')
})

test('no members stand under another choice; whoever sees none reads why', async () => {
  const { world, view, asked, enter, tap } = await openMembers()
  world.answer(path, { body: { code: -1, message: '统计维护中' } })
  await enter()
  await view.findByText('统计维护中')
  // As long as the first values for the filters can't be loaded, no counts are asked for.
  expect(asked('HYS')).toHaveLength(0)

  world.answer(path, successWith({ storeTypeList: [{ ZY: '直营' }, { JM: '加盟' }] }))
  const late = world.answer(path, { ...successWith({ vipCustomerQty: 1 }), delay: Infinity })
  await tap('重试')
  await vi.waitFor(() => expect(asked('HYS')).toHaveLength(1))
  // The members are counted even if the values for the filters can't be loaded.
  world.answer(path, { status: 502 })
  world.answer(path, successWith({ vipCustomerQty: 2 }))
  await tap('加盟')
  await view.findByText('(合计:2人)')
  // Releases the count of 1 for the earlier choice when the page already shows 2.
  late()

  world.answer(path, successWith({}))
  world.answer(path, { status: 502 })
  await tap('直营')
  await view.findByText('获取业绩数据失败，请重试！')
  expect(view.queryByText(/合计/)).toBeNull()
})

test.each([
  ['ZOD001', { 零售: 3, 大装: 4 }],
  ['TWK001', { 专供: 0, VIP: 0, 小装: 0 }],
] as const)('members of %s have their own kinds', (number, expected) => {
  // Only the kinds of the first number read these two fields, so the second number gets 0 for each
  // of its kinds.
  const members = membersByKind({ lsCustomerQty: 3, monthlyCompanyQty: 4 }, { userId: 1, number })
  expect(Object.fromEntries(members.map(({ title, count }) => [title, count]))).toEqual(expected)
})
