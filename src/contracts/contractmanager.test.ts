/*
 * Checks the list of contracts and the details of a contract against a simulated server, as
 * seller, approver and member. Tests that start at the list use `openList`, which signs in, waits
 * for the first cards and can open details by name; the others open a view directly. The requests
 * recorded by `sent` show what the server was asked. Some tests change the server's data in place,
 * to play a contract that was handled elsewhere meanwhile.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { questions, toasts } from '@/platform/dialogs'
import { findView, goBack, openView } from '@/platform/views'
import { findContract } from '../../backend/contracts/contracts'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'

const listPath = '/app/engineering/contract/list'
const auditPath = '/app/engineering/contract/check/contract'

async function openList(account: string) {
  const app = await startTestApp()
  await signInAs(account)
  const list = await app.open({ view: 'page/contractmanager/contractmanager' })
  // getByText throws for a card without a text that begins with GC, so this helper suits only
  // lists where each card shows such a number.
  const names = () => list.queryAllByRole('article').map(card => within(card).getByText(/^GC/).textContent)
  // Without this wait a test could compare names before the first answer has filled the list.
  await vi.waitFor(() => expect(names().length).toBeGreaterThan(0))
  const openContract = async (name: string) => {
    await app.user.click(await list.findByText(name))
    return inView('contractDetail')
  }
  return { ...app, list, names, openContract }
}

test('a search finds contracts of all states; the tab then shows its own again', async () => {
  const { list, names, user, sent } = await openList('seller')
  await user.click(list.getByRole('tab', { name: '已失效' }))
  await vi.waitFor(() => expect(names()).toContain('GC2026011'))
  await user.click(list.getByRole('button', { name: '搜索' }))
  // The spaces are dropped before sending: the third request below carries 天府花园.
  await user.type(list.getByRole('searchbox'), ' 天府 花园{Enter}')
  await vi.waitFor(() => expect(names()).toEqual(['GC2026017', 'GC2026002']))
  expect(list.getByRole('tab', { selected: true }).textContent).toBe('已失效')
  // This tab is selected already. Clicking it again ends the search and asks for INVALID without a
  // keyword.
  await user.click(list.getByRole('tab', { name: '已失效' }))
  await vi.waitFor(() => expect(names()).toContain('GC2026011'))
  expect(sent(listPath).map(({ status, keyword }) => [status, keyword])).toEqual([
    ['ALL', undefined],
    ['INVALID', undefined],
    ['ALL', '天府花园'],
    ['INVALID', undefined],
  ])
})

test('a contract without a number or a start tells its type and its end; a refused list says what is missing', async () => {
  const { world, open } = await startTestApp()
  await signInAs('seller')
  // Months count from 0, so 11 is December. With no number and no start, the type and the end each
  // get a whole line.
  const list = [{ id: 1, contractType: '工程合同', contractEndTime: new Date(2026, 11, 31).getTime() }]
  world.answer(listPath, { body: { code: 0, content: { list, pages: 1 } } })
  const contracts = await open({ view: 'page/contractmanager/contractmanager' })
  await contracts.findByText('工程合同')
  contracts.getByText('2026-12-31')
  world.answer(listPath, { body: { code: -1 } })
  contracts.getByRole('tab', { name: '新增' }).click()
  await screen.findByText('获取合同数据失败，请重试!')
})

test('the approver rejects a contract for a reason, passes another, and ships nothing', async () => {
  const { list, names, openContract, user, sent } = await openList('manager')
  // The approver's first tab is 待审核, so the contracts that wait for a decision come up without a
  // click.
  expect(names()).toEqual(['GC2026017', 'GC2026016', 'GC2026015'])

  const rejected = await openContract('天府花园二期')
  await user.click(await rejected.findByRole('button', { name: '驳回' }))
  expect(toasts.at(-1)?.text).toBe('请输入驳回原因！')
  expect(sent(auditPath)).toEqual([])
  await user.type(rejected.getByLabelText('审批备注'), '单价太低')
  // Leaving would lose the typed remark, so going back asks first. The answer 'no' keeps the
  // details open.
  pressBack()
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('数据将会丢失'))
  questions[0]!.answer('no')
  // Two quick clicks must make one request: the audits compared below hold a single REJECTED
  // entry.
  await user.dblClick(rejected.getByRole('button', { name: '驳回' }))
  await vi.waitFor(() => expect(names()).toEqual(['GC2026016', 'GC2026015']))
  expect(findView('contractDetail')).toBeUndefined()

  const passed = await openContract('晨光设计中心')
  await user.click(await passed.findByRole('button', { name: '通过' }))
  await vi.waitFor(() => expect(names()).toEqual(['GC2026015']))
  expect(sent(auditPath).map(({ status, remarks }) => [status, remarks])).toEqual([
    ['REJECTED', '单价太低'],
    ['EFFECTIVE', ''],
  ])

  await user.click(list.getByRole('tab', { name: '已通过' }))
  const inForce = await openContract('晨光设计中心')
  // Waiting for this text first makes sure that the details have loaded. Otherwise the missing
  // buttons would prove nothing.
  await inForce.findByText('审核通过')
  expect(inForce.queryByRole('button', { name: /通过|出货申请/ })).toBeNull()
})

test('the list follows when the details tell that a contract was passed meanwhile', async () => {
  const { list, openContract, world, user } = await openList('seller')
  await user.click(list.getByRole('tab', { name: '待审核' }))
  await list.findByText('晨光设计中心')
  // Changes the server's data behind the loaded list. This `findContract` comes from the backend
  // and isn't the one that posts a request.
  findContract(world, 'GC2026016').status = '生效'
  await (await openContract('晨光设计中心')).findByText('有效')
  goBack()
  await vi.waitFor(() => expect(list.queryByText('晨光设计中心')).toBeNull())
})

test('an audit without an answer may have happened: the contract is shown as it is now', async () => {
  const { openContract, user, world } = await openList('manager')
  const contract = await openContract('东大街商铺')
  const pass = await contract.findByRole('button', { name: '通过' })
  // The contract is in force on the server before the click, and the 504 hides that. So the
  // details must show the server's state instead of assuming a failure.
  findContract(world, 'GC2026015').status = '生效'
  world.answer(auditPath, { status: 504 })
  await user.click(pass)
  expect(await readAlert()).toContain('没有收到服务器的确认')
  await vi.waitFor(() => expect(contract.queryByRole('button', { name: '通过' })).toBeNull())
})

test.each([
  ['seller', 'GC2026009', '138****4005'],
  ['seller', 'GC2026002', '13800000006'],
  ['member', 'GC2026002', '13800000006'],
])('%s sees in the contract %s the phone %s', async (account, contractId, phone) => {
  const app = await startTestApp()
  await signInAs(account)
  openView({ view: 'page/contractmanager/contractDetail', extrasobj: { contractId } })
  const contract = await inView('contractDetail')
  const member = (await contract.findByText('会员')).nextElementSibling as HTMLElement
  await app.user.click(within(member).getByRole('button', { name: phone }))
  expect(contract.queryByText('审批备注')).toBeNull()
  expect(await screen.findAllByText(phone)).toBeTruthy()
})

// XST numbers begin with XS too, so a check for the short prefix alone would send both to the same
// view.
test.each([
  ['XS20260001', 'myOrderDetail'],
  ['XST2026001', 'myOrderRTdetail'],
])('the number %s in a contract leads to %s', async (orderNumber, view) => {
  const { user, world, open } = await startTestApp()
  await signInAs('seller')
  const content = { contractShipmentResponseList: [{ orderNumber, orderStatus: '已完成' }] }
  world.answer('/app/engineering/contract/detail', { body: { code: 0, content } })
  const contract = await open({ view: 'page/contractmanager/contractDetail', extrasobj: { contractId: 1 } })
  vi.spyOn(console, 'error').mockReturnValue()
  await user.click(await contract.findByText('已完成'))
  expect(findView(view)?.extras).toEqual({ orderNo: orderNumber })
})
