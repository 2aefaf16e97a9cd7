import { isWVStore, isZZHollinStore } from '@/core/rules'
import type { Notice } from '@/popups/notices/notices'

const wholeHouse: Notice = { key: 'art-ALL', title: '效果单全屋销售流程及协议' }

/** Westvale sells whole houses only, and public works one store alone. */
function artPaintNotes(): Notice[] {
  if (isWVStore()) return [wholeHouse]
  return [
    { key: 'art-MV', title: 'Morvane艺术漆销售流程及协议' },
    ...(isZZHollinStore() ? [{ key: 'art-QDR', title: '公装艺术漆销售流程及协议' }] : []),
    { key: 'art-WV', title: 'Westvale下单协议及流程 - Westvale' },
    { key: 'art-SN', title: '主题墙绘销售流程及协议' },
    { key: 'art-YJ', title: '原浆销售流程及协议' },
    wholeHouse,
  ]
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
