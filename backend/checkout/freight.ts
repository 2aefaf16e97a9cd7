import type { FreightLine } from '../../src/checkout/order-draft'
import { refuse } from '../world'

// Calculates the freight of an order.

interface Shipping {
  deliveryType?: string
  city: string
  county: string
  /** The price of the goods. */
  amount: number
  /** The order adds goods to an earlier order. */
  isReplenishment?: boolean
  isOfContract?: boolean
}

const basicFreight = 30
const farCounties = ['双流区', '新都区', '龙泉驿区']
const closedCounty = '青羊区'

/** The names of the freight charges and reductions on bills, by code. */
export const freightNames: Partial<Record<string, string>> = {
  BASIC_FREIGHT: '基础运费',
  REMOTE_FREIGHT: '远程费',
  BASIC_FREIGHT_REDUCTION: '减免运费',
  BASIC_FREIGHT_REDUCTION_GC: '工程单减免运费',
  REPLENISHMENT: '补货减免运费',
}

export function freightLines({
  deliveryType,
  city,
  county,
  amount,
  isReplenishment,
  isOfContract,
}: Shipping): FreightLine[] {
  if (deliveryType === 'DELIVERY_STORE') return []
  if (county === closedCounty) refuse('此地区暂不支持配送！')
  const isFar = farCounties.includes(county) || !city.includes('成都')
  return [
    { changeType: 'BASIC_FREIGHT', changeAmount: basicFreight },
    ...(isFar ? [{ changeType: 'REMOTE_FREIGHT', changeAmount: 20 }] : []),
    ...(isReplenishment
      ? [{ changeType: 'REPLENISHMENT', changeAmount: -basicFreight }]
      : amount >= 2000
        ? [
            {
              changeType: isOfContract ? 'BASIC_FREIGHT_REDUCTION_GC' : 'BASIC_FREIGHT_REDUCTION',
              changeAmount: -basicFreight,
            },
          ]
        : []),
  ]
}
