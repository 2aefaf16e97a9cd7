/*
 * Checks expense claims from the form down to the request. The first tests use the form in the
 * test app, where a region leads to the activities, an activity to its accounts, and an account to
 * the stores with their amounts. The later ones skip the screen: they turn a saved record into an
 * entry with `claimEntry` and pass it to `claimEntryProblem` and `claimRequest`. The last one
 * opens the list of customers on its own. Answers queued with `world.answer` must be in place
 * before the step that asks for them.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { waitUntilClosed } from '../../../test/art-order'
import { openExpenseForm } from '../../../test/expense-form'
import { givePhotos } from '../../../test/photos'
import { formatMoment } from '@/core/texts/dates'
import { questions } from '@/platform/dialogs'
import { closeView, findView } from '@/platform/views'
import { readExpenseRecord } from '../records'
import { claimEntryProblem, claimEntry, claimRequest } from './claim'

const paths = {
  create: '/reimbursement/apply/addReimbursementApplyInfo',
  update: '/reimbursement/apply/updateReimbursementApplyInfo',
  parts: '/reimbursement/apply/getActivityCustomerAndSubjectInfo',
  addable: '/reimbursement/apply/isAppendBudget',
  activities: '/activity/filing/getActFilingInfo',
}
const draft = { auditId: 8209 }
const open = (extrasobj = {}) => openExpenseForm('createReimbursement', 'seller', extrasobj)

test('money is claimed for the two stores of an activity, and paid to somebody else', async () => {
  const { form, field, tap, choose, chooseFrom, enter, user, sent } = await open()
  await form.findByDisplayValue('Ashcombe分公司')
  // Tapped too early on purpose: an item can't be added before a region is chosen.
  await tap('新增项目')
  await screen.findByText('请选择区域！')
  await choose('区域', '城南区域')
  await chooseFrom('活动名称', '新品品鉴会')
  // The activity has one budget with one account. The form lists both stores.
  await form.findByDisplayValue('门店活动')
  await form.findByDisplayValue('¥2,300.00')
  await user.type(field('报销名称'), '场地费')
  await enter('高新旗舰店', '2000')
  // 2000 + 300.01 = 2300.01 is one cent above the budget of 2300, so the field that broke the
  // limit is emptied. The 300 entered next uses up the budget exactly and is accepted.
  await enter('锦江店', '300.01')
  expect(await readAlert()).toBe('输入报销金额不能大于可报预算2300元')
  await vi.waitFor(() => expect(field('锦江店').value).toBe(''))
  await enter('锦江店', '300')
  // The budget stands in an input, which `getAllByText` doesn't see, so it isn't one of the two.
  await vi.waitFor(() => expect(form.getAllByText('¥2,300.00')).toHaveLength(2))

  await tap('其他')
  // Saving already requires the details of another payee, whereas content and pictures are only
  // required on submitting. That is why the messages come in this order.
  await tap('保存')
  await screen.findByText('请输入收款人姓名！')
  await user.type(field('收款人'), '黄 广告')
  await user.type(field('收款银行'), '工商银行')
  await user.type(field('开户行'), '成都高新支行')
  await user.type(field('收款帐号'), '6222 0000-1')
  await tap('提交')
  await screen.findByText('请填写报销内容！')
  await user.type(field('报销内容'), '场地')
  await tap('提交')
  await screen.findByText('请选择至少一张图片')
  await user.click(form.getByRole('button', { name: '添加图片' }))
  await user.click(await screen.findByText('拍照'))
  await givePhotos('site.jpg')
  await form.findByRole('img', { name: '图片1' })
  await tap('提交')
  await screen.findByText('提交成功！')

  expect(findView('createReimbursement')).toBeUndefined()
  const [claim] = sent(paths.create)
  // Spaces and the hyphen are gone from the name and the account. The branch 成都高新支行 doesn't name a
  // bank, so `branchWithBank` puts 工商银行 before it.
  expect(claim).toMatchObject({
    activityId: '8104',
    reimbursementType: '活动报销',
    totalMoney: '2300.00',
    auditId: '501',
    submitType: 'submit',
    receivableObject: 'QITA',
    receivablePeople: '黄广告',
    receivableBank: '工商银行成都高新支行',
    receivableAccount: '622200001',
  })
  // The amounts travel as JSON text within the request, one row for each store, though both belong
  // to the same account.
  expect(JSON.parse(claim!.reimbursementSubjectDOList!)).toMatchObject([
    { secSubId: 80111, storeId: 301, reimbursementMoney: '2000' },
    { secSubId: 80111, storeId: 297, reimbursementMoney: '300' },
  ])
})

test('an item more takes another account of the same flow, with stores that the user chooses', async () => {
  const { world, form, tap, choose, field, user } = await open(draft)
  await form.findByDisplayValue('¥1,600.00')
  // The server can also send these ids as texts.
  world.answer(paths.addable, { body: { code: 0, content: ['8011', '8012'] } })
  await tap('新增项目')
  await form.findByText('项目2')

  // Each account is refused for its own reason: the first has 9 left but belongs to another flow,
  // the second has nothing left.
  const account = { secSubId: 1, secSubjectName: '沙龙', auditId: 502, activityMoney: 9 }
  const others = { secBcActivitySubjectDOList: [account, { ...account, secSubId: 2, activityMoney: 0 }] }
  world.answer(paths.parts, { body: { code: 0, content: others } })
  await choose('一级项目', '市场推广费')
  await user.click(field('二级项目'))
  const accounts = await inView('selectedAuditItem')
  await user.click(await accounts.findByText('(剩余金额：¥0.00 )'))
  await screen.findByText('“沙龙”剩余金额为0，不能报销此项目！')
  await user.click(accounts.getByText('(剩余金额：¥9.00 )'))
  expect(await readAlert()).toBe('与已选的项目“门店活动”审核流程不一致，请重新选则项目！')
  expect(field('二级项目').value).toBe('')

  await choose('一级项目', '客情维护费')
  // The only account of this kind is filled in without a choice, unlike the two above.
  await form.findByDisplayValue('客户礼品')
  await user.click(form.getAllByText('新增')[0]!)
  const stores = await inView('selectedAuditItem')
  await user.type((await stores.findAllByPlaceholderText('报销金额'))[1]!, '20')
  await user.click(stores.getByText('确定'))
  // The draft's 400.00 and the new 20 make 420.00. Once the second item is removed, this total has
  // to go too.
  await form.findByText('¥420.00')
  expect(field('锦江店').value).toBe('20')

  await user.click((await form.findByText('项目2')).querySelector('button')!)
  await vi.waitFor(() => expect(form.queryByText('¥420.00')).toBeNull())
  expect(form.queryByDisplayValue('客户礼品')).toBeNull()
})

test('what is claimed for one store is claimed once, also where stores have no ids', async () => {
  const { world, form, choose, chooseFrom, field, user } = await open()
  // Every store now comes with the id 0, so the id can't tell two stores apart. If the amount were
  // matched by id alone, it could count for more than one store.
  world.rough = [{ path: paths.parts, field: 'content.bcActivityCustomerDOList.storeId', as: 'zero' }]
  await choose('区域', '城南区域')
  await chooseFrom('活动名称', '城南联合促销')
  await choose('一级项目', '客情维护费')
  await vi.waitFor(() => expect(field('二级项目').value).toBe('客户礼品'))
  await user.click(form.getByText('新增'))
  const stores = await inView('selectedAuditItem')
  await user.type((await stores.findAllByPlaceholderText('报销金额'))[1]!, '100')
  await user.click(stores.getByText('确定'))
  expect(await form.findAllByText('¥100.00')).toBeTruthy()
})

test('a draft keeps its activity and items until another region is chosen', async () => {
  const { form, tap, sent } = await open(draft)
  await form.findByDisplayValue('¥1,600.00')
  // The saved activity is shown without loading the list of activities.
  expect(sent(paths.activities)).toEqual([])
  await tap('保存')
  await screen.findByText('保存成功！')
  expect(sent(paths.update)).toMatchObject([{ id: '8209', activityId: '8105', totalMoney: '400.00' }])

  const again = await open(draft)
  await again.form.findByDisplayValue('¥1,600.00')
  // The activity belongs to the former region, so the new choice clears it together with the
  // amounts, and saving asks for an activity again.
  await again.choose('区域', '城北区域')
  expect(again.field('活动名称').value).toBe('')
  await vi.waitFor(() => expect(again.form.getAllByText('¥0.00')).toHaveLength(2))
  await again.tap('保存')
  await screen.findByText('请选择活动！')
})

test('a budget of a draft that is refused by now keeps nobody from the others', async () => {
  const { world, open: openAgain, user } = await open(draft)
  // The helper has already loaded the draft. It is closed and opened again so that the answers
  // below are queued before the accounts are requested.
  closeView('createReimbursement')
  await waitUntilClosed('createReimbursement')
  const refused = { body: { code: -1, message: '项目已停用' } }
  // Answers are used in the order in which they were queued, so the refusals come second and
  // fourth.
  for (const answer of [{}, refused, {}, refused]) world.answer(paths.parts, answer)
  const form = await openAgain({ view: 'page/Audit/createReimbursement', extrasobj: draft })
  await screen.findByText('项目已停用')
  await user.click(form.getByText('新增项目'))
  await form.findByText('项目2')
})

test('a corrected bank takes the place of the former one where it is kept', async () => {
  const { field, user, tap, sent } = await open(draft)
  await vi.waitFor(() => expect(field('收款银行').value).toBe('工商银行'))
  const { value } = field('开户行')
  // The saved branch already contains 银行, and `branchWithBank` leaves such a branch alone. The
  // form itself therefore has to exchange the bank's name within the branch, or the former bank
  // would be sent.
  await user.clear(field('收款银行'))
  await user.type(field('收款银行'), '四川农信')
  await tap('保存')
  await screen.findByText('保存成功！')
  expect(sent(paths.update)).toMatchObject([{ receivableBank: value.replace('工商银行', '四川农信') }])
})

test('what an activity could not load comes with the next tap that needs it', async () => {
  const { world, field, choose, chooseFrom } = await open()
  await choose('区域', '城南区域')
  // Only this request fails. Choosing a first-level item later needs the same data, so it has to
  // ask again instead of staying empty.
  world.answer(paths.parts, { status: 502 })
  await chooseFrom('活动名称', '城南联合促销')
  await screen.findByText('数据初始化失败，请重试！')
  await choose('一级项目', '客情维护费')
  await vi.waitFor(() => expect(field('二级项目').value).toBe('客户礼品'))
})

/**
 * Complete enough to be submitted: no payee is named, which `claimEntry` reads as 本人, and the 5
 * claimed are less than the 9 left. The tests below each change one part of it.
 */
const savedRecord = {
  structureCode: 'ASC001',
  regionId: 801,
  reimbursementName: '场地费',
  reimbursementContent: '场地',
  pictures: 'site.jpg',
  activityFilingInfoResponse: { id: 1, activityName: '促销' },
  subjectDOList: [{ firSubId: 1, secSubId: 2, storeId: 3, reimbursementMoney: 5, useableBudgetMoney: 9 }],
}

test.each([
  ['today', 0, undefined],
  ['tomorrow', 1, expect.stringMatching(/^"促销"，开始日期[\d-]+大于当前日期，暂不能报销此活动/) as string],
])('money for an activity that begins %s is claimed once it has begun', (_, days, refusal) => {
  // 86,400,000 ms are one day. With 0 days the start equals today, which is still allowed; with 1
  // day it lies ahead and is refused.
  const startTime = formatMoment(Date.now() + days * 86_400_000)
  const activityFilingInfoResponse = { ...savedRecord.activityFilingInfoResponse, startTime }
  const entry = claimEntry(readExpenseRecord('claim', { ...savedRecord, activityFilingInfoResponse }))
  // Saving passes for both dates, because `claimEntryProblem` returns before it compares the dates
  // unless the claim is submitted.
  expect(claimEntryProblem(entry, false)).toBeUndefined()
  expect(claimEntryProblem(entry, true)?.text).toEqual(refusal)
})

test('a store whose saved amount did not come is not dropped from the claim without a word', () => {
  // The second row has no `reimbursementMoney`, so `readClaimLine` marks the amount as unknown
  // instead of taking it for a store without a claim.
  const subjectDOList = [...savedRecord.subjectDOList, { firSubId: 1, secSubId: 2, storeId: 4 }]
  const entry = claimEntry(readExpenseRecord('claim', { ...savedRecord, subjectDOList }))
  expect(claimEntryProblem(entry, false)?.text).toBe('请输入报销金额！')
  // 5 + 4 = 9 is exactly what is left, so the completed claim passes.
  entry.lines[0]!.customers[1]!.money = '4'
  expect(claimEntryProblem(entry, false)).toBeUndefined()
})

test('a payee of a new kind stays who he is, until the user chooses one before he sends the claim', () => {
  const bank = { receivablePeople: '晨星广告', receivableBank: '工商银行高新支行', receivableAccount: '6222' }
  // 供应商 has no code in `payeeCodes`, so it stays as the type and goes back to the server unchanged
  // on saving. Submitting accepts only the known codes.
  const payee = { receivableObject: '供应商', ...bank }
  const entry = claimEntry(readExpenseRecord('claim', { ...savedRecord, ...payee }))
  expect(claimEntryProblem(entry, false)).toBeUndefined()
  expect(claimRequest(entry)).toMatchObject(payee)
  expect(claimEntryProblem(entry, true)).toEqual({ text: '请选择收款对象！', field: 'payeeIs' })
})

test('a claim is saved with no more of its company and region than their codes and names', () => {
  const listed = { id: 7, status: 'ENABLED', remark: '总部' }
  // The new entry pays the submitter, for whom `payeeRequestFields` adds no remark. A `remark` in
  // the request could therefore only come from the company or the region.
  const entry = {
    ...claimEntry(),
    company: { ...listed, structureCode: 'ASC001', structureName: 'Ashcombe分公司' },
    region: { ...listed, regionId: 801, regionName: '城南区域' },
    activity: { id: 1 },
  }
  const saved = claimRequest(entry)
  expect(saved).toMatchObject({ structureCode: 'ASC001', regionId: 801, regionName: '城南区域' })
  for (const name of Object.keys(listed)) expect(saved).not.toHaveProperty(name)
})

test('several customers get amounts, together no more than can be claimed', async () => {
  const app = await startTestApp()
  const list = ['一店', '二店', '三店'].map((name, at) => ({ id: at + 1, name }))
  const { popup, answer } = await app.ask({
    view: 'page/Audit/selectedAuditItem',
    extrasobj: { title: '报销客户', list, several: true, maxMoney: 500 },
  })
  const { user } = app
  await user.click(popup.getByText('确定'))
  await screen.findByText('请选择报销客户')
  await user.type(popup.getAllByPlaceholderText('报销金额')[0]!, '300')
  // 300 + 200.01 = 500.01 exceeds the 500. The backspace below leaves 200.0, and the sum fits
  // exactly.
  await user.type(popup.getAllByPlaceholderText('报销金额')[2]!, '200.01')
  // The tap leaves the field, which checks the amount, too. The user gets only one warning.
  await user.click(popup.getByText('确定'))
  expect(await readAlert()).toBe('报销金额不能大于可报预算500元，请修改报销金额！')
  expect(questions).toEqual([])
  await user.type(popup.getAllByPlaceholderText('报销金额')[2]!, '{Backspace}')
  // The search ignores the space and hides 一店 from the list, but the amounts entered there still
  // count: two stay chosen, and both are in the answer.
  await user.type(popup.getByPlaceholderText('搜索客户名称'), '二 店{Enter}')
  await vi.waitFor(() => expect(popup.queryByText('一店')).toBeNull())
  await popup.findByText('已选择 2个')
  await user.click(popup.getByText('确定'))
  expect(await answer).toMatchObject([
    { id: 1, money: '300' },
    { id: 3, money: '200.0' },
  ])
})
