import { expect, test, vi } from 'vitest'
import type { ArtPaintOrder, OrderLine, Surcharge } from '../order'
import { plannedEffects } from '../order-lines'
import { effectsOf, newDraft, renew, surchargesOf, takeChosen, type OrderDraft } from './draft'

const line = (id: number, area: string, baseInspectAcreage = 10): OrderLine => ({
  id,
  gid: 7001,
  companyFlag: 'MV',
  colorNumber: 'A1',
  area,
  baseInspectAcreage,
})
const surcharge = (surchargeTypeValue: string, qty = 1): Surcharge => ({
  companyFlag: 'MV',
  surchargeTypeValue,
  qty,
})
const order = (fwConstructInfoList: OrderLine[], surchargeInfoVOList: Surcharge[]): ArtPaintOrder => ({
  fwOrderNo: 'FW1',
  status: 'PENDING_INSPECTION',
  fwConstructInfoList,
  surchargeInfoVOList,
})

test('an order that is loaded anew keeps what the user has entered, and has what others have changed besides', () => {
  const loaded = order([line(1, '客厅'), line(2, '主卧')], [surcharge('SHELTER'), surcharge('DARK_FEE')])
  const draft = newDraft({}, loaded, vi.fn())
  const [first, second] = effectsOf(draft)
  draft.effects = [{ ...first!, materialQty: '12' }, second!, { ...first!, area: '书房', lineId: '' }]
  draft.surcharges = [surcharge('SHELTER', 5)]

  // For one design: the user may have chosen more.
  const fee: OrderLine = { id: 4, gid: 7012, sku: 'SNXG-DZF', baseInspectAcreage: 1 }
  const living = { ...line(1, '客厅'), colorNumber: 'NEW-77' }
  renew(
    draft,
    order([living, line(3, '餐厅'), fee], [...loaded.surchargeInfoVOList!, surcharge('LONG_RANGE')]),
  )
  const lines = effectsOf(draft).map(one => [one.lineId, one.area, one.materialQty, one.colorNumber])
  expect(lines).toEqual([
    [1, '客厅', '12', 'NEW-77'],
    ['', '书房', 10, 'A1'],
    [3, '餐厅', 10, 'A1'],
  ])
  expect(surchargesOf(draft)).toEqual([surcharge('SHELTER', 5), surcharge('LONG_RANGE')])

  draft.contract = ['_doc/1.jpg']
  renew(draft, { ...loaded, status: 'PENDING_INSPECTION_COMPLETED' })
  expect(surchargesOf(draft)).toEqual(loaded.surchargeInfoVOList)
  expect(draft.contract).toHaveLength(1)
})

const unmeasured = (...measured: number[]) =>
  order(
    ['客厅', '主卧', '书房'].map((area, place) => ({
      ...line(place + 1, area, measured[place] ?? 0),
      constructAcreage: 36,
    })),
    [],
  )
const told = (draft: OrderDraft) =>
  effectsOf(draft).map(({ colorNumber, materialQty }) => [colorNumber, materialQty])

test('a planned area that comes along with other effects gives way to what was measured meanwhile', () => {
  const then = unmeasured()
  const draft = newDraft({}, then, vi.fn())
  const [living, bedroom, study] = plannedEffects(then)
  const goodsList = [{ ...living!, colorNumber: 'B7' }, { ...bedroom!, materialQty: '30' }, study!]
  takeChosen(draft, { goodsList, orderInfo: then })
  renew(draft, unmeasured(48, 48))
  expect(told(draft)).toEqual([
    ['B7', 48],
    ['A1', '30'],
    ['A1', 36],
  ])
})

test('whoever has measured as much as was planned has measured', () => {
  const draft = newDraft({}, unmeasured(), vi.fn())
  draft.effects = effectsOf(draft).map(effect => ({ ...effect, materialQty: '36' }))
  renew(draft, unmeasured(48))
  expect(told(draft)[0]).toEqual(['A1', '36'])
})

test('a copied effect stays a line of its own, as it was entered; one that was saved without an answer is found again', () => {
  const then = order([line(1, '客厅', 30)], [])
  const renewed = (sent: boolean, ...lines: OrderLine[]) => {
    const draft = newDraft({}, then, vi.fn())
    const [living] = effectsOf(draft)
    draft.effects = [
      { ...living!, area: '餐厅' },
      { ...living!, lineId: '' },
    ]
    if (sent) draft.sent = draft.effects
    renew(draft, order(lines, []))
    return effectsOf(draft).map(({ lineId, area, materialQty }) => [lineId, area, materialQty])
  }
  const copied = ['', '客厅', 30]
  expect(renewed(false, line(1, '客厅', 48))).toEqual([[1, '餐厅', 48], copied])
  expect(renewed(false)).toEqual([copied])
  const ofOthers = [2, '客厅', 20]
  expect(renewed(false, line(1, '客厅', 30), line(2, '客厅', 20))).toEqual([
    [1, '餐厅', 30],
    copied,
    ofOthers,
  ])
  expect(renewed(true, line(1, '餐厅', 30), line(2, '客厅', 30))).toEqual([
    [1, '餐厅', 30],
    [2, '客厅', 30],
  ])
})
