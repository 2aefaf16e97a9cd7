import type { ProductLine } from '@/core/trade/art-lines'
import { isOfWestvale, isShowroom } from '@/core/rules'
import { artPaintAgreement, type Notice } from '@/popups/notices/notices'

/** Westvale sells whole houses only, and public works one store alone. Levelling has no agreement here. */
function artPaintNotes(): Notice[] {
  if (isOfWestvale()) return [artPaintAgreement('ALL')]
  const agreements: Record<ProductLine, Notice | false> = {
    MV: artPaintAgreement('MV'),
    QDR: isShowroom() && artPaintAgreement('QDR'),
    WV: { key: 'art-WV', title: 'Westvale下单协议及流程 - Westvale' },
    SN: artPaintAgreement('SN'),
    YJ: artPaintAgreement('YJ'),
    ZP: false,
    ALL: artPaintAgreement('ALL'),
  }
  return Object.values(agreements).filter(notice => notice !== false)
}

const texts = (...keys: string[]) => keys.map((key): Notice => ({ key }))

/** The notes on one subject each, by the type that the notes screen is opened with. */
export const notes: Record<string, { title: string; notices: () => Notice[] }> = {
  goods: { title: '退换货注意事项', notices: () => texts('goods1', 'goods2', 'goods3') },
  money: { title: '退款注意事项', notices: () => texts('money') },
  coupons: { title: '产品券订单注意事项', notices: () => texts('coupons') },
  getMoney: { title: '代收款规则说明', notices: () => texts('getMoney') },
  logistics: {
    title: '物流配送协议',
    notices: () => texts('logistics1', 'logistics2', 'logistics3', 'logistics4'),
  },
  art: { title: '服务单下单流程及协议', notices: artPaintNotes },
}
