/*
 * Plays the exchange of accumulated purchases through the running app: each test signs in, opens
 * the list of activities, clicks as a user would, and checks the texts on the screen and the
 * requests that were sent. The three tests that exchange something also check that a further
 * attempt sends no second exchange request. The last test covers the search and the fields that a
 * project manager's requests carry.
 */
import { expect, test, vi } from 'vitest'
import { inView, pressBack, readAlert, screen, waitUntilSettled, startTestApp } from '../../../test/app'
import { breakLineAfter } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { goBack } from '@/platform/views'

const path = '/app/act/addActExchange1'

/**
 * Signs in before opening the list, because the requests take the user and the store from the
 * login. `add` raises the quantity of the named row by one.
 */
async function openActivities(as: string) {
  const app = await startTestApp()
  await signInAs(as)
  const list = await app.open({ view: 'page/personal/goodsExchange' })
  const add = async (view: Awaited<ReturnType<typeof inView>>, name: string) => {
    const row = (await view.findByText(name)).closest('.van-cell')!
    await app.user.click(row.querySelector('.van-stepper__plus')!)
  }
  return { ...app, list, add }
}

test('a member takes as many gifts as he has earned, and every open screen knows', async () => {
  const { user, list, add, sent } = await openActivities('member')
  await user.click(await list.findByText('内墙漆累计满10桶送工具'))
  const log = await inView('goodsExchangeDetail')
  await log.findByText('+12')
  await user.click(log.getByText('兑换'))

  const gift = await inView('goodsExchangeGift')
  await gift.findByText('Telmar 滚筒刷9寸')
  await user.click(gift.getByText('兑换'))
  // Cancelling must send nothing. The count of one request near the end of this test would be two
  // otherwise.
  await user.click(await screen.findByText('取消', { selector: '.van-dialog *' }))
  // The limit covers all gifts together: 2 + 1 pieces are accepted, and the fourth click brings
  // the alert and leaves the total at 3.
  for (const name of ['Telmar 滚筒刷9寸', 'Telmar 滚筒刷9寸', 'Telmar 羊毛刷4寸', 'Telmar 滚筒刷9寸'])
    await add(gift, name)
  expect(await readAlert()).toBe('当前数量已超过该活动最大可选数量！！！')
  gift.getByText('已选数量：3')

  await user.click(gift.getByText('兑换'))
  await screen.findByText('兑换成功！')
  // `details` is a JSON text inside the form fields, so it is taken out here and parsed for its
  // own comparison.
  const [{ details, ...fields }] = sent(path) as [Record<string, string>]
  expect(fields).toEqual({
    userId: '600',
    identityType: '6',
    cusId: '600',
    type: 'HY',
    actId: '81',
    storeId: '301',
    userName: '李业主',
  })
  const line = { createName: '李业主', cusId: 600, type: 'HY', actId: 81, storeId: 301 }
  expect(JSON.parse(details!)).toEqual([
    { ...line, quantity: '2', gid: 2014, sku: '8002014', skuName: 'Telmar 滚筒刷9寸' },
    { ...line, quantity: '1', gid: 2015, sku: '8002015', skuName: 'Telmar 羊毛刷4寸' },
  ])
  // Waits, because the new total appears only some time after the exchange.
  const showsFourExchanged = (view: typeof gift) =>
    vi.waitFor(() => expect(view.getAllByText(/已兑换/)[0]!.textContent).toContain('已兑换 4'))
  await showsFourExchanged(gift)

  await user.click(gift.getByText('兑换'))
  await screen.findByText('可兑换信息为0，不满足兑换条件哦！')
  expect(sent(path)).toHaveLength(1)
  // The first `goBack` uncovers the log and the second the list, so the order of this array must
  // match the stack of screens.
  for (const covered of [log, list]) {
    goBack()
    await showsFourExchanged(covered)
  }
})

test('gifts that were just taken are seen before more are', async () => {
  const { user, list, add, sent } = await openActivities('member')
  const card = (await list.findByText('内墙漆累计满10桶送工具')).closest('.van-cell-group')!
  // This button leads from the list straight to the gifts, without the log in between.
  await user.click(card.querySelector('.van-button--primary')!)
  const gift = await inView('goodsExchangeGift')
  await add(gift, 'Telmar 滚筒刷9寸')
  // The exchange itself succeeds, but what follows it gets no connection, so the screen can't
  // learn the new quantities.
  const reconnect = breakLineAfter(path)
  await user.click(gift.getByText('兑换'))
  await screen.findByText('兑换成功！')
  // Once all is settled, the success message must still be there: the lost connection must not
  // replace it.
  await waitUntilSettled()
  screen.getByText('兑换成功！')
  reconnect()
  await add(gift, 'Telmar 滚筒刷9寸')
  await user.click(gift.getByText('兑换'))
  // The attempt after reconnecting brings the new quantities and stops there, so the user decides
  // on current numbers.
  await screen.findByText('内容已更新，请核对后再操作！')
  expect(sent(path)).toHaveLength(1)
})

test('a reduction whose exchange got no answer is not taken twice', async () => {
  const { user, list, add, sent, world } = await openActivities('member')
  const card = (await list.findByText('底漆累计满5桶减50元')).closest('.van-cell-group')!
  await user.click(card.querySelector('.van-button--primary')!)
  const gift = await inView('goodsExchangeGift')
  await add(gift, '立减¥50')
  // A status of 500 leaves open whether the exchange took place. The app therefore says so and
  // opens the log for the user to check.
  world.answer(path, { status: 500 })
  await user.click(gift.getByText('兑换'))
  expect(await readAlert()).toMatch('操作可能已经成功')
  await (await inView('goodsExchangeDetail')).findByText('兑换明细(详情)')
  goBack()
  await user.click(gift.getByText('兑换'))
  await screen.findByText('上一次兑换没有收到确认，可能已经成功，请先核对【兑换明细】！')
  // Going back at the warning gives up the second attempt, so the count stays at one.
  pressBack()
  expect(sent(path)).toHaveLength(1)
  expect(JSON.parse(sent(path)[0]!.details!)).toMatchObject([{ quantity: '1', amount: 50 }])
})

test('a project manager searches the activities of the store that serves his company', async () => {
  const { user, list, sent } = await openActivities('foreman')
  await list.findByText('腻子累计满100袋送刮尺')
  // The two spaces matter: this list's request joins them into one, while the exchange log below
  // receives the text as typed.
  await user.type(list.getByPlaceholderText('搜索'), '底漆  累计{Enter}')
  await list.findByText('暂无数据')
  expect(sent('/app/act/actAccumulateStatistics/page/condition').at(-1)).toMatchObject({
    identityType: '2',
    storeId: '301',
    keywords: '底漆 累计',
    page: '1',
  })
  await user.click(list.getByText('兑换记录'))
  await vi.waitFor(() =>
    expect(sent('/app/integral/exchange/exchange/goods/log')).toMatchObject([
      { exchangeType: 'COMMON', lineId: '', storeId: '', keywords: '底漆  累计' },
    ]),
  )
})
