import { artLines, brandInfo, type ProductLine } from '@/core/trade/art-lines'
import { isOfWestvale, isShowroom } from '@/core/rules'

/** A text of `getTipsAndDelegate`, under a heading of the screen's own. */
export interface Notice {
  key: string
  title?: string
}

const priceRules: Notice = { key: 'goods4', title: '商品价格条件：' }
/** For people outside the app, whom its other policies don't concern. */
const onlyPrices: Notice = { ...priceRules, key: 'prices' }
const couponRules: Notice = { key: 'coupons', title: '产品券订单注意事项：' }

const returnsAndRefunds: Notice[] = [
  { key: 'goods1', title: '退换货条件及流程：' },
  { key: 'goods2' },
  { key: 'goods3' },
  { key: 'money', title: '退款注意事项：' },
]
export const returnRules = [...returnsAndRefunds, couponRules]

const goodsRules: Notice[] = [
  { key: 'logistics1', title: '物流配送协议' },
  { key: 'logistics2' },
  { key: 'logistics3' },
  { key: 'logistics4' },
  ...returnsAndRefunds,
]

const collectionRules: Notice[] = [{ key: 'getMoney', title: '代收款规则说明' }]
const taxRates: Notice[] = [{ key: 'taxRate' }]
const noSample: Notice[] = [{ key: 'noSample' }]

const agreements: Record<ProductLine, string> = {
  MV: 'Morvane艺术漆销售流程及协议',
  QDR: '公装艺术漆销售流程及协议',
  SN: '主题墙绘销售流程及协议',
  WV: 'Westvale效果销售流程及协议',
  YJ: '原浆销售流程及协议',
  ZP: '找平销售流程及协议',
  ALL: '效果单全屋销售流程及协议',
}

export const artPaintAgreement = (line: ProductLine): Notice => ({
  key: `art-${line}`,
  title: agreements[line],
})

function soldLines(): ProductLine[] {
  if (isOfWestvale()) return ['ALL']
  const elsewhere = ['westvale', ...(isShowroom() ? [] : ['showroom'])]
  return artLines.filter(line => !elsewhere.includes(brandInfo[line].soldBy ?? ''))
}

/** The agreements of the product lines whose codes the text holds; without a text, of those that the user sells. */
function artPaintRules(codes: string): Notice[] {
  const lines = codes
    ? (Object.keys(agreements) as ProductLine[]).filter(line => codes.includes(line))
    : soldLines()
  return [...lines.map(artPaintAgreement), priceRules]
}

/** What stands behind the notes and help marks of each screen. */
const notices = {
  artPaintStore: { isDelegate: artPaintRules },
  goodsDetails: {
    'isDelegate-Goods': [...goodsRules, priceRules],
    'isDelegate-ArtPaintGoods': artPaintRules,
  },
  sharedGoods: {
    'isDelegate-Goods': [...goodsRules, onlyPrices],
    'isDelegate-ArtPaintGoods': [{ key: 'artPaint' }, onlyPrices],
  },
  order: {
    'isDelegate-Goods': [...goodsRules, priceRules, couponRules],
    'isDelegate-Contract': returnRules,
    'isDelegate-GetMoney': collectionRules,
    'isDelegate-TaxRate': taxRates,
    'isDelegate-ArtPaint': artPaintRules,
    'isDelegate-proofing': noSample,
  },
  contractSureOrder: {
    'isDelegate-Contract': returnRules,
    'isDelegate-GetMoney': collectionRules,
    'isDelegate-TaxRate': taxRates,
  },
  artPaintSureOrder: {
    'isDelegate-GetMoney': collectionRules,
    'isDelegate-ArtPaint': artPaintRules,
    'isDelegate-proofing': noSample,
  },
  myOrderReturns: { 'isDelegate-Return': returnRules },
  myOrderRTdetail: { 'isDelegate-ReturnDetail': returnRules },
}

export type NoticeScreen = keyof typeof notices
export type NoticeType<Screen extends NoticeScreen> = Screen extends NoticeScreen
  ? keyof (typeof notices)[Screen]
  : never

/** `artType` holds the codes of product lines. */
export function noticesOf<Screen extends NoticeScreen>(
  fromView: Screen,
  type: NoticeType<Screen>,
  artType = '',
): Notice[] {
  const found = notices[fromView][type] as Notice[] | ((codes: string) => Notice[])
  return typeof found === 'function' ? found(artType) : found
}
