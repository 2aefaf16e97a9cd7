import { ref } from 'vue'
import { moneyText, numberText, roundTo, sum, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { me, type User } from '@/core/user'
import { openByNumber } from '@/orders/open'
import { toast } from '@/platform/dialogs'
import type { Opener } from '@/platform/use-view'
import {
  barrels,
  isGrade,
  levelling,
  overview,
  type Figures,
  type ProductLine,
  type Sales,
  type Section,
} from './figures'
import { sentChoices, type Filters } from './filters'
import { lineOf, noOrders, numberOf, orderHeads, orderLine, ordersAtATime, type Order } from './orders'
import { productLines } from './product-lines'
import { leadsStore } from './retail-filters'

// What stores have sold to their customers.

interface Terms {
  /** "old": as finance counts; "new": as sellers are assessed. */
  version?: 'old' | 'new'
  lines?: ProductLine[]
  /** Levelling compound has a table of its own. */
  hasLevelling?: boolean
}

const word = '财务销量'

export function useRetail(
  filters: Filters,
  viewer: User | undefined,
  { version, lines = productLines, hasLevelling = true }: Terms,
): Sales {
  const isAssessment = version === 'new'

  async function askOrders(fields: object, row: string, page: number) {
    const asked = isGrade(row)
      ? { flag: 'TS', gradeType: row, ...barrelScope() }
      : { flag: 'XL', XLProductType: lineOf(row) }
    const all = { ...sender(), ...fields, ...asked, page, size: ordersAtATime }
    const list = (await post<Order[] | undefined>('/app/statistics/personal/XLDetail', all)) ?? []
    return list.map(order => orderLine(order, row, view => open(view, order)))
  }

  /** Whoever leads a store sees the barrels of all of it, a seller his own. */
  function barrelScope() {
    if (leadsStore(viewer)) return { storeId: filters.offered.storeId![0]?.id ?? '' }
    return viewer?.sellerType === 'SELLER' ? { empId: me().userId } : {}
  }

  function open(view: Opener, order: Order) {
    const isOthers = String(order.empId) !== String(me().userId)
    if (isOthers && leadsStore(viewer)) toast('店长不能查看他人订单详情!')
    else openByNumber(view, numberOf(order), { isButton: 'no' })
  }

  return {
    filters,
    round: filters.round,
    fields: () => ({ ...sentChoices(filters.chosen), meberType: '', dzUserId: '', version }),
    figures: fields => askRetail('XL', fields),
    barrels: fields => askRetail('TS', fields),
    take: filters.take,
    sections: [
      overview(
        lines,
        word,
        '（1、不含加盟批发销量及运费；2、直营效果销量未扣除设计师返佣金额。)。',
        isAssessment,
      ),
      barrels(word, isAssessment),
      ...(hasLevelling ? [levelling(word)] : []),
      effects,
    ],
    ticked: ref(['TL']),
    orders: {
      heads: row => orderHeads(row, word),
      ask: askOrders,
      size: ordersAtATime,
      none: noOrders,
    },
  }
}

/** Sales ("XL"), barrels by grade ("TS") or the number of members ("HYS"). */
export async function askRetail<Answer extends object = Figures>(flag: 'XL' | 'TS' | 'HYS', fields: object) {
  const answer = await post<Answer | undefined>('/app/statistics/personal/new', {
    ...sender(),
    ...fields,
    flag,
  })
  if (!answer) throw new Refusal({ code: 0 })
  return answer
}

function sender() {
  const { userId: sellerId, identityType } = me()
  return { sellerId, identityType }
}

// Work on walls, which is counted in orders and square metres

const works = [
  { code: 'MV', title: '效果-Morvane艺术漆', orders: 'mvOrderNum', area: 'mvQty' },
  { code: 'QDRXG', title: '效果-公装艺术漆', orders: 'qdrxgOrderNum', area: 'qdrxgQty' },
  { code: 'WV', title: '效果-Westvale', orders: 'wvOrderNum', area: 'wvQty' },
  { code: 'SN', title: '效果-主题墙绘', orders: 'snOrderNum', area: 'snQty' },
  { code: 'YJ', title: '效果-原浆', orders: 'yjOrderNum', area: 'yjQty' },
]

const whole = (value: Amount) => Math.trunc(Number(value ?? 0))
const areaText = (value: Amount) => moneyText(roundTo(value))

const effects: Section = {
  title: '效果产品销售数据',
  totals: [
    {
      label: '实际订单数量',
      unknown: '-',
      // An order can be for several lines.
      text: figures =>
        numberText(
          'allOrderNum' in figures
            ? whole(figures.allOrderNum)
            : sum(works.map(({ orders }) => whole(figures[orders]))),
        ),
    },
    {
      label: '面积平数',
      unknown: '-M²',
      text: figures => `${areaText(sum(works.map(({ area }) => figures[area])))}M²`,
      aside: () => '。',
    },
  ],
  note: '（面积平数不含补单面积。若有问题，请随时来电询问）',
  heads: ['产品名称', '产品线订单数', '面积平数(M²)'],
  rows: works.map(({ code, title, orders, area }) => ({
    code: `${code}-area`,
    title,
    cells: figures => [numberText(whole(figures[orders])), areaText(figures[area])],
  })),
}
