import { artLineOfDesignFee } from '@/core/trade/art-lines'
import { openArtOrder } from '@/core/trade/art-paint'
import { sum, times } from '@/core/texts/format'
import { useView } from '@/platform/use-view'
import { contractScreen, type RelatedRecord } from '../facts'
import { openOrderDetail } from '../open'
import type { OrderDetail, OrderDetailExtras } from './order-detail'

/** Returns functions that open what belongs to an order, such as its contract or the orders that add goods. */
export function useRelatedRecordLinks(extras: OrderDetailExtras) {
  const view = useView()

  /** Opens another order beside this one, so that the user can go back and forth. */
  const openBeside = (kind: 'priRepmentOr' | 'repmentOrd', orderNo = '') =>
    openOrderDetail(
      view,
      orderNo,
      extras,
      `myOrderDetail-${kind}${orderNo.length < 6 ? '' : orderNo.slice(-6)}`,
    )

  const links: Record<RelatedRecord, (order: OrderDetail) => unknown> = {
    contract: ({ contractNumber = extras.contractNumber }) => view.open(contractScreen(contractNumber)),
    artPaint: ({ artLacquerNo = '' }) => openArtOrder(view, artLacquerNo),
    replenished: ({ priRepmentOrdNo }) => openBeside('priRepmentOr', priRepmentOrdNo),
  }

  /** Opens the popup that explains the total of an art-paint order. The total includes the fees for designs. */
  function explainArtPaint({ goodsList = [], trialTotalInfoMap, ...order }: OrderDetail) {
    const fees = goodsList.flatMap(goods => {
      const companyFlag = artLineOfDesignFee(goods)
      return companyFlag ? { ...goods, companyFlag, id: String(goods.goodsId), materialQty: goods.qty } : []
    })
    view.open({
      view: 'page/artPaint/artPaintOrderTrialInfo',
      extrasobj: {
        titleName: '商品总额信息',
        fromViewId: view.id,
        trialInfo: {
          trialTotalInfoMap,
          totalQty: order.totalBaseInspectAcreage,
          totalPrice: sum([order.totalPrice, ...fees.map(fee => times(fee.qty, fee.retailPrice))]),
        },
        snCartList: fees,
        isShowRetailPrice: true,
      },
    })
  }

  return {
    openLink: (link: RelatedRecord, order: OrderDetail) => void links[link](order),
    openReplenishment: (orderNo: string) => openBeside('repmentOrd', orderNo),
    explainArtPaint,
  }
}
