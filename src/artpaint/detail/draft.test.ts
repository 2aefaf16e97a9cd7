/*
 * Checks what a draft keeps when its order is loaded again while the user is changing it. Each
 * test enters something in a draft, passes a newer order to renewDraft, and reads the merged
 * result back with draftEffects or draftSurcharges. Small builders make the orders, and no app or
 * server is started.
 */
import { expect, test, vi } from 'vitest'
import type { ArtPaintOrder, ArtOrderLine, ArtSurcharge } from '../order'
import { effectsWithPlannedAreas } from '../order-lines'
import {
  draftEffects,
  newArtOrderDraft,
  renewDraft,
  draftSurcharges,
  addChosenEffects,
  type ArtOrderDraft,
} from './draft'

const line = (id: number, area: string, baseInspectAcreage = 10): ArtOrderLine => ({
  id,
  gid: 7001,
  companyFlag: 'MV',
  colorNumber: 'A1',
  area,
  baseInspectAcreage,
})
const surcharge = (surchargeTypeValue: string, qty = 1): ArtSurcharge => ({
  companyFlag: 'MV',
  surchargeTypeValue,
  qty,
})
const order = (fwConstructInfoList: ArtOrderLine[], surchargeInfoVOList: ArtSurcharge[]): ArtPaintOrder => ({
  fwOrderNo: 'FW1',
  status: 'PENDING_INSPECTION',
  fwConstructInfoList,
  surchargeInfoVOList,
})

test('an order that is loaded anew keeps what the user has entered, and has what others have changed besides', () => {
  const loaded = order([line(1, '客厅'), line(2, '主卧')], [surcharge('SHELTER'), surcharge('DARK_FEE')])
  const draft = newArtOrderDraft({}, loaded, vi.fn())
  const [first, second] = draftEffects(draft)
  draft.effects = [{ ...first!, materialQty: '12' }, second!, { ...first!, area: '书房', lineId: '' }]
  draft.surcharges = [surcharge('SHELTER', 5)]

  // The server's fee is for one design. The draft leaves it out, because the user may have chosen more designs.
  const fee: ArtOrderLine = { id: 4, gid: 7012, sku: 'SNXG-DZF', baseInspectAcreage: 1 }
  const living = { ...line(1, '客厅'), colorNumber: 'NEW-77' }
  renewDraft(
    draft,
    order([living, line(3, '餐厅'), fee], [...loaded.surchargeInfoVOList!, surcharge('LONG_RANGE')]),
  )
  const lines = draftEffects(draft).map(one => [one.lineId, one.area, one.materialQty, one.colorNumber])
  expect(lines).toEqual([
    [1, '客厅', '12', 'NEW-77'],
    ['', '书房', 10, 'A1'],
    [3, '餐厅', 10, 'A1'],
  ])
  // DARK_FEE stays out although the newer order still has it, because the user removed it.
  expect(draftSurcharges(draft)).toEqual([surcharge('SHELTER', 5), surcharge('LONG_RANGE')])

  draft.contract = ['_doc/1.jpg']
  renewDraft(draft, { ...loaded, status: 'PENDING_INSPECTION_COMPLETED' })
  // With the next status the entered surcharges are dropped, while the contract's pictures remain.
  expect(draftSurcharges(draft)).toEqual(loaded.surchargeInfoVOList)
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
const told = (draft: ArtOrderDraft) =>
  draftEffects(draft).map(({ colorNumber, materialQty }) => [colorNumber, materialQty])

test('a planned area that comes along with other effects gives way to what was measured meanwhile', () => {
  const then = unmeasured()
  const draft = newArtOrderDraft({}, then, vi.fn())
  const [living, bedroom, study] = effectsWithPlannedAreas(then)
  const goodsList = [{ ...living!, colorNumber: 'B7' }, { ...bedroom!, materialQty: '30' }, study!]
  addChosenEffects(draft, { goodsList, orderInfo: then })
  renewDraft(draft, unmeasured(48, 48))
  // The living room's 36 was only planned, so the measured 48 replaces it. The bedroom's 30 was
  // entered by the user and beats 48. The study, still not measured, keeps 36.
  expect(told(draft)).toEqual([
    ['B7', 48],
    ['A1', '30'],
    ['A1', 36],
  ])
})

test('whoever has measured as much as was planned has measured', () => {
  const draft = newArtOrderDraft({}, unmeasured(), vi.fn())
  draft.effects = draftEffects(draft).map(effect => ({ ...effect, materialQty: '36' }))
  renewDraft(draft, unmeasured(48))
  expect(told(draft)[0]).toEqual(['A1', '36'])
})

test('a copied effect stays a line of its own, as it was entered; one that was saved without an answer is found again', () => {
  const then = order([line(1, '客厅', 30)], [])
  const renewed = (sent: boolean, ...lines: ArtOrderLine[]) => {
    const draft = newArtOrderDraft({}, then, vi.fn())
    const [living] = draftEffects(draft)
    draft.effects = [
      { ...living!, area: '餐厅' },
      { ...living!, lineId: '' },
    ]
    if (sent) draft.sent = draft.effects
    renewDraft(draft, order(lines, []))
    return draftEffects(draft).map(({ lineId, area, materialQty }) => [lineId, area, materialQty])
  }
  const copied = ['', '客厅', 30]
  expect(renewed(false, line(1, '客厅', 48))).toEqual([[1, '餐厅', 48], copied])
  // A line that has left the order goes even if the user changed it.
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
