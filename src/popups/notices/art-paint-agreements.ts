import { artLineTraits, type ProductLine } from '@/core/trade/art-lines'
import type { Company } from '@/core/user/codes'
import { isInChengdu, userBelongsTo, isTarnwickUser } from '@/core/rules'
import { currentUser } from '@/core/user'
import { withItemNumbers, type NoticeText } from './notice-text'

// The sales agreements for art paint. All have the same nine items, but each company has its own amounts for each
// product line.

type Terms = [
  /** The first two items of the agreement: the lowest price of a site. */
  minimum: [string, string],
  deposit: '每单500元' | '每单600元' | '每单1000元' | '每件600元',
  /** The first payment, in per cent of the order. */
  firstPayment: number,
  /**
   * The rule for orders below 5000 yuan. "全屋" stands for orders of a whole house: they have no such rule, and their
   * deposit doesn't reduce the last payment.
   */
  smallOrders: '一次付清全款' | '不收首付款' | '全屋',
  kind: '服务订单' | '定制产品',
]

/** The terms that some of the companies use. */
type CompanyTerms = [companies: Company[], Terms]

function agreement([minimum, deposit, firstPayment, smallOrders, kind]: Terms) {
  const isWholeHouse = smallOrders === '全屋'
  return withItemNumbers([
    ...minimum,
    `支付定金（${deposit}）后，Quendry安排人员到工地做基检；`,
    '基检合格后，Quendry不履行义务的，双倍返还定金；下单人不履行义务的，定金不予退还；',
    `基检后双方确认施工的，先支付不低于订单金额${firstPayment}%的首付款；` +
      (isWholeHouse ? '' : `订单金额不足5000元的，${smallOrders}；`) +
      '涂料调色后不能更改颜色，需要更改的，费用由客户承担；',
    '完工并签署验收单后，付清尾款；',
    `${isWholeHouse ? '优惠' : '优惠和定金'}在尾款中结算；`,
    `本订单为${kind}，下单后不能取消，已收费用不予退还；基检前只付了定金的订单除外；`,
    '下单即表示客户已阅读并同意以上条款。',
  ])
}

const minimumByArea = (site: string, least: string, where: string): Terms[0] => [
  `${site}${least}起做，不足的按${least}计费；有多种效果（产品）的，各效果按自身的面积和单价计费，不足的面积按${where}中单价最高的效果计费；`,
  `各效果的面积合计超过${least}的，按各自的面积和单价计费；`,
]
const minimumPerSite = (squareMetres: number) =>
  minimumByArea('每个工地', `${squareMetres}平方米`, '该产品线')
const minimumForWholeHouse = (least: string) => minimumByArea('全屋效果，每个工地', least, '订单')

const series: Terms[0] = [
  '每个工地，“畅享”系列最低收费3500元，“尊享”系列最低收费5000元，单一效果（特殊）系列的最低收费按效果而定（如4700元、5500元）；其他效果15平方米起做，不足的面积按该产品线中单价最高的效果计费；',
  '只选一个系列的，不低于该系列的最低收费；选两个及以上单一效果系列的，不低于各系列最低收费之和；同时选“畅享”和“尊享”的，不低于5000元；单一效果系列不与其他系列合并计算；',
]
const rawSlurry: Terms[0] = ['每个工地最低收费2567元；', '有多种效果的，商品总额不足2567元时，按2567元收费；']

const zhengzhou: Company[] = ['zhengzhou', 'zhengzhouWestvale', 'zhengzhouDecoration']
const ashcombe: Company[] = ['ashcombe', 'eastmere', 'sichuanHall']
const westvale: CompanyTerms = [
  ['westvale'],
  [minimumForWholeHouse('20平方米'), '每单500元', 80, '全屋', '定制产品'],
]

/**
 * Returns each company's terms for Morvane paint, or for art paint in public buildings. Both have the same terms in
 * most companies. In the others, only the minimum differs: `lineMinimum`.
 */
const paintTerms = (lineMinimum: Terms[0], inChengdu: boolean): CompanyTerms[] => [
  [zhengzhou, [minimumPerSite(12), '每单1000元', 60, '一次付清全款', '服务订单']],
  [
    ['shaanxi', 'chongqing'],
    [minimumPerSite(15), '每单600元', 60, '一次付清全款', '服务订单'],
  ],
  [ashcombe, [inChengdu ? lineMinimum : minimumPerSite(15), '每单600元', 80, '一次付清全款', '服务订单']],
  [['chengduDecoration'], [lineMinimum, '每单600元', 60, '一次付清全款', '服务订单']],
  [['guizhou'], [minimumPerSite(10), '每单500元', 70, '一次付清全款', '服务订单']],
  westvale,
]

interface Line {
  subTitle: string
  name: string
  terms?: (inChengdu: boolean) => CompanyTerms[]
}

const lines: Record<`art-${ProductLine}`, Line> = {
  'art-MV': {
    subTitle: 'Morvane艺术漆销售流程',
    name: '艺术漆',
    terms: inChengdu => paintTerms(series, inChengdu),
  },
  'art-QDR': {
    subTitle: '公装艺术漆销售流程',
    name: '艺术漆',
    terms: inChengdu => paintTerms(minimumPerSite(300), inChengdu),
  },
  'art-SN': {
    subTitle: '主题墙绘销售流程',
    name: '主题墙绘',
    terms: () => [
      [zhengzhou, [minimumPerSite(10), '每件600元', 60, '不收首付款', '服务订单']],
      [['shaanxi'], [minimumPerSite(10), '每件600元', 60, '一次付清全款', '服务订单']],
      [ashcombe, [minimumPerSite(10), '每件600元', 80, '不收首付款', '定制产品']],
      [['guizhou'], [minimumPerSite(10), '每件600元', 70, '不收首付款', '定制产品']],
      [
        ['chengduDecoration', 'chongqing', 'eastmereDistricts', 'norwell'],
        [minimumPerSite(10), '每件600元', 60, '不收首付款', '定制产品'],
      ],
      westvale,
    ],
  },
  'art-WV': {
    subTitle: 'Westvale销售流程',
    name: 'Westvale',
    terms: () => [
      [['zhengzhouWestvale'], [minimumForWholeHouse('10平方米'), '每单1000元', 60, '全屋', '定制产品']],
      westvale,
    ],
  },
  'art-YJ': {
    subTitle: '原浆销售流程',
    name: '原浆',
    terms: inChengdu => [
      [
        ['zhengzhou', 'zhengzhouDecoration'],
        [minimumPerSite(30), '每单1000元', 60, '一次付清全款', '服务订单'],
      ],
      [['shaanxi'], [minimumPerSite(10), '每单600元', 60, '一次付清全款', '服务订单']],
      [ashcombe, [inChengdu ? rawSlurry : minimumPerSite(15), '每件600元', 80, '不收首付款', '定制产品']],
      [['chengduDecoration'], [rawSlurry, '每单600元', 60, '一次付清全款', '定制产品']],
      [['guizhou'], [minimumPerSite(10), '每单500元', 70, '一次付清全款', '定制产品']],
    ],
  },
  'art-ZP': { subTitle: '效果单找平销售流程', name: '效果单找平' },
  'art-ALL': {
    subTitle: '效果单全屋销售流程',
    name: '效果单全屋',
    terms: () => [
      [
        ['westvale'],
        [minimumForWholeHouse('30平方米（只有一个产品线的20平方米）'), '每单500元', 80, '全屋', '定制产品'],
      ],
    ],
  },
}

/**
 * Returns the agreement of the signed-in user's company for a product line. Returns nothing if the key names no product
 * line.
 */
export function artPaintAgreementText(key: string): Partial<NoticeText> | undefined {
  const line = (lines as Partial<Record<string, Line>>)[key]
  if (!line) return undefined
  const { subTitle, name, terms } = line
  if (isTarnwickUser() && artLineTraits(key.replace('art-', '')).hasTarnwicksLeast)
    return { subTitle, tipsArray: ['Corvale生活效果店的订单，不足1200元的按1200元结算，定金1200元。'] }
  const { number, structureName = '' } = currentUser() ?? {}
  const own = terms?.(isInChengdu()).find(([companies]) => userBelongsTo(...companies))
  const none = `${(number && structureName) || ''}还没有${name}相关协议！`
  return { subTitle, tipsArray: own ? agreement(own[1]) : [none] }
}
