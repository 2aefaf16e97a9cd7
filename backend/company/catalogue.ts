/*
 * Expands compact tables of products into the flat list of goods that other code looks up, and
 * works out what a store pays for them. The two builders make one record for each size and choice.
 * The groups are then joined, and each record gets its id from its position, so moving an entry
 * changes the ids of others. Wall effects join the list only for lookups by id. `goodsFields`
 * finally turns a record into the fields that the app expects, with the price from `storePrice`.
 */
import type { ListedLine } from '../../src/buying/server-list'
import type { OfferedGift } from '../../src/checkout/gifts'
import type { ShippedGoods } from '../../src/contracts/shipment/draft'
import type { Amount } from '../../src/core/money/amounts'
import type { JobGoodsLine } from '../../src/delivery/job'
import type { ListedGoods } from '../../src/goods/goods'
import type { OrderedLine } from '../../src/orders/goods-lines'
import type { ReturnableOrderLine as ReturnableLine } from '../../src/orders/returns/returnable'
import type { PromotionGoods } from '../../src/wallet/recharge/promotion'
import { drawingUrl, type Shape } from '../drawings'
import { findById, records, refuse, type World } from '../world'
import { findBranchCompany, findStore } from './company'
import { intentDeposit, wallEffects } from './effects'

// The goods that the company sells. Prices are in yuan.

export interface Goods {
  /**
   * Comes from the place in the tables below, not from the entry itself. See `catalogue`.
   */
  id: number
  /**
   * Either the product's own code with its positions added, or a number made from the id.
   */
  sku: string
  name: string
  /**
   * Also opens the name of the goods, since `product` puts it before the given name.
   */
  brand: keyof typeof brands
  /**
   * Decides the unit, the shape of the drawing and, unless a trait or a choice overrides it, the
   * colour.
   */
  type: GoodsType
  /**
   * For goods with a `coverage`, this must begin with the size as a number, such as 5L or 20kg,
   * because `goodsFields` calculates with it.
   */
  specification: string
  /**
   * The price before the factors for the kind and place of a store, which `storePrice` applies.
   */
  price: number
  /**
   * Calculated from the id unless the entry sets it.
   */
  monthSales: number
  /** 0 invalid, 1 enabled, 2 delisted. */
  status: 0 | 1 | 2
  /**
   * The goods can't be ordered, and the shopping cart lists them as delisted. Other delisted goods are sold while
   * stocks last.
   */
  soldOut?: boolean
  /**
   * Six hexadecimal digits without a number sign.
   */
  colour: string
  /** Reserved for customers with a special-supply rank. */
  special?: boolean
  level?: string
  /** Square metres that a litre or a kilo covers. */
  coverage?: number
  /** The method of levelling for which the goods are used, and the kinds of walls. */
  levelling?: { way: keyof typeof levellingWays; walls: (keyof typeof walls)[] }
}

/**
 * The keys are the only brands that the goods below can name, so a new brand must be added here
 * first.
 */
export const brands = { Harlund: 11, Westvale: 12, Norbeck: 13, Telmar: 14, Ostrel: 15 }

/** Second-level categories. `first` is the first-level category. The app's own code uses the ids 19, 22 and 220. */
export const categories = {
  内墙漆: { id: 21, first: 'oil' },
  外墙漆: { id: 23, first: 'oil' },
  木器漆: { id: 24, first: 'oil' },
  基础漆: { id: 220, first: 'oil' },
  涂料调色: { id: 22, first: 'oil' },
  找平基材: { id: 19, first: 'LEVELING' },
  给水: { id: 31, first: 'water' },
  排水: { id: 32, first: 'water' },
  电线: { id: 41, first: 'electric' },
  线管及辅料: { id: 42, first: 'electric' },
  开关插座: { id: 43, first: 'electric' },
  板材: { id: 51, first: 'wood' },
  木工辅料: { id: 52, first: 'wood' },
  铺贴材料: { id: 61, first: 'tile' },
  防水填缝: { id: 62, first: 'tile' },
  定金: { id: 90, first: 'deposit' },
  艺术漆: { id: 95, first: 'art' },
} satisfies Record<string, { id: number; first: string }>

/**
 * `category` must be a key of `categories`, so a misspelt category fails when types are checked.
 */
interface TypeRecord {
  id: number
  category: keyof typeof categories
  unit: string
  shape: Shape
  colour: string
}

/** Third-level categories. The app's own code uses the ids 254, 397, 400 and 465. */
export const types = {
  净味漆: { id: 301, category: '内墙漆', unit: '桶', shape: 'bucket', colour: '7fb59b' },
  儿童漆: { id: 302, category: '内墙漆', unit: '桶', shape: 'bucket', colour: 'f2b56b' },
  抗污漆: { id: 303, category: '内墙漆', unit: '桶', shape: 'bucket', colour: '7ba3cc' },
  弹性漆: { id: 304, category: '外墙漆', unit: 'POT', shape: 'bucket', colour: 'c98f6b' },
  真石漆: { id: 305, category: '外墙漆', unit: 'POT', shape: 'bucket', colour: 'a39b8b' },
  清漆: { id: 306, category: '木器漆', unit: '桶', shape: 'bucket', colour: 'd9a441' },
  白漆: { id: 307, category: '木器漆', unit: '桶', shape: 'bucket', colour: 'd8d8d2' },
  底漆: { id: 308, category: '基础漆', unit: '桶', shape: 'bucket', colour: '9aa7b0' },
  白面漆: { id: 309, category: '基础漆', unit: '桶', shape: 'bucket', colour: 'c5ccd1' },
  色浆: { id: 310, category: '涂料调色', unit: '瓶', shape: 'bucket', colour: 'b04a5a' },
  调色服务: { id: 311, category: '涂料调色', unit: '次', shape: 'card', colour: '8a6bb0' },
  找平石膏: { id: 254, category: '找平基材', unit: '袋', shape: 'bag', colour: '8bb6c9' },
  面层腻子: { id: 397, category: '找平基材', unit: '袋', shape: 'bag', colour: 'a9c48f' },
  辅料工具: { id: 400, category: '找平基材', unit: '件', shape: 'tool', colour: 'd07a3f' },
  界面剂: { id: 465, category: '找平基材', unit: '桶', shape: 'bucket', colour: 'd9c04a' },
  给水管: { id: 501, category: '给水', unit: '根', shape: 'pipe', colour: '6fae6f' },
  给水管件: { id: 502, category: '给水', unit: '个', shape: 'fitting', colour: '6fae6f' },
  排水管: { id: 503, category: '排水', unit: '根', shape: 'pipe', colour: 'b9bec2' },
  排水管件: { id: 504, category: '排水', unit: '个', shape: 'fitting', colour: 'b9bec2' },
  电源线: { id: 511, category: '电线', unit: '卷', shape: 'coil', colour: 'c0392b' },
  网线: { id: 512, category: '电线', unit: '箱', shape: 'coil', colour: 'd6b656' },
  线管: { id: 513, category: '线管及辅料', unit: '根', shape: 'pipe', colour: 'c0392b' },
  线管配件: { id: 514, category: '线管及辅料', unit: '个', shape: 'fitting', colour: 'c0392b' },
  插座: { id: 515, category: '开关插座', unit: '个', shape: 'fitting', colour: 'e4e4df' },
  石膏板: { id: 521, category: '板材', unit: '张', shape: 'board', colour: 'cfc8b8' },
  木板: { id: 522, category: '板材', unit: '张', shape: 'board', colour: 'c89f6a' },
  龙骨: { id: 523, category: '木工辅料', unit: '根', shape: 'pipe', colour: '9ea7ad' },
  钉胶: { id: 524, category: '木工辅料', unit: '盒', shape: 'card', colour: 'a87b4f' },
  瓷砖胶: { id: 531, category: '铺贴材料', unit: '袋', shape: 'bag', colour: '9a8fb8' },
  水泥砂浆: { id: 532, category: '铺贴材料', unit: '袋', shape: 'bag', colour: '8e9499' },
  防水涂料: { id: 533, category: '防水填缝', unit: '桶', shape: 'bucket', colour: '4f86b8' },
  美缝剂: { id: 534, category: '防水填缝', unit: '支', shape: 'fitting', colour: 'b59a5b' },
  涂料定金: { id: 900, category: '定金', unit: '份', shape: 'card', colour: 'b62d29' },
  墙面效果: { id: 950, category: '艺术漆', unit: '平米', shape: 'board', colour: 'c9b79c' },
} satisfies Record<string, TypeRecord>

/**
 * `satisfies` checks the table but keeps its exact keys. With a plain `Record<string, TypeRecord>`
 * annotation this would be any string, and misspelt types would pass.
 */
export type GoodsType = keyof typeof types

/**
 * Goods refer to these ways and to the walls by key, in their `levelling` trait. The numbers are
 * the ids.
 */
export const levellingWays = { 石膏找平: 71, 水泥找平: 72, 腻子收面: 73 }
export const walls = { 红砖墙: 81, 混凝土墙: 82, 旧墙翻新: 83 }

/**
 * An entry in the tables, before `catalogue` gives it an id and, where none is set, its sales.
 */
type Product = Omit<Goods, 'id' | 'monthSales'> & { monthSales?: number }

/** Returns a product once for each size. `sizes` has the price of each size. */
const product = (
  name: string,
  brand: Goods['brand'],
  type: GoodsType,
  sizes: Record<string, number>,
  traits: Partial<Product> = {},
) =>
  Object.entries(sizes).map(([specification, price]): Product => {
    // Sizes come in the order of `Object.entries`: keys that are whole numbers, such as '20' or
    // '110', come first and ascending, the others as written. That order sets ids and codes, so a
    // new size '16' beside '20' and '25' would come first and shift both.
    const { colour } = types[type]
    // The traits are spread last, so they can replace each default, such as the status 1 or the
    // colour of the type.
    return {
      sku: '',
      name: `${brand} ${name}`,
      brand,
      type,
      specification,
      price,
      status: 1,
      colour,
      ...traits,
    }
  })

/**
 * Looked up by the first character of a choice, so that 红 and 红色 give the same colour. Choices
 * that aren't listed, such as 双色 or E0级, keep the colour that the goods had before.
 */
const colours: Record<string, string> = {
  红: 'c0392b',
  黄: 'e0b53a',
  蓝: '2f6db5',
  绿: '5f9a4a',
  白: 'dcdcd6',
}

/**
 * Returns a product that customers can also order by its code, once for each size and choice. The code of the goods is
 * that of the product, followed by the positions of the size and of each choice, counted from 1.
 */
const productWithCode = (
  code: string,
  name: string,
  brand: Goods['brand'],
  type: GoodsType,
  sizes: Record<string, number>,
  ...choices: string[][]
) =>
  choices.reduce(
    (all, options) =>
      all.flatMap(goods =>
        options.map((option, place) => ({
          ...goods,
          sku: `${goods.sku}${place + 1}`,
          specification: `${goods.specification} ${option}`,
          colour: colours[option[0]!] ?? goods.colour,
        })),
      ),
    product(name, brand, type, sizes).map((goods, place) => ({ ...goods, sku: `${code}${place + 1}` })),
  )

/**
 * Each size becomes goods of its own. The first entry gives two: 5L for 268 and 18L for 799. A
 * size added to an entry in the middle therefore moves the ids of all later goods in the group,
 * just as a new product would.
 */
const paints = [
  product('净味五合一内墙漆', 'Harlund', '净味漆', { '5L': 268, '18L': 799 }, { coverage: 6, level: '畅享' }),
  product('竹炭净味内墙漆', 'Harlund', '净味漆', { '5L': 328, '18L': 968 }, { coverage: 6.5, level: '尊享' }),
  product('净味全效内墙漆', 'Westvale', '净味漆', { '5L': 239, '15L': 619 }, { coverage: 5.5 }),
  product('净味三合一内墙漆', 'Norbeck', '净味漆', { '5L': 199, '18L': 588 }, { coverage: 5 }),
  product('水性儿童漆', 'Harlund', '儿童漆', { '1L': 118, '5L': 458 }, { coverage: 6.5, level: '尊享' }),
  product('森林物语儿童漆', 'Westvale', '儿童漆', { '5L': 426 }, { coverage: 6 }),
  product('抗污耐擦洗内墙漆', 'Westvale', '抗污漆', { '5L': 298, '18L': 899 }, { coverage: 6 }),
  product('工程专供内墙漆', 'Harlund', '抗污漆', { '18L': 388, '20L': 418 }, { coverage: 5, special: true }),
  product('臻选专供抗污漆', 'Westvale', '抗污漆', { '5L': 219, '18L': 656 }, { coverage: 6, special: true }),
  product('弹性拉毛外墙漆', 'Harlund', '弹性漆', { '18L': 728 }, { coverage: 4 }),
  product('晴雨外墙漆', 'Norbeck', '弹性漆', { '5L': 226, '18L': 688 }, { coverage: 4.5 }),
  product('仿石真石漆', 'Telmar', '真石漆', { '25kg': 198, '75kg': 560 }, { coverage: 0.3 }),
  product('水性木器清漆', 'Harlund', '清漆', { '1kg': 96, '4kg': 348 }, { coverage: 10 }),
  product('双组份白漆', 'Westvale', '白漆', { '4kg': 286, '10kg': 669 }, { coverage: 9 }),
  product('抗碱封闭底漆', 'Harlund', '底漆', { '5L': 168, '18L': 499 }, { coverage: 8 }),
  product('多功能墙面底漆', 'Westvale', '底漆', { '5L': 148, '15L': 398 }, { coverage: 7.5 }),
  product('白色基础面漆', 'Harlund', '白面漆', { '5L': 188, '18L': 559 }, { coverage: 6 }),
  product('深色基础面漆', 'Harlund', '白面漆', { '5L': 208, '18L': 609 }, { coverage: 6 }),
  product('水性色浆', 'Harlund', '色浆', { 大红: 38, 柠檬黄: 36, 酞菁蓝: 42, 炭黑: 32 }),
  product('电脑调色', 'Harlund', '调色服务', { 浅色: 20, 中色: 45, 深色: 80 }),
  product('经典内墙乳胶漆', 'Norbeck', '净味漆', { '18L': 468 }, { status: 2, monthSales: 455 }),
  product('旧版儿童漆', 'Harlund', '儿童漆', { '5L': 399 }, { status: 0 }),
]

/**
 * Goods share this one `levelling` object, since spreading copies only the top level. Changing it
 * on one of them would change it on the others.
 */
const cement: Partial<Product> = { levelling: { way: '水泥找平', walls: ['红砖墙', '混凝土墙'] } }
/**
 * Entries spread these traits when they add something of their own, such as `coverage`, and
 * otherwise pass them as they are.
 */
const gypsum: Partial<Product> = { levelling: { way: '石膏找平', walls: ['混凝土墙', '旧墙翻新'] } }
/**
 * The only one of the three that suits every kind of wall in `walls`.
 */
const finish: Partial<Product> = { levelling: { way: '腻子收面', walls: ['红砖墙', '混凝土墙', '旧墙翻新'] } }

/**
 * Here `coverage` is per kilo: 0.6 gives a 15kg bag 9 square metres and a 20kg bag 12. The
 * specification of a tool names a group of tools instead of a size, so tools have no `coverage`.
 */
const levelling = [
  product('墙地固二合一', 'Harlund', '界面剂', { '18kg': 158 }, { ...cement, coverage: 5 }),
  product('高渗透墙固', 'Westvale', '界面剂', { '5kg': 58, '18kg': 168 }, { ...gypsum, coverage: 6 }),
  product('轻质找平石膏', 'Harlund', '找平石膏', { '20kg': 32 }, { ...gypsum, coverage: 0.1 }),
  product('机喷找平石膏', 'Westvale', '找平石膏', { '25kg': 36, '40kg': 54 }, gypsum),
  product('专供重质石膏', 'Harlund', '找平石膏', { '30kg': 29 }, { ...gypsum, special: true }),
  product('内墙耐水腻子', 'Harlund', '面层腻子', { '15kg': 38, '20kg': 48 }, { ...finish, coverage: 0.6 }),
  product('柔韧抗裂腻子', 'Westvale', '面层腻子', { '20kg': 52 }, finish),
  product('专供面层腻子', 'Westvale', '面层腻子', { '20kg': 39 }, { ...finish, special: true }),
  product('粗找平腻子', 'Norbeck', '面层腻子', { '20kg': 26 }, { ...finish, status: 2, soldOut: true }),
  product('不锈钢批刀', 'Telmar', '辅料工具', { 墙面工具: 26 }),
  product('滚筒刷9寸', 'Telmar', '辅料工具', { 墙面工具: 18 }),
  product('羊毛刷4寸', 'Telmar', '辅料工具', { 墙面工具: 9.5 }),
  product('铝合金刮尺2米', 'Telmar', '辅料工具', { 墙面工具: 68 }, cement),
  product('自流平消泡滚筒', 'Telmar', '辅料工具', { 地面工具: 88 }),
  product('自流平钉鞋', 'Telmar', '辅料工具', { 地面工具: 45 }),
  product('美纹纸', 'Ostrel', '辅料工具', { 保护材料: 4.8 }),
  product('地面保护膜', 'Ostrel', '辅料工具', { 保护材料: 79 }),
  product('抗碱网格布', 'Ostrel', '辅料工具', { 加固材料: 65 }, cement),
  product('阴阳角护角条', 'Ostrel', '辅料工具', { 加固材料: 3.2 }, finish),
]

// The codes begin with 1. The next digits stand for section, brand, product and size.
const water = [
  productWithCode('1111', 'PPR热水管', 'Westvale', '给水管', {
    '20*2.8': 16.8,
    '25*3.5': 26.5,
    '32*4.4': 42,
  }),
  productWithCode('1112', 'PPR直接', 'Westvale', '给水管件', { '20': 1.6, '25': 2.4, '32': 4.2 }),
  productWithCode('1113', 'PPR90度弯头', 'Westvale', '给水管件', { '20': 2.1, '25': 3.3, '32': 5.6 }),
  productWithCode('1114', 'PPR等径三通', 'Westvale', '给水管件', { '20': 2.8, '25': 4.5, '32': 7.4 }),
  productWithCode('1115', 'PPR内丝弯头', 'Westvale', '给水管件', { '20*1/2': 13.5, '25*1/2': 15.8 }),
  productWithCode('1211', 'PVC排水管', 'Norbeck', '排水管', { '50*2m': 14, '75*2m': 22, '110*2m': 36 }),
  productWithCode('1212', 'PVC排水弯头', 'Norbeck', '排水管件', { '50': 2.6, '75': 4.9, '110': 8.8 }),
  productWithCode('1213', 'PVC存水弯', 'Norbeck', '排水管件', { '50': 9.5, '110': 26 }),
]

/**
 * The place in this list is the last digit of the code. The second size of 阻燃电线 in 蓝 is 2111, 2,
 * 3, so 211123, and costs 318. A new colour belongs at the end, or the existing codes would change
 * their meaning.
 */
const wireColours = ['红', '黄', '蓝', '双色']
/**
 * Written with 色, unlike the colours of wires, because the text becomes part of the specification.
 * The drawings get the same red and blue.
 */
const pipeColours = ['红色', '蓝色']

// The codes begin with 2. The next digits stand for section, brand, product, size and colour.
const electric = [
  productWithCode(
    '2111',
    '阻燃电线',
    'Westvale',
    '电源线',
    { '2.5mm^2': 198, '4mm^2': 318, '6mm^2': 468 },
    wireColours,
  ),
  productWithCode(
    '2112',
    '非阻燃电线',
    'Westvale',
    '电源线',
    { '2.5mm^2': 178, '4mm^2': 288, '6mm^2': 428 },
    wireColours,
  ),
  productWithCode('2113', '超五类网线', 'Norbeck', '网线', { '白色-100米/箱': 228 }),
  productWithCode('2114', '千兆六类网线', 'Telmar', '网线', { '金黄色-100米/箱': 398 }),
  ...(['Westvale', 'Norbeck'] as const).flatMap((brand, place) => {
    // Gives 221 for Westvale and 222 for Norbeck. Both brands get the same products with the same
    // prices.
    const code = `22${place + 1}`
    // The product number has one digit up to 9 and two from 10, so codes can meet. 221131 is the
    // first size of product 13, which has no colours. A third size of product 1 in red would also
    // be 2211, 3, 1. Check for such doubles when adding a size, since `findSku` returns only the
    // first match.
    return [
      productWithCode(`${code}1`, '轻型穿线管', brand, '线管', { '16*3m': 5.2, '20*3m': 6.8 }, pipeColours),
      productWithCode(`${code}2`, '线管直接', brand, '线管配件', { '16*3m': 0.4, '20*3m': 0.5 }, pipeColours),
      productWithCode(`${code}3`, '线管弯头', brand, '线管配件', { '16': 0.6, '20': 0.8 }, pipeColours),
      productWithCode(`${code}4`, '圆三通', brand, '线管配件', { '16': 1.5, '20': 1.8 }, pipeColours),
      productWithCode(`${code}5`, '圆四通', brand, '线管配件', { '16': 1.8, '20': 2.1 }, pipeColours),
      productWithCode(`${code}6`, '50深线盒', brand, '线管配件', { '86*50': 1.9, '80*50': 1.8 }, pipeColours),
      productWithCode(
        `${code}7`,
        '连体开关盒',
        brand,
        '线管配件',
        { '86*50': 2.6, '80*50': 2.5 },
        pipeColours,
      ),
      productWithCode(`${code}8`, '38潜线盒', brand, '线管配件', { '80*38': 1.6 }, pipeColours),
      productWithCode(
        `${code}9`,
        '管卡（线管钉卡）',
        brand,
        '线管配件',
        { '16': 0.2, '20': 0.3 },
        pipeColours,
      ),
      productWithCode(`${code}10`, '锁扣（锁母）', brand, '线管配件', { '16': 0.3, '20': 0.4 }, pipeColours),
      productWithCode(`${code}11`, '管卡（U型卡）', brand, '线管配件', { '20': 0.3, '25': 0.4 }, pipeColours),
      productWithCode(`${code}12`, '弯管弹簧', brand, '线管配件', { '20': 12, '25': 15 }, ['白色']),
      productWithCode(`${code}13`, '黄腊管', brand, '线管配件', { '10*100mm': 0.9, '8*100mm': 0.8 }),
      productWithCode(`${code}14`, '高压管', brand, '线管配件', { '50cm': 6.5 }),
    ]
  }),
  product('五孔插座', 'Telmar', '插座', { '86型': 12.8 }),
  product('一开双控开关', 'Telmar', '插座', { '86型': 11.5 }),
  product('16A空调插座', 'Telmar', '插座', { '86型': 15.6 }),
]

// The codes begin with 31. The next digits stand for product, size and further choices.
const wood = [
  productWithCode('311', '普通石膏板', 'Ostrel', '石膏板', { '9.5mm': 26, '12mm': 33 }),
  productWithCode('312', '防潮石膏板', 'Ostrel', '石膏板', { '9.5mm': 38, '12mm': 46 }),
  productWithCode('313', '杉木芯板', 'Norbeck', '木板', { '15mm': 148, '17mm': 168 }, ['E0级', 'E1级']),
  productWithCode('314', '多层板', 'Norbeck', '木板', { '9mm': 86, '12mm': 108, '18mm': 146 }, [
    'E0级',
    'E1级',
  ]),
  productWithCode(
    '315',
    '轻钢龙骨',
    'Ostrel',
    '龙骨',
    { '38主骨': 11, '50副骨': 9.5 },
    ['0.6厚', '0.8厚'],
    ['3米', '4米'],
  ),
  productWithCode('316', '直钉', 'Telmar', '钉胶', { F20: 8.5, F30: 9.8 }),
  productWithCode('317', '白乳胶', 'Harlund', '钉胶', { '5kg': 45, '18kg': 138 }),
]

// The codes begin with 32. The next digits stand for product, size and further choices.
const tile = [
  productWithCode('321', '强力瓷砖胶', 'Harlund', '瓷砖胶', { '20kg': 36, '25kg': 43 }, ['灰色', '白色']),
  productWithCode('322', '玻化砖背胶', 'Harlund', '瓷砖胶', { '5kg': 88, '10kg': 158 }),
  productWithCode('323', '抹面砂浆', 'Ostrel', '水泥砂浆', { '25kg': 16, '40kg': 24 }),
  productWithCode('324', '普通硅酸盐水泥', 'Ostrel', '水泥砂浆', { '50kg': 28 }),
  productWithCode('325', '柔性防水涂料', 'Harlund', '防水涂料', { '10kg': 186, '18kg': 318 }, [
    '绿色',
    '蓝色',
  ]),
  productWithCode('326', '双组份美缝剂', 'Westvale', '美缝剂', { '400ml': 58 }, ['银灰', '贵族金', '瓷白']),
]

/** Customers can pay this deposit before they choose their paint. The app finds it by its `sku`. */
const deposit = [product('涂料定金', 'Harlund', '涂料定金', { 每份: 1000 }, { sku: 'QDR-DJ', monthSales: 0 })]

/**
 * The place of a group gives the thousands of its ids: the deposit is 1, paints start at 1001,
 * levelling goods at 2001 and tile goods at 6001. A new group belongs at the end, or the ids of
 * the groups after it change.
 */
const groups = [deposit, paints, levelling, water, electric, wood, tile]

// New goods belong at the end of their group, so that the others keep their ids.
export const catalogue = records(() =>
  groups.flatMap((group, place) =>
    group.flat().map((goods, index): Goods => {
      // There is room for 1000 goods in a group. One more would take the first id of the next
      // group.
      const id = place * 1000 + index + 1
      // The entry is spread after the calculated sales, so its own figure wins, even the deposit's
      // 0. The id comes later, so that nothing replaces it. The first paint has id 1001, sales of
      // 37037 % 400 = 237 and, as it has no code of its own, the sku 8001001.
      return { monthSales: (id * 37) % 400, ...goods, id, sku: goods.sku || String(8_000_000 + id) }
    }),
  ),
)

/** Effects for walls. The app sells them separately, but shows their details like those of other goods. */
const effects = [...wallEffects, intentDeposit].map(({ retailPrice, ...one }): Goods => ({
  status: 1,
  ...one,
  price: retailPrice,
  brand: 'Harlund',
  type: '墙面效果',
  specification: '平米',
  monthSales: 0,
}))

/**
 * Effects bring their own ids, which must differ from all ids in the catalogue, or a lookup could
 * return the wrong goods.
 */
const allGoods = records(world => [...catalogue(world), ...effects])

/**
 * Finds wall effects as well as the goods of the catalogue.
 */
export const findGoods = (world: World, id?: number | string) => findById(allGoods(world), id, '商品不存在')

/**
 * Searches the catalogue alone, so the code of a wall effect is refused. So is a missing code,
 * because all goods here have one.
 */
export const findSku = (world: World, sku?: string) =>
  catalogue(world).find(goods => goods.sku === sku) ?? refuse(`商品编码${sku}不存在`)

/** Rounds an amount in yuan to whole fen. */
export const yuan = (amount: number) => Math.round(amount * 100) / 100

/** Missing amounts count as 0. */
export const sum = (amounts: Amount[]) =>
  yuan(amounts.reduce<number>((total, amount) => total + (Number(amount) || 0), 0))

/** Decoration companies pay 5 % less, stores outside Chengdu 2 % more. */
export function storePrice({ price }: Goods, storeId?: number | string) {
  // Without a store there is nothing to adjust, so this is the price from the tables.
  if (!storeId) return price
  // An unknown store is refused, so that it isn't quietly charged the plain price.
  const { type, company } = findStore(storeId) ?? refuse('门店不存在')
  // Both factors can apply, and the result is rounded once at the end. Goods for 268 cost a
  // decoration company 254.6 in Chengdu and 268 * 0.95 * 1.02 = 259.69 elsewhere, and another
  // store outside Chengdu 273.36.
  return yuan(price * (type === 'ZS' ? 0.95 : 1) * (findBranchCompany(company).cityId === 1 ? 1 : 1.02))
}

/**
 * The names that all the lists below have in common.
 */
type Named = 'sku' | 'goodsSpecification' | 'coverImageUri'

/** The fields that records of goods have in the app's different lists. */
type GoodsFacts = Pick<
  ListedGoods,
  | Named
  | 'goodsName'
  | 'goodsUnit'
  | 'markPrice'
  | 'retailPrice'
  | 'priceType'
  | 'goodsStatus'
  | 'workArea'
  | 'workCost'
> &
  Pick<ListedLine, Named | 'skuName' | 'goodsUnit' | 'markPrice' | 'priceType' | 'goodsStatus'> &
  Pick<OrderedLine | ReturnableLine | JobGoodsLine, Named | 'skuName' | 'goodsUnit'> &
  Pick<ShippedGoods, Named | 'goodsUnit' | 'markPrice' | 'retailPrice'> &
  Pick<OfferedGift, Named | 'skuName'> &
  Pick<PromotionGoods, Named | 'goodsName'>

/** Includes the price in this store. */
export function goodsFields(goods: Goods, storeId?: number | string) {
  const { unit, shape } = types[goods.type]
  // The app gets both prices: this one as `markPrice`, and the one before the store's factors as
  // `retailPrice`. The cost per square metre uses this one.
  const price = storePrice(goods, storeId)
  // `parseFloat` reads the number at the start of the specification and ignores the unit. 5L with
  // a coverage of 6 gives 30 square metres, which at 268 cost 8.93 each. With 6.5 the area is
  // 32.5, rounded to 33. Goods without `coverage` get neither an area nor a cost.
  const workArea = goods.coverage && Math.round(goods.coverage * parseFloat(goods.specification))
  // `satisfies` checks these values against the field types of all the lists at once, while
  // callers still get the exact type of the object. A field that one list needs in another form
  // shows up here as a type error.
  return {
    sku: goods.sku,
    skuName: goods.name,
    goodsName: goods.name,
    goodsSpecification: goods.specification,
    goodsUnit: unit,
    markPrice: price,
    retailPrice: goods.price,
    coverImageUri: drawingUrl(shape, goods.colour, goods.brand),
    goodsStatus: goods.status,
    priceType: goods.special ? 'A' : 'COMMON',
    workArea,
    workCost: workArea && yuan(price / workArea),
  } satisfies GoodsFacts
}
