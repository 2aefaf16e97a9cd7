import type { QuotationEntry } from './entry'

// Sample data for the screens, as quotations are not stored anywhere.

export interface Quotation extends QuotationEntry {
  orderNo: string
  seller: string
  amount: number
}

export const sampleQuotations: Quotation[] = [
  {
    orderNo: 'BJ2022080510242617',
    date: '2022-08-05',
    source: 'Harlund官网',
    way: '',
    seller: '许文静 13800002601',
    name: '梁先生',
    phone: '13900002711',
    sex: '男',
    type: '套餐',
    amount: 6000,
    region: { province: '四川省', city: '成都市', county: '武侯区' },
    address: '桐梓林东路18号锦岸花园3栋1单元802',
  },
  {
    orderNo: 'BJ2022070415360842',
    date: '2022-07-04',
    source: '物业合作',
    way: '',
    seller: '许文静 13800002601',
    name: '苏女士',
    phone: '13900002722',
    sex: '女',
    type: '清单',
    amount: 9380,
    region: { province: '四川省', city: '成都市', county: '锦江区' },
    address: '东大街216号望江雅苑7栋2单元1503',
  },
]

interface Line {
  name: string
  price: number
  unit: string
  quantity: string
  money: number
}

interface Room {
  name: string
  groups: { title: string; lines: Line[] }[]
}

const repair = { name: '修补型', price: 58, unit: 'm²', quantity: '10', money: 580 }

/** Returns the rooms that a new quotation contains at first. */
export const sampleQuotationRooms = (): Room[] => [
  {
    name: '厨房',
    groups: [
      {
        title: '墙面套餐',
        lines: [{ name: '小包套餐', price: 24, unit: 'm²', quantity: '10', money: 240 }, { ...repair }],
      },
      { title: '安装工', lines: [{ ...repair }] },
    ],
  },
  {
    name: '卧室',
    groups: [
      {
        title: '墙面材料',
        lines: [{ name: 'Harlund 竹炭净味内墙漆', price: 168, unit: 'm²', quantity: '16.8', money: 2822.4 }],
      },
    ],
  },
]

/** What the rooms cost. A top-up is added if a package costs less than its minimum charge. */
export const sampleCosts = [
  { room: '厨房', money: 500 },
  { room: '厨房', isTopUp: true, money: 1000 },
  { room: '卧室1', money: 1500 },
  { room: '卧室1', isTopUp: true, money: 500 },
]

export const sampleTopUps = {
  title: '厨房补差信息',
  list: [
    { name: '小包套餐', least: 1500, counted: 800, added: 700 },
    { name: '保温层石膏修复', least: 4000, counted: 2900, added: 1100 },
  ],
}

/** The states of quotations, each with the number of quotations in it. */
export const quotationStates = [
  { title: '待审核', count: 1 },
  { title: '审核中', count: 2 },
  { title: '待确认', count: 3 },
  { title: '打样中', count: 4 },
  { title: '待领取', count: 5 },
  { title: '已完成', count: 6 },
  { title: '已取消', count: 7 },
  { title: '全部', count: 28 },
]
