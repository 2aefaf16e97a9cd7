import { mergeChangedLines, type Versions } from '@/core/server/shared-record'
import { post } from '@/core/server/request'
import { sum } from '@/core/texts/format'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { ArtPaintOrder, ArtSurcharge } from './order'

// Surcharges: what the work costs in addition to the paint.

/**
 * A surcharge in an answer of the server. If `surchargeTypeValue` is missing, `surchargeType` is the code and
 * `surchargeName` the name.
 */
export type SavedSurcharge = ArtSurcharge & { surchargeName?: string }

export const surchargeFields = (line: ArtSurcharge) => ({
  id: line.id ?? '',
  surchargeName: line.surchargeType,
  surchargeType: line.surchargeTypeValue,
  unitPrice: line.unitPrice,
  unit: line.unit,
  qty: line.qty,
  fsqty: '0',
  totalPrice: line.totalPrice,
  calculationQty: line.qty,
})

const surchargeKey = ({ companyFlag, surchargeTypeValue, unitPrice, qty }: ArtSurcharge) =>
  [companyFlag, surchargeTypeValue, sum([unitPrice]), sum([qty])].join()

/** Names, units and totals follow from the compared fields. */
export const areSurchargesEqual = (lines: ArtSurcharge[], others: ArtSurcharge[]) =>
  lines.map(surchargeKey).sort().join(';') === others.map(surchargeKey).sort().join(';')

/** Whether two surcharges have the same kind and product line. An order contains such a surcharge only once. */
export const isSameKindOfSurcharge = (one: ArtSurcharge) => (other: ArtSurcharge) =>
  one.surchargeTypeValue === other.surchargeTypeValue && one.companyFlag === other.companyFlag

/** Joins the user's changes to the surcharges with those that other people have made meanwhile. */
export const mergeSurchargeChanges = (versions: Versions<ArtSurcharge[]>) =>
  mergeChangedLines(versions, isSameKindOfSurcharge, ({ before, mine, now }) =>
    areSurchargesEqual([mine], [before]) ? now : mine,
  )

/** Saves the surcharges of an order, and returns them with their ids. */
export async function saveOrderSurcharges(order: ArtPaintOrder, lines: ArtSurcharge[]) {
  const { fwOrderNo, surchargeInfoVOList: known = [] } = order
  const feeDetails = lines.map(line => ({
    ...surchargeFields({ ...line, id: line.id ?? known.findLast(isSameKindOfSurcharge(line))?.id }),
    companyFlag: line.companyFlag,
  }))
  const fields = { ...me(), fwOrderNo, feeDetails: writeJson(feeDetails) }
  const saved = await post<SavedSurcharge[] | undefined>('/app/artLacquer/submitFwSurchargeInfo', fields)
  return saved?.map(({ surchargeName, ...line }): ArtSurcharge =>
    line.surchargeTypeValue
      ? line
      : { ...line, surchargeTypeValue: line.surchargeType, surchargeType: surchargeName ?? '' },
  )
}
