/*
 * Drives the `createActivity` form as a user would, and checks the messages, the closing of the
 * form and the requests that `sent` lists per path. `start` opens the form and adds the steps that
 * several tests share. Tests that change how the draft loads start the app themselves, because the
 * answer must be set before the form opens. The steps keep the form's own order: region and first
 * day come before a budget, and a budget before its account.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { openExpenseForm } from '../../../test/expense-form'
import { loseAnswersOf } from '../../../test/lost-answer'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { formatMoment } from '@/core/texts/dates'
import { questions } from '@/platform/dialogs'
import { findView } from '@/platform/views'

const paths = {
  create: '/activity/filing/add/activity',
  update: '/activity/filing/updateActivity',
  choices: '/activity/filing/jump/activity',
}
const today = formatMoment()
/**
 * Here `auditId` is the id of the filing to open. In the requests below, `auditId` is the approval
 * flow, such as 501.
 */
const draft = { auditId: 8110 }

async function start(account: string, extrasobj = {}) {
  const form = await openExpenseForm('createActivity', account, extrasobj)
  const { field, tap, user } = form
  return {
    ...form,
    // Must stay below `...form`, or the spread would put back the `enter` that also takes a label.
    enter: (money: string) => form.enter('申请金额', money),
    async chooseStores(...names: string[]) {
      await user.click(field('参与客户'))
      const list = await inView('selectedAuditItem')
      for (const name of names) await user.click(await list.findByText(name))
      await user.click(list.getByText('确定'))
      // The choice reaches the form after the list closes, so the next step has to wait for it.
      await vi.waitFor(() => expect(field('参与客户').value).toContain(names[0]))
    },
    async chooseToday(label: string) {
      await tap(label)
      await user.click(await screen.findByText('确认'))
      // Both date pickers have a 确认 button. Without this wait, the second call could tap the
      // button of the first picker.
      await vi.waitFor(() => expect(screen.queryByText('确认')).toBeNull())
    },
  }
}

test('an activity is filed for two budgets, once all is filled in', async () => {
  const { form, field, tap, choose, chooseStores, chooseToday, enter, user, sent } = await start('seller')
  await form.findByDisplayValue('Ashcombe分公司')
  // The branch is already filled in, so the region is the first gap that `placeChecks` finds.
  await tap('保存')
  await screen.findByText('请选择区域！')
  await choose('区域', '城北区域')
  // With the region set, `missingForBudgets` still lacks the first day, so no list of budgets
  // opens.
  await user.click(field('一级项目'))
  await screen.findByText('请选择活动开始日期！')
  await user.type(field('活动名称'), '周末促销')
  await chooseToday('开始日期')
  await chooseToday('结束日期')
  await chooseStores('温江店', '成华店')

  await choose('一级项目', '市场推广费')
  await choose('二级项目', '门店活动')
  await enter('600.5')
  // In a new filing, `setAccount` leaves `rebateType` undefined. The save is refused until 货返 is
  // tapped.
  await tap('保存')
  expect(await readAlert()).toBe('请选择活动项目中的指定账户！')
  await tap('货返')
  await tap('新增项目')
  await form.findByText('项目2')
  // The budget has only one account, so the form chooses this account.
  await choose('一级项目', '客情维护费')
  await form.findByDisplayValue('客户礼品')
  // The newest line comes first, so index 0 belongs to 项目2.
  await user.click(form.getAllByText('货款')[0]!)
  await enter('99')
  // 600.5 + 99 = 699.50, so the second amount went to the new line and the first one stayed.
  await form.findByText('¥699.50')

  await user.click(form.getByRole('button', { name: '添加图片' }))
  await user.click(await screen.findByText('拍照'))
  await givePhotos('site.jpg')
  await form.findByRole('img', { name: '图片1' })
  // Only a submit requires 活动内容: `filingEntryProblem` returns before that check when the user just
  // saves.
  await tap('提交')
  await screen.findByText('请填写活动内容！')
  await user.type(field('活动内容'), '门店促销')
  await tap('提交')
  await screen.findByText('提交成功！')
  expect(findView('createActivity')).toBeUndefined()
  const [filing, ...more] = sent(paths.create)
  // The refused attempts above sent nothing.
  expect(more).toEqual([])
  expect(filing).toMatchObject({
    regionId: '802',
    businessType: '市场活动',
    activityStartTime: today,
    storeIds: '[299,300]',
    totalMoney: '699.50',
    auditId: '501',
    submitType: 'submit',
  })
  // The lines are sent with the newest first, so 客户礼品 precedes 门店活动 although it was filled in
  // later.
  expect(JSON.parse(filing!.activitySubjectDOList!)).toMatchObject([
    { secSubjectName: '客户礼品', rebateType: '货款', activityMoney: '99' },
    { secSubjectName: '门店活动', rebateType: '货返', activityMoney: '600.5' },
  ])
})

test('lines of one budget can not spend it twice, nor stand on the same account', async () => {
  const { form, choose, tap, enter, field, user, sent } = await start('seller', draft)
  await form.findByDisplayValue('门店活动')
  await enter('9000')
  await tap('新增项目')
  await form.findByText('项目2')
  await choose('一级项目', '市场推广费')
  await choose('二级项目', '户外广告')
  // The tap leaves the field: the user gets a warning, and nothing is sent.
  await user.type(field('申请金额'), '9999')
  await tap('提交')
  expect(await readAlert()).toMatch(/^“户外广告”申请金额不能大于可用预算\d+元/)
  // The refused 9999 was cleared. Had it stayed, the total would be 18999.00.
  await form.findByText('¥9000.00')
  expect(questions).toEqual([])
  expect(sent(paths.update)).toEqual([])
})

test('an account that names no approval flow is filed under that of the other lines', async () => {
  const { form, choose, tap, enter, user, sent, world } = await start('seller', draft)
  await form.findByDisplayValue('门店活动')
  // Set only after the draft has loaded, so that its own line keeps its flow and only the accounts
  // found from now on lack one.
  world.rough = [{ path: '/activity/filing/get/second', field: 'content.auditId', as: 'missing' }]
  await tap('新增项目')
  await form.findByText('项目2')
  await choose('一级项目', '客情维护费')
  await user.click(form.getAllByText('货款')[0]!)
  await enter('50')
  await tap('保存')
  // The new line has no flow of its own, so 501 can only come from the line that the draft already
  // had.
  await vi.waitFor(() => expect(sent(paths.update)).toMatchObject([{ auditId: '501' }]))
})

test('a draft of another region begins anew below it; submitted without an answer, it is there once', async () => {
  const { form, choose, chooseStores, tap, enter, sent } = await start('seller', draft)
  await form.findByDisplayValue(/高新旗舰店\s+锦江店/)
  await choose('区域', '城北区域')
  // Budgets and stores depend on the region, so a new region leaves one empty line and a total of
  // zero.
  expect(form.queryByDisplayValue('门店活动')).toBeNull()
  await form.findByText('¥0.00')
  await chooseStores('成华店')
  // In a draft, `setAccount` takes over the `rebateType` of the account, so neither 货款 nor 货返 is
  // tapped here.
  await choose('一级项目', '客情维护费')
  await enter('50')

  loseAnswersOf(paths.update)
  await tap('提交')
  expect(await readAlert()).toContain('操作可能已经成功')
  // Loading the draft again shows a status that is no longer a draft, which proves that the submit
  // arrived. `useExpenseDraft` then closes the form.
  await screen.findByText('该草稿已提交或删除！')
  expect(findView('createActivity')).toBeUndefined()
  // The array has one element, so this also fails if the filing was sent twice.
  expect(sent(paths.update)).toMatchObject([{ id: '8110', regionId: '802', auditId: '501' }])
})

test('a rejected filing is the pattern for a new one; without an answer the user sees his filings first', async () => {
  const { form, tap, sent } = await start('seller', { auditId: 8106, isRepeatEdit: true })
  await form.findByDisplayValue('户外广告')
  // With `isRepeatEdit`, the form has no draft id: there is nothing to delete, and the filing goes
  // to `paths.create`.
  expect(form.queryByText('删除')).toBeNull()
  loseAnswersOf(paths.create)
  await tap('提交')
  expect(await readAlert()).toContain('操作可能已经成功')
  await inView('activityList')
  await tap('提交')
  // A new filing has no draft to load again, so the app can't tell whether the first try succeeded
  // and asks before it sends another.
  expect(await vi.waitFor(() => questions[0]!.text)).toContain('请先核对')
  questions[0]!.answer('no')
  await vi.waitFor(() => expect(questions).toEqual([]))
  const filed = sent(paths.create)
  expect(filed).toHaveLength(1)
  expect(filed[0]).not.toHaveProperty('id')
})

test('a draft without its region opens all the same', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const activitySubjectDOList = [{ firSubId: 8011, firSubjectName: '市场推广费', secSubId: 80111 }]
  // Without `regionId`, `missingForBudgets` finds a gap and the remaining money isn't loaded. That
  // request would read `entry.region!` and throw.
  const content = { id: 8110, status: '草稿', activityName: '品鉴会', activitySubjectDOList }
  app.world.answer('/activity/filing/detail', { body: { code: 0, content } })
  const form = await app.open({ view: 'page/Audit/createActivity', extrasobj: draft })
  await form.findByDisplayValue('市场推广费')
  await app.user.click(form.getByText('保存'))
  // The content names no branch either. That check comes first, so this message shows that the
  // form filled in the branch by itself.
  await screen.findByText('请选择区域！')
})

test('a filing of a new kind stays one, until the user chooses another before he sends it', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  app.world.rough = [{ path: '/activity/filing/detail', field: 'content.filingType', as: 'unknown code' }]
  const form = await app.open({ view: 'page/Audit/createActivity', extrasobj: draft })
  // `filingEntry` keeps a type that the app doesn't know, instead of falling back to the first
  // type that the user may create.
  await form.findByRole('radio', { name: 'NEW_CODE', checked: true })
  await app.user.click(form.getByText('提交'))
  await screen.findByText('请选择业务类型！')
  // A save skips the check of the type, so the unknown code goes back to the server unchanged.
  await app.user.click(form.getByText('保存'))
  await screen.findByText('保存成功！')
  expect(app.sent(paths.update)).toMatchObject([{ businessType: 'NEW_CODE' }])
})

test('a draft that can not be loaded has no form', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  // Nobody has tried to delete the draft yet, so `find` treats the missing record as a failure and
  // not as a deleted draft.
  app.world.answer('/activity/filing/detail', { body: { code: 0, message: '', content: null } })
  const page = await app.open({ view: 'page/Audit/createActivity', extrasobj: draft })
  await page.findByText('获取草稿信息失败,请重试!')
  expect(page.queryByText('保存')).toBeNull()
  await app.user.click(page.getByRole('button', { name: /重试|重新加载/ }))
  await app.user.click(await page.findByText('删除'))
  expect(await readAlert()).toBe('确定删除草稿吗？')
  await vi.waitFor(() => expect(findView('createActivity')).toBeUndefined())
})

test('a draft closes its form when it was deleted without an answer', async () => {
  const { tap } = await start('seller', draft)
  loseAnswersOf('/activity/filing/obsoleteActivit')
  await tap('删除')
  await vi.waitFor(() => expect(questions).toHaveLength(1))
  questions[0]!.answer('yes')
  // After a try to delete, `reload(true)` takes a missing record as proof that the draft is gone.
  await screen.findByText('该草稿已提交或删除！')
  expect(findView('createActivity')).toBeUndefined()
})
