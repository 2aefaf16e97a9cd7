import { isDesignFee, isNewLine, traitsOf, type ArtLine } from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { sum, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { writeJson } from '@/platform/json'
import { faultIn, goodsIdOf, isAsOrdered, needsColour, type CartLine } from './cart'
import { changedPrices } from './prices'

// The effects of an order that exists are changed all at once: what is not sent, the order may lose.

const isMural = ({ companyFlag }: CartLine) => traitsOf(companyFlag).isMural

/** Whether a line can't be saved yet. */
const isIncomplete = (line: CartLine) =>
  !isAsOrdered(line) &&
  (sum([line.materialQty]) <= 0 || (!isMural(line) && needsColour(line) && !line.colorNumber))

/** The effects without a colour or an area. The fee for designs has neither. */
export const incompleteEffects = (lines: CartLine[]) =>
  lines.filter(line => !isDesignFee(line) && isIncomplete(line))

/** What speaks against saving these effects; an empty text when nothing does. The fee for designs is no effect. */
export function changeProblem(lines: CartLine[]) {
  const effects = lines.filter(line => !isDesignFee(line))
  const incomplete = effects.findLast(isIncomplete)
  if (!effects.length) return '您还没有添加商品信息哦！'
  if (!incomplete) return faultIn(effects)?.text ?? ''
  // A wall of the height 0 has an area, and that is 0.
  return isMural(incomplete) && incomplete.materialQty && typeof incomplete.materialQty === 'string'
    ? '面积不能为0哦。如需删除，请在基检完毕前联系客户经理处理！'
    : `${incomplete.goodsName ?? ''}中，基检信息不完整，请先完善信息！`
}

/** An intent order holds its deposit in place of effects: these are chosen first. Whatever was to follow ends. */
export async function needEffects(lines: CartLine[], choose?: () => unknown) {
  if (!lines.some(({ sku }) => sku === intentDepositSku)) return
  await alert('请您先添加效果商品信息哦（替换“效果定金商品”）！')
  await choose?.()
  throw new Ended()
}

/** What is saved of a line; the server knows it by its `lineId`. */
function entriesOf(line: CartLine) {
  const { lineId, area, colorNumber, goodsName, materialQty, styleNumber, sku, companyFlag } = line
  const isFee = isDesignFee(line)
  // What belongs to a new line the app can't know: all of it goes back.
  const isNew = isNewLine(companyFlag)
  const sized = (size: Amount) => (isMural(line) ? size || 0 : isNew ? size : '')
  return {
    id: lineId ?? '',
    area: area || (isFee ? '无' : ''),
    colorNumber: colorNumber || (isFee ? '无' : ''),
    skuName: goodsName ?? '',
    baseInspectAcreage: isMural(line) ? sum([materialQty]) : materialQty,
    styleNumber: ((traitsOf(companyFlag).hasStyles || isNew) && styleNumber) || '',
    height: sized(line.height),
    width: sized(line.width),
    sku,
    ...(!isFee && changedPrices(line)),
  }
}

/** The sample board by which a line was ordered. */
export const sampleOf = ({ proofingNo, samplePlate }: CartLine) => ({
  ...(proofingNo && { proofingNo }),
  ...(samplePlate && { samplePlate }),
})

/** The effects of a product line as a report has them: there the price has another name. */
export const reportedGoods = (lines: CartLine[], flag: ArtLine) =>
  lines
    .filter(({ companyFlag }) => companyFlag === flag)
    .map(line => ({ gid: goodsIdOf(line.id), ...entriesOf(line), retailPrice: line.retailPrice }))

const asChanged = (line: CartLine) => ({
  ...entriesOf(line),
  companyFlag: line.companyFlag,
  price: line.retailPrice,
  ...sampleOf(line),
})

/** Whether nothing would change if one line were saved in place of the other. */
export const isSavedAlike = (line: CartLine, other: CartLine) =>
  writeJson(asChanged(line)) === writeJson(asChanged(other))

/** Saves the effects of an order. The answer is its lines as they stand then. */
export const changeGoods = <Line>(fwOrderNo: string, lines: CartLine[]) =>
  post<Line[] | undefined>('/app/artLacquer/changeArtLacquerOrderInfo', {
    ...me(),
    fwOrderNo,
    goodsDetails: writeJson(lines.map(asChanged)),
  })
