/*
 * Checks what the forms for claims and filings do when the server's records change beneath them,
 * when an answer is lost and when the user turns back. The tests play the other phone or user by
 * changing records in `world` directly, then act in the open form and compare its fields, its
 * messages and the saved record. `turnBack` tells whether the user was asked before the view
 * closed.
 */
import { expect, test, vi } from 'vitest'
import { allClaims, allFilings, findExpenseRecord } from '../../../backend/expenses/records'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../../test/app'
import { openExpenseForm } from '../../../test/expense-form'
import { loseAnswersOf } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import type { World } from '../../../backend/world'
import { findView } from '@/platform/views'

function spendOnOtherFiling(world: World) {
  // Budgets belong to a year, so the other filing gets the first day of the draft. Otherwise its
  // money might count for another budget.
  const { startTime } = findExpenseRecord(world, 'filing', 8110)
  const other = allFilings(world).find(({ status }) => status === 'AUDIT_PASSED')!
  const [line] = Object.assign(other, { startTime }).subjects
  // Returns the line that `world` itself holds, not a copy, so the caller can lower the amount
  // later.
  return Object.assign(line!, { money: 19_500 })
}
function spendOnOtherClaim(world: World) {
  const [line] = allClaims(world).find(({ status }) => status === 'AUDIT_PASSED')!.subjects
  return Object.assign(line!, { money: 2000 })
}

test.each([
  [
    'createReimbursement',
    8209,
    spendOnOtherClaim,
    '可报预算',
    '高新旗舰店',
    /^报销金额不能大于可报预算200元/,
  ],
  [
    'createActivity',
    8110,
    spendOnOtherFiling,
    '可用预算',
    '申请金额',
    /^“门店活动”申请金额1000元，大于预算金额/,
  ],
] as const)(
  '%s tells what is left once others have spent the money, or given it back',
  async (view, auditId, spend, budget, entered, alert) => {
    const { world, field, tap } = await openExpenseForm(view, 'seller', { auditId })
    // The budget arrives after the form. Read too early, `left` would be blank or zero, and the
    // comparison below would prove nothing.
    await vi.waitFor(() => expect(field(budget).value).toMatch(/[1-9]/))
    const [left, money] = [field(budget).value, field(entered).value]
    const spending = spend(world)
    await tap('提交')
    expect(await readAlert()).toMatch(alert)
    // The refusal also renews the budget on the screen, while the typed amount stays for the user
    // to correct.
    expect(field(budget).value).not.toBe(left)
    expect(field(entered).value).toBe(money)

    // Gives the money back. The same amount now passes without being typed again, so the form must
    // not rely on the budget it loaded before.
    spending.money = 1
    await tap('提交')
    await screen.findByText('提交成功！')
  },
)

/** Opens the draft of a claim, and waits until the form shows how much money is left. */
async function openClaimDraft() {
  const draft = await openExpenseForm('createReimbursement', 'seller', { auditId: 8209 })
  await vi.waitFor(() => expect(draft.field('可报预算').value).toMatch(/[1-9]/))
  return draft
}

test('a draft that was changed on another phone holds both changes; nobody submits amounts that he has not seen', async () => {
  const { world, form, field, tap, enter, user } = await openClaimDraft()
  const claim = findExpenseRecord(world, 'claim', 8209)
  // Reads the claim anew at each call, so it also shows changes made after this line.
  const amounts = () => claim.subjects.map(({ storeId, money }) => [storeId, money])

  await enter('高新旗舰店', '150')
  // Each save gives all pictures new addresses.
  const pictures = [1, 2, 3].map(number => claim.pictures[0]!.replace(/[^/]*$/, `${number}.svg`))
  Object.assign(claim, { name: '两场补贴', pictures })
  // The user changed store 301 and the other phone store 510. The total goes from 150 + 200 = 350
  // to 150 + 260 = 410.
  claim.subjects[1]!.money = 260
  await tap('提交')
  expect(await readAlert()).toBe('草稿已在其他设备上修改，合计金额由¥350.00变为¥410.00，请核对后再提交！')
  await form.findByDisplayValue('两场补贴')
  // The submit stopped at the warning, so the user can check the new total first.
  expect(claim.status).toBe('DRAFT')

  claim.content = '两场促销'
  claim.subjects.push({ ...claim.subjects[0]!, storeId: 297, money: 30 })
  await user.type(field('报销名称'), '费')
  // The total grows from 410 to 440, yet this save isn't stopped: the other phone only added a
  // line, and no typed amount is lost.
  await tap('保存')
  await screen.findByText('保存成功！')
  expect(findExpenseRecord(world, 'claim', 8209)).toMatchObject({ name: '两场补贴费', content: '两场促销' })
  expect(amounts()).toEqual([
    [301, 150],
    [510, 260],
    [297, 30],
  ])
  // New addresses alone must not make the merge count the same pictures twice.
  expect(claim.pictures).toHaveLength(3)
})

test('who has typed an amount for an account that another phone has taken out reads so before the draft is saved', async () => {
  const { world, field, tap, enter } = await openClaimDraft()
  await enter('高新旗舰店', '777')
  const claim = findExpenseRecord(world, 'claim', 8209)
  // Leaves a single line for store 301 on another account, so the typed 777 has no line to go to.
  // The total falls from 777 + 200 = 977 to 55.
  claim.subjects = [{ secSubId: 80121, storeId: 301, money: 55 }]
  await tap('保存')
  expect(await readAlert()).toBe('草稿已在其他设备上修改，合计金额由¥977.00变为¥55.00，请核对后再保存！')
  expect(field('高新旗舰店').value).toBe('55')
  // The user has now seen the new amounts, so the same tap saves them.
  await tap('保存')
  await screen.findByText('保存成功！')
})

test('a draft that was saved without an answer can be saved again', async () => {
  const { world, tap, enter } = await openClaimDraft()
  await enter('高新旗舰店', '150')
  // The server carries out the save and only its answer is lost. `findAnswers` lets later answers
  // through again.
  const findAnswers = loseAnswersOf('updateReimbursementApplyInfo')
  await tap('保存')
  expect(await readAlert()).toContain('操作可能已经成功')
  findAnswers()
  await enter('高新旗舰店', '160')
  // Once the draft is loaded again, `stopAskingAboutDuplicates` is called for it, so this save
  // needs no question.
  await tap('保存')
  await screen.findByText('保存成功！')
  expect(findExpenseRecord(world, 'claim', 8209).subjects[0]).toMatchObject({ storeId: 301, money: 160 })
})

test('what a form fills in by itself is no entry, however late it comes', async () => {
  const { world, open, user } = await startTestApp()
  await signInAs('seller')
  const path = '/activity/filing/getActFilingInfo'
  const only = (content: object) => ({ body: { code: 0, content } })
  const company = { structureCode: 'ASC001', structureName: 'Ashcombe分公司' }
  // The infinite delay holds the branches back until `arrive()` is called, after the user has
  // already tapped 本人.
  const arrive = world.answer(path, { ...only({ employeeStructureList: [company] }), delay: Infinity })
  // Each list has a single item, which the form chooses by itself.
  world.answer(path, only({ simpleRegionInfos: [{ id: 801, regionName: '城南区域' }] }))
  world.answer(path, only({ bcActivityFilingInfoDOList: [{ id: 8104, activityName: '新品品鉴会' }] }))
  const form = await open({ view: 'page/Audit/createReimbursement' })
  await user.click(await form.findByText('本人'))
  arrive()
  await form.findByDisplayValue('门店活动')
  // Nothing but automatic choices has changed the form, so it closes without a question.
  expect(await turnBack()).toBe(false)
  expect(findView('createReimbursement')).toBeUndefined()
})

test('a draft closes without a word once what was typed in it is deleted', async () => {
  const { field, user } = await openClaimDraft()
  await user.type(field('备注'), '两场')
  pressBack()
  await user.click(await screen.findByText('取消'))
  // Two backspaces remove the two typed characters. The form compares what it holds with what it
  // loaded, not whether a key was pressed.
  await user.type(field('备注'), '{Backspace}{Backspace}')
  expect(await turnBack()).toBe(false)
})

test('amounts that are typed for several stores wait for a yes, as the claim beneath them does', async () => {
  const { form, user } = await openExpenseForm('createReimbursement', 'seller', { auditId: 8209 })
  await user.click(await form.findByText('新增'))
  const stores = await inView('selectedAuditItem')
  await user.type((await stores.findAllByPlaceholderText('报销金额'))[1]!, '20')
  expect(await turnBack()).toBe(true)
  expect(findView('selectedAuditItem')).toBeUndefined()
  // The typed 20 was dropped with the list and never reached the claim, so the form beneath closes
  // without a question.
  expect(await turnBack()).toBe(false)
})
