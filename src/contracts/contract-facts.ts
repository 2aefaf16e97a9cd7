/*
 * Turns a prepared contract into the labelled texts, tables and amounts of its detail screen.
 * Groups of plain values go through facts, which puts a placeholder where a value is missing;
 * entries that need a phone number or a different fallback are built by hand and spread in
 * between. The functions only read the contract and keep no state, so they can be called in any
 * order. They expect the result of prepareContract, since the list of sites must exist.
 */
import { dateOnly, formatKnownMoment } from '@/core/texts/dates'
import { maskedPhone, minus, moneyText, roundTo, sum, yuan, type Amount } from '@/core/texts/format'
import { identities } from '@/core/user'
import { goodsUnitText } from '@/goods/unit'
import { hasCustomerOfOtherSeller } from '@/orders/facts'
import type { Fact } from '@/ui/facts'
import type { Contract, ContractGoods } from './contract'

// The labels and values that the detail of a contract shows.

type Values = Record<string, Amount>

/**
 * The order of the keys is the order of the facts. The number 0 counts as missing, like undefined
 * and an empty text, so a group in which zero is meaningful must pass '0' as its placeholder.
 */
const facts = (values: Values, missing = '--') =>
  Object.entries(values).map(([label, value]) => ({ label, value: String(value || missing) }))

export const historyTimeText = (time?: number) => formatKnownMoment(time, 'isHM') || '--'

export const supplierFacts = (contract: Contract) =>
  facts({ 供货方: contract.partyAName, 电话: contract.partyAMobile, 地址: contract.partyAAddress })

export const customerFacts = (contract: Contract) =>
  facts({ 项目方: contract.partyBName, 电话: contract.partyBMobile, 地址: contract.partyBAddress })

/**
 * A status without an entry here gets an empty value in contractFacts, not the placeholder.
 */
const states: Record<string, string> = {
  新增: '新增',
  待审核: '待审核',
  生效: '有效',
  失效: '已失效',
  作废: '作废',
  结案: '结案',
  过期: '过期',
}

/** Returns the customer of the contract. A decoration company is shown with its name. */
function memberFact(contract: Contract): Fact[] {
  const { cusName, cusPhone, cusStoreName, identityType } = contract
  // An empty list lets the caller spread the result without leaving a blank entry.
  if (!cusName || !cusPhone) return []
  // The role may arrive as a number or as text, hence the conversion before comparing.
  const value =
    Number(identityType) === identities.projectManager && cusStoreName
      ? `${cusStoreName}（${cusName}）`
      : cusName
  const phone = maskedPhone(cusPhone, hasCustomerOfOtherSeller(contract))
  return [{ label: '会员', value, phone, isAlwaysDialled: true }]
}

export const contractFacts = (contract: Contract): Fact[] => [
  ...facts({ 合同类型: contract.contractType }),
  { label: '合同状态', value: states[contract.contractStatus ?? ''] ?? '' },
  ...facts({
    合同编号: contract.contractNumber,
    生效日期: dateOnly(contract.contractStartTime),
    失效日期: dateOnly(contract.contractEndTime),
  }),
  ...memberFact(contract),
  ...facts({ 归属城市: contract.cityName, 客户经理: contract.empName, 归属门店: contract.storeName }),
]

function siteFacts({ deliveryAddressList: sites, shipmentAddress = '' }: Contract): Fact[] {
  if (!sites.length) return [{ label: '工程地址', value: shipmentAddress }]
  // Sites are numbered only if there are several: two give 工程地址1 and 工程地址2, a single one gives
  // 工程地址.
  return sites.map(({ id, deliveryName = '', delivererPhone, shipmentAddress: address = '' }) => ({
    label: sites.length > 1 ? `工程地址${id}` : '工程地址',
    value: `${deliveryName} ${address}`,
    phone: delivererPhone,
  }))
}

/**
 * The unit is added only to an existing size; otherwise a missing one would read "undefinedm²"
 * instead of the placeholder. Remarks get no entry at all when empty.
 */
export const projectFacts = (contract: Contract): Fact[] => [
  { label: '合同名称', value: contract.contractName ?? '' },
  ...facts({
    施工面积: contract.constructionSize && `${contract.constructionSize}m²`,
    备案号: contract.caseNumber,
  }),
  ...siteFacts(contract),
  { label: '出货规则', value: `每次出货合计总数大于或等于${contract.minQty || 0}。` },
  ...(contract.remarks ? [{ label: '合同备注', value: `${contract.remarks}。` }] : []),
]

export const shipmentPeriodFacts = (contract: Contract) =>
  facts(
    {
      合同提货开始日期: dateOnly(contract.deliveryStartTime),
      合同提货截止日期: dateOnly(contract.deliveryEndTime),
    },
    '-',
  )

/** Returns how many shipments of each kind are allowed, made and left. */
export function shipmentCountTable(contract: Contract) {
  // Both lists hold delivery, self-pickup and storehouse pickup in this order, because a count and
  // its remainder are matched by position.
  const all = [contract.deliveryNum, contract.selfTakeNum, contract.storehouseSelfNum]
  const left = [contract.surplusDeliveryNum, contract.surplusSelfTakeNum, contract.surplusStorehouseSelfNum]
  // A kind that isn't allowed, or has no count, has 0 made. Subtracting regardless could give a
  // negative number.
  const made = all.map((count, kind) => (Number(count) ? minus(count, left[kind]) : 0))
  return { 合计次数: all, 已出次数: made, 未出次数: left }
}

/**
 * shippedQty is what remains after returns, so the running total adds them back: 10 shipped and 2
 * returned make 12. The values stay raw, and missing ones are left to the caller.
 */
export const goodsQuantities = (goods: ContractGoods): Values => ({
  申请数量: goods.initQty,
  补货数量: goods.replacementQty,
  剩余数量: goods.remainQty,
  累计出货数量: sum([goods.shippedQty, goods.returnQty]),
  '退货/取消数量': goods.returnQty,
  实际出货数量: goods.shippedQty,
})

/** The server sends the kind of discount as a code or in Chinese. */
export function goodsDiscountText(goods: ContractGoods) {
  switch (goods.discountType) {
    case 'SUB':
    case '立减金额':
      return `${goods.subPrice || 0}元/${goodsUnitText(goods) ?? ''}`
    case 'FIX':
    case '固定总价':
      return `固定总价${goods.fixedPrice || 0}元/${goodsUnitText(goods) ?? ''}`
    case 'DIS':
    case '打折':
      return `${goods.discount ?? ''}折`
    default:
      return '--'
  }
}

/**
 * Becomes negative when the payments exceed the price of the goods.
 */
export const contractAmountDue = ({ totalGoodsAmount, discountPrice, payAmount, onlinePay }: Contract) =>
  minus(totalGoodsAmount, sum([discountPrice, payAmount, onlinePay]))

export const moneyFacts = (contract: Contract) => {
  const { totalGoodsAmount, discountPrice, payAmount, onlinePay } = contract
  // Rounding affects only the discount as shown; contractAmountDue subtracts the amount as sent.
  return facts({
    商品总金额: yuan(totalGoodsAmount),
    优惠金额: `-${yuan(roundTo(discountPrice))}`,
    合同预付款: yuan(payAmount),
    '已线上付款金额（未使用合同款）': `-${yuan(onlinePay)}`,
    应付金额: yuan(contractAmountDue(contract)),
  })
}

/**
 * Zero is a real quantity here, so it reads 0, and so does a missing one.
 */
export const quantityFacts = (contract: Contract) =>
  facts(
    {
      申请数量: contract.applicationGoodsQty,
      补货数量: contract.replenishmentGoodsQty,
      累计出货数量: sum([contract.shipmentGoodsQty, contract.returnTotalQty]),
      '退货/取消数量': contract.returnTotalQty,
      实际出货数量: contract.shipmentGoodsQty,
      剩余数量: contract.remainingGoodsQty,
      '累计订单金额（不含运费）': yuan(contract.shippedGoodsAmount),
    },
    '0',
  )

/**
 * Rounds after subtracting: 3000 - 1200.4 gives 1,799.60. Online payments are left out, as they
 * aren't part of the advance.
 */
export const advanceBalanceText = ({ payAmount, shippedAmount }: Contract) =>
  moneyText(roundTo(minus(payAmount, shippedAmount)))

/** Shortens a long order number to its first two and last six characters. */
export const shortOrderNumber = (number = '--') =>
  number.length > 8 ? `${number.slice(0, 2)}**${number.slice(-6)}` : number
