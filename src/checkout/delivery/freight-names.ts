/*
 * Maps the `changeType` of a freight line to its Chinese label; a type without an entry becomes
 * "其他运费".
 */
import type { FreightLine } from '../order-draft'

const names: Record<string, string> = {
  BASIC_FREIGHT: '基础运费',
  REMOTE_FREIGHT: '远程费',
  BASIC_FREIGHT_REDUCTION: '减免运费',
  BASIC_FREIGHT_REDUCTION_GC: '工程单减免运费',
  BASIC_FREIGHT_REDUCTION_INTEGRAL: '积分活动减免运费',
  SPECIAL_FREIGHT: '附加运费',
  REPLENISHMENT: '补货减免运费',
}

export const freightName = ({ changeType }: FreightLine) => names[changeType] ?? '其他运费'
