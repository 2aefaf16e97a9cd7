/*
 * Opens the list popup in a test app, taps through it as a user would and checks the answer that
 * its opener awaits. The first tests cover plain entries, chosen or typed; the rest cover workers,
 * whose groups may not share a product line, and dispatchers, whose change must reach the server
 * first. The worker tests share one set of workers, and each overrides only the fields that it is
 * about. Refusals are read from the recorded `questions` and `toasts`.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { artOrders } from '../../../backend/artpaint/orders'
import type { ArtOrder } from '../../../backend/artpaint/order'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import type { EntryQuestion, ListPickerQuestion } from '../lists'
import type { PickerEntry } from './choices'

// Loads the popup in advance: otherwise, the first test would take too long.
beforeAll(() => import('../qdrCommonView.vue'))

/**
 * Signs in before the popup opens, so that the popup already sees the user. `started` lets a test
 * read the backend's data first and then use that same app; without it, each call starts an app of
 * its own.
 */
async function openPicker(question: ListPickerQuestion, { as = '', started = startTestApp() } = {}) {
  const app = await started
  if (as) await signInAs(as)
  const { popup: picker, answer } = await app.ask({ view: 'qdrCommonView', extrasobj: question })
  const tap = async (text: string | RegExp) => app.user.click(await picker.findByText(text))
  return { app, picker, tap, answer }
}

const titleName = '请选择'
/**
 * The second colour has no name, so the popup lists it as "无配色方案".
 */
const colours = [{ id: '100', name: 'SN-01' }, { id: '101' }]

// Typed text loses its inner spaces too: " 雾 蓝 " becomes "雾蓝". It also wins over a tap on the
// entry without a name. The colours given for "region" are ignored, because that kind has fixed
// entries. A sample board shows its size and price but answers its id as the `name`. Further
// fields of the answer aren't compared.
test.each<[Omit<EntryQuestion, 'titleName'>, string | RegExp, PickerEntry]>([
  [{ itemType: 'color', list: colours }, 'SN-01', { id: '100', name: 'SN-01' }],
  [{ itemType: 'color', list: colours, selectItemName: ' 雾 蓝 ' }, '确认', { name: '雾蓝' }],
  [{ itemType: 'color', list: colours, selectItemName: '雾蓝' }, '无配色方案', { name: '雾蓝' }],
  [{ itemType: 'region', list: colours }, '玄关背景墙', { name: '玄关背景墙' }],
  [{ itemType: 'proofing-spec' }, /^600mm/, { name: 'spec3' }],
  [{ itemType: 'address', list: [{ id: '2', name: '天府花园' }] }, '天府花园', { id: '2', name: '天府花园' }],
])('%j: a tap on %s answers %j', async (question, entry, chosen) => {
  const { tap, answer } = await openPicker({ titleName, ...question })
  await tap(entry)
  expect(await answer).toMatchObject(chosen)
})

// A fixed region that is already chosen doesn't count as typed text, so "确认" has nothing to
// answer. An address without an id is refused on the tap itself. In both cases the popup must stay
// open.
test.each<[Omit<EntryQuestion, 'titleName'>, string, string]>([
  [{ itemType: 'region', selectItemName: '电视墙' }, '确认', '请输入自定义内容！'],
  [{ itemType: 'address', list: [{ name: '天府花园' }] }, '天府花园', '地址数据错误，请重新选择！'],
])('%j: a tap on %s is refused', async (question, entry, reason) => {
  const { tap } = await openPicker({ titleName, ...question })
  await tap(entry)
  expect(toasts[0]?.text).toBe(reason)
  expect(findView('qdrCommonView')).toBeDefined()
})

/**
 * Every group can work on both lines, so a choice fails only because another group has the same
 * line, not because a group lacks the skill.
 */
const group = (workerGroupId: number, groupType: string) => ({
  workerGroupId,
  workerGroupName: `${workerGroupId}组`,
  groupType,
  companyFlags: 'MV,SN',
})
const wang = { id: 1, name: '王强', mobile: '13900001111', mobile1: '139****1111', ...group(7, '自建') }
const li = { id: 2, name: '李勇', mobile: '13900002222', ...group(7, '自建') }
const zhao = { id: 3, name: '赵敏', ...group(8, '自建') }
/**
 * The same person in a second group. Workers are compared by id and group, "1-7" and "1-9" here,
 * so choosing one of the two must not tick the other.
 */
const wangElsewhere = { ...wang, ...group(9, '外包公司') }

const workers = {
  itemType: 'do-employees' as const,
  titleName: '选择施工人员',
  list: [wang, li, zhao, wangElsewhere],
  selectItemList: [{ ...wang, companyFlag: 'MV' }],
  brandTypeList: ['MV'],
}

// With a single line, a tapped worker gets its code "MV" at once. 赵敏 of group 8 would then share
// MV with 王强 of group 7, so the tap is refused and she isn't added: the count is 2 after 李勇.
test('workers of one group are chosen together, and none of another group', async () => {
  const { picker, tap, answer } = await openPicker(workers)
  await tap('赵敏')
  expect(questions[0]?.text).toBe('多个施工团队不能共同作业【Morvane艺术漆】哦，请修改！')
  questions[0]?.answer('yes')
  await tap('李勇')
  await tap('外包团队')
  expect((await picker.findByRole('checkbox', { name: /王强/ })).getAttribute('aria-checked')).toBe('false')
  await tap('确认 已选（2）')
  const doEmployees = [wang, li].map(worker => ({ ...worker, companyFlag: 'MV' }))
  expect(await answer).toEqual(doEmployees)
})

// 王强 covers only MV, and an order in "DISTRIBUTION" needs workers for SN as well, hence the first
// refusal. 赵敏 may join from group 8 because she takes SN, ticked in the second group's box, and no
// line has two groups.
test('with several lines to staff, a group works on the lines ticked for it', async () => {
  const extras = { ...workers, brandTypeList: ['MV', 'SN'], orderStatus: 'DISTRIBUTION' }
  const { app, picker, tap, answer } = await openPicker(extras)
  await tap('确认 已选（1）')
  expect(questions[0]?.text).toBe('请选择主题墙绘施工人员！')
  questions[0]?.answer('yes')
  await tap('赵敏')
  const boxes = await picker.findAllByRole('checkbox', { name: '主题墙绘' })
  await app.user.click(boxes[1]!)
  await tap('确认 已选（2）')
  const doEmployees = [
    { ...wang, companyFlag: 'MV' },
    { ...zhao, companyFlag: 'SN' },
  ]
  expect(await answer).toEqual(doEmployees)
})

// "7 组" matches the group's name without the space, so all its workers stay. "2222" occurs only in
// 李勇's phone number, and group 8 remains with a note that it has no members to show. 王强 appears
// under "外包团队" although "2222" doesn't match him, which proves that the change of tab dropped the
// search.
test('the search finds groups and people, until another kind of group is shown', async () => {
  const { app, picker, tap } = await openPicker({ ...workers, selectItemList: [] })
  const names = () => picker.queryAllByRole('checkbox').map(row => row.textContent?.trim().slice(0, 2))
  const search = await picker.findByPlaceholderText('请输入关键字')
  await app.user.type(search, '7 组')
  expect(names()).toEqual(['王强', '李勇'])
  await app.user.clear(search)
  await app.user.type(search, '2222')
  expect(names()).toEqual(['李勇'])
  picker.getByText('没有【8组】成员信息！')
  await tap('外包团队')
  expect(names()).toEqual(['王强'])
  await tap('重置')
  await tap('确认 已选（0）')
  expect(toasts[0]?.text).toBe('选择施工人员')
})

// The three usual tabs are there even without workers in them; an unknown `groupType` adds a tab
// after them.
test('workers in a kind of group that is new stand under its name', async () => {
  const { picker, tap, answer } = await openPicker({
    ...workers,
    list: [wang, { ...zhao, groupType: '合伙团队' }],
    selectItemList: [],
  })
  await picker.findByText('王强')
  expect(picker.getAllByRole('tab').map(tab => tab.textContent)).toEqual([
    '自建团队',
    '外包团队',
    '外包个人',
    '合伙团队',
  ])
  await tap('合伙团队')
  await tap('赵敏')
  await tap('确认 已选（1）')
  expect(await answer).toMatchObject([{ id: 3, groupType: '合伙团队' }])
})

// The chosen worker is from an outside company, so this user doesn't get the tab "自建团队" until "重置"
// removes that choice.
test('the delivery centre stays with the kind of group that has the work, unless it begins anew', async () => {
  const { picker, tap } = await openPicker(
    { ...workers, selectItemList: [wangElsewhere] },
    { as: 'artcentre' },
  )
  await picker.findByText('9组')
  expect(picker.queryByText('自建团队')).toBeNull()
  await tap('重置')
  await tap('自建团队')
  await picker.findByText('7组')
})

// The same user and the same earlier choice as in the test before, but `single` leaves the other
// tabs open. The new worker replaces the old one, without "确认".
test('where one is enough the first tap answers', async () => {
  const question = { ...workers, selectItemList: [wangElsewhere], single: true }
  const { tap, answer } = await openPicker(question, { as: 'artcentre' })
  await tap('自建团队')
  await tap('王强')
  expect(await answer).toEqual([{ ...wang, companyFlag: 'MV' }])
})

// The order must exist in the backend that the popup talks to, so the app is started first and
// then passed on. The server refuses the unknown dispatcher 9; the popup stays open with both
// still chosen, and a second tap removes him. That is why the successful request is the second
// one, at index 1.
test('an order is handed over to other dispatchers before the opener hears of it', async () => {
  const list = [
    { id: 108, name: '孙调度', mobile: '13900000108' },
    { id: 9, name: '离职的人' },
  ]
  const started = startTestApp()
  const [{ number: fwOrderNo }] = artOrders((await started).world) as [ArtOrder]
  const order = { fwOrderNo, depositOrderNo: 'DJ1' }
  const question = { itemType: 'changeDispatcher' as const, titleName, list, ...order }
  const { app, tap, answer } = await openPicker(question, { as: 'artcentre', started })
  await tap('孙调度')
  await tap('离职的人')
  await tap('确认 已选（2）')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('调度人员不存在！'))
  await tap('离职的人')
  await tap('确认 已选（1）')
  expect(await answer).toEqual([list[0]])
  expect(toasts[0]?.text).toBe('效果单改派成功！')
  expect(app.sent('/app/artLacquer/changeDispatcher')[1]).toEqual({
    userId: '108',
    identityType: '8',
    fwOrderNo,
    orderNumber: 'DJ1',
    dispatcherIds: '108',
    dispatcherNames: '孙调度',
  })
})
