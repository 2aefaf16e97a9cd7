import type { OrderPlace } from '@/address/address'
import { withoutDoubledCity } from '@/address/municipalities'
import { sum, type Amount } from '@/core/texts/format'

// A contract for a building project fixes the prices of its goods. The customer takes the goods in several shipments.
// All times are milliseconds.

export type ContractStatus = '新增' | '待审核' | '生效' | '失效' | '作废' | '结案' | '过期' | '驳回'

/** An order under the contract, or a return. A return has a "T" in its number. */
export interface ContractShipment {
  orderNumber?: string
  orderTime?: number
  orderTotalPrice?: Amount
  /** The status as the user reads it, such as "待发货". */
  orderStatus?: string
}

export interface ContractReceipt {
  receiptTime?: number
  receiptType?: string
  receiptBank?: string
  receiptPrice?: Amount
}

export interface ContractEvent {
  operationTime?: number
  operationerName?: string
  /** What the person did, such as "审核通过". */
  changeTypeStr?: string
  remarks?: string
}

/** One step of a promotion. It applies above the minimum, up to and including the maximum. */
export interface PromotionTier {
  minQty?: Amount
  maxQty?: Amount
  minAmount?: Amount
  maxAmount?: Amount
  subAmount?: Amount
  discount?: Amount
  fixedAmount?: Amount
}

/** A promotion of some goods: the more the customer takes, the less they cost. */
export interface ContractPromotion {
  title?: string
  sku?: string
  skuName?: string
  initQty?: Amount
  replacementQty?: Amount
  price?: Amount
  totalPrice?: Amount
  /** Whether the tiers measure the quantity (`LADDERQTY`) or the amount (`LADDERAMO`). */
  conditionType?: 'LADDERQTY' | 'LADDERAMO'
  promotionType?: 'SUB' | 'DIS' | 'FIX'
  /**
   * The advantage that applies at present: `subPrice` for the type `SUB`, `discount` for `DIS`, `fixedPrice` for `FIX`.
   */
  subPrice?: Amount
  discount?: Amount
  fixedPrice?: Amount
  ladderDOList?: PromotionTier[]
}

export interface ContractGoods {
  /** The id of the goods. Other lists of goods call this field `id`. */
  gid: number | string
  sku?: string
  skuName?: string
  picture?: string
  goodsUnit?: string
  goodsSpecification?: string
  retailPrice?: Amount
  discountType?: string
  subPrice?: Amount
  fixedPrice?: Amount
  discount?: Amount

  /** 0 invalid, 1 enabled, 2 sold while stocks last. */
  goodsStatus?: Amount
  /** True while the goods can be shipped, in spite of the name of this field. */
  isDelist?: boolean
  /** A different field from `goodsStatus`, with codes of its own: 0 invalid, 1 delisted. */
  goodsStauts?: Amount
  /** True for levelling compound: a shipment takes at least `minShipQty` of these goods. */
  useMinShipQty?: boolean
  minShipQty?: Amount
  /** True for presale goods. Their shipments don't reduce the number that the contract allows. */
  isSellingForMining?: boolean

  initQty?: Amount
  replacementQty?: Amount
  remainQty?: Amount
  shippedQty?: Amount
  /** The quantity that was returned or cancelled. */
  returnQty?: Amount
}

interface SiteAddress extends OrderPlace {
  delivererPhone?: string
  estateInfo?: string
}

export interface SentAddress extends SiteAddress {
  delivererName?: string
}

export interface ContractSite extends SentAddress {
  /** The number of the site in the contract, from 1. */
  id: number
  deliveryName?: string
  /** The whole address in one line. */
  shipmentAddress: string
}

/** The fields of a contract that the server sends both in the list and in the detail. */
interface ContractFacts {
  contractNumber?: string
  contractName?: string
  contractType?: string
  contractStatus?: ContractStatus
  contractStartTime?: number
  contractEndTime?: number
  /** The name of the customer for whom the project is built (项目方). */
  partyBName?: string
  storeName?: string
  /** The name of the customer manager. */
  empName?: string
}

export interface ListedContract extends ContractFacts {
  id: number | string
}

interface ContractRecord extends ContractFacts, SiteAddress {
  caseNumber?: string
  remarks?: string
  constructionSize?: Amount
  /** The smallest quantity of a shipment, all goods together. */
  minQty?: Amount

  // People
  partyAName?: string
  partyAMobile?: string
  partyAAddress?: string
  partyBMobile?: string
  partyBAddress?: string
  cusId?: number | string
  cusName?: string
  cusPhone?: string
  /** The role of the customer: 2 is a small decoration company, anything else a member. */
  identityType?: number | string
  /** The name of the customer's decoration company, if there is one. */
  cusStoreName?: string
  /** False when the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  cityName?: string
  storeId?: number | string
  /** The name of the recipient, for a contract without a list of sites. */
  deliverer?: string
  shipmentAddress?: string

  // Shipments: their period, and how many of each kind are allowed and left
  deliveryStartTime?: number
  deliveryEndTime?: number
  deliveryNum?: Amount
  surplusDeliveryNum?: Amount
  selfTakeNum?: Amount
  surplusSelfTakeNum?: Amount
  storehouseSelfNum?: Amount
  surplusStorehouseSelfNum?: Amount

  // Money
  totalGoodsAmount?: Amount
  discountPrice?: Amount
  /** The advance payment. */
  payAmount?: Amount
  /** What the customer has paid online for shipments, in addition to the advance payment. */
  onlinePay?: Amount
  /** The part of the advance payment that shipments have used. */
  shippedAmount?: Amount
  /** The price of the goods in all shipments, without freight. */
  shippedGoodsAmount?: Amount

  // Quantities of all goods together
  applicationGoodsQty?: Amount
  replenishmentGoodsQty?: Amount
  shipmentGoodsQty?: Amount
  returnTotalQty?: Amount
  remainingGoodsQty?: Amount
}

interface ContractLists {
  contractGoodsResponseList: ContractGoods[]
  actGoodsResponseList: ContractPromotion[]
  contractShipmentResponseList: ContractShipment[]
  contractPayDetailResponseList: ContractReceipt[]
  operationLogs: ContractEvent[]
}

export interface SentContract extends ContractRecord, Partial<ContractLists> {
  /** The web addresses of the photos, joined by commas. */
  contractPhotos?: string
  deliveryAddressList?: SentAddress[]
}

/** A contract as the screens use it. The detail loads the contract and passes it on to the other screens. */
export interface Contract extends ContractRecord, ContractLists {
  contractPhotos: string[]
  deliveryAddressList: ContractSite[]
}

/** Completes a contract from the server: all lists exist, and the sites have numbers. */
export const prepareContract = (sent: SentContract): Contract => ({
  ...sent,
  partyAAddress: withoutDoubledCity(sent.partyAAddress),
  partyBAddress: withoutDoubledCity(sent.partyBAddress),
  shipmentAddress: withoutDoubledCity(sent.shipmentAddress),
  contractPhotos: (sent.contractPhotos ?? '').split(',').filter(Boolean),
  contractGoodsResponseList: (sent.contractGoodsResponseList ?? []).map(withValidStatus),
  deliveryAddressList: (sent.deliveryAddressList ?? []).map(toContractSite),
  actGoodsResponseList: sent.actGoodsResponseList ?? [],
  contractShipmentResponseList: sent.contractShipmentResponseList ?? [],
  contractPayDetailResponseList: sent.contractPayDetailResponseList ?? [],
  operationLogs: sent.operationLogs ?? [],
})

function withValidStatus(goods: ContractGoods): ContractGoods {
  const goodsStatus = Math.trunc(sum([goods.goodsStatus ?? 1]))
  return { ...goods, goodsStatus, isDelist: Boolean(goods.isDelist) && goodsStatus !== 0 }
}

function toContractSite(address: SentAddress, place: number): ContractSite {
  const { deliveryProvince, deliveryCity, deliveryCounty, deliveryStreet } = address
  const { detailedAddress, residenceName, estateInfo } = address
  const region = [deliveryProvince, deliveryCity, deliveryCounty, deliveryStreet]
  return {
    ...address,
    id: place + 1,
    deliveryName: address.delivererName,
    shipmentAddress: withoutDoubledCity([...region, detailedAddress, residenceName, estateInfo].join('')),
  }
}

/** Counts all kinds of shipments together. */
export const shipmentsLeft = (contract: Contract) =>
  sum([contract.surplusDeliveryNum, contract.surplusSelfTakeNum, contract.surplusStorehouseSelfNum])

/** Includes invalid goods. */
export const remainingQuantity = (goods: ContractGoods[]) => sum(goods.map(({ remainQty }) => remainQty))

export interface CartExtras {
  /** The id of the contract, or its number: some screens know only the number. */
  contractId: number | string
  contractDetail: Contract
}

export interface ShipmentLine {
  /** The id of the goods. */
  id: string
  qty: string
}

/** The contract's own address, for a contract without a list of sites. Includes the recipient. */
export interface ContractAddress extends SiteAddress {
  deliveryName?: string
  storeName?: string
  storeId?: number | string
}

/** What the cart passes on to the screen where the user confirms the shipment. */
export interface ShipmentExtras extends CartExtras {
  goodsList: ShipmentLine[]
  notContractGoodsList: ShipmentLine[]
  /** The names of the presale goods. They can't be shipped together with other goods. */
  isSellingForMiningList: string[]
  addressDic: ContractAddress
  cusDic: Pick<Contract, 'cusId'>
}

export const addressForContractWithoutSites = (contract: Contract): ContractAddress => ({
  deliveryName: contract.deliverer,
  delivererPhone: contract.delivererPhone,
  deliveryProvince: contract.deliveryProvince,
  deliveryCity: contract.deliveryCity,
  deliveryCounty: contract.deliveryCounty,
  deliveryStreet: contract.deliveryStreet,
  detailedAddress: contract.detailedAddress,
  residenceName: contract.residenceName,
  estateInfo: contract.estateInfo,
  storeName: contract.storeName,
  storeId: contract.storeId,
})
