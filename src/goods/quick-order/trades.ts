// The goods of the quick order, and their codes. A code consists of the section's code and the positions of the brand,
// the product and the options in their lists, counted from 1. The back-end has the same lists, so only add new entries
// at the end of a list.

export interface Trade {
  title: string
  /** The store key of the chosen goods. */
  key: '$waterFastGoods' | '$eleFastGoods' | '$woodFastGoods' | '$tileFastGoods'
  /** Keeps the chosen goods after the screen was closed. */
  keepsGoods?: boolean
  /**
   * The index of the list in `lists` whose options each have a quantity. In all other lists, the user chooses one
   * option.
   */
  countedList?: number
  sections: TradeSection[]
}

export interface TradeSection {
  title: string
  code: string
  /** If missing, the goods' codes have no digit for the brand. */
  brands?: string[]
  rows: ProductRow[]
}

export interface ProductRow {
  /** If there are several products, the user chooses one. */
  products: string[]
  /** The position of the first product in the section, counted from 1. */
  first: number
  /** The lists of options, such as sizes, qualities and colours. */
  lists: string[][]
}

const productRow = (first: number, products: string[], ...lists: string[]): ProductRow => ({
  products,
  first,
  lists: lists.map(list => list.split(' ')),
})

const productRows = (products: Record<string, string[]>) =>
  Object.entries(products).map(([name, lists], place) => productRow(place + 1, [name], ...lists))

const water: TradeSection[] = [
  {
    title: '给水',
    code: '11',
    brands: ['Westvale'],
    rows: productRows({
      PPR热水管: ['20*2.8 25*3.5 32*4.4'],
      PPR直接: ['20 25 32'],
      PPR90度弯头: ['20 25 32'],
      PPR等径三通: ['20 25 32'],
      PPR内丝弯头: ['20*1/2 25*1/2'],
    }),
  },
  {
    title: '排水',
    code: '12',
    brands: ['Norbeck'],
    rows: productRows({
      PVC排水管: ['50*2m 75*2m 110*2m'],
      PVC排水弯头: ['50 75 110'],
      PVC存水弯: ['50 110'],
    }),
  },
]

const wires = productRow(1, ['阻燃', '非阻燃'], '2.5mm^2 4mm^2 6mm^2', '红 黄 蓝 双色')

const electric: TradeSection[] = [
  {
    title: '电线',
    code: '21',
    brands: ['国标'],
    rows: [
      // Three times the same, so that the user can order wires of three sizes.
      wires,
      wires,
      wires,
      productRow(3, ['Norbeck 超五类网线'], '白色-100米/箱'),
      productRow(4, ['Telmar 千兆六类网线'], '金黄色-100米/箱'),
    ],
  },
  {
    title: '线管及辅料',
    code: '22',
    brands: ['Westvale', 'Norbeck'],
    rows: productRows({
      轻型穿线管: ['16*3m 20*3m', '红色 蓝色'],
      线管直接: ['16*3m 20*3m', '红色 蓝色'],
      线管弯头: ['16 20', '红色 蓝色'],
      圆三通: ['16 20', '红色 蓝色'],
      圆四通: ['16 20', '红色 蓝色'],
      '50深线盒': ['86*50 80*50', '红色 蓝色'],
      连体开关盒: ['86*50 80*50', '红色 蓝色'],
      '38潜线盒': ['80*38', '红色 蓝色'],
      '管卡（线管钉卡）': ['16 20', '红色 蓝色'],
      '锁扣（锁母）': ['16 20', '红色 蓝色'],
      '管卡（U型卡）': ['20 25', '红色 蓝色'],
      弯管弹簧: ['20 25', '白色'],
      黄腊管: ['10*100mm 8*100mm'],
      高压管: ['50cm'],
    }),
  },
]

const wood: TradeSection = {
  title: '木工材料',
  code: '31',
  rows: productRows({
    普通石膏板: ['9.5mm 12mm'],
    防潮石膏板: ['9.5mm 12mm'],
    杉木芯板: ['15mm 17mm', 'E0级 E1级'],
    多层板: ['9mm 12mm 18mm', 'E0级 E1级'],
    轻钢龙骨: ['38主骨 50副骨', '0.6厚 0.8厚', '3米 4米'],
    直钉: ['F20 F30'],
    白乳胶: ['5kg 18kg'],
  }),
}

const tile: TradeSection = {
  title: '瓦工材料',
  code: '32',
  rows: productRows({
    强力瓷砖胶: ['20kg 25kg', '灰色 白色'],
    玻化砖背胶: ['5kg 10kg'],
    抹面砂浆: ['25kg 40kg'],
    普通硅酸盐水泥: ['50kg'],
    柔性防水涂料: ['10kg 18kg', '绿色 蓝色'],
    双组份美缝剂: ['400ml', '银灰 贵族金 瓷白'],
  }),
}

export const trades = {
  water: { title: '水', key: '$waterFastGoods', countedList: 0, sections: water },
  electric: { title: '电', key: '$eleFastGoods', countedList: 1, sections: electric },
  wood: { title: '木', key: '$woodFastGoods', sections: [wood] },
  tile: { title: '瓦', key: '$tileFastGoods', sections: [tile] },
  /** Has one quantity for each product, instead of one for each option. */
  olderWater: { title: '水', key: '$waterFastGoods', keepsGoods: true, sections: water },
} satisfies Record<string, Trade>

/** The chosen options of a product, as positions in their lists. */
export interface ChosenOptions {
  brand: number
  product: number
  options: number[]
}

/** Returns the code of the goods, their name, and the text of the chosen options. */
export function identifyGoodsByOptions(
  section: TradeSection,
  row: ProductRow,
  { brand, product, options }: ChosenOptions,
) {
  const places = [...(section.brands ? [brand] : []), row.first - 1 + product, ...options]
  return {
    goodcode: section.code + places.map(place => place + 1).join(''),
    skuName: row.products[product]!,
    specif: [section.brands?.[brand], ...row.lists.map((list, place) => list[options[place]!])]
      .filter(Boolean)
      .join(' '),
  }
}
