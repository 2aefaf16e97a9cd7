/*
 * Runs the quotation form in the test app, taps through it as a seller and compares what its
 * fields and messages show. Most steps go through the helpers that `start` returns, which look
 * inside one view at a time, because the form, its pickers and a record's details can be open
 * together. Phone position, clock and server answers are replaced by test doubles, so each test
 * sets the ones it depends on. The room rules and the list of packages are also tested without the
 * form.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../test/app'
import { setNow } from '../../test/clock'
import { comeBackAt } from '../../test/phone'
import { storePosition, setPosition } from '../../test/position'
import { signInAs } from '../../test/sign-in'
import { today } from '@/core/texts/dates'
import { store } from '@/platform/store'
import { findView, replyAndClose } from '@/platform/views'
import { commonRooms, roomProblem } from './entry'

const formId = 'quotations'
const listId = 'quotationsGoodsList'

/**
 * Position and permission are set before the form opens, so that the tests can tap 定位 without
 * being asked for permission first. A test that needs a failing position sets it afterwards.
 */
async function start() {
  setPosition(storePosition)
  const app = await startTestApp()
  await signInAs('seller')
  store.set('permissionLocation', '1')
  const form = await app.open({ view: 'page/quotations/quotations' })
  const tap = async (text: string, id = formId) => app.user.click(await (await inView(id)).findByText(text))
  /** Answers a picker as if the user had tapped an entry. */
  const answer = async (id: string, record: object) => {
    // Waits until the picker is open, as `findView` below looks it up only once.
    await inView(id)
    replyAndClose(findView(id), record)
  }
  // Returns the values in the order of `hints`, which the tests rely on: the region is at index 3
  // and the address at index 4.
  const fields = async (id = formId) => {
    const { getByPlaceholderText } = await inView(id)
    const hints = [
      '请选择订单来源',
      '请输入客户姓名',
      '请输入客户电话',
      '请选择省市区',
      '小区、楼栋、单元、门牌号',
    ]
    return hints.map(hint => getByPlaceholderText<HTMLInputElement>(hint).value)
  }
  return { ...app, form, tap, answer, fields }
}

test('what is missing is named and led to; nothing is taken for saved', async () => {
  const { form, user, tap, answer, fields } = await start()
  await tap('提交')
  await screen.findByText('请选择订单来源！')
  await (await inView('qdrCommonView')).findByText('选择订单来源')
  await tap('小红书', 'qdrCommonView')
  await tap('提交')
  await screen.findByText('请输入客户姓名！')
  // A missing text field gets the focus, while a missing source opens its picker, as above.
  expect(document.activeElement).toBe(form.getByPlaceholderText('请输入客户姓名'))

  const phone = form.getByPlaceholderText('请输入客户电话')
  await user.type(form.getByPlaceholderText('请输入客户姓名'), '梁先生')
  // One digit too few, one too many, and the right length with a wrong first digit.
  for (const wrong of ['1390000271', '139000027111', '23900002711']) {
    await user.clear(phone)
    await user.type(phone, wrong)
    await tap('提交')
    await screen.findByText('请输入客户电话！')
    expect(document.activeElement).toBe(phone)
  }

  await tap('通讯录')
  // The country code and the spaces must go: the form is to hold 13900002722.
  await answer('mailList', { name: '苏女士', phone: '+86 139 0000 2722' })
  await vi.waitFor(async () => expect(await fields()).toContain('13900002722'))
  await tap('提交')
  await screen.findByText('报价单暂不能保存！')
  // The refusal must not empty the form. Region and address are still blank, which shows that they
  // aren't required.
  expect(await fields()).toEqual(['小红书', '苏女士', '13900002722', '', ''])
})

test('the day of a quotation follows the calendar until the user has chosen one', async () => {
  setNow('2026-03-05 18:00')
  const { form, user } = await start()
  comeBackAt('2026-03-06 08:30')
  await user.click(await form.findByDisplayValue('2026-03-06'))
  await user.click(await screen.findByText('确认'))
  // The date was confirmed in the picker on the 6th, so it must stay when the next day begins.
  // Before that, the untouched form had moved from the 5th to the 6th by itself.
  comeBackAt('2026-03-07 08:30')
  // Waits for the new day to reach the app. Otherwise the check below could succeed before
  // anything had a chance to change the date.
  await vi.waitFor(() => expect(today()).toBe('2026-03-07'))
  form.getByDisplayValue('2026-03-06')
})

test('the address comes from the position first, then from the map; what fails leaves it as it was', async () => {
  const { tap, answer, fields, world } = await start()
  const address = async () => (await fields()).slice(3)
  setPosition({ code: 1 })
  await tap('定位')
  expect(await readAlert()).toBe('您还没有开启定位权限')
  await screen.findByText('请在系统设置中开启权限')
  setPosition(storePosition)
  // Serves for one request: the next tap on 定位 gets the usual address.
  world.answer('/amap/v3/geocode/regeo', { body: { status: '0', info: 'INVALID_USER_KEY' } })
  await tap('定位')
  await screen.findByText('获取定位位置信息失败：INVALID_USER_KEY')
  expect(await address()).toEqual(['', ''])

  await tap('定位')
  await vi.waitFor(async () => expect(await address()).toEqual(['四川省成都市武侯区', '天府大道88号']))
  await tap('地图选址')
  // Province and city have the same name, which the form must show once, as 重庆市渝中区. The name of
  // the place, `poi`, wins over the street in `address`.
  await answer('addressMap', {
    province: '重庆市',
    city: '重庆市',
    district: '渝中区',
    address: '民权路1号',
    poi: '解放碑花园',
  })
  await vi.waitFor(async () => expect(await address()).toEqual(['重庆市渝中区', '解放碑花园']))
})

test("a record's pickers fill its own form, not the one beneath", async () => {
  const { user, tap, fields } = await start()
  await tap('报价记录')
  await tap('BJ2022070415360842')
  await tap('客户信息', 'quotationsDetail')
  expect(await fields('quotationsDetail')).toEqual([
    '物业合作',
    '苏女士',
    '13900002722',
    '四川省成都市锦江区',
    '东大街216号望江雅苑7栋2单元1503',
  ])
  await user.click((await inView('quotationsDetail')).getByPlaceholderText('请选择订单来源'))
  await tap('抖音', 'qdrCommonView')
  await vi.waitFor(async () => expect(await fields('quotationsDetail')).toContain('抖音'))
  await tap('填写报价单')
  // The form beneath must still be blank, although the picker was opened while both forms existed.
  expect(await fields()).toEqual(['', '', '', '', ''])
})

test('a further room must be new, and gets its list of packages', async () => {
  const { form, user, tap } = await start()
  await tap('添加区域')
  await tap('客厅')
  await (await inView(listId)).findByText('客厅项目清单')
  // With nothing ticked the list refuses to close, so the next taps still find it.
  await tap('确定', listId)
  await screen.findByText('请选择项目清单信息！')
  await tap('修补型', listId)
  await tap('确定', listId)
  await vi.waitFor(() => expect(findView(listId)).toBeUndefined())

  await tap('添加区域')
  await tap('客厅')
  await screen.findByText('报价清单中已存在【客厅】，请重新选择或编辑！')
  // The spaces are dropped, so the list is opened for 书房.
  await user.type(form.getByPlaceholderText('请输入自定义区域'), ' 书 房{Enter}')
  await (await inView(listId)).findByText('书房项目清单')
})

// The fourth room is typed, common and already taken: the message about the duplicate comes first.
test.each([
  ['', true, '请选择或输入区域！'],
  ['主卧', false, undefined],
  ['主卧', true, '常用区域存在【主卧】，请选择！'],
  ['厨房', true, '报价清单中已存在【厨房】，请重新选择或编辑！'],
  ['书房', true, undefined],
])('room "%s", typed: %s', (name, isTyped, problem) => {
  expect(commonRooms).toHaveLength(12)
  expect(roomProblem(name, { isTyped, taken: ['厨房'] })).toBe(problem)
})

test('the packages ticked are answered in the order of the taps; a reset unticks them all', async () => {
  const { ask, user } = await startTestApp()
  const { popup: list, answer } = await ask({ view: 'page/quotations/quotationsGoodsList' })
  const tick = (name: string) => user.click(list.getByRole('checkbox', { name: new RegExp(name) }))
  await tick('毛坯型')
  await user.click(list.getByText('重置'))
  expect(list.queryAllByRole('checkbox', { checked: true })).toEqual([])

  await tick('修补型')
  // 修补型 is ticked, unticked and ticked again, which moves it behind 保温层石膏修复. The answer is
  // therefore '0007', '0003', not the order of the catalogue.
  await tick('保温层石膏修复')
  await tick('修补型')
  await tick('修补型')
  await user.click(list.getByText('局部套餐'))
  list.getByText('厨房改造')
  await user.click(list.getByText('水电工'))
  // 水电工 has no parts, so the parts of the category chosen before stay visible. The two ticks
  // outlast both changes of category.
  list.getByText('厨房改造')
  list.getByText('已选 2 项')
  await user.click(list.getByText('确定'))
  expect(await answer).toEqual(['0007', '0003'])
})
