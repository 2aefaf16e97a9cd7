import { isDesignFee, isArtLineUnknownToApp, artLineTraits, type ArtLine } from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { sum, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { writeJson } from '@/platform/json'
import { findEffectProblem, goodsIdOf, isExemptFromChecks, needsColour, type EffectLine } from './cart'
import { changedPriceFields } from './prices'

// All effects of an existing order are saved together: the order may lose an effect that isn't sent.

const isMural = ({ companyFlag }: EffectLine) => artLineTraits(companyFlag).isMural

/** Whether an effect lacks a colour or an area, and can't be saved yet. */
const isIncomplete = (line: EffectLine) =>
  !isExemptFromChecks(line) &&
  (sum([line.materialQty]) <= 0 || (!isMural(line) && needsColour(line) && !line.colorNumber))

/** Returns the effects without a colour or an area. The design fee needs neither. */
export const incompleteEffects = (lines: EffectLine[]) =>
  lines.filter(line => !isDesignFee(line) && isIncomplete(line))

/** Empty if the effects can be saved. The design fee doesn't count as an effect. */
export function effectChangeProblem(lines: EffectLine[]) {
  const effects = lines.filter(line => !isDesignFee(line))
  const incomplete = effects.findLast(isIncomplete)
  if (!effects.length) return '您还没有添加商品信息哦！'
  if (!incomplete) return findEffectProblem(effects)?.text ?? ''
  // The area of a mural is the text `0.00` if the user has entered a size that gives no area, such as a height of 0.
  // Before any entry, it is empty.
  return isMural(incomplete) && incomplete.materialQty && typeof incomplete.materialQty === 'string'
    ? '面积不能为0哦。如需删除，请在基检完毕前联系客户经理处理！'
    : `${incomplete.goodsName ?? ''}中，基检信息不完整，请先完善信息！`
}

/**
 * Ends the action if an intent order holds only its deposit. The user reads that effects must be chosen
 * first; `choose` lets the user do this.
 */
export async function mustHaveEffects(lines: EffectLine[], choose?: () => unknown) {
  if (!lines.some(({ sku }) => sku === intentDepositSku)) return
  await alert('请您先添加效果商品信息哦（替换“效果定金商品”）！')
  await choose?.()
  throw new ActionEnded()
}

/** Returns the fields of a line that the server saves. The server finds the line by its `lineId`. */
function savedEffectFields(line: EffectLine) {
  const { lineId, area, colorNumber, goodsName, materialQty, styleNumber, sku, companyFlag } = line
  const isFee = isDesignFee(line)
  // The app can't know which fields an unknown product line needs, so it sends all of them back.
  const isUnknownLine = isArtLineUnknownToApp(companyFlag)
  const sized = (size: Amount) => (isMural(line) ? size || 0 : isUnknownLine ? size : '')
  return {
    id: lineId ?? '',
    area: area || (isFee ? '无' : ''),
    colorNumber: colorNumber || (isFee ? '无' : ''),
    skuName: goodsName ?? '',
    baseInspectAcreage: isMural(line) ? sum([materialQty]) : materialQty,
    styleNumber: ((artLineTraits(companyFlag).hasStyles || isUnknownLine) && styleNumber) || '',
    height: sized(line.height),
    width: sized(line.width),
    sku,
    ...(!isFee && changedPriceFields(line)),
  }
}

/** Returns the numbers of the sample board by which a line was ordered. */
export const sampleBoardFields = ({ proofingNo, samplePlate }: EffectLine) => ({
  ...(proofingNo && { proofingNo }),
  ...(samplePlate && { samplePlate }),
})

/** Returns the effects of a product line as a report sends them. The price has another name there. */
export const reportedEffectFields = (lines: EffectLine[], flag: ArtLine) =>
  lines
    .filter(({ companyFlag }) => companyFlag === flag)
    .map(line => ({ gid: goodsIdOf(line.id), ...savedEffectFields(line), retailPrice: line.retailPrice }))

const changedEffectFields = (line: EffectLine) => ({
  ...savedEffectFields(line),
  companyFlag: line.companyFlag,
  price: line.retailPrice,
  ...sampleBoardFields(line),
})

/** Whether saving one line in place of the other would change nothing. */
export const hasSameSavedFields = (line: EffectLine, other: EffectLine) =>
  writeJson(changedEffectFields(line)) === writeJson(changedEffectFields(other))

/** Saves the effects of an order. Returns the order's lines as the server has saved them. */
export const saveOrderEffects = <Line>(fwOrderNo: string, lines: EffectLine[]) =>
  post<Line[] | undefined>('/app/artLacquer/changeArtLacquerOrderInfo', {
    ...me(),
    fwOrderNo,
    goodsDetails: writeJson(lines.map(changedEffectFields)),
  })
