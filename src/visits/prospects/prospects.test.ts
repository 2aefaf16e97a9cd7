/*
 * Drives the list and the form of prospects through the screen, and checks what reaches the test
 * server. `start` signs in and opens the list, and `openForm` opens a form from it by the text
 * tapped: a prospect's name, or "新增" for a new one. The last two tests check the form's rules
 * directly, and the one on who may change a prospect still needs a signed-in user.
 */
import { expect, test, vi } from 'vitest'
import { prospects } from '../../../backend/visits/prospects'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { questions } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { prospectEntry, mayChangeProspect, prospectProblem } from './form'

const path = '/app/cusServeRecord/intention'

async function start(account: string) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view: 'page/guide/intentionCustomer' })
  const openForm = async (text: string) => {
    await app.user.click(await list.findByText(text))
    const form = await inView('intentionCustomerDetail')
    const tap = async (shown: string) => app.user.click(await form.findByText(shown))
    // Finds the input by its label, through the field element around both.
    const field = (label: string) =>
      form.getByText(label).closest('.van-field')!.querySelector<HTMLInputElement>('input, textarea')!
    // Typing adds to the text already in the field. "1350000" and then "1234" make 13500001234,
    // and "二" turns 邹老板 into 邹老板二.
    const type = (label: string, text: string) => app.user.type(field(label), text)
    return { form, tap, type, field }
  }
  return { ...app, list, openForm }
}

test('who looks after several branches begins with his own, and searches the one that he chooses', async () => {
  const { list, sent, user } = await start('operations')
  await user.click(await list.findByText('Ashcombe分公司', { selector: '.van-field__control' }))
  const branches = await inView('sortItemList')
  // The branch in use is the pressed button, so this takes one of the others.
  const [other] = await branches.findAllByRole('button', { name: /公司$/, pressed: false })
  await user.click(other!)
  await list.findByText(other!.textContent.trim(), { selector: '.van-field__control' })
  await user.click(list.getByRole('button', { name: '搜索' }))
  await user.type(await list.findByPlaceholderText('客户姓名或电话'), ' 没 有{Enter}')
  await list.findByText('新增外部客户')
  const codes = sent(`${path}/list/page`).map(({ structureCode }) => structureCode)
  // Three requests are expected: the first list, the list of the chosen branch, and the search.
  // The second code is compared with itself because the test doesn't fix which branch comes first;
  // the next check makes sure that it isn't the user's own.
  expect(codes).toEqual(['ASC001', codes[1], codes[1]])
  expect(codes[1]).not.toBe('ASC001')
  expect(sent(`${path}/list/page`).at(-1)!.keywords).toBe('没有')
})

test('a new prospect is saved with his photo or not at all, and not twice when no answer comes', async () => {
  const { list, openForm, world, sent, user } = await start('channel')
  await list.findByText('邹老板')
  const { form, tap, type } = await openForm('新增')
  await tap('提交')
  await screen.findByText('请输入姓名')
  await type('姓名', '古老板')
  await type('电话', '1350000')
  await tap('男')
  await type('所属建材市场', '花溪市场')
  await type('店面面积', '40平')
  // Sent as "12.34": the leading zero and the third decimal go.
  await type('开间', '012.345')
  await type('现营品牌', 'Westvale')
  await tap('提交')
  // The photo is still missing as well, but the length of the phone number is checked before the
  // required fields. With all 11 digits, the photo is the next problem.
  await screen.findByText('请输入有效电话')
  await type('电话', '1234')
  await tap('提交')
  await screen.findByText('请提供门头照片！')
  await user.click(form.getByRole('button', { name: '添加图片' }))
  await user.click(await screen.findByText('拍照'))
  await givePhotos('shop.jpg')
  await form.findByRole('img', { name: '图片1' })

  // The photo is uploaded before the prospect is saved, so a failed upload must leave no request
  // to save.
  world.answer('/app/goods/uploadImg', { body: { code: -1, message: '上传失败' } })
  await tap('提交')
  await screen.findByText('上传失败')
  expect(sent(`${path}/save`)).toEqual([])

  // After a 500 the prospect may or may not be saved. The form therefore asks before it sends the
  // same entry again.
  world.answer(`${path}/save`, { status: 500 })
  await tap('提交')
  expect(await readAlert()).toContain('操作可能已经成功')
  await tap('提交')
  await vi.waitFor(() => expect(questions[0]?.text).toContain('以免重复新增'))
  questions[0]!.answer('yes')
  await list.findByText('古老板')
  expect(sent(`${path}/save`).at(-1)).toMatchObject({
    memberPhone: '13500001234',
    attribute1: '男',
    attribute10: '12.34',
    attribute17: expect.stringMatching('^http'),
    structureCode: 'GZC001',
  })
})

test('what was typed stays when editing pauses; a phone on record stays for good', async () => {
  const { openForm, sent, list } = await start('channel')
  const { form, tap, type, field } = await openForm('邹老板')
  // Outside editing, a tap on an option has no effect but a hint. The request at the end still has
  // 男.
  await tap('女')
  await screen.findByText('请点击右上角【编辑】后才能修改哦!')
  await tap('编辑')
  expect(field('电话').readOnly).toBe(true)
  await type('姓名', '二')
  await tap('取消')
  expect(form.queryByText('提交')).toBeNull()
  await tap('编辑')
  await tap('提交')
  await list.findByText('邹老板二')
  expect(sent(`${path}/update`)).toMatchObject([{ memberName: '邹老板二', attribute1: '男' }])
  expect(findView('intentionCustomerDetail')).toBeUndefined()
})

test('what a colleague has noted of a prospect meanwhile stays, and a phone that he has confirmed, too', async () => {
  const { openForm, world, list } = await start('channel')
  const known = prospects(world).find(({ fields }) => fields.memberName === '邹老板')!
  // Has to happen before the form opens, because a phone number on record would lock the field.
  known.fields.memberPhone = ''
  const { tap, type } = await openForm('邹老板')
  await tap('编辑')
  await type('姓名', '二')
  await type('电话', '13500001234')
  // Changes the server's data while the form is open, as a colleague's update would.
  Object.assign(known.fields, { memberPhone: '13500005678', attribute7: '花溪市场' })
  // Submitting first loads the record again. If that fails, nothing has been sent yet, so the form
  // shows the error and asks no question about a possible success.
  world.answer(`${path}/detail`, { status: 504 })
  await tap('提交')
  await screen.findByText(/504/)
  expect(questions).toEqual([])
  await tap('提交')
  await list.findByText('邹老板二')
  // The confirmed phone number wins over the typed one, and the market that the user didn't touch
  // keeps the colleague's value. The name is still the user's.
  expect(known.fields).toMatchObject({ memberPhone: '13500005678', attribute7: '花溪市场' })
})

test('only who follows a prospect up may change him', async () => {
  await start('channel')
  const by = (creatorId: number, managerId?: number) => mayChangeProspect({ id: 1, creatorId, managerId })
  // The signed-in user has the id 112. A manager counts before the creator, so 112 may not change
  // a prospect that he created but 123 manages.
  expect([by(112), by(112, 123), by(123, 112), by(123)]).toEqual([true, false, true, false])
})

test('a phone that can no longer be changed keeps nobody from saving', () => {
  // The number has 6 characters instead of 11. It passes as long as it is on record, and fails in
  // a new entry. The name is a single space, which counts as filled in.
  const record = { id: 1, memberPhone: '0851-1', memberName: ' ', attribute1: '男' }
  const known = { ...record, attribute7: '市场', attribute9: '1', attribute11: '-', attribute17: 'http://1' }
  expect(prospectProblem(prospectEntry(known), known)).toBeUndefined()
  expect(prospectProblem(prospectEntry(known))).toEqual(['请输入有效电话', 'memberPhone'])
  expect(prospectProblem(prospectEntry(record), record)).toEqual(['请输入所属建材市场', 'attribute7'])
})
