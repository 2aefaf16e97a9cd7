/*
 * Checks how the colours and numbers of sample boards get into the effects of an order. The first
 * test calls `applyBoardColours` directly on walls written in shorthand. The others open a request
 * in the test app as a seller, tap through the budget as a user would, and then look at the views
 * or at the records of the test backend. Those records are shared objects: a test changes them to
 * set the scene, and reads the result from the same objects.
 */
import { expect, test, vi } from 'vitest'
import { artOrders, findArtOrder } from '../../backend/artpaint/orders'
import { proofings } from '../../backend/proofing/records'
import type { Proofing } from '../../backend/proofing/request'
import { inView, readAlert, scrollUntil, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { joinCarts, storedEffects, storeChosenEffects, type EffectLine } from '@/artpaint/cart'
import { applyBoardColours } from './effect-order'

/**
 * The index keeps the ids of walls with the same effect apart: 'A1 A2' gives `A-0` and `A-1`,
 * which `findBoardFor` must still treat as one effect.
 */
const wall = (effect: string, colorNumber: string, index: number): EffectLine => ({
  id: `${effect}-${index}`,
  companyFlag: 'MV',
  sku: effect,
  colorNumber,
  area: String(index),
})
/**
 * 'A1 B2' becomes effect A in colour 1 with area '0', and effect B in colour 2 with area '1'.
 */
const walls = (text: string) => text.split(' ').map((one, index) => wall(one[0]!, one.slice(1), index))

// A letter is an effect, and the digit after it is the colour.
test.each([
  ['one is proofed in its colour, one in another', 'A1 B1 C1', 'A1 B2', 'A1 B2 C1'],
  ['only one of its colours is proofed', 'A1 A2', 'A1', 'A1 A2'],
  ['several walls share the colour', 'A1 A1 B1', 'A2', 'A2 A2 B1'],
  ['one of its colours is replaced', 'A1 A2', 'A2 A3', 'A3 A2'],
  ['the customer has seen several new colours', 'A1 A2', 'A3 A4', 'A3 A4'],
])('the effects of an order when %s', (_, ordered, proofed, expected) => {
  // The boards get a plate number, which the ordered walls lack, so a plate on a resulting line
  // shows that it has taken over a board.
  const boards = walls(proofed).map(({ sku, colorNumber }, id) => ({
    id,
    sku,
    colorNumber,
    samplePlate: '1',
  }))
  // With 'A1 A2' ordered and 'A2 A3' proofed, colour 1 has no board and colour 3 is new, so the
  // first wall changes from 1 to 3. Colour 2 has its board and stays, which gives 'A3 A2'.
  const lines = applyBoardColours(walls(ordered), boards)
  expect(lines.map(({ sku, colorNumber }) => `${sku}${colorNumber}`).join(' ')).toBe(expected)
  const isShown = ({ sku, colorNumber }: EffectLine) =>
    boards.some(board => board.sku === sku && board.colorNumber === colorNumber)
  // A line has a plate exactly if a board shows its final effect and colour. For 'A1 B2 C1' with
  // the boards 'A1 B2', this means true, true, false.
  expect(lines.map(({ samplePlate }) => Boolean(samplePlate))).toEqual(lines.map(isShown))
})

/**
 * Opens the first request that fits, as the seller. `change` runs before the view opens, so that
 * the view already loads the changed request.
 */
async function openRequest(isWanted: (request: Proofing) => unknown, change?: (request: Proofing) => void) {
  const app = await startTestApp()
  await signInAs('seller')
  const request = proofings(app.world).find(isWanted)!
  change?.(request)
  const { proofingNo } = request.base
  const view = await app.open({ view: 'page/proofing/proofingDetail', extrasobj: { proofingNo } })
  const tap = async (text: string) => app.user.click(await view.findByText(text))
  return { ...app, view, request, tap }
}

test('the order that a request belongs to takes over its boards, and keeps all else', async () => {
  const { world, request, tap, user, sent } = await openRequest(({ base }) => base.fwOrderNo)
  const order = findArtOrder(world, request.base.fwOrderNo)
  const [sand, stone, mural] = order.lines
  // The effect was ordered at a special price, and its wall hasn't been measured yet.
  const ownPrices = { price: 190, actualPrice: 185, addProcedure: 3 }
  // These prices must come back unchanged at the end. The measured area is cleared, so the 36
  // expected there has to be filled in on the way.
  Object.assign(sand!, { ...ownPrices, baseInspectAcreage: undefined })
  order.status = 'PENDING_INSPECTION'

  await tap('更新效果单')
  const budget = await inView('artPaintPreBuyList')
  // The shop is opened and confirmed without ticking anything, so this detour must neither add nor
  // lose an effect.
  await user.click(await budget.findByText('选择效果商品'))
  const shop = await inView('artPaintStore')
  await scrollUntil(() => shop.getByRole('checkbox', { name: '月影丝艺术漆' }))
  await user.click(shop.getByText('确定'))
  await vi.waitFor(() => expect(findView('artPaintStore')).toBeUndefined())
  await budget.findAllByText(/合计金额/)
  // This first attempt is refused because the mural has no sample board. Ticking the box for
  // effects without a board lets the second one through.
  await user.click(budget.getByText('确定'))
  expect(await readAlert()).toMatch('【山水墙绘】,没有样版编号')
  await user.click(budget.getAllByRole('checkbox', { name: '无样板说明' }).at(-1)!)
  // A wall is measured while the budget is open.
  stone!.baseInspectAcreage = 21
  await user.click(budget.getByText('确定'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('修改成功！'))
  const [first, second] = request.boards.map(({ samplePlate }) => samplePlate)
  const { proofingNo } = request.base
  // `toMatchObject` ignores fields that aren't listed, but the array must have exactly these three
  // lines. The 21 shows that saving keeps the area measured in the meantime.
  expect(order.lines).toMatchObject([
    {
      id: sand!.id,
      colorNumber: 'MV-12',
      baseInspectAcreage: 36,
      samplePlate: first,
      proofingNo,
      ...ownPrices,
    },
    { id: stone!.id, colorNumber: 'MV-40', baseInspectAcreage: 21, samplePlate: second, area: '主卧' },
    { id: mural!.id, colorNumber: '青绿山水', baseInspectAcreage: 8, samplePlate: undefined },
  ])
  // The request below the budget loads its order again.
  await vi.waitFor(() => expect(sent('/app/fwProofing/detail')).toHaveLength(2))
})

test('an order whose work has begun keeps its effects', async () => {
  const { world, request, tap, view } = await openRequest(({ base }) => base.fwOrderNo)
  // The status changes after the view has loaded, so the button is still there to tap. The refusal
  // comes from the order that `openBudgetForLinkedOrder` loads afresh.
  findArtOrder(world, request.base.fwOrderNo).status = 'NOT_CONSTRUCTION'
  await tap('更新效果单')
  expect(await readAlert()).toMatch('【待派施工】')
  expect(findView('artPaintPreBuyList')).toBeUndefined()
  await vi.waitFor(() => expect(view.queryByText('更新效果单')).toBeNull())
})

/**
 * Without a linked order, a closed request offers to make a new one instead of updating one.
 */
const isFree = ({ base, creator }: Proofing) =>
  base.status === 'CLOSED' && !base.fwOrderNo && creator.userId === 100

test('an order is made from the boards that the customer has seen', async () => {
  const { world, request, tap, user } = await openRequest(one => isFree(one) && one.boards.length === 2)
  // This effect belongs to another budget. It must not get into the new order, and must still be
  // stored at the end.
  storeChosenEffects({ lines: walls('A1') })
  await tap('生成效果单')
  const budget = await inView('artPaintPreBuyList')
  await budget.findAllByText(/合计金额/)
  await user.click(budget.getByText('下一步'))
  await user.click(await (await inView('chooseCustom')).findByText('王女士'))
  const step = await inView('artPaintSureOrder')
  await step.findByText(new RegExp(request.base.residenceName!))
  await user.type(document.querySelector('[name=deposit]')!, '2000')
  await user.click(step.getByText('财务代付款'))
  await inView('orderSuccess')
  expect(findView('proofingDetail')).toBeUndefined()
  // Picks the same four fields from order lines and from boards, so that both lists can be
  // compared directly, including their order.
  const shown = (line: { sku?: string; colorNumber?: string; samplePlate?: string; proofingNo?: string }) => [
    line.sku,
    line.colorNumber,
    line.samplePlate,
    line.proofingNo,
  ]
  expect(artOrders(world)[0]!.lines.map(shown)).toEqual(request.boards.map(shown))
  // The effects that the user has collected for another budget stay.
  expect(storedEffects().lines).toHaveLength(1)
})

test('each board becomes its own effect at the prices of the firm; what is no longer sold is named', async () => {
  // The server also finds other effects for these codes and styles.
  const { tap } = await openRequest(
    one => isFree(one) && one.base.customerType === 'XZ',
    request => {
      // One board becomes three: one with a code that is no longer sold, one with another code and
      // style, and the original. 'MV100' is also the beginning of 'MV1001', so a similar code must
      // not pass for a match.
      const [board] = request.boards
      request.boards = [
        { ...board!, sku: 'MV100', skuName: '停产艺术漆' },
        { ...board!, sku: 'YJ1002', styleNumber: '素面' },
        board!,
      ]
    },
  )
  await tap('生成效果单')
  // The missing effect is only reported. The budget opens all the same, because two effects are
  // left.
  expect(await readAlert()).toBe('没有找到【停产艺术漆】，可能已下架！')
  await inView('artPaintPreBuyList')
  const { extras } = findView('artPaintPreBuyList')!
  // The carts are joined again before the comparison, and their order isn't that of the boards,
  // where YJ1002 comes before the original.
  expect(joinCarts(extras).map(({ sku, retailPrice }) => [sku, retailPrice])).toEqual([
    ['MV1001', 188.1],
    ['YJ1002', 159.6],
  ])
})
