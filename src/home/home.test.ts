/*
 * Shows the home screen in a test app with a scripted server and checks what different users see,
 * which views their clicks open and which requests go out. Most tests go through startAs, which
 * signs an account in, and showHome, which brings up the home and waits until it is drawn. They
 * then click, send an event or replace an answer, and look at viewStack, the toasts or the
 * recorded requests. Switches in isShown are set before the home is drawn. Towards the end, some
 * tests leave the home out and call the shared feeds or the banner functions directly.
 */
import { expect, test, vi } from 'vitest'
import { artRights, pendingAuditCount, profile, refreshPendingAudits } from '@/core/server/feeds'
import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { sendEvent, addPermanentView, showPermanentView, viewStack } from '@/platform/views'
import { inView, startTestApp } from '../../test/app'
import { registerEmptyScreens } from '../../test/opener'
import { setPosition } from '../../test/position'
import { signInAs } from '../../test/sign-in'
import { openBanner, topBanners } from './banners'

// Tests below open these two views and look only at their entries on viewStack, so the screens
// need no content.
registerEmptyScreens('page/manager/listCheck', 'page/palette/paletteFeatures')

/**
 * The flag stands for a welcome screen that was already passed. Without it the launch would stop
 * there and the home would not sign anybody in. Fields in user replace those of the account, such
 * as another number for a seller.
 */
async function startAs(account: string, user?: Partial<User>) {
  const app = await startTestApp()
  store.set('lauchFlag', 'true')
  await signInAs(account, user)
  return app
}

/**
 * Waiting for this text proves that the home is drawn, but not that its server data has arrived.
 * Tests therefore use find or waitFor for goods, badges and counts.
 */
async function showHome(app: Awaited<ReturnType<typeof startAs>>) {
  addPermanentView('index', 'index')
  showPermanentView('index')
  const home = await inView('index')
  await home.findByText('产品介绍')
  return { ...app, home }
}

// headerEntries leaves the messages out for a visitor. queryByRole is needed here because
// getByRole would throw when the button is absent.
test('a visitor is led to the logins by what needs an account', async () => {
  const { home, user } = await showHome(await startAs('visitor'))
  expect(home.queryByRole('button', { name: '消息' })).toBeNull()
  await user.click(await home.findByRole('button', { name: '我的收藏' }))
  expect(viewStack).toMatchObject([{ id: 'identify', extras: { isVisitors: 'isVisitors' } }])
})

test('a member sees that he has messages, and is recommended what he can buy', async () => {
  const app = await startAs('member')
  // The only article has goodsStatus '2', so the home shows its text about new goods being
  // prepared instead of a list.
  const list = [{ id: 1, goodsName: '停售漆', goodsStatus: '2' }]
  app.world.answer('/app/goods/hot/list', { body: { code: 0, content: { list } } })
  const { home, sent } = await showHome(app)
  expect(await home.findByText('正在为您筹备新品...')).toBeTruthy()
  const messages = home.getByRole('button', { name: '消息' })
  // The badge depends on hasUnreadMessages, which becomes true after an answer of the server, so
  // the button is there before its dot.
  await vi.waitFor(() => expect(messages.querySelector('.van-badge')).toBeTruthy())
  // A member is stored as his own customer, with the id, phone number and name from his profile.
  await vi.waitFor(() =>
    expect(store.record('customerInfo')).toEqual({
      cusId: '600',
      cusPhone: '13800000006',
      cusName: '李业主',
    }),
  )

  // The block goes when the key has a value and returns when it is removed. The replaced answer
  // served one request, so the second request gets ordinary goods, which makes two in all.
  store.set('disShowNoticeInfoForYou', 'disShowNoticeInfoForYou')
  await vi.waitFor(() => expect(home.queryByText('为您推荐')).toBeNull())
  store.remove('disShowNoticeInfoForYou')
  expect(await home.findByText('查看更多')).toBeTruthy()
  expect(sent('/app/goods/hot/list')).toHaveLength(2)
})

test('the goods are loaded again when other prices count, and the former ones go at once', async () => {
  const { home, sent, world } = await showHome(await startAs('seller'))
  const asked = () => [sent('/app/goods/often/list').length, sent('/app/goods/hot/list').length]
  await vi.waitFor(() => expect(asked()).toEqual([1, 1]))
  await home.findByText('查看更多')
  // No price change is marked yet, so this event must load nothing. The pause after it gives a
  // wrong request time to start, which would make the later counts [3, 3] instead of [2, 2].
  sendEvent('index', 'refreshGoodsInfo')
  await new Promise(resolve => setTimeout(resolve))
  store.set('isUpdateDataGoodsInfo', '1')
  // An answer with endless delay is held until answer() is called. This leaves time to see that
  // the former goods vanish before the new ones arrive.
  const answer = world.answer('/app/goods/hot/list', { delay: Infinity })
  sendEvent('index', 'refreshGoodsInfo')
  await vi.waitFor(() => expect(asked()).toEqual([2, 2]))
  expect(home.queryByText('查看更多')).toBeNull()
  answer()
  await home.findByText('查看更多')
})

test('recommended goods open with what the home knows of them', async () => {
  const { home, user, world } = await showHome(await startAs('member'))
  // The details never arrive, so the name on the opened screen can only come from what the home
  // passed on.
  world.answer('/app/goods/get/goodsDetail', { delay: Infinity })
  const name = (await home.findAllByRole('heading', { level: 3 }))[0]!
  await user.click(name)
  await (await inView('goodsDetails')).findByText(name.textContent)
})

test('a project manager takes the number of waiting lists along', async () => {
  const { home, user } = await showHome(await startAs('foreman'))
  // The click takes the count along as it is at that moment, so the test must wait for 2 to arrive
  // first.
  await vi.waitFor(() => expect(pendingAuditCount.value).toBe(2))
  await user.click(home.getByRole('button', { name: '料单审核' }))
  expect(viewStack).toMatchObject([{ id: 'listCheck', extras: { waitCheck: 2 } }])
})

test('an art-paint tile takes the latest rights along, or says why it does not open', async () => {
  const { home, user, world, sent } = await showHome(await startAs('seller', { number: 'ZOD001' }))
  const path = '/app/artLacquer/getFwPayProportionConfigure'
  // The personal centre loads the rights for art paint when the app starts.
  await vi.waitFor(() => expect(sent(path)).toHaveLength(1))
  await artRights.load()
  const tile = await home.findByRole('button', { name: '班表' })
  // This answer without content serves one request. The first click gets it and opens nothing but
  // a toast; the second click asks again, gets the ordinary rights and opens the schedule.
  world.answer(path, { body: { code: 0, content: null } })
  await user.click(tile)
  await vi.waitFor(() => expect(toasts[0]?.text).toContain('账号配置信息异常'))
  expect(viewStack).toEqual([])
  await user.click(tile)
  const extras = { parentTitle: '效果单班表', configArtInfo: { MV: 'MV' } }
  await vi.waitFor(() => expect(viewStack).toMatchObject([{ id: 'artPaintWorkSchedule', extras }]))
})

test('switched on: the ranks that the server names, each with its goods', async () => {
  isShown.ranks = true
  const app = await startAs('seller')
  const { home, user } = await showHome(app)
  await user.click(await home.findByText('专供A级'))
  expect(viewStack).toMatchObject([{ id: 'rankList', extras: { rankCode: 'A' } }])

  // With no ranks left, a refresh must remove their tiles but keep the one for performance. The
  // last getByText is a check in itself, since it throws when the text is absent.
  app.world.answer('/app/employee/store/rankClassification', { body: { code: 0, content: [] } })
  sendEvent('index', 'refreshpage')
  await vi.waitFor(() => expect(home.queryByText('专供商品')).toBeNull())
  home.getByText('业绩查看')
})

test('switched on: the goods of all promotions', async () => {
  isShown.promotions = true
  const app = await startAs('member')
  const goods = (goodsId: number, skuName: string) => ({ goodsId, skuName, markPrice: 9 })
  // The promotion in the middle has no goodsList and must not break the others. Goods 1 and 2 come
  // from different promotions and appear together.
  const content = [{ goodsList: [goods(1, '一号漆')] }, {}, { goodsList: [goods(2, '二号漆')] }]
  app.world.answer('/app/act/list', { body: { code: 0, content } })
  const { home, user } = await showHome(app)
  await home.findByText('一号漆')
  await user.click(home.getByText('二号漆'))
  expect(viewStack).toMatchObject([{ id: 'goodsDetails', extras: { goodId: 2 } }])
})

test('switched on: the slides on colours lead to articles that can be read', async () => {
  isShown.colourBanner = true
  const { home, user } = await showHome(await startAs('visitor'))
  await user.click(await home.findByRole('button', { name: '家有萌宝，“漆”彩童年' }))
  // Finding a sentence of the article shows that its text is there, not just that the view was
  // opened.
  await (await inView('tradeSchoolInfo')).findByText(/孩子的画笔/)
})

test('switched on: an article can be shared from its card', async () => {
  isShown.articleSharing = true
  const { home, user } = await showHome(await startAs('member'))
  await user.click(await home.findByRole('button', { name: '分享' }))
  // The shared link carries the article as JSON in dataInfo, and the pattern checks its beginning
  // with the id 58.
  const link = expect.stringMatching(/qdrTradeSchoolInfo\?dataInfo={"qdrId":"58",/)
  await expect.poll(() => viewStack).toMatchObject([{ id: 'shareSheet', extras: { link } }])
})

test('switched on: a visitor sees where he is, and the goods of his province', async () => {
  isShown.location = true
  setPosition({})
  const { home, user } = await showHome(await startAs('visitor'))
  await user.click(await home.findByRole('button', { name: '定位' }))
  await home.findByText(/^【游客】.*天府大道/)
})

test('switched on: the shortcuts that the user has chosen, in place of his tiles', async () => {
  isShown.shortcuts = true
  const { home, user } = await showHome(await startAs('seller'))
  await home.findByRole('button', { name: '效果单班表' })
  expect(home.queryByText('未提货')).toBeNull()
  // The event replaces the former shortcuts at once. A title without a screen behind it, here 新功能,
  // gives a toast. The home adds 更多 itself, so two chosen titles become three in homeList.
  const chosen = ['浏览记录', '新功能'].map(title => ({ title, img: 'icon.png', type: 'a' }))
  sendEvent('index', 'refreshHomeFunctionIcon', chosen)
  await home.findByRole('button', { name: '浏览记录' })
  expect(home.queryByText('效果单班表')).toBeNull()
  await user.click(home.getByRole('button', { name: '新功能' }))
  expect(toasts[0]?.text).toBe('暂未开通此功能,敬请期待')
  await user.click(home.getByRole('button', { name: '更多' }))
  const homeList = [{ title: '浏览记录' }, { title: '新功能' }, { title: '更多' }]
  expect(viewStack).toMatchObject([{ id: 'qdrFunctionCenter', extras: { homeList } }])
})

test('switched on: a newcomer is shown once where things are', async () => {
  isShown.guide = true
  const { sent } = await showHome(await startAs('member'))
  const button = await (await inView('funGuide')).findByText('我知道了')
  // Three clicks on the same button lead through the guide and close it.
  for (let step = 0; step < 3; step++) button.click()
  expect(viewStack).toEqual([])
  sendEvent('index', 'refreshpage')
  // The third login belongs to the refresh. The short wait after it gives the guide a chance to
  // appear again, which it must not do.
  await vi.waitFor(() => expect(sent('/app/customer/login')).toHaveLength(3))
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(viewStack).toEqual([])
})

test('an answer for a user who has left changes nothing for the next one', async () => {
  const { world } = await startAs('member')
  // The member's profile is still on its way when the seller signs in. Its late answer must give
  // undefined and leave the seller's customer alone, although a member's profile normally fills
  // customerInfo.
  const answer = world.answer('/app/user/homepage', { delay: Infinity })
  const late = profile.load()
  await signInAs('seller')
  const customer = { cusId: 102, cusName: '周强', cusPhone: '', identityType: '2' } as const
  store.set('customerInfo', customer)
  answer()
  expect(await late).toBeUndefined()
  expect(store.record('customerInfo')).toEqual(customer)
  expect(profile.data.value?.name).not.toBe('李业主')
})

test('home and personal centre share a question', async () => {
  const { sent } = await startAs('seller')
  store.set('configArtInfo', { MV: 'MV' })
  // Both calls start before an answer is there, so they share one request and get the very same
  // object. Loading also clears the stored rights at once, so that nobody uses old ones meanwhile.
  const [one, other] = [artRights.load(), artRights.load()]
  expect(store.record('configArtInfo')).toBeUndefined()
  expect(await one).toBe(await other)
  expect(sent('/app/artLacquer/getFwPayProportionConfigure')).toHaveLength(1)
  expect(store.record('configArtInfo')).toEqual(await one)
})

test('what changes while a question is on its way is asked for once more', async () => {
  const { world, sent } = await startAs('foreman')
  const path = '/app/material/audit/manager/list'
  // The held answer says 7, but the second refresh comes while it is under way, so 7 may be out of
  // date. One more request follows, and its ordinary answer of 2 must remain.
  const answer = world.answer(path, { delay: Infinity, body: { code: 0, content: { total: 7 } } })
  refreshPendingAudits()
  await vi.waitFor(() => expect(sent(path)).toHaveLength(1))
  refreshPendingAudits()
  answer()
  await vi.waitFor(() => expect([sent(path).length, pendingAuditCount.value]).toEqual([2, 2]))
})

const banner = { id: 12, type: 'app', name: '好漆', url: '' }
const link = 'https://example.com/1'
// Each row changes some fields of the banner above. A name such as isZG=1&goodsId=9 opens goods,
// with isZG deciding on isRetailMembers, but a further parameter makes it open nothing. A name
// such as 7|新漆|2026 gives the article's id and title; a plain one leaves the banner's own id 12.
test.each([
  [{ url: link }, 'qdrWeb', { apiUrl: link, title: '好漆' }],
  [{ url: link, name: '账号申请书', type: '0' }, 'qdrDesginOpinionInfo', {}],
  [{ url: link, name: '账号申请书' }, 'qdrWeb', { apiUrl: link }],
  [{ name: 'isZG=0&goodsId=70121' }, 'goodsDetails', { goodId: '70121', isRetailMembers: '' }],
  [{ name: 'isZG=1&goodsId=9' }, 'goodsDetails', { goodId: '9', isRetailMembers: 'isRetailMembers' }],
  [{ name: 'isZG=1&goodsId=9&a=1' }, undefined, {}],
  [{}, 'tradeSchoolInfo', { tradeId: '12', title: '好漆' }],
  [{ name: '7|新漆|2026' }, 'tradeSchoolInfo', { tradeId: '7', title: '新漆' }],
  [{ type: 'isNewYear' }, 'qdrCustomNoticeView', { tempInfo: { noticeType: 'isNewYear' } }],
  [{ type: 'isNewYear', name: '邂逅爱情' }, 'paletteFeatures', {}],
])('the banner %j opens %s', (fields, id, extras) => {
  openBanner({ ...banner, ...fields })
  expect(viewStack).toMatchObject(id ? [{ id, extras }] : [])
})

test('Zhengzhou has no application of decoration companies, Westvale its own pictures', () => {
  // The user is written straight into the store without a sign-in, so topBanners must read it anew
  // at each call.
  const names = (user: object) => {
    store.set('userInfo', { userId: 7, ...user })
    return topBanners().map(({ name }) => name)
  }
  expect(names({ cityId: 1 })).toContain('装饰公司账号申请书')
  expect(names({ cityId: 2 })).not.toContain('装饰公司账号申请书')
  // The number alone does not decide: the same ZZWV001 gets the Westvale picture with cityId 2 but
  // not with cityId 3.
  expect(names({ cityId: 2, number: 'ZZWV001' })).toContain('Westvale艺术漆')
  expect(names({ cityId: 3, number: 'ZZWV001' })).not.toContain('Westvale艺术漆')
})
