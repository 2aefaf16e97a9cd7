import type { Amount } from '../../src/core/money/amounts'
import { sum } from '../company/catalogue'
import { isDesignFee } from '../company/effects'
import { storeIdOf } from '../cart/material-list'
import { checkBoard } from '../proofing/records'
import { checkFields, refuse, type Area, type Call, type World } from '../world'
import { artLine, priceAccount } from './lines'
import { findArtOrder, hasEnded, mayChange } from './orders'
import type { ArtOrder } from './order'

// The effects of an order that exists are changed all at once: it loses those that are not sent.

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

/** The line as it is then. A new one gets its id. */
export function changedLine(world: World, order: ArtOrder, sent: ChangedLine) {
  const known = order.lines.find(({ id }) => String(id) === String(sent.id))
  if (sent.id && !known) refuse('订单中没有该效果商品，请刷新重试！')
  const goods =
    known?.sku === sent.sku && (known.styleNumber ?? '') === (sent.styleNumber ?? '')
      ? known
      : artLine(world, storeIdOf(world, priceAccount(order)), sent)
  const { skuName, price } = goods
  if (!(sum([sent.baseInspectAcreage]) > 0) || (!sent.colorNumber && !isDesignFee(sent)))
    refuse(`${skuName}中，基检信息不完整，请先完善信息！`)
  if (sum([sent.price]) !== sum([price]) || sum([sent.actualPrice]) > sum([price]))
    refuse(`${skuName}的价格有变化！`)
  checkBoard(world, sent)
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
  const order = mayChange(findArtOrder(world, fields.fwOrderNo), session)
  const lines = JSON.parse(fields.goodsDetails!) as ChangedLine[]
  for (const line of lines) checkFields('goodsDetails', line, lineFields.split(' '))
  if (hasEnded(order)) refuse('当前订单状态不能修改商品！')
  if (!lines.length) refuse('您还没有添加商品信息哦！')
  order.lines = lines.map(line => changedLine(world, order, line))
  return order.lines
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/changeArtLacquerOrderInfo',
    { fields: ['userId', 'identityType', 'fwOrderNo', 'goodsDetails'] },
    changeGoods,
  )
