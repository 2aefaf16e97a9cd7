import type { ProductLine } from '@/core/trade/art-lines'
import { isWestvaleUser, isShowroomUser } from '@/core/rules'
import { artPaintAgreementHeading, type NoticeHeading } from '@/popups/notices/notices'

/** Returns the agreements on art paint that the user needs. */
function artPaintNotes(): NoticeHeading[] {
  // Users of Westvale only need the agreement on whole houses (全屋).
  if (isWestvaleUser()) return [artPaintAgreementHeading('ALL')]
  const agreements: Record<ProductLine, NoticeHeading | false> = {
    MV: artPaintAgreementHeading('MV'),
    /** Only the showroom sells art paint for public buildings (公装). */
    QDR: isShowroomUser() && artPaintAgreementHeading('QDR'),
    WV: { key: 'art-WV', title: 'Westvale下单协议及流程 - Westvale' },
    SN: artPaintAgreementHeading('SN'),
    YJ: artPaintAgreementHeading('YJ'),
    /** There is an agreement on levelling (找平), too, but this screen doesn't list it. */
    ZP: false,
    ALL: artPaintAgreementHeading('ALL'),
  }
  return Object.values(agreements).filter(notice => notice !== false)
}

const noticesWithKeys = (...keys: string[]) => keys.map((key): NoticeHeading => ({ key }))

/** The notes on each subject, by the `type` with which the screen is opened. */
export const notesByType: Record<string, { title: string; notices: () => NoticeHeading[] }> = {
  goods: { title: '退换货注意事项', notices: () => noticesWithKeys('goods1', 'goods2', 'goods3') },
  money: { title: '退款注意事项', notices: () => noticesWithKeys('money') },
  coupons: { title: '产品券订单注意事项', notices: () => noticesWithKeys('coupons') },
  getMoney: { title: '代收款规则说明', notices: () => noticesWithKeys('getMoney') },
  logistics: {
    title: '物流配送协议',
    notices: () => noticesWithKeys('logistics1', 'logistics2', 'logistics3', 'logistics4'),
  },
  art: { title: '服务单下单流程及协议', notices: artPaintNotes },
}
