import { expect, test, vi } from 'vitest'
import { serviceRecords } from '../../../backend/customers/service-records'
import { inView, readAlert, screen, scrollUntil, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { post } from '@/core/server/request'
import type { ServedCustomer } from '@/core/user/staff'
import { findView } from '@/platform/views'
import { toServiceEntry, saveServiceRecord, enterCustomer, type ServiceEntry } from './records'

const listPath = '/app/cusServeRecord/list/page'
const savePath = '/app/cusServeRecord/save'
const updatePath = '/app/cusServeRecord/update'
const formId = 'serviceLogDetail'

async function start() {
  const app = await startTestApp()
  await signInAs('zhengzhou')
  const { user } = app
  const list = await app.open({ view: 'page/guide/serviceLog' })
  await list.findAllByText('冯师傅')
  const form = () => inView(formId)
  const tap = async (name: string, role = 'button') =>
    user.click(await (await form()).findByRole(role, { name }))
  return {
    ...app,
    list,
    form,
    tap,
    openTab: async (title: string) =>
      user.click(await (await form()).findByText(title, { selector: '.van-sidebar-item *' })),
    async type(hint: string, text: string) {
      const field = await (await form()).findByPlaceholderText(hint)
      await user.clear(field)
      await user.type(field, text)
    },
    async chooseMember(name: string) {
      await user.click(await (await form()).findByPlaceholderText('选择会员/小装'))
      const chooser = await inView('chooseCustom')
      await user.type(await chooser.findByPlaceholderText('请输入名称或电话'), `${name}{Enter}`)
      await user.click(await chooser.findByText(name))
      await vi.waitFor(() => expect(findView('chooseCustom')).toBeUndefined())
    },
    async submit(answer: string) {
      await tap('提交')
      await screen.findByText(answer)
    },
    isClosed: () => vi.waitFor(() => expect(findView(formId)).toBeUndefined()),
  }
}

test('a search holds for all its pages; one that finds nothing says so', async () => {
  const { list, user, sent } = await start()
  await scrollUntil(() => list.getByText('没有更多了'))
  expect(sent(listPath).map(({ page }) => page)).toEqual(['1', '2', '3'])

  const field = list.getByPlaceholderText('会员姓名或技师姓名/电话')
  await user.type(field, ' 冯 师傅{Enter}')
  await vi.waitFor(() => expect(list.queryAllByText('邱师傅')).toEqual([]))
  expect(await list.findAllByText('冯师傅')).toHaveLength(2)
  expect(sent(listPath).at(-1)).toEqual({
    userId: '125',
    identityType: '0',
    page: '1',
    size: '5',
    keywords: '冯师傅',
  })
  await user.type(field, '某{Enter}')
  await list.findByText('还没有服务信息哦!')
})

test('a record is read, then changed; open questions stay open, and what a colleague has answered stays', async () => {
  const { list, user, world, form, tap, openTab, type, sent, isClosed } = await start()
  await user.click(list.getAllByText('冯师傅')[0]!)
  // Even a tap on the chosen answer tells the seller to tap "编辑" first.
  await tap('设计师', 'radio')
  await screen.findByText('请点击右上角【编辑】后才能修改哦!')
  await tap('工长', 'radio')
  expect((await form()).queryByRole('button', { name: '提交' })).toBeNull()

  await tap('编辑')
  await openTab('技师')
  await type('输入技师姓名', '冯大师傅')
  await tap('取消')
  await tap('编辑')
  Object.assign(serviceRecords(world)[0]!.said, {
    attribute3: '30',
    attribute5: '冯三',
    attribute35: '常送货',
  })
  await tap('提交')
  await isClosed()
  const [record] = sent(updatePath)
  expect(record).toMatchObject({
    id: '7001',
    creatorId: '125',
    creatorName: '郑航',
    cusId: '4041',
    name: '韦雪',
    attribute3: '30',
    attribute4: '设计师',
    attribute5: '冯大师傅',
    attribute9: '',
    attribute35: '常送货',
  })
  await list.findByText('冯大师傅')
})

test('a new record is added once, also when no answer comes', async () => {
  const { list, user, world, tap, openTab, type, chooseMember, submit, sent, form } = await start()
  await user.click(list.getByText('新增'))
  await submit('请选择服务会员')
  await chooseMember('雷岩')
  // The form shows the field that is not filled in.
  await submit('请输入技师姓名')
  await type('输入技师姓名', '万师傅')
  await type('输入技师电话', '137a0371')
  await submit('请输入技师有效电话')
  await type('输入技师电话', '13703712222')
  await openTab('会员')
  await tap('小装', 'radio')

  async function submitInVain() {
    world.answer(savePath, { status: 504 })
    await tap('提交')
    expect(await readAlert()).toContain('可能已经成功')
  }
  await submitInVain()
  await submitInVain()
  const saved = sent(savePath).at(-1)!
  expect(saved).toMatchObject({ cusId: '', name: '雷岩', attribute4: '小装', attribute6: '13703712222' })
  // The server has saved the second try, although no answer came.
  await post(savePath, saved)
  const tries = sent(savePath).length

  await submit('查看记录')
  await user.click(screen.getByText('查看记录'))
  const known = await inView('serviceLogDetail-2')
  await known.findByText('服务记录详情')
  await user.click(known.getByText('技师'))
  await known.findByDisplayValue('万师傅')
  // The form with the user's entry is still open below.
  expect((await form()).getByText('新增服务记录')).toBeTruthy()
  expect(sent(savePath)).toHaveLength(tries)
})

const firm = { customerType: 'COMPANY', storeId: 30011 } as const
test.each<[string, Partial<ServedCustomer>, kind: string, number: string, marked?: string]>([
  ['a decoration company', firm, '小装', '30011'],
  ['a company marked otherwise', firm, '小装', '7', '设计师'],
  ['a retail member', { customerType: 'MEMBER', customerType2: 'RETAIL' }, '工长', '7'],
  ['a member', { customerType: 'MEMBER' }, '设计师', '7'],
  ['a member marked as a company', { customerType: 'MEMBER' }, '设计师', '', '小装'],
  ['anybody else', {}, '', '7'],
])('the record of %s names his kind and number', async (_, customer, kind, cusId, marked = kind) => {
  const { sent } = await startTestApp()
  await signInAs('zhengzhou')
  const entry: ServiceEntry = { ...toServiceEntry(), attribute5: '万师傅', attribute6: '13703712222' }
  enterCustomer(entry, { cusId: 7, cusName: '韦雪', cusPhone: '13800000000', ...customer })
  expect(entry.attribute4).toBe(kind)
  entry.attribute4 = marked
  await saveServiceRecord(entry)
  expect(sent(savePath)).toMatchObject([{ cusId, name: '韦雪', attribute4: marked }])
})
