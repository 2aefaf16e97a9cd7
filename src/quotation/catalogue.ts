// Goods and work that can be quoted for a room. The list is part of the app.

/** The categories, with the parts of each. Some have no parts. */
export const quotationCategories: Record<string, string[] | undefined> = {
  墙面套餐: ['小包套餐', '墙面翻新', '保温层处理', '乳胶漆改色'],
  局部套餐: ['卫生间改造', '厨房改造', '套餐附加项', '阳台改造'],
  墙面材料: [
    '乳胶漆',
    '木器漆',
    'Morvane艺术漆',
    'Solenne墙绘',
    '其它艺术墙效',
    '基层辅材',
    '墙面辅料',
    '墙面工具',
  ],
  成品主材: ['瓷砖', '木地板', '脚线和扣条', '墙纸墙布', '硅藻泥', '窗帘', '吊顶', '装饰线条', '卫浴洁具'],
  定制主材: undefined,
  水电工: undefined,
  木工: undefined,
  泥瓦工: undefined,
  油工: undefined,
  安装工: undefined,
  拆除工: undefined,
  措施项: undefined,
}

/**
 * One row of a price list. `price` is text, as one row has 自定义 instead of a number, so code that
 * calculates with it must cope with words. `id` is what the list of packages answers, so it must
 * be unique.
 */
interface Item {
  id: string
  name: string
  sku: string
  spec?: string
  unit: string
  price: string
  /** Usually the minimum charge. */
  note?: string
}

/**
 * Shared by the paints that have a surcharge for colours. The rule exists here only as text: with
 * 5 colours, 2 are above the 3 included, which makes 200元 more.
 */
const paintNote = '底漆使用同品牌抗碱底漆，颜色限色卡内浅色系；超过3个颜色，每增加1个加收100元'
/**
 * Fills in what the paints have in common. `sku` is passed without its prefix, so 'JW51' becomes
 * 'GS-JW51'. A paint without `note`, such as the last one below, has no remark.
 */
const paint = (id: string, name: string, sku: string, price: string, note?: string): Item => ({
  id,
  name,
  sku: `GS-${sku}`,
  spec: '1底2面',
  unit: 'm²',
  price,
  note,
})

/**
 * The ids run on through the groups, from '0001' to '0014'. An answer holds ids without their
 * group, so a new item needs an id that no group has yet.
 */
export const packages: { title: string; items: Item[] }[] = [
  {
    title: '小包套餐',
    items: [
      {
        id: '0001',
        name: '小包套餐',
        sku: 'TC-XB',
        unit: '10m²内',
        price: '自定义',
        note: '最低收费1500元',
      },
    ],
  },
  {
    title: '出租房套餐',
    items: [
      { id: '0002', name: '出租房套餐', sku: 'TC-CZF', unit: 'm²', price: '24', note: '最低收费1500元' },
    ],
  },
  {
    title: '墙面翻新',
    items: [
      { id: '0003', name: '修补型', sku: 'TC-XBX', unit: 'm²', price: '58' },
      { id: '0004', name: '满批型', sku: 'TC-MPX', unit: 'm²', price: '78' },
      { id: '0005', name: '毛坯型', sku: 'TC-MPX01', unit: 'm²', price: '88' },
      { id: '0006', name: '铲除型', sku: 'TC-CCX', unit: 'm²', price: '98' },
    ],
  },
  {
    title: '保温层处理',
    items: [
      {
        id: '0007',
        name: '保温层石膏修复',
        sku: 'TC-BWCSGX',
        unit: 'm²',
        price: '188',
        note: '最低收费4000',
      },
      {
        id: '0008',
        name: '保温层石膏板修复',
        sku: 'TC-BWCSGBX',
        unit: 'm²',
        price: '238',
        note: '最低收费7000',
      },
    ],
  },
  {
    title: '乳胶漆改色',
    items: [
      paint('0009', 'Harlund 净味五合一内墙漆', 'JW51', '38', paintNote),
      paint('0010', 'Westvale 净味全效内墙漆', 'QX20', '38', paintNote),
      paint('0011', 'Harlund 竹炭净味内墙漆', 'ZT30', '48', paintNote),
      paint('0012', 'Westvale 森林物语儿童漆', 'SL40', '58', paintNote),
      paint('0013', 'Harlund 水性儿童漆', 'ET60', '68', paintNote),
      paint('0014', 'Westvale 工程内墙漆', 'GC10', '20'),
    ],
  },
]
