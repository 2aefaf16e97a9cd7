import { joinLines, type Versions } from '@/core/server/shared-record'
import { post } from '@/core/server/request'
import { sum } from '@/core/texts/format'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { ArtPaintOrder, Surcharge } from './order'

// What the work costs beside the paint, line by line.

/** The server's answers exchange name and code: there the type is the code. */
export type SavedSurcharge = Surcharge & { surchargeName?: string }

/** A surcharge as the server saves it. */
export const surchargeFields = (line: Surcharge) => ({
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

const key = ({ companyFlag, surchargeTypeValue, unitPrice, qty }: Surcharge) =>
  [companyFlag, surchargeTypeValue, sum([unitPrice]), sum([qty])].join()

/** Whether two lists charge for something else. Names, units and totals follow from the rest. */
export const areSame = (lines: Surcharge[], others: Surcharge[]) =>
  lines.map(key).sort().join(';') === others.map(key).sort().join(';')

/** An order has each surcharge once a product line. */
export const sameSurcharge = (one: Surcharge) => (other: Surcharge) =>
  one.surchargeTypeValue === other.surchargeTypeValue && one.companyFlag === other.companyFlag

/** Surcharges that the user has changed, with what others have changed of them meanwhile. */
export const joinSurcharges = (versions: Versions<Surcharge[]>) =>
  joinLines(versions, sameSurcharge, ({ before, mine, now }) => (areSame([mine], [before]) ? now : mine))

/** Saves the surcharges of an order, and gives them with the ids that they have now. */
export async function changeSurcharges(order: ArtPaintOrder, lines: Surcharge[]) {
  const { fwOrderNo, surchargeInfoVOList: known = [] } = order
  const feeDetails = lines.map(line => ({
    ...surchargeFields({ ...line, id: line.id ?? known.findLast(sameSurcharge(line))?.id }),
    companyFlag: line.companyFlag,
  }))
  const fields = { ...me(), fwOrderNo, feeDetails: writeJson(feeDetails) }
  const saved = await post<SavedSurcharge[] | undefined>('/app/artLacquer/submitFwSurchargeInfo', fields)
  return saved?.map(({ surchargeName, ...line }): Surcharge =>
    line.surchargeTypeValue
      ? line
      : { ...line, surchargeTypeValue: line.surchargeType, surchargeType: surchargeName ?? '' },
  )
}
