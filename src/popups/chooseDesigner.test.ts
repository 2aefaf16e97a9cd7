/*
 * Drives the picker for sellers, members and project managers as a user would, against a simulated
 * server. `openPicker` starts the app, signs a seller in to a store and opens the view; a test
 * then taps or searches, checks what was shown or sent, and awaits `answer`, the object that the
 * picker hands back. The last test covers the question that is asked when nobody was chosen.
 */
import { dismissDialog, questions } from '@/platform/dialogs'
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, screen, scrollToEnd, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { store } from '@/platform/store'
import { askWhetherToChooseBeforeSubmitting, type DesignerQuestion, type SellerQuestion } from './persons'

/**
 * `answer` is handed out as a promise inside the object. Awaiting it here would block, because the
 * picker answers only after a choice.
 */
async function openPicker(extrasobj: DesignerQuestion | SellerQuestion, storeId = 301) {
  const app = await startTestApp()
  await signInAs('seller', { storeId })
  const { popup: picker, answer } = await app.ask({ view: 'page/artPaint/chooseDesigner', extrasobj })
  return {
    ...app,
    picker,
    tap: async (text: string) => app.user.click(await picker.findByText(text)),
    // Empties the field first, as `type` appends. The typed text contains no Enter, so a key press
    // with code 13 follows.
    async search(text: string) {
      const field = await picker.findByRole('searchbox')
      await app.user.clear(field)
      await app.user.type(field, text)
      fireEvent.keyPress(field, { keyCode: 13, charCode: 13 })
    },
    answer,
  }
}

const [chengdu, zhengzhou, zhengzhouHome, showroom] = [301, 71, 20031, 13643]

// The kind of question decides when the showroom replaces the user's store: `chooseSeller` turns
// 71 into 13643, `chooseDealSeller` keeps 71 but turns 20031 into 13643, and `chooseCusSeller`
// keeps 20031.
test.each([
  ['chooseSeller', chengdu, chengdu],
  ['chooseSeller', zhengzhou, showroom],
  ['chooseDealSeller', zhengzhou, zhengzhou],
  ['chooseDealSeller', zhengzhouHome, showroom],
  ['chooseCusSeller', zhengzhouHome, zhengzhouHome],
] as const)('%s in store %i offers the sellers of store %i', async (doType, storeId, asked) => {
  const { picker, sent } = await openPicker({ doType }, storeId)
  await picker.findByText(/^选择/)
  await vi.waitFor(() =>
    expect(sent('/app/employee/getSellerInByStoreId')).toMatchObject([{ storeId: String(asked) }]),
  )
})

test('only a payment can be collected for anybody in the store', async () => {
  const forOrder = await openPicker({ doType: 'chooseSeller' }, showroom)
  // Waits until the list has loaded; before that, the two checks for missing names would pass for
  // nothing.
  await forOrder.picker.findByText('丁一凡')
  expect(forOrder.picker.queryByText('Hollin展厅店')).toBeNull()
  expect(forOrder.picker.queryByText('林晓')).toBeNull()
  const forPayment = await openPicker({ doType: 'chooseSeller', withMyself: true }, showroom)
  await forPayment.picker.findByText('Hollin展厅店')
  await forPayment.tap('林晓')
  expect(await forPayment.answer).toMatchObject({ assistEmpId: 100, storeId: showroom })
})

test('several sellers are answered together, with those of the last choice that the store no longer has', async () => {
  const title = '服务经理/方案设计师'
  const gone = { assistEmpId: 99, assistEmpName: '已离职' }
  const { picker, tap, answer } = await openPicker({
    doType: 'chooseSeller',
    title,
    designerInfoDic: { list: [gone, { assistEmpId: 1201, assistEmpName: '唐敏' }] },
  })
  await picker.findByText('唐敏')
  // 唐敏 was part of the last choice, so this tap takes the name out again.
  await tap('唐敏')
  await tap('罗浩')
  await picker.findByText('已选：1')
  await tap('确定')
  // Employee 99 is kept without counting in 已选. Each id is followed by a comma, which gives
  // `99,1202,`. As 99 has no phone, `assistEmpPhone` holds one number for two ids.
  expect(await answer).toMatchObject({
    assistEmpId: '99,1202,',
    assistEmpName: '已离职,罗浩,',
    assistEmpPhone: '13900001202,',
    assistStoreId: chengdu,
    list: [gone, { assistEmpId: 1202 }],
  })
})

test('a member is found by name or phone; the customer himself and retail customers bring nobody', async () => {
  const { picker, tap, search, sent, answer, world } = await openPicker({ title: '带客会员' })
  // The customer's own number begins with 13800004 too, so the second search would list him if he
  // weren't left out.
  store.set('customerInfo', { cusId: 4001, cusName: '王女士', cusPhone: '13800004001' })
  // The answer to the first search arrives after the answer to the second one.
  world.answer('/app/user/search/customer', { delay: 200 })
  await search('李')
  await search('138 0000 4')
  await picker.findByText('张设计')
  // Outlasts the delay of 200 ms, so a late first answer would have replaced the list by now.
  await new Promise(resolve => setTimeout(resolve, 250))
  expect(picker.queryAllByText(/^138\*{4}/).map(phone => phone.textContent.trim())).toEqual([
    '138****4003',
    '138****4004',
  ])
  expect(sent('/app/user/search/customer')).toMatchObject([{ keywords: '李' }, { keywords: '13800004' }])
  await tap('张设计')
  expect(await answer).toMatchObject({
    designerId: 4003,
    designerPhone: '13800004003',
    assistEmpId: 100,
    assistStoreId: 301,
  })
})

test('a page of companies that failed is asked for again', async () => {
  const { picker, tap, sent, world, answer } = await openPicker({
    title: '带客会员',
    withCompanies: true,
    designerInfoDic: { designerPhone: '13700300110', designerStoreId: 30011 },
  })
  await picker.findByText('青禾装饰')
  // Page 1 is already there, so the failure hits page 2. The retry asks for the same page, hence
  // `1, 2, 2`.
  world.answer('/app/employee/find/decorateManager', { status: 500 })
  scrollToEnd()
  await tap('加载失败，点击重试')
  await picker.findByText('南湖设计')
  const pages = sent('/app/employee/find/decorateManager').map(({ page }) => page)
  expect(pages).toEqual(['1', '2', '2'])
  await tap('周工长')
  expect(await answer).toMatchObject({ designerId: 102, designerStoreId: 30001, assistStoreId: '' })
})

test('a contact who is no member yet is added', async () => {
  const { user, picker, tap, answer } = await openPicker({ title: '带客会员' })
  await picker.findByText('输入关键字搜索带客会员')
  store.set('permissionContacts', '1')
  await tap('通讯录')
  await user.click(await screen.findByText('读取示例通讯录'))
  await user.click(await screen.findByText('+86 139-0000-1002'))
  await user.click(await screen.findByRole('button', { name: '确定' }))
  // Nobody has the picked number, so the contact can be added, without the `+86` and the hyphens:
  // 13900001002.
  await picker.findByText('没有找到相关信息哦!')
  await tap('新增')
  const dialog = await inView('qdrCustomInputAlertView')
  await user.click(await dialog.findByText('确认'))
  expect(await answer).toMatchObject({
    designerName: '重庆李工',
    designerPhone: '13900001002',
    assistEmpId: 100,
  })
})

test('in the home-decoration unit of Zhengzhou a service manager of the showroom brings the customer', async () => {
  const { picker, tap, answer } = await openPicker(
    { designerInfoDic: { designerPhone: '13900001402' } },
    zhengzhouHome,
  )
  await picker.findByText('丁一凡')
  scrollToEnd()
  await tap('雷鸣')
  // The user's store is 20031, but the answer names the showroom, where the chosen manager works.
  expect(await answer).toMatchObject({ designerId: 1412, designerName: '雷鸣', assistStoreId: showroom })
})

test('there a project manager of a decoration company can have brought him, too', async () => {
  const { picker, tap, answer } = await openPicker({ title: '带客会员', withCompanies: true }, zhengzhouHome)
  await picker.findByText('丁一凡')
  await tap('装饰公司')
  await tap('周工长')
  expect(await answer).toMatchObject({ designerId: 102, designerStoreId: 30001 })
})

test('closing the question about a missing choice submits nothing', async () => {
  const answer = askWhetherToChooseBeforeSubmitting('服务经理')
  expect(questions[0]).toMatchObject({
    text: '您还没有选择【服务经理】，是否继续提交？',
    yes: '去选择',
    no: '继续提交',
  })
  dismissDialog()
  // A third answer beside those of the two buttons. Callers have to tell it apart from 继续提交, or
  // closing the question would submit.
  expect(await answer).toBe('dismissed')
})
