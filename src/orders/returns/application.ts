import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { ContractGoodsPrice } from '../order'
import type { ReturnDelivery } from './delivery'
import { linesToReturn, type ReturnGroup } from './returnable'

// The request with which a customer returns goods.

/**
 * Returns the chosen goods of a group as JSON, from which the server calculates the amount. The same goods
 * always give the same text.
 */
export const chosenGoodsJson = (group: ReturnGroup) =>
  writeJson(
    linesToReturn([group]).map(({ sku, quantity, goodsLine }) => ({
      sku,
      qty: quantity,
      goodsLineType: goodsLine,
    })),
  )

export const calculateContractRefund = (orderNo: string, returnGoodsInfo: string) =>
  post<ContractGoodsPrice[] | undefined>('/app/returnOrder/countReturnContractPrice', {
    ...me(),
    orderNo,
    returnGoodsInfo,
  })

export interface ReturnRequest {
  userId: number | string
  identityType: number | string
  cusId?: number | string
  orderNo: string
  returnDeliveryInfo: ReturnDelivery
  remarksInfo: string
  reasonInfo: string
  returnGoodsInfo: { id: number | string; qty: string; goodsLineType: string }[]
  /** If promotions count for the whole order: how many groups of each promotion are returned. */
  actInfos?: { promotionId: number | string; groupNumber: string }[]
}

export const returnRequestGoods = (groups: ReturnGroup[], byGroup: boolean) => ({
  returnGoodsInfo: linesToReturn(groups).map(({ id, quantity, goodsLine }) => ({
    id,
    qty: String(quantity),
    goodsLineType: goodsLine ?? '',
  })),
  ...(byGroup && {
    actInfos: groups.flatMap(({ whole }) =>
      whole?.count ? [{ promotionId: whole.promotionId, groupNumber: String(whole.count) }] : [],
    ),
  }),
})
