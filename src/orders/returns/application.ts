import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { ContractLine } from '../order'
import type { ReturnDelivery } from './delivery'
import { chosenLines, type GoodsGroup } from './returnable'

// How a customer asks to give goods back.

/** By what the server counts: the same goods come to the same. */
export const countedGoods = (group: GoodsGroup) =>
  writeJson(
    chosenLines([group]).map(({ sku, quantity, goodsLine }) => ({
      sku,
      qty: quantity,
      goodsLineType: goodsLine,
    })),
  )

export const countMoney = (orderNo: string, returnGoodsInfo: string) =>
  post<ContractLine[] | undefined>('/app/returnOrder/countReturnContractPrice', {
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
  /** Where promotions count for the whole order: how many groups of each come back. */
  actInfos?: { promotionId: number | string; groupNumber: string }[]
}

export const returnedGoods = (groups: GoodsGroup[], byGroup: boolean) => ({
  returnGoodsInfo: chosenLines(groups).map(({ id, quantity, goodsLine }) => ({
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
