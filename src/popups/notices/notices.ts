/*
 * Decides which notices a screen shows, and in which order. A table maps a screen and a type to a
 * fixed list or to a function that builds the list from product line codes or, without codes, from
 * the signed-in user. The results hold keys and optional headings, and the texts themselves are
 * looked up by key elsewhere.
 */
import { artLines, brandInfo, type ProductLine } from '@/core/trade/art-lines'
import { isWestvaleUser, isShowroomUser } from '@/core/rules'

/** A notice on a screen. `key` finds the text, and `title` replaces the heading of the text. */
export interface NoticeHeading {
  key: string
  title?: string
}

const priceRules: NoticeHeading = { key: 'goods4', title: '商品价格条件：' }
/** The rules about prices for people outside the app. The other rules don't concern them. */
const pricesForOutsiders: NoticeHeading = { ...priceRules, key: 'prices' }
const couponRules: NoticeHeading = { key: 'coupons', title: '产品券订单注意事项：' }

/**
 * `goods2` and `goods3` carry no title because their texts continue the numbered sections that
 * `goods1` begins.
 */
const returnsAndRefunds: NoticeHeading[] = [
  { key: 'goods1', title: '退换货条件及流程：' },
  { key: 'goods2' },
  { key: 'goods3' },
  { key: 'money', title: '退款注意事项：' },
]
export const returnRules = [...returnsAndRefunds, couponRules]

const goodsRules: NoticeHeading[] = [
  { key: 'logistics1', title: '物流配送协议' },
  { key: 'logistics2' },
  { key: 'logistics3' },
  { key: 'logistics4' },
  ...returnsAndRefunds,
]

const collectionRules: NoticeHeading[] = [{ key: 'getMoney', title: '代收款规则说明' }]
const taxRates: NoticeHeading[] = [{ key: 'taxRate' }]
const noSample: NoticeHeading[] = [{ key: 'noSample' }]

/**
 * The record type demands a title for every product line. The order of the entries is also the
 * order of the notices when codes are given.
 */
const agreements: Record<ProductLine, string> = {
  MV: 'Morvane艺术漆销售流程及协议',
  QDR: '公装艺术漆销售流程及协议',
  SN: '主题墙绘销售流程及协议',
  WV: 'Westvale效果销售流程及协议',
  YJ: '原浆销售流程及协议',
  ZP: '找平销售流程及协议',
  ALL: '效果单全屋销售流程及协议',
}

/**
 * The prefix must stay as it is, because the agreement texts are looked up by keys such as
 * `art-MV`.
 */
export const artPaintAgreementHeading = (line: ProductLine): NoticeHeading => ({
  key: `art-${line}`,
  title: agreements[line],
})

function soldLines(): ProductLine[] {
  if (isWestvaleUser()) return ['ALL']
  // Lists the sellers whose lines this user doesn't sell. A showroom user keeps the showroom's
  // lines, so just "westvale" remains. A line without `soldBy` becomes an empty string, which is
  // never in the list, so everyone who gets this far sells it.
  const elsewhere = ['westvale', ...(isShowroomUser() ? [] : ['showroom'])]
  return artLines.filter(line => !elsewhere.includes(brandInfo[line].soldBy ?? ''))
}

/** Without codes, returns the agreements for the lines that the user sells. */
function artPaintRules(codes: string): NoticeHeading[] {
  // Looks for each known code inside the string, so separators and the order of the codes don't
  // matter: "SN,MV," gives MV, then SN. Unknown codes such as "XX" match nothing, and then the
  // price rules stand alone.
  const lines = codes
    ? (Object.keys(agreements) as ProductLine[]).filter(line => codes.includes(line))
    : soldLines()
  return [...lines.map(artPaintAgreementHeading), priceRules]
}

/** The notices that open when the user taps a note or a help mark of a screen. */
const noticesByScreen = {
  artPaintStore: { isDelegate: artPaintRules },
  goodsDetails: {
    'isDelegate-Goods': [...goodsRules, priceRules],
    'isDelegate-ArtPaintGoods': artPaintRules,
  },
  sharedGoods: {
    'isDelegate-Goods': [...goodsRules, pricesForOutsiders],
    'isDelegate-ArtPaintGoods': [{ key: 'artPaint' }, pricesForOutsiders],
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

export type NoticeScreen = keyof typeof noticesByScreen
/**
 * The condition looks redundant, but it makes the type distribute over a union of screens. A plain
 * `keyof` on a union would accept just the types that all those screens share.
 */
export type NoticeType<Screen extends NoticeScreen> = Screen extends NoticeScreen
  ? keyof (typeof noticesByScreen)[Screen]
  : never

/** `artType` contains the codes of product lines. */
export function noticesOfScreen<Screen extends NoticeScreen>(
  fromView: Screen,
  type: NoticeType<Screen>,
  artType = '',
): NoticeHeading[] {
  const found = noticesByScreen[fromView][type] as NoticeHeading[] | ((codes: string) => NoticeHeading[])
  // A fixed list is the table's own array, shared between calls and partly between screens, so
  // callers must not change it. Fixed lists ignore `artType`.
  return typeof found === 'function' ? found(artType) : found
}
