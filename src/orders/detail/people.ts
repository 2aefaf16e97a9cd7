import { withoutDoubledCity } from '@/address/municipalities'
import { maySeeAllStoreRecords } from '@/core/rules'
import { identities, is } from '@/core/user'
import { facts, type Fact } from '@/ui/facts'
import { hidesNamesAndPhones, hasCustomerOfOtherSeller, personFact, type RelatedRecord } from '../facts'
import { isCouponOrder } from '../order'
import { orderTimeText, type OrderDetail, type OrderDetailExtras } from './order-detail'

/** Returns the numbers of an order and of what belongs to it, such as its contract, and the day of the order. */
export function orderNumberFacts(order: OrderDetail, extras: OrderDetailExtras): Fact<RelatedRecord>[] {
  const { contractNo, salesNumber, contractNumber, artLacquerNo, priRepmentOrdNo, salesConsultName } = order
  const { contractNumber: ownContract, caseNumber } = extras
  const [paper, paperNumber] = is('projectManager') ? ['合同编号', contractNo] : ['销货单号', salesNumber]
  return facts([
    { label: '门店单号', value: order.orderNo, copy: true },
    // If the screen was opened from a contract, an empty number is left out: it would only confuse beside the
    // contract's number.
    (paperNumber || !ownContract) && { label: paper, value: paperNumber || '-' },
    ownContract
      ? { label: '工程合同编号', value: ownContract, link: 'contract' }
      : contractNumber && { label: '工程合同', value: contractNumber, link: 'contract' },
    caseNumber && { label: '备案号', value: caseNumber, badge: order.contractType },
    artLacquerNo && { label: '服务单号', value: artLacquerNo, link: 'artPaint' },
    priRepmentOrdNo && { label: '原订单', value: priRepmentOrdNo, link: 'replenished' },
    { label: '下单日期', value: orderTimeText(order.createTime) || '--' },
    salesConsultName && maySeeAllStoreRecords() && { label: '客户经理', value: salesConsultName },
  ])
}

const hiddenStore = (name: string) => (name.length > 2 ? `**${name.slice(-2)}` : name)

/**
 * Returns the people and the delivery of an order. If the order belongs to another customer manager, names
 * and phone numbers are partly hidden.
 */
export function deliveryFacts(order: OrderDetail, extras: OrderDetailExtras): Fact[] {
  const { customer, storeName, deliveryTime, ownerName, ownerPhone } = order
  const isOthers = hidesNamesAndPhones(extras)
  const hides = {
    name: isOthers,
    phone: isOthers || (hasCustomerOfOtherSeller(order) && Boolean(customer?.customerPhone)),
  }
  const person = (label: string, name?: string, phone?: string, none?: string) =>
    personFact(label, { name, phone, none }, hides)
  const isOfFirm = is('seller') && Number(order.creatorOrderIdentityType) === identities.projectManager
  const isDelivered = !isCouponOrder(order)
  const fact = (label: string, value?: string, leads = false) =>
    (value || isDelivered) && { label, value: value || '无', leads }

  const inspection = expectedDate(deliveryTime, '期望基检日期', '期望基检时间')
  const construction = expectedDate(deliveryTime, '期望施工日期', '期望施工时间')
  return facts([
    extras.zhuangshi && person('客户', order.customerName, order.customerPhone, '暂无'),
    isOfFirm && storeName && { label: '装饰公司', value: isOthers ? hiddenStore(storeName) : storeName },
    (isDelivered || order.receiver) && person('收货人', order.receiver, order.receiverPhone),
    (ownerName || ownerPhone) && person('业主', ownerName, ownerPhone),
    fact('配送方式', order.fwPayType ? '现场施工' : order.deliveryType),
    fact('配送地址', withoutDoubledCity(order.shippingAddress), true),
    inspection && { label: '期望基检日期', value: inspection },
    construction && { label: '期望施工日期', value: construction },
    !inspection && !construction && fact('配送日期', deliveryTime),
    techniqueOf(order) && { label: '施工工艺', value: techniqueOf(order) },
    { label: '订单备注', value: order.remark || '无' },
    fact('楼盘信息', order.estateInfo),
    customer?.customerId && person('顾客', customer.customerName, customer.customerPhone),
  ])
}

/**
 * Returns a date from the delivery time of an art-paint order, such as `期望基检日期2026-03-01`. If several labels
 * occur, the last of `labels` counts.
 */
function expectedDate(deliveryTime = '', ...labels: string[]) {
  const pieces = deliveryTime.split(',')
  const found = labels.toReversed().flatMap(label => {
    const piece = pieces.find(text => text.includes(label))
    return piece ? [piece.replace(label, '').replace(/^[:：\s]+/, '')] : []
  })
  return found[0]
}

const subsidy = '国补'
export const hasStateSubsidy = ({ decoration = '' }: OrderDetail) => decoration.includes(subsidy)

const techniqueOf = ({ decoration = '' }: OrderDetail) =>
  decoration
    .split(',')
    .filter(part => !part.includes(subsidy))
    .join()
