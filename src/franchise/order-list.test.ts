/*
 * Drives the order list as different users do and checks both what the screen shows and which
 * fields the latest request carried. Most tests go through one helper that signs in, opens the
 * list and returns ways to tap, press and read that request. Held-back answers of the filter's
 * server path show how the drawer behaves while choices are loading. The hint, the credit page and
 * the choice of a store are opened directly, as they need another start.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { pressBack, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { store } from '@/platform/store'
import { closeView, findView } from '@/platform/views'

const path = '/app/jms/order/get/main/order/list'
const conditions = '/app/jms/order/get/filter/condition'

let app: Awaited<ReturnType<typeof startTestApp>>
// Each test gets its own app, so requests and prepared answers of one test don't reach the next.
beforeEach(async () => void (app = await startTestApp()))

async function openList(account: string, extrasobj: object = { name: '要货单' }) {
  await signInAs(account)
  // The hint about further states is shown for the first three openings. With the count at three
  // it doesn't lie over the list.
  store.set('inMyJMSOrderListCount', '3')
  const view = await app.open({ view: 'page/myJMSOrder/myJMSOrderList', extrasobj })
  return {
    ...view,
    // The texts are tapped one after another, and each is awaited first, because a tap can be what
    // makes the next text appear.
    tap: async (...texts: string[]) => {
      for (const text of texts) await app.user.click(await view.findByText(text))
    },
    press: async (...names: string[]) => {
      for (const name of names) await app.user.click(await view.findByRole('button', { name }))
    },
    // Reads the latest request at the moment of the call, so a check after a tap has to be
    // repeated until the new request has gone out.
    asked: () => app.sent(path).at(-1)!,
  }
}

test('orders are narrowed by company, manager and store; another company takes both along', async () => {
  const { press, asked, findByText, findByRole, queryByText, queryByRole } = await openList('operations')
  await press('搜索', '筛选')
  await findByText('请先选择分公司')
  await press('Eastmere城区分公司', '谭立', '龙泉加盟店', '确定')
  await findByText('门店：龙泉加盟店')
  await vi.waitFor(() => expect(asked()).toMatchObject({ empIds: '1701', storeIds: '20011' }))
  // With a search or filter the list isn't limited to the last year, so no start of a period may
  // be sent.
  expect(asked()).not.toHaveProperty('startTime')

  // The drawer shows the earlier choices as soon as they are loaded. The back key closes the drawer and changes
  // nothing.
  const answerNow = app.world.answer(conditions, { delay: Infinity })
  await press('筛选')
  await findByText('零售经理信息')
  // The old choices are still unconfirmed while the answer is held back. The hint to choose a
  // company first would be wrong then.
  expect(queryByText('请先选择分公司')).toBeNull()
  answerNow()
  await findByRole('button', { name: '龙泉加盟店', pressed: true })
  await press('Norwell分公司', '彭凯')
  void pressBack()
  // The drawer must be gone before the next check, which proves that the company and manager
  // tapped in it were dropped.
  await vi.waitFor(() => expect(queryByRole('button', { name: '确定' })).toBeNull())
  await findByText('零售经理：谭立')

  await press('筛选', 'Norwell分公司')
  // Once the new company's managers are loaded, the old manager is no longer among them. The store
  // depends on the manager, so it falls away too, and both fields are sent empty.
  await findByRole('button', { name: '彭凯' })
  await press('确定')
  await findByText('公司：Norwell分公司')
  expect(queryByText('零售经理：谭立')).toBeNull()
  await vi.waitFor(() => expect(asked()).toMatchObject({ empIds: '', storeIds: '' }))
  // Leaving the search clears the company and brings back the limit to recent orders.
  await press('取消')
  await vi.waitFor(() => expect(asked()).toMatchObject({ structureCode: '', startTime: expect.any(String) }))
})

test('managers of a company that was left meanwhile are not offered', async () => {
  const { press, findByText, findByRole, queryByRole } = await openList('operations')
  await press('搜索', '筛选')
  await findByRole('button', { name: 'Eastmere城区分公司' })
  // Only the next request is held back: the one for the first company's managers. The second
  // company's managers arrive before it.
  const answerNow = app.world.answer(conditions, { delay: Infinity })
  await press('Eastmere城区分公司', 'Norwell分公司')
  await findByRole('button', { name: '彭凯' })
  // The late answer belongs to a company that is no longer chosen, so it must not replace the
  // newer offer.
  answerNow()
  // Tapping the chosen company again takes the choice back, which changes the hint for managers
  // and empties their offer.
  await press('Norwell分公司')
  await findByText('请选择公司信息')
  for (const name of ['谭立', '彭凯']) expect(queryByRole('button', { name })).toBeNull()
})

test('only the last year is listed; a search finds older orders, in every tab', async () => {
  const { tap, asked, findByText, getByPlaceholderText } = await openList('franchise')
  await tap('已取消')
  await findByText('订单号 YHD202600028')
  await app.user.click(await findByText(/之前订单可搜索查询！$/))
  // The spaces are removed before the request, as the check of the search field below shows.
  await app.user.type(getByPlaceholderText('输入单号关键字'), 'YHD 2024 00007{Enter}')
  await findByText('抱歉啦，没有找到数据哦！')
  // The keyword stays when the tab changes. The order is finished, so it wasn't found among the
  // cancelled ones.
  await tap('已完成', '订单号 YHD202400007')
  expect(asked()).toMatchObject({ status: 'FINISHED', info: 'YHD202400007' })
  await vi.waitFor(() =>
    expect(findView('myJMSOrderDetail')?.extras).toMatchObject({
      orderNo: 'YHD202400007',
      titleName: '要货单',
    }),
  )
})

test('whoever looks after lines of art paint does not learn what an order comes to', async () => {
  const { findByText, findAllByText, queryByText } = await openList('operations', {
    name: '要货单',
    companyFlags: 'MV',
  })
  await findByText('主材订单')
  await app.user.click(await findByText('待分配'))
  // The price would stand beside the order type, so its absence means something only after the
  // cards have appeared.
  await findAllByText('订单类型')
  expect(queryByText('成交总价')).toBeNull()
})

test('the first three times a hint tells that requisitions have more states', async () => {
  await signInAs('franchise')
  const isHinted = async (name: string) => {
    await app.open({ view: 'page/myJMSOrder/myJMSOrderList', extrasobj: { name } })
    const guide = findView('artPaintGuide')
    if (guide) closeView(guide)
    // The list is closed again so that the next round is a new opening.
    closeView(findView('myJMSOrderList')!)
    return Boolean(guide)
  }
  const hinted = []
  // The rounds run in order, as they share a count. The shipments in second place show no hint and
  // use up none, so the fourth round is the third for requisitions and still has one.
  for (const name of ['要货单', '出货单', '要货单', '要货单', '要货单']) hinted.push(await isHinted(name))
  expect(hinted).toEqual([true, false, true, true, false])
})

test('credit stands before the requisitions by how far its approval is', async () => {
  await signInAs('operations')
  // The page shows the fixed and temporary limits together: 5000 + 1000 = 6000. The available
  // balance is a different amount.
  const creditInfo = { limitBalance: 5000, tempBalance: 1000, availableBalance: 3500 }
  const view = await app.open({ view: 'page/guide/guideCreditManage', extrasobj: { creditInfo } })
  await view.findByText('¥6,000.00')
  await app.user.click(view.getByText('驳回'))
  await view.findByText('订单号 YHD202600027')
  expect(app.sent(path).at(-1)).toMatchObject({ status: 'fail', storeIds: '' })
  // Orders of any age can wait for credit, so the period is left out.
  expect(app.sent(path).at(-1)).not.toHaveProperty('startTime')
})

test('a store is chosen from those whose accounts the user may see', async () => {
  await signInAs('operations')
  const { popup, answer } = await app.ask({ view: 'qdrFilterMultiSelected' })
  await app.user.click(await popup.findByText('成华店'))
  // One tap settles the answer; no further confirmation follows.
  expect(await answer).toMatchObject({ name: '成华店' })
})
