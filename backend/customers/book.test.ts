/*
 * Tests the customer routes from outside, through requests of two sellers at different stores,
 * against the example customers and orders. Each test starts its own backend with `startBook`,
 * whose helpers ask for the list and read a sent code back. Within a test the order of calls
 * matters, since later requests rely on what earlier ones changed. The expected names and counts
 * follow from the example data, so a change there can break them.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import { people } from '../company/people'
import { sendCode } from '../login/sign-in'
import { dayText, type Session } from '../world'

const seller: Session = { userId: 100, identityType: 0 }
const norwell: Session = { userId: 124, identityType: 4 }

/**
 * With `memberType` the list comes whole despite the size of 5, unless `keywords` is sent too.
 */
const bookAsked = { storeId: 1, cityId: 1, page: 1, size: 5, memberType: 'ALL', goodsGrade: '' }
const anyTime = { startTime: '', endTime: '', startBuyNumber: '', endBuyNumber: '' }

interface Row {
  cusId: number
  name: string
  cusLabel: string | null
  customerType: string
}

function startBook() {
  const backend = startBackend()
  const { answer, world } = backend
  const rows = async (fields: object = {}, person = seller): Promise<Row[]> =>
    (await answer(person, '/app/user/customer/list', { ...bookAsked, ...anyTime, ...fields })).list
  const names = async (fields?: object, person?: Session) =>
    (await rows(fields, person)).map(({ name }) => name)
  // Sends a code and reads it from the outbox page, where the first match of six digits after the
  // label counts. Without a match, the test fails with an error at `[1]`.
  async function codeFor(mobile: string) {
    sendCode(world, mobile)
    const outbox = await backend.fetch(new Request('http://shop/servers/main/outbox'))
    return /验证码是 (\d{6})/.exec(await outbox.text())![1]
  }
  return { ...backend, rows, names, codeFor, yearAgo: dayText(world.now().getTime() - 365 * 24 * 3600_000) }
}

test('the book comes whole, a search in pages; both are narrowed by what was bought', async () => {
  const { rows, names, yearAgo, answer } = startBook()
  expect((await rows()).length).toBeGreaterThan(10)
  expect(await rows({ keywords: '' })).toHaveLength(5)
  expect(await names({ keywords: '别墅' })).toEqual(['李业主'])
  // An end without a start asks who has bought nothing since then: in the example purchases,
  // customer 4006 last bought 420 days ago, but 4004 just 25.
  const dormant = await names({ endTime: yearAgo })
  expect(dormant).toContain('孟浩')
  expect(dormant).not.toContain('李小龙')
  // Customer 4004 has 17 monthly example orders, 4006 has two.
  const often = await names({ startBuyNumber: 16 })
  expect(often).toContain('李小龙')
  expect(often).not.toContain('孟浩')
  expect(await names({ memberType: 'ZHY' })).toContain('苏婉')
  // Without `memberType` the size counts, so the more than ten customers fill two pages of 8.
  const plain = await answer(seller, '/app/user/customer/list', { page: 2, size: 8 })
  expect(plain).toMatchObject({ pages: 2 })
})

test('a head sees the customers of his colleagues, and nobody those of another store', async () => {
  const { names } = startBook()
  // Newest first: these two were added 30 and 340 days ago.
  expect(await names({}, norwell)).toEqual(['戴维', '程朗'])
  expect(await names({ type: 'A' }, norwell)).toEqual(['闻笛', '季然'])
  // Seller 100 is at another store, so the list is empty rather than refused.
  expect(await names({ type: 'A', sellerId: 100 }, norwell)).toEqual([])
})

const form = {
  name: '马克',
  mobile: '13600009999',
  customerType: 'MEMBER',
  profession: '2',
  professionDesc: '设计师',
  sex: 'MALE',
  IDNumber: '',
  onlineRebate: false,
}

test('a new member needs the code sent to him, and is there once, in every search', async () => {
  const { answer, refusal, codeFor, names } = startBook()
  const add = '/app/user/add/customer'
  const mobileCode = await codeFor(form.mobile)
  // The wrong code must not use up the right one, which the next call sends.
  expect(await refusal(seller, add, { ...form, mobileCode: '1' })).toContain('验证码错误')
  await answer(seller, add, { ...form, mobileCode })
  expect(await refusal(seller, add, { ...form, mobileCode })).toBe('该手机号已注册！')
  expect(await names({ keywords: form.mobile })).toEqual(['马克'])
  for (const path of ['/app/user/search/customer', '/app/user/getCustomersListByKeywords'])
    expect(await answer(seller, path, { keywords: '马克' })).toHaveLength(1)
})

test('who has registered without a seller belongs to the first who claims him', async () => {
  const { answer, refusal, codeFor, rows, world } = startBook()
  const phone = '13600008888'
  const own = {
    phone,
    openId: 'new',
    cityId: 1,
    picUrl: '',
    nickName: '',
    sex: '',
    name: '方舟',
    profession: 1,
  }
  const verificationCode = await codeFor(phone)
  const registered = { ...own, guidePhone: '', type: 'SELLER', verificationCode }
  // The registration fields stand where other calls pass a session.
  await answer(registered as never, '/app/customer/registryOfTwo')
  // Empty keywords list those without a seller, which is how his new id is found.
  const waiting: Row[] = await answer(seller, '/app/user/getCustomersListByKeywords', { keywords: '' })
  const { cusId } = waiting.find(({ name }) => name === '方舟')!

  const claimed = { ...form, name: '方舟', mobile: phone, cusId }
  await answer(seller, '/app/user/update/customer', claimed)
  expect(await refusal(norwell, '/app/user/update/customer', claimed)).toContain('其他客户经理')
  expect(await rows({ keywords: '方舟' })).toMatchObject([{ cusId, sellerName: '林晓' }])
  // The claim must also reach his own app account, or the next read of the book would undo it.
  expect(people(world).at(-1)!.user).toMatchObject({ name: '方舟', salesConsultId: 100, storeId: 301 })
})

test('tags and a new type of a customer are those of his kind, and show in the list', async () => {
  const { answer, refusal, rows } = startBook()
  const change = { cusId: 4002, cusType: 'HY', isAppSource: true }
  await answer(seller, '/app/user/customer/update/label', { ...change, label: '别墅,急' })
  // The request names no type: 4002 starts as `RETAIL` and must end as `MEMBER`.
  await answer(seller, '/app/customer/update/type', { userId: 4002, identityType: 6 })
  expect(await rows({ keywords: '王建国' })).toMatchObject([{ cusLabel: '别墅,急', customerType: 'MEMBER' }])
  expect(await answer(seller, '/app/user/homeSalas', { userId: 4002, identityType: 6 })).toMatchObject({
    customerType: '会员',
  })
  expect(await refusal(seller, '/app/user/homeSalas', { userId: 30001, identityType: 6 })).toBe(
    '顾客不存在！',
  )
})

test('figures and goods come from orders, those of customers whom he brought apart', async () => {
  const { answer } = startBook()
  const sales = (fields: object) =>
    answer(seller, '/app/user/customer/sales', { startTime: '', endTime: '', cusType: 'HY', ...fields })
  const own = await sales({ cusId: 4005, designerId: '' })
  expect(own.sales).toBeGreaterThan(0)
  // 4001 recommended 4005, so the figures for 4001 as designer are the purchases of 4005. Nobody
  // was brought by 4005, so the figures asked for next are missing.
  expect(await sales({ cusId: 4001, designerId: 4001 })).toEqual(own)
  expect(await sales({ cusId: 4005, designerId: 4005 })).toMatchObject({ sales: null, shoppingNumber: null })

  const goods = { cusId: 4002, designerId: '', queryType: 'home', pageType: 'QT' }
  const first = await sales(goods)
  const second = await sales({ ...goods, page: 2 })
  expect(first).toMatchObject({ pages: 2 })
  const shown: { gid: number }[] = [...first.appCusGdsSalesList, ...second.appCusGdsSalesList]
  // The 14 goods of one large order alone fill more than a page of ten. No id may come twice over
  // the two pages.
  expect(new Set(shown.map(({ gid }) => gid)).size).toBe(shown.length)
  expect(shown.length).toBeGreaterThan(10)
})
