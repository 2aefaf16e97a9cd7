/*
 * Tests goods lists, the material list, favourites, visits and gifts by sending requests to a
 * whole backend. Each test gets a new backend, so what one test adds to a list is gone in the
 * next. Most steps use answer, which yields the data of a successful request, while ask yields the
 * raw answer with its code for refusals. Some tests also reach into backend.world to read or
 * change goods directly.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { expectAnswer, askBackend, type BackendRequest } from '../../test/ask-backend'
import { createBackend, type Backend } from '..'
import { catalogue, findGoods } from '../company/catalogue'

let backend: Backend
// The void keeps the arrow function from returning the backend, since Vitest treats a function
// returned from this hook as a cleanup.
beforeEach(() => void (backend = createBackend()))

// These users exist in `people.ts`: two members, a decoration company's project manager and a seller.
const member = { userId: 600, identityType: 6 }
const neighbour = { userId: 601, identityType: 6 }
const foreman = { userId: 102, identityType: 2 }
const seller = { userId: 100, identityType: 0 }

const ask = (...question: BackendRequest) => askBackend(backend, ...question)
const answer = (...question: BackendRequest) => expectAnswer(backend, ...question)

type Line = {
  id: number
  goodsId: number
  goodsName: string
  markPrice: number
  materialQty: number
  qty: number
  isDelist: boolean
}
/**
 * The person is the one logged in, while the fields can carry the ids of somebody else whose list
 * is asked for.
 */
const listOf = async (person: typeof member, fields = {}): Promise<Line[]> =>
  (await answer(person, '/app/materialList/list', fields)).materialListRes

describe('goods lists', () => {
  const all = {
    firstCategoryCode: 'oil',
    categoryId: '',
    brandId: '',
    typeId: '',
    specification: '',
    page: 1,
    size: 100,
  }
  const filter = (fields: object) => answer(member, '/app/goods/filter', { ...all, ...fields })

  test('every value that a filter offers leads to goods, and the values together to all goods', async () => {
    // Each row holds the part of the path, the field that filters by the value, and the key under
    // which the value is sent. For specifications the last two differ.
    const offers = [
      ['category', 'categoryId', 'categoryId'],
      ['brand', 'brandId', 'brandId'],
      ['type', 'typeId', 'typeId'],
      ['specification', 'specification', 'specificationName'],
    ] as const
    for (const [trait, field, key] of offers) {
      const values = await answer(member, `/app/goods/${trait}/list`, { categoryCode: 'oil' })
      const totals = []
      for (const value of values) totals.push((await filter({ [field]: value[key] })).total)
      expect(Math.min(...totals)).toBeGreaterThan(0)
      // Equal sums show that the values divide the goods without gaps or overlaps: goods counted
      // under two brands would make the sum too large, goods under none too small.
      expect(totals.reduce((sum, total) => sum + total)).toBe((await filter({})).total)
    }
  })

  test('choices in other filters narrow the values', async () => {
    const asked = { categoryCode: 'LEVELING', categorySecond: '找平基材', goodType: '界面剂' }
    const brands = await answer(member, '/app/goods/brand/list', { ...asked, specification: '5kg' })
    expect(brands).toEqual([{ brandId: 12, brandName: 'Westvale' }])
    const asksForWalls = { typeNumberOneId: 1, typeNumberTwoId: 72, number: 3 }
    const walls = await answer(member, '/app/goods/matchingArtifactType/list', asksForWalls)
    expect(walls.map(({ typeName }: { typeName: string }) => typeName)).toEqual(['红砖墙', '混凝土墙'])
  })

  test('pages follow each other in the order asked for', async () => {
    const prices: number[] = []
    // Seven goods a page force several requests. A page that repeated or skipped goods would show
    // in the count, and a sort done within each page alone would show in the prices.
    for (let page = 1, more = true; more; page++) {
      const { list, hasNextPage } = await filter({ sortType: 3, size: 7, page })
      prices.push(...list.map((goods: Line) => goods.markPrice))
      more = hasNextPage
    }
    expect(prices).toHaveLength((await filter({})).total)
    expect(prices).toEqual(prices.toSorted((one, other) => one - other))
  })

  test('a search finds words whatever the blanks between them', async () => {
    // The keywords differ from the name in case and also contain the size, which is not part of
    // the name found.
    const found = await answer(member, '/app/goods/search', { keywords: 'harlund 水性儿童漆 1L' })
    expect(found.map(({ goodsName }: Line) => goodsName)).toEqual(['Harlund 水性儿童漆'])
  })

  // The same goods are read from the search, the detail page and the material list. The foreman
  // pays 5 % less: 268 × 0.95 = 254.6.
  test('the price is the same wherever the goods stand, and lower for a decoration company', async () => {
    for (const [person, price] of [
      [member, 268],
      [foreman, 254.6],
    ] as const) {
      // Puts the goods on the list first, since otherwise there would be no line whose price could
      // be compared.
      await answer(person, '/app/materialList/add', { params: '1001-1' })
      const [found] = await answer(person, '/app/goods/search', { keywords: '净味五合一' })
      const detail = await answer(person, '/app/goods/get/goodsDetail', { goodsId: 1001 })
      const [line] = await listOf(person)
      expect([found.markPrice, detail.markPrice, line!.markPrice]).toEqual([price, price, price])
    }
  })

  test('pictures are there under their addresses', async () => {
    const { coverImageUri } = await answer(member, '/app/goods/get/goodsDetail', { goodsId: 1001 })
    // The address from the answer goes straight to the backend without any user, as a browser
    // would load a picture.
    const picture = await backend.fetch(new Request(coverImageUri))
    expect(picture.headers.get('Content-Type')).toBe('image/svg+xml')
    expect(await picture.text()).toContain('Harlund')
  })
})

describe('the material list', () => {
  test('shows what its owner does to it, in every list of goods, and to nobody else', async () => {
    // Gives the quantity in the search result and the one in the list, which must agree. An empty
    // list counts as 0.
    const quantities = async (person: typeof member) => {
      const [found] = await answer(person, '/app/goods/search', { keywords: '净味五合一' })
      return [found.materialQty, (await listOf(person))[0]?.qty ?? 0]
    }
    await answer(member, '/app/materialList/add', { params: '1001-2' })
    // Adding again raises the quantity, 2 + 3 = 5, whereas both kinds of edit below set it: to 4
    // and then to 7.
    await answer(member, '/app/materialList/add', { params: '1001-3' })
    expect(await quantities(member)).toEqual([5, 5])
    expect(await quantities(neighbour)).toEqual([0, 0])

    await answer(member, '/app/materialList/edit/batch', { goodsList: '[{"id":"1001","qty":"4"}]' })
    expect(await quantities(member)).toEqual([4, 4])
    const [line] = await listOf(member)
    // This edit names the line by its own id, while the batch edit and the deletion name the
    // goods.
    await answer(member, '/app/materialList/edit/number', { materialListId: line!.id, qty: 7 })
    expect(await quantities(member)).toEqual([7, 7])
    await answer(member, '/app/materialList/goods/delete', { goodsIdArray: 1001 })
    expect(await quantities(member)).toEqual([0, 0])
  })

  test('of a decoration company is open to store staff who serve it', async () => {
    // The seller is logged in but sends the ids of the foreman, so the goods land on the foreman's
    // list and the seller's own stays empty.
    await answer(seller, '/app/materialList/add', { ...foreman, params: '1001-2' })
    expect(await listOf(foreman)).toHaveLength(1)
    expect(await listOf(seller, foreman)).toHaveLength(1)
    expect(await listOf(seller)).toHaveLength(0)
  })

  test('refuses what makes no sense and then stays as it was', async () => {
    // Each row is sent by the member. Rows with a neighbour's or foreman's ids replace the
    // member's own in the fields. The quick order mixes a valid code with an unknown one to show
    // that neither is added.
    const refused: [path: string, fields: object, message: string][] = [
      ['add', { params: '99999-1' }, '商品不存在'],
      ['add', { params: '1001-0' }, '商品数量错误'],
      ['add', { params: '1001-1', colour: 'red' }, '/app/materialList/add: 未知参数 colour'],
      ['add', { params: '1001-1', ...neighbour }, '无权操作他人的下料清单'],
      ['list', neighbour, '无权操作他人的下料清单'],
      ['list', foreman, '无权操作他人的下料清单'],
      ['quickOrder/add', { params: '211111-1,999-1' }, '商品编码999不存在'],
      ['delete', { materialListIds: '5' }, '下料清单中没有该商品'],
    ]
    for (const [path, fields, message] of refused)
      expect(await ask(member, `/app/materialList/${path}`, fields)).toMatchObject({ code: -1, message })
    // Checked once after all refusals, so a single request that left something behind fails the
    // test.
    expect(await listOf(member)).toEqual([])
  })

  test('sets lines apart once their goods are invalid', async () => {
    await answer(member, '/app/materialList/add', { params: '1001-1' })
    await answer(member, '/app/materialList/add', { params: '1002-1' })
    // Changes the stored goods directly, after both lines exist, so the list has to notice the new
    // status when it is read.
    findGoods(backend.world, 1001).status = 0
    // The order is part of the expectation: the valid line comes before the invalid one.
    expect((await listOf(member)).map(({ isDelist }) => isDelist)).toEqual([false, true])
  })

  test('takes goods by their codes, which are never ambiguous', async () => {
    const codes = catalogue(backend.world).map(({ sku }) => sku)
    // A repeated code would make the set smaller than the list.
    expect(new Set(codes).size).toBe(codes.length)
    // Codes differ in length, and the number after the hyphen is the quantity: 21131-5 means five
    // of 21131.
    await answer(member, '/app/materialList/quickOrder/add', { params: '211111-10,21131-5,2221022-1' })
    const lines = (await listOf(member)).map(({ goodsName, qty }) => `${goodsName} ${qty}`)
    expect(lines).toEqual(['Westvale 阻燃电线 10', 'Norbeck 超五类网线 5', 'Norbeck 锁扣（锁母） 1'])
  })
})

test('favourites and visits belong to their user; staff may see what a customer looked at', async () => {
  await answer(member, '/app/user/collect/add', { goodsId: 1001 })
  await answer(member, '/app/user/browseHistory/add', { goodsId: 1003 })
  const seen = async (person: typeof member, path: string, fields = {}) =>
    (await answer(person, path, fields)).map(({ goodsId }: Line) => goodsId)
  expect(await seen(member, '/app/user/collect/list')).toEqual([1001])
  expect(await seen(neighbour, '/app/user/collect/list')).toEqual([])
  // The seller may read the member's visits by sending the member's ids; the neighbour, another
  // member, is refused for the same request.
  expect(await seen(seller, '/app/user/browseHistory/show', member)).toEqual([1003])
  expect((await ask(neighbour, '/app/user/browseHistory/show', member)).code).toBe(-1)
})

test('gifts come with the quantity that earns them', async () => {
  const gifts = async (qty: number) => {
    const goodsArray = JSON.stringify([{ id: 1001, qty, goodsLineType: 'GOODS' }])
    const { promotionsGiftList } = await answer(member, '/app/gift/list', { goodsArray })
    return promotionsGiftList.map(({ maxQty }: { maxQty: number }) => maxQty)
  }
  // Two pieces earn no gift at all, and seven earn one gift of which two may be taken.
  expect([await gifts(2), await gifts(7)]).toEqual([[], [2]])
})
