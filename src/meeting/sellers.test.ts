/*
 * Opens the meeting page as office staff and as the head of a store, and checks the store filter,
 * the search for sellers and what the page asks of the server. `start` opens the page and adds two
 * helpers; the tests then tap, wait, and read the latest request of a path with
 * `sent(path).at(-1)`. A request may still be on its way after a tap, so such reads mostly stand
 * inside `waitFor` or after a text that comes with the answer. The last tests call the functions
 * of `./filter` directly, with a small organisation and no page.
 */
import { expect, test, vi } from 'vitest'
import { inView, pressBack, screen } from '../../test/app'
import { openMeeting, sheetsPath, systemFiguresPath } from '../../test/meeting'
import type { User } from '@/core/user'
import { findView } from '@/platform/views'
import {
  initialChoice,
  storeChoiceAfterTap,
  searchSellers,
  storeFilterOptions,
  filterSummary,
} from './filter'
import type { Organisation } from './requests'

const organisations = '/app/employee/rest/findEmployeeList'

async function start(who: string) {
  const meeting = await openMeeting(who)
  return {
    ...meeting,
    // The filter counts as closed once no button 确定 is left on the screen.
    closed: () => vi.waitFor(() => expect(screen.queryByRole('button', { name: '确定' })).toBeNull()),
    /** Returns the phone numbers in the list. */
    listed: () => meeting.page.queryAllByText(/^1\d{10}$/).map(({ textContent }) => textContent),
  }
}

test('office staff narrow figures and sellers alike, by 确定 and 重置 alone', async () => {
  const { page, tap, lookAt, closed, listed, sent } = await start('region')
  // Looks up the latest request at each call, so inside `waitFor` it also sees one that goes out
  // later.
  const asked = () => sent(sheetsPath).at(-1)
  await page.findByText('集团统计信息如下：')
  await tap('筛选')
  for (const name of ['Eastmere城区分公司', 'Norwell分公司', '加盟', 'Norwell武侯加盟店']) await tap(name)
  // The second tap deselects this company, which leaves a single code in `structureNumber`. The
  // "|" is part of a code, as in `Q|GZ` below.
  await tap('Norwell分公司')
  await tap('确定')
  await closed()
  await page.findByText('筛选信息如下：')
  await vi.waitFor(() =>
    expect(asked()).toMatchObject({ structureNumber: 'QDR001|PCC001', storeType: 'JM', operationType: 'MD' }),
  )
  // The store isn't sent either, because its company was deselected.
  expect(asked()).not.toHaveProperty('storeIds')
  expect(page.getByText('全部门店')).toBeTruthy()

  await lookAt('导购列表')
  await vi.waitFor(() => expect(listed()).toEqual(['13900000113', '13900000119', '13900001631']))
  await tap('筛选')
  await tap('全部公司')
  // Going back without 确定 drops the tap on 全部公司, so the list keeps its three sellers.
  pressBack()
  await closed()
  expect(listed()).toHaveLength(3)

  await tap('筛选')
  await tap('重置')
  // 重置 needs no 确定: going back after it doesn't bring the old filter back.
  pressBack()
  await closed()
  await page.findByText('集团客户经理信息如下：')
  expect(listed().length).toBeGreaterThan(3)
  await lookAt('明细统计')
  // The narrowed requests carried `structureNumber`, so this passes only after a newer request
  // without it.
  await vi.waitFor(() => expect(asked()).not.toHaveProperty('structureNumber'))
  // The figures, the list of sellers and each opening of the filter share one answer.
  expect(sent(organisations)).toHaveLength(1)
})

test('a head finds a seller by his number, and reads the sheet of the day he was looking at', async () => {
  const { page, lookAt, listed, choose, user, sent } = await start('head')
  await lookAt('导购列表')
  const field = await page.findByPlaceholderText<HTMLInputElement>('请输入客户经理姓名或电话')
  // Blanks in the search text don't count: "1 2 0 2" finds the number that ends in 1202.
  await user.type(field, '1 2 0 2')
  await vi.waitFor(() => expect(listed()).toEqual(['13900001202']))
  // Another day clears the search text, because the version `own` has `search: 'daily'`. The list
  // is then whole again.
  await choose('17')
  await vi.waitFor(() => expect(listed().length).toBeGreaterThan(1))
  expect(page.getByPlaceholderText<HTMLInputElement>('请输入客户经理姓名或电话').value).toBe('')

  const open = async (name: string) => {
    await user.click(page.getByText(name))
    const sheet = await inView('sellerDetail')
    await sheet.findByText(`【${name}】日会流程表`)
    return sheet
  }
  const sheet = await open('罗浩')
  await sheet.findByText(/完成老客户电话回访/)
  // `userId` is the head who asks, `empId` the seller. They differ, so `sheetScopeOfPerson` gives
  // `DG`. The date is the 17th that was chosen on the list, not today.
  const asked = { userId: '104', empId: '1202', selectTime: '2026-03-17', operationType: 'DG' }
  expect(sent(sheetsPath).at(-1)).toMatchObject(asked)
  await lookAt('系统数据')
  pressBack()
  expect(findView('sellerDetail')).toBeUndefined()

  // The manager opens his own sheet from the list.
  const own = await open('陈店长')
  await own.findAllByText('无')
  // Here `empId` equals the head's own id 104, so the scope is `ME`.
  expect(sent(sheetsPath).at(-1)).toMatchObject({ empId: '104', operationType: 'ME' })
})

test('the system’s figures of a seller are asked for as his list was narrowed', async () => {
  const { page, tap, lookAt, closed, user, sent } = await start('region')
  await tap('筛选')
  await tap('锦江店')
  await tap('确定')
  await closed()
  await lookAt('导购列表')
  await user.click(await page.findByText('潘越'))
  const sheet = await inView('sellerDetail')
  await sheet.findByText('【潘越】日会流程表')
  // The sheet of one person is asked for without the store. Only the system's figures below carry
  // the narrowing, as `storeIds: '297'`.
  expect(sent(sheetsPath).at(-1)).not.toHaveProperty('storeIds')
  await lookAt('系统数据')
  await vi.waitFor(() =>
    expect(sent(systemFiguresPath).at(-1)).toMatchObject({ empId: '1601', storeIds: '297' }),
  )
})

/**
 * The ids 1 and 11 are chosen so that a comparison by parts of a code would mix up the two stores.
 * Ben has no mobile number, which the search must bear.
 */
const oneCompany: Organisation = {
  structureCodeList: [{ structureName: '贵州分公司', structureNumber: 'Q|GZ' }],
  storeTypeList: [{ ZY: '直营', JM: '加盟' }],
  storeList: [
    { storeId: 1, storeName: '一店', structureNumber: 'Q|GZ', storeType: 'ZY' },
    { storeId: 11, storeName: '十一店', structureNumber: 'Q|GZ', storeType: 'JM' },
  ],
  employeeList: [
    { empId: 1, name: '安 娜', mobile: '139', structureNumber: 'Q|GZ', storeType: 'ZY', storeId: 1 },
    { empId: 2, name: 'Ben', structureNumber: 'Q|GZ', storeType: 'JM', storeId: 11 },
  ],
}

test('a single company is chosen from the start, and codes are compared whole', () => {
  const begun = initialChoice(oneCompany)
  expect(begun.structureNumber).toEqual([{ id: 'Q|GZ', name: '贵州分公司' }])
  const ofStore = storeChoiceAfterTap(oneCompany, begun, 'storeId', { id: 1, name: '一店' })
  // Store 1 gives only seller 1. If "1" were looked for within "11", Ben would be found too.
  expect(searchSellers(oneCompany, ofStore, '').map(({ empId }) => empId)).toEqual([1])
  expect(searchSellers(oneCompany, begun, ' ben')).toEqual([])
  // Store 1 is of the type `ZY`, so the change to `JM` removes it from the choice, and only store
  // 11 is left to choose.
  const ofType = storeChoiceAfterTap(oneCompany, ofStore, 'storeType', { id: 'JM', name: '加盟' })
  expect(ofType.storeId).toEqual([])
  expect(storeFilterOptions(oneCompany, ofType).storeId).toEqual([{ id: 11, name: '十一店' }])
})

// The second and third rows differ only in `structureName`: without it, the first fact falls back
// to 当前公司.
test.each<[user: Partial<User>, heading: string, first: string]>([
  [{ sellerType: 'REGION_MANAGER' }, '集团统计信息如下：', '全部公司'],
  [{ sellerType: 'BRANCH_GENERAL_MANAGER' }, '公司统计信息如下：', '当前公司'],
  [{ sellerType: 'BRANCH_GENERAL_MANAGER', structureName: '贵州分公司' }, '公司统计信息如下：', '贵州分公司'],
  [{ postType: 'SALES_POST_RETAIL' }, '门店统计信息如下：', '全部门店'],
])('whose figures %o sees: %s %s', (user, heading, first) => {
  const none = { structureNumber: [], storeType: [], storeId: [] }
  const summary = filterSummary(user as User, none, false)
  expect([summary.heading, summary.facts[0]!.value]).toEqual([heading, first])
})
