import { lineOfFee } from '@/core/trade/art-lines'
import { openArtOrder } from '@/core/trade/art-paint'
import { sum, times } from '@/core/texts/format'
import { useView } from '@/platform/use-view'
import { contractScreen, type OrderLink } from '../facts'
import { openOrder } from '../open'
import type { OrderDetail, OrderDetailExtras } from './order-detail'

/** What hangs together with an order, and opens from its detail. */
export function useLinks(extras: OrderDetailExtras) {
  const view = useView()

  /** Beside this one, so that the user can go back and forth. */
  const openBeside = (kind: 'priRepmentOr' | 'repmentOrd', orderNo = '') =>
    openOrder(view, orderNo, extras, `myOrderDetail-${kind}${orderNo.length < 6 ? '' : orderNo.slice(-6)}`)

  const links: Record<OrderLink, (order: OrderDetail) => unknown> = {
    contract: ({ contractNumber = extras.contractNumber }) => view.open(contractScreen(contractNumber)),
    artPaint: ({ artLacquerNo = '' }) => openArtOrder(view, artLacquerNo),
    replenished: ({ priRepmentOrdNo }) => openBeside('priRepmentOr', priRepmentOrdNo),
  }

  /** How the goods of an art-paint order add up, designs for the customer among them. */
  function explainArtPaint({ goodsList = [], trialTotalInfoMap, ...order }: OrderDetail) {
    const fees = goodsList.flatMap(goods => {
      const companyFlag = lineOfFee(goods)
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
    openLink: (link: OrderLink, order: OrderDetail) => void links[link](order),
    openReplenishment: (orderNo: string) => openBeside('repmentOrd', orderNo),
    explainArtPaint,
  }
}
