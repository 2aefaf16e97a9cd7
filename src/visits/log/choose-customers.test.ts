/*
 * Drives the popup in which the user picks whom to visit, with the test app standing in for phone
 * and server. `ask` signs a seller in, opens the popup with the people already chosen and hands
 * back its pending answer. The tests then tap rows, type names or reply for the contact list, and
 * compare what the popup answers with what was done. `sent` shows what the search asked for, and
 * `world.answer` makes it fail.
 */
import { expect, test, vi } from 'vitest'
import { inView, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { questions } from '@/platform/dialogs'
import { findView, replyAndClose } from '@/platform/views'
import type { VisitTarget } from '../targets'

const search = '/app/user/query/memberInfo'
const member: VisitTarget = {
  empId: '100',
  memberId: 4002,
  memberType: 'HY',
  memberName: '王建国',
  memberPhone: '13800004002',
}

/**
 * `answer` is a promise that settles only when the popup closes, so the tests await it after the
 * tap on 确定. `visitList` is what was chosen before the popup opened.
 */
async function ask(visitList: VisitTarget[] = []) {
  const app = await startTestApp()
  await signInAs('seller')
  const { popup, answer } = await app.ask({ view: 'page/guide/visitChooseCustom', extrasobj: { visitList } })
  const tap = async (text: string) => app.user.click(await popup.findByText(text))
  // The name is a pattern, so it also matches a row whose label says more than the name.
  const row = (name: string) => popup.findByRole('checkbox', { name: new RegExp(name) })

  // The form is a view of its own, so its fields and its button are looked up there and not in the
  // popup.
  async function add(name: string, phone: string) {
    await tap('新增')
    const dialog = await inView('qdrCustomInputAlertView')
    await app.user.type(await dialog.findByPlaceholderText('输入拜访姓名'), name)
    await app.user.type(await dialog.findByPlaceholderText('输入拜访电话'), phone)
    await app.user.click(dialog.getByText('确认'))
  }
  return { ...app, popup, answer, tap, row, add }
}

test('customers are found while the user types; a second tap takes one out again', async () => {
  const { popup, answer, tap, row, user } = await ask([member])
  await user.type(await popup.findByPlaceholderText('输入拜访对象姓名'), '王')
  // `member` is chosen from the start, so this tap makes two. The tap on 王建国 then takes him out,
  // although his row now comes from the search.
  await user.click(await row('王女士'))
  await popup.findByText('已选对象: 2个')
  await user.click(await row('王建国'))
  await tap('确定')
  // `toMatchObject` also compares the length of a list, so this proves that 王建国 is gone.
  expect(await answer).toMatchObject([{ memberId: 4001, memberType: 'HY', memberName: '王女士' }])
})

test('whoever has taken a customer out again may leave unasked', async () => {
  const { popup, row, user } = await ask()
  await user.type(await popup.findByPlaceholderText('输入拜访对象姓名'), '王女士')
  await user.click(await row('王女士'))
  await popup.findByText('已选对象: 1个')
  await user.click(await row('王女士'))
  await popup.findByText('已选对象: 0个')
  expect(await turnBack()).toBe(false)
})

test('who has no phone gets one before he is visited', async () => {
  const { popup, answer, tap, row, user } = await ask([
    { ...member, memberId: '4005', memberName: '赵敏', memberPhone: undefined },
  ])
  await screen.findByText('【赵敏】,没有电话信息哦！')
  await user.click(await row('赵敏'))
  await screen.findByText('请您先输入【赵敏】的拜访电话，再添加哦！')
  // Without the spaces these are 10 digits, one too few. The "1" typed later is added at the end
  // and makes 13900001111, which is answered without spaces.
  await user.type(popup.getByPlaceholderText('请先输入拜访电话'), '139 0000 111')
  await user.click(await row('赵敏'))
  await screen.findByText('请输入正确的手机号码 !')
  await tap('确定')
  // 确定 must not close the popup while the phone number is incomplete.
  expect(findView('visitChooseCustom')).toBeTruthy()
  await user.type(popup.getByPlaceholderText('请先输入拜访电话'), '1')
  await user.click(await row('赵敏'))
  await tap('确定')
  expect(await answer).toMatchObject([{ memberName: '赵敏', memberPhone: '13900001111' }])
})

test('somebody unknown is taken as typed, once, unless he is found among the customers', async () => {
  const { popup, answer, tap, add, world, sent } = await ask()
  await tap('确定')
  await screen.findByText('请先选择或新增拜访对象哦')
  // The failure serves one search only. 郭女士 is taken as typed because of it, while the later
  // search for 王建国 finds him.
  world.answer(search, { status: 500 })
  await add('郭女士', '13800001234')
  await popup.findByText('已选对象: 1个')
  await add('郭女士', '13800001234')
  await screen.findByText('您已添加郭女士，请重新选择！')

  // With "yes" the typed person is not added, with "no" he is. So the count ends at 2: 郭女士 and 王建国
  // with the typed phone.
  for (const outcome of ['yes', 'no'] as const) {
    await add('王建国', '13800001235')
    await vi.waitFor(() => expect(questions[0]?.text).toContain('为您搜索到【王建国】相关的信息'))
    questions[0]!.answer(outcome)
  }
  await popup.findByText('已选对象: 2个')
  expect(sent(search).at(-1)).toMatchObject({ keywords: '王建国' })
  await tap('确定')
  // An empty id and type mark somebody who was typed in and not taken from the customers.
  const unknown = { empId: '100', memberId: '', memberType: '' }
  expect(await answer).toEqual([
    { ...unknown, memberName: '郭女士', memberPhone: '13800001234' },
    { ...unknown, memberName: '王建国', memberPhone: '13800001235' },
  ])
})

test('a contact is looked for among the customers, and stands in the form for others', async () => {
  const { popup, tap } = await ask()
  await tap('通讯录')
  await vi.waitFor(() => expect(findView('mailList')).toBeTruthy())
  // A name from the phone's contacts may be longer than one that the user types.
  const name = '何先生（天府大道工地）'
  // This stands in for the user's tap in the phone's contacts.
  replyAndClose(findView('mailList'), { name, phone: '13700001111' })
  await popup.findByText(`没有搜索到【${name}】相关信息！`)
  await tap('新增')
  const dialog = await inView('qdrCustomInputAlertView')
  await dialog.findByDisplayValue(name)
  dialog.getByDisplayValue('13700001111')
})
