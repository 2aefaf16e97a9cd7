/*
 * Replaces the lines of an art-paint order with those of a request. The handler finds the order,
 * requires that it can be edited, and parses and checks the lines before each is rebuilt from the
 * order's stored line or, if the effect is new or has changed, from the catalogue. Prices come
 * from there and are only compared with the request, which supplies the measurements. The order is
 * assigned its new lines after all have passed, so a refusal keeps the old ones.
 */
import type { Amount } from '../../src/core/money/amounts'
import { sum } from '../company/catalogue'
import { isDesignFee } from '../company/effects'
import { storeIdOf } from '../cart/material-list'
import { checkSampleBoard } from '../proofing/records'
import { checkFields, refuse, type Area, type Call, type World } from '../world'
import { artOrderLine, priceAccount } from './lines'
import { findArtOrder, hasEnded, mustBeEditable } from './orders'
import type { ArtOrder } from './order'

// Changes the effects of an existing order. The request names all of them: the order loses those that are missing.

const lineFields =
  'id area colorNumber skuName baseInspectAcreage styleNumber height width sku companyFlag price actualPrice? ' +
  'addProcedure? subtractProcedure? proofingNo? samplePlate?'

export interface ChangedLine {
  id: number | string
  area: string
  colorNumber: string
  baseInspectAcreage: Amount
  styleNumber?: string
  height: Amount
  width: Amount
  sku: string
  price: Amount
  actualPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  proofingNo?: string
  samplePlate?: string
}

/**
 * Returns the line as the request changes it. A new line gets an id. Refuses wrong prices and incomplete measurements.
 */
export function changedOrderLine(world: World, order: ArtOrder, sent: ChangedLine) {
  const known = order.lines.find(({ id }) => String(id) === String(sent.id))
  // An id of 0 or an empty one marks a new line. Any other must exist in the order, as text, so 7
  // and "7" are the same.
  if (sent.id && !known) refuse('订单中没有该效果商品，请刷新重试！')
  const goods =
    known?.sku === sent.sku && (known.styleNumber ?? '') === (sent.styleNumber ?? '')
      ? known
      : artOrderLine(world, storeIdOf(world, priceAccount(order)), sent)
  const { skuName, price } = goods
  if (!(sum([sent.baseInspectAcreage]) > 0) || (!sent.colorNumber && !isDesignFee(sent)))
    refuse(`${skuName}中，基检信息不完整，请先完善信息！`)
  // The seller may lower a price but not raise it: at a price of 198, an actual price of 180
  // passes and 200 is refused.
  if (sum([sent.price]) !== sum([price]) || sum([sent.actualPrice]) > sum([price]))
    refuse(`${skuName}的价格有变化！`)
  checkSampleBoard(world, sent)
  // The fields below override those of the stored line. A known line keeps its id even if its
  // effect changes.
  return {
    ...goods,
    area: sent.area,
    colorNumber: sent.colorNumber,
    baseInspectAcreage: sum([sent.baseInspectAcreage]),
    height: sent.height || undefined,
    width: sent.width || undefined,
    actualPrice: sent.actualPrice,
    addProcedure: sent.addProcedure,
    subtractProcedure: sent.subtractProcedure,
    proofingNo: sent.proofingNo,
    samplePlate: sent.samplePlate,
    id: known?.id ?? world.nextId(),
  }
}

function changeGoods({ world, session, fields }: Call) {
  const order = mustBeEditable(findArtOrder(world, fields.fwOrderNo), session)
  const lines = JSON.parse(fields.goodsDetails!) as ChangedLine[]
  for (const line of lines) checkFields('goodsDetails', line, lineFields.split(' '))
  if (hasEnded(order)) refuse('当前订单状态不能修改商品！')
  if (!lines.length) refuse('您还没有添加商品信息哦！')
  order.lines = lines.map(line => changedOrderLine(world, order, line))
  return order.lines
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/changeArtLacquerOrderInfo',
    { fields: ['userId', 'identityType', 'fwOrderNo', 'goodsDetails'] },
    changeGoods,
  )
