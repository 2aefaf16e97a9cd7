import type { Warehouse } from '../../src/checkout/order-draft'
import type { categories } from '../company/catalogue'

// The company's warehouses.

export interface Depot extends Warehouse {
  warehouseAddress: string
  /** The districts to which this warehouse delivers. */
  counties: string[]
  /** Only central warehouses send goods by a forwarder (物流发货) or to a market (市场配送). */
  isCentral?: boolean
  /** The goods of this category are nearly sold out in this warehouse. */
  shortOf?: keyof typeof categories
}

export const depots: Depot[] = [
  {
    ...depot(101, '武侯中心仓', '四川省-成都市-武侯区-武兴五路12号'),
    counties: ['武侯区', '锦江区', '青羊区', '高新区', '双流区'],
    isCentral: true,
  },
  {
    ...depot(102, '成华东区仓', '四川省-成都市-成华区-航天路5号'),
    counties: ['成华区', '新都区', '龙泉驿区'],
    shortOf: '找平基材',
  },
  {
    ...depot(201, '郑州中心仓', '河南省-郑州市-管城区-航海东路88号'),
    counties: ['金水区', '管城区', '二七区'],
    isCentral: true,
  },
  {
    ...depot(301, '重庆中心仓', '重庆市-重庆市-渝北区-红锦大道90号'),
    counties: ['渝北区', '江北区'],
    isCentral: true,
  },
  {
    ...depot(2101, '贵阳中心仓', '贵州省-贵阳市-观山湖区-林城东路60号'),
    counties: ['观山湖区'],
    isCentral: true,
  },
  { ...depot(2201, '西安中心仓', '陕西省-西安市-雁塔区-科技路77号'), counties: ['雁塔区'], isCentral: true },
]

/** Without a number, returns the central warehouse in Chengdu. */
export const findDepot = (number?: number | string) =>
  depots.find(({ wareHouseNo }) => wareHouseNo === Number(number)) ?? depots[0]!

function depot(wareHouseNo: number, wareHouseName: string, warehouseAddress: string) {
  return { wareHouseNo, wareHouseName, warehouseAddress }
}
