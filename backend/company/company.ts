import type { CompanyCode } from '../../src/core/user/codes'
import type { StoreType } from '../../src/core/user'
import { refuse } from '../world'

// The company: its cities, branch companies and stores. The app's rules name several of them by code or id.

export const cities = [
  { id: 1, name: '成都市', province: '四川省' },
  { id: 2, name: '郑州市', province: '河南省' },
  { id: 3, name: '重庆市', province: '重庆市' },
  { id: 21, name: '贵阳市', province: '贵州省' },
  { id: 22, name: '西安市', province: '陕西省' },
]

export const companies: { number: CompanyCode; name: string; cityId: number }[] = [
  { number: 'ASC001', name: 'Ashcombe分公司', cityId: 1 },
  { number: 'PCC001', name: 'Eastmere城区分公司', cityId: 1 },
  { number: 'ZOD001', name: '成都家装事业部', cityId: 1 },
  { number: 'WVSYB001', name: 'Westvale事业部', cityId: 1 },
  { number: 'ZZC001', name: '郑州分公司', cityId: 2 },
  { number: 'ZZJZC001', name: '郑州家装事业部', cityId: 2 },
  { number: 'CQC001', name: '重庆分公司', cityId: 3 },
  { number: 'GZC001', name: '贵州分公司', cityId: 21 },
  { number: 'ZUR001', name: '陕西分公司', cityId: 22 },
  { number: 'ZZWV001', name: 'Westvale郑州事业部', cityId: 2 },
  { number: 'EMC001', name: 'Eastmere外围分公司', cityId: 1 },
  { number: 'NWC001', name: 'Norwell分公司', cityId: 1 },
  { number: 'NWPSC001', name: 'Norwell配送中心', cityId: 1 },
  { number: 'QDRC01', name: 'Quendry直营分公司', cityId: 1 },
  { number: 'SCJCGYW', name: '四川建材馆', cityId: 1 },
  { number: 'TWK001', name: 'Tarnwick分公司', cityId: 1 },
  { number: 'NVL001', name: 'Novalith分公司', cityId: 1 },
]

export interface Store {
  id: number
  name: string
  type: StoreType
  /** The branch company. */
  company: CompanyCode
  address: string
  phone: string
  /** Only decoration companies have this: they pay each order, or a monthly bill. */
  pays?: 'CASH' | 'MONTHLY'
}

/** A decoration company whose deliveries need a photo of the delivery note. */
export const deliveryNoteStore = 718

export const stores: Store[] = [
  store(301, '高新旗舰店', 'ZY', 'ASC001', '成都市武侯区天府大道中段88号'),
  store(297, '锦江店', 'ZY', 'ASC001', '成都市锦江区东大街12号'),
  store(510, '青羊店', 'ZY', 'ASC001', '成都市青羊区光华大道306号'),
  store(13869, '双流店', 'ZY', 'ASC001', '成都市双流区迎春路55号'),
  store(69, '金牛店', 'ZY', 'ASC001', '成都市金牛区蜀汉路266号'),
  store(299, '成华店', 'ZY', 'ASC001', '成都市成华区建设路27号'),
  store(300, '温江店', 'ZY', 'ASC001', '成都市温江区光华大道三段88号'),
  store(14020, '郫都店', 'ZY', 'ASC001', '成都市郫都区望丛中路9号'),
  store(14499, '新津店', 'ZY', 'ASC001', '成都市新津区五津西路31号'),
  store(20011, '龙泉加盟店', 'JM', 'PCC001', '成都市龙泉驿区北泉路9号'),
  store(20012, '新都分销店', 'FX', 'PCC001', '成都市新都区马超东路71号'),
  store(20021, '成都家装店', 'ZY', 'ZOD001', '成都市成华区二环路东三段14号'),
  store(11289, 'Westvale成都店', 'ZY', 'WVSYB001', '成都市高新区益州大道19号'),
  store(11290, 'WestvaleThornby店', 'ZY', 'WVSYB001', '成都市高新区剑南大道中段36号'),
  store(12563, 'Westvale郑州店', 'ZY', 'ZZWV001', '郑州市郑东新区商鼎路78号'),
  store(71, '郑东店', 'ZY', 'ZZC001', '郑州市金水区商务外环路2号'),
  store(13643, 'Hollin展厅店', 'ZY', 'ZZC001', '郑州市管城区航海东路60号'),
  store(20031, '郑州家装店', 'ZY', 'ZZJZC001', '郑州市二七区大学路40号'),
  store(20041, '渝北店', 'ZY', 'CQC001', '重庆市渝北区红锦大道5号'),
  store(20051, '观山湖店', 'ZY', 'GZC001', '贵阳市观山湖区林城东路8号'),
  store(20052, '遵义加盟店', 'JM', 'GZC001', '遵义市汇川区上海路33号'),
  store(20061, '雁塔店', 'ZY', 'ZUR001', '西安市雁塔区科技路21号'),
  store(20071, 'Norwell武侯加盟店', 'JM', 'NWC001', '成都市武侯区武侯大道210号'),
  store(20081, 'Novalith成都店', 'ZY', 'NVL001', '成都市金牛区交大路183号'),
  { ...store(30001, '晨光装饰', 'ZS', 'ASC001', '成都市武侯区武阳大道7号'), pays: 'CASH' },
  { ...store(30002, '宏景装饰集团', 'ZS', 'ASC001', '成都市高新区交子大道177号'), pays: 'MONTHLY' },
  ...[
    '青禾装饰',
    '美居工坊',
    '恒筑装饰',
    '木石空间',
    '蓉城家装',
    '云栖设计',
    '拾光装饰',
    '锦绣家装',
    '新筑装饰',
    '合美装饰',
    '南湖设计',
  ].map((name, index): Store => {
    const address = `成都市青羊区家园路${index + 1}号`
    return { ...store(30011 + index, name, 'ZS', 'ASC001', address), pays: 'CASH' }
  }),
  // A partner company that buys for its own building projects.
  { ...store(581, 'Corvale装饰', 'ZS', 'ASC001', '成都市锦江区红星路二段70号'), pays: 'MONTHLY' },
  { ...store(30031, '华庭装饰集团', 'ZS', 'ASC001', '成都市锦江区红星路三段1号'), pays: 'MONTHLY' },
  {
    ...store(deliveryNoteStore, 'Brinmoor装饰', 'ZS', 'ASC001', '成都市金牛区一环路北三段1号'),
    pays: 'MONTHLY',
  },
]

function store(id: number, name: string, type: StoreType, company: CompanyCode, address: string): Store {
  return { id, name, type, company, address, phone: `028-8${String(id).padStart(7, '0')}` }
}

export const findBranchCompany = (number: CompanyCode) =>
  companies.find(company => company.number === number)!
export const findStore = (id: number | string) =>
  stores.find(one => one.id === Number(id)) ?? addedStores.get(Number(id))

/** The stores of decoration companies that got their account while the stand-in runs. */
const addedStores = new Map<number, Store>()

export function addDecorationStore(id: number, name: string, address: string, company: CompanyCode) {
  addedStores.set(id, { ...store(id, name, 'ZS', company, address), pays: 'CASH' })
}

/**
 * Returns whether a branch company belongs to Westvale. Westvale charges one minimum for all walls of a house, and
 * sells other lines of art paint.
 */
export const isWestvale = (company?: CompanyCode) => company === 'WVSYB001' || company === 'ZZWV001'

/** Returns the fields that records of people and orders have about a store and its branch company. */
export function storeFields(id: number) {
  const { name, type, company, address } = findStore(id) ?? refuse(`没有门店 ${id}`)
  const { province } = cities.find(city => city.id === findBranchCompany(company).cityId)!
  const [, city, area, detailedAddress = address] = /^(.+?市)(.+?区)(.+)$/.exec(address) ?? []
  return {
    storeId: id,
    storeName: name,
    storeAddress: address,
    province,
    city,
    area,
    detailedAddress,
    storeCode: `MD${id}`,
    storeType: type,
    ...companyFields(company),
  }
}

export function companyFields(number: CompanyCode) {
  const { name, cityId } = findBranchCompany(number)
  return { cityId, number, structureName: name, structureNumber: number, structureCode: number }
}
