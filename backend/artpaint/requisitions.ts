/*
 * Finds a requisition by its number across the art-paint orders and serves the goods on it. The
 * number only decides whether the request is refused: the goods and quantities are the same for
 * each requisition.
 */
import { findGoods, goodsFields } from '../company/catalogue'
import { refuse, type Area, type World } from '../world'
import { artOrders } from './orders'

// Requisitions of materials, which workers take from a warehouse or a store for their work on art paint.

export const findMaterialRequisition = (world: World, number?: string) =>
  artOrders(world)
    .flatMap(({ requisitions = [] }) => requisitions)
    .find(({ transNumber }) => transNumber === number)

/**
 * Quantities by goods id. Object.entries turns the ids into text before findGoods gets them.
 */
const exampleQuantities = { 1015: 2, 1018: 1.5, 1023: 4 }

export const main: Area = server =>
  server.route(
    '/app/artLacquer/getRecipientsByTransNumber',
    { fields: ['userId', 'identityType', 'transNumber'] },
    ({ world, fields }) => {
      if (!findMaterialRequisition(world, fields.transNumber)) refuse('领用单不存在！')
      return Object.entries(exampleQuantities).map(([id, qtys]) => {
        const { coverImageUri, skuName, sku, goodsUnit } = goodsFields(findGoods(world, id))
        return { coverImageUri, skuName, sku, goodsUnit, qtys }
      })
    },
  )
