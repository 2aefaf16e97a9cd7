import { expect, test, vi } from 'vitest'
import { claimsIn, filingsIn, recordOf } from '../../../backend/expenses/records'
import { pressBack, readAlert, screen } from '../../../test/app'
import { openExpenseForm } from '../../../test/expense-form'
import type { World } from '../../../backend/world'
import { findView } from '@/platform/views'

function fileMore(world: World) {
  const { startTime } = recordOf(world, 'filing', 8110)
  const other = filingsIn(world).find(({ status }) => status === 'AUDIT_PASSED')!
  const [line] = Object.assign(other, { startTime }).subjects
  return Object.assign(line!, { money: 19_500 })
}
function claimMore(world: World) {
  const [line] = claimsIn(world).find(({ status }) => status === 'AUDIT_PASSED')!.subjects
  return Object.assign(line!, { money: 2000 })
}

test.each([
  ['createReimbursement', 8209, claimMore, '可报预算', '高新旗舰店', /^报销金额不能大于可报预算200元/],
  ['createActivity', 8110, fileMore, '可用预算', '申请金额', /^“门店活动”申请金额1000元，大于预算金额/],
] as const)(
  '%s tells what is left once others have spent the money, or given it back',
  async (view, auditId, spend, budget, entered, alert) => {
    const { world, field, tap } = await openExpenseForm(view, 'seller', { auditId })
    await vi.waitFor(() => expect(field(budget).value).toMatch(/[1-9]/))
    const [left, money] = [field(budget).value, field(entered).value]
    const spending = spend(world)
    await tap('提交')
    expect(await readAlert()).toMatch(alert)
    expect(field(budget).value).not.toBe(left)
    expect(field(entered).value).toBe(money)

    spending.money = 1
    await tap('提交')
    await screen.findByText('提交成功！')
  },
)

test('a draft opens and closes without a word; what was typed in it is not lost by a step back', async () => {
  const { field, user } = await openExpenseForm('createReimbursement', 'seller', { auditId: 8209 })
  const isOpen = () => findView('createReimbursement') !== undefined
  await vi.waitFor(() => expect(field('可报预算').value).toMatch(/[1-9]/))
  await user.type(field('报销内容'), '两场')
  pressBack()
  await user.click(await screen.findByText('取消'))
  expect(isOpen()).toBe(true)
  await user.type(field('报销内容'), '{Backspace}{Backspace}')
  pressBack()
  await vi.waitFor(() => expect(isOpen()).toBe(false))
})
