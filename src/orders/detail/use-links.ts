import { brandInfo, designFee, type ProductLine } from '@/core/constants'
import { knownArtRights } from '@/core/feeds'
import { sum, times } from '@/core/format'
import { identityType } from '@/core/user'
import { useView } from '@/platform/use-view'
import { contractScreen, type OrderLink } from '../facts'
import type { OrderDetail, OrderDetailExtras } from './order-detail'

/** What hangs together with an order, and opens from its detail. */
export function useLinks(extras: OrderDetailExtras) {
  const view = useView()

  /** Beside this one, so that the user can go back and forth. */
  const openOrder = (kind: 'priRepmentOr' | 'repmentOrd', orderNo = '') =>
    view.open({
      view: 'page/personal/myOrderDetail',
      id: `myOrderDetail-${kind}${orderNo.length < 6 ? '' : orderNo.slice(-6)}`,
      extrasobj: { ...extras, orderNo },
    })

  function openArtPaint(order: OrderDetail) {
    const configArtInfo = knownArtRights() ?? extras.configArtInfo
    const extrasobj = {
      artLacquerNo: order.artLacquerNo,
      configArtInfo,
      identityType: identityType(),
      isDispatcher: configArtInfo?.[`dispatch_${productLine(order)}`] ?? false,
      parentTitle: '效果订单',
    }
    view.open({ view: 'page/artPaint/artPaintDetail', extrasobj })
    for (const id of ['artPaintDetail', 'artPaintDetail-Work']) view.send(id, 'artPaintDetailRefresh')
  }

  const links: Record<OrderLink, (order: OrderDetail) => unknown> = {
    contract: ({ contractNumber }) => view.open(contractScreen(contractNumber)),
    artPaint: openArtPaint,
    replenished: ({ priRepmentOrdNo }) => openOrder('priRepmentOr', priRepmentOrdNo),
  }

  /** How the goods of an art-paint order add up, the custom design of a mural among them. */
  function explainArtPaint({ goodsList = [], trialTotalInfoMap, ...order }: OrderDetail) {
    const fee = goodsList.find(({ sku }) => sku === designFee)
    const cost = fee && times(fee.qty, fee.retailPrice)
    view.open({
      view: 'page/artPaint/artPaintOrderTrialInfo',
      extrasobj: {
        titleName: '商品总额信息',
        fromViewId: view.id,
        trialInfo: {
          trialTotalInfoMap,
          totalQty: order.totalBaseInspectAcreage,
          totalPrice: sum([order.totalPrice, cost]),
        },
        snCartList: fee && [{ ...fee, id: String(fee.goodsId), companyFlag: 'SN', materialQty: fee.qty }],
        isShowRetailPrice: true,
      },
    })
  }

  return {
    openLink: (link: OrderLink, order: OrderDetail) => void links[link](order),
    openReplenishment: (orderNo: string) => openOrder('repmentOrd', orderNo),
    explainArtPaint,
  }
}

/** The line of art paint that the goods belong to; several count as the whole house. */
function productLine({ goodsList = [] }: OrderDetail): ProductLine {
  const [line, another] = goodsList.flatMap(({ companyFlag }) => companyFlag || [])
  const known = Object.values(brandInfo).find(({ companyFlag }) => companyFlag === line)
  return known && !another ? known.companyFlag : 'ALL'
}
