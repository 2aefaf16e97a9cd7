import type { OrderPlace } from '@/address/address'
import { withoutDoubledCity } from '@/address/municipalities'
import { sum, type Amount } from '@/core/texts/format'

// A contract for a building project: goods at fixed prices, which its customer takes in several shipments. Moments are
// milliseconds here.

export type ContractStatus = '新增' | '待审核' | '生效' | '失效' | '作废' | '结案' | '过期' | '驳回'

/** An order that took goods from the contract, or a return, which has a "T" in its number. */
export interface ContractShipment {
  orderNumber?: string
  orderTime?: number
  orderTotalPrice?: Amount
  /** In words: "待发货". */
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
  /** What was done. */
  changeTypeStr?: string
  remarks?: string
}

/** Of a quantity or an amount, above the lower bound and up to the upper one. */
export interface PromotionTier {
  minQty?: Amount
  maxQty?: Amount
  minAmount?: Amount
  maxAmount?: Amount
  subAmount?: Amount
  discount?: Amount
  fixedAmount?: Amount
}

/** Goods that cost less the more of them is taken. */
export interface ContractPromotion {
  title?: string
  sku?: string
  skuName?: string
  initQty?: Amount
  replacementQty?: Amount
  price?: Amount
  totalPrice?: Amount
  /** What the tiers measure: the quantity, or the amount. */
  conditionType?: 'LADDERQTY' | 'LADDERAMO'
  promotionType?: 'SUB' | 'DIS' | 'FIX'
  /** What holds now, in the field that belongs to the type. */
  subPrice?: Amount
  discount?: Amount
  fixedPrice?: Amount
  ladderDOList?: PromotionTier[]
}

export interface ContractGoods {
  /** The `id` of all other goods lists. */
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
  /** In spite of its name: true while the goods can be shipped. */
  isDelist?: boolean
  /** Not `goodsStatus`: 0 invalid, 1 delisted. */
  goodsStauts?: Amount
  /** Levelling compound, of which a shipment takes at least `minShipQty`. */
  useMinShipQty?: boolean
  minShipQty?: Amount
  /** Presale goods: their shipments aren't counted. */
  isSellingForMining?: boolean

  initQty?: Amount
  replacementQty?: Amount
  /** What is left to ship. */
  remainQty?: Amount
  shippedQty?: Amount
  /** Returned or cancelled. */
  returnQty?: Amount
}

interface SiteAddress extends OrderPlace {
  delivererPhone?: string
  estateInfo?: string
}

export interface SentAddress extends SiteAddress {
  delivererName?: string
}

/** A building site of the contract. */
export interface ProjectAddress extends SentAddress {
  /** Its place in the contract, from 1. */
  id: number
  deliveryName?: string
  /** All of it in one line. */
  shipmentAddress: string
}

/** What the list tells of a contract; the detail tells it too. */
interface ContractFacts {
  contractNumber?: string
  contractName?: string
  contractType?: string
  contractStatus?: ContractStatus
  contractStartTime?: number
  contractEndTime?: number
  /** Whose project it is. */
  partyBName?: string
  storeName?: string
  /** The customer manager. */
  empName?: string
}

export interface ListedContract extends ContractFacts {
  id: number | string
}

interface ContractRecord extends ContractFacts, SiteAddress {
  caseNumber?: string
  remarks?: string
  constructionSize?: Amount
  /** What a shipment takes at least, all goods together. */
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
  /** Of the customer: 2 is a small decoration company, anything else a member. */
  identityType?: number | string
  /** Of a decoration company. */
  cusStoreName?: string
  /** False when the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  cityName?: string
  storeId?: number | string
  /** Who receives the goods, where the contract has a single site. */
  deliverer?: string
  shipmentAddress?: string

  // Shipments: when they are possible, and how many of each kind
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
  /** Paid in advance. */
  payAmount?: Amount
  /** Paid for shipments without touching the advance payment. */
  onlinePay?: Amount
  /** What shipments have taken of the advance payment. */
  shippedAmount?: Amount
  /** What all shipments have cost, without their freight. */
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

/** As the server sends it. */
export interface SentContract extends ContractRecord, Partial<ContractLists> {
  /** Addresses of pictures, joined by commas. */
  contractPhotos?: string
  deliveryAddressList?: SentAddress[]
}

/** As all screens of the contract know it: the detail loads it, and hands it on to the others. */
export interface Contract extends ContractRecord, ContractLists {
  contractPhotos: string[]
  deliveryAddressList: ProjectAddress[]
}

export const prepareContract = (sent: SentContract): Contract => ({
  ...sent,
  partyAAddress: withoutDoubledCity(sent.partyAAddress),
  partyBAddress: withoutDoubledCity(sent.partyBAddress),
  shipmentAddress: withoutDoubledCity(sent.shipmentAddress),
  contractPhotos: (sent.contractPhotos ?? '').split(',').filter(Boolean),
  contractGoodsResponseList: (sent.contractGoodsResponseList ?? []).map(withState),
  deliveryAddressList: (sent.deliveryAddressList ?? []).map(withPlace),
  actGoodsResponseList: sent.actGoodsResponseList ?? [],
  contractShipmentResponseList: sent.contractShipmentResponseList ?? [],
  contractPayDetailResponseList: sent.contractPayDetailResponseList ?? [],
  operationLogs: sent.operationLogs ?? [],
})

function withState(goods: ContractGoods): ContractGoods {
  const goodsStatus = Math.trunc(sum([goods.goodsStatus ?? 1]))
  return { ...goods, goodsStatus, isDelist: Boolean(goods.isDelist) && goodsStatus !== 0 }
}

function withPlace(address: SentAddress, place: number): ProjectAddress {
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

/** Shipments that can still be made, of all kinds. */
export const shipmentsLeft = (contract: Contract) =>
  sum([contract.surplusDeliveryNum, contract.surplusSelfTakeNum, contract.surplusStorehouseSelfNum])

/** What is left to ship of these goods. */
export const quantityLeft = (goods: ContractGoods[]) => sum(goods.map(({ remainQty }) => remainQty))

/** The cart gets the contract, and takes from it what its rules need. */
export interface CartExtras {
  /** By which the detail was opened: the id, or the contract's number. */
  contractId: number | string
  contractDetail: Contract
}

export interface ShipmentLine {
  /** The goods' id. */
  id: string
  qty: string
}

/** Where the contract's only site is, and who receives the goods there. */
export interface ContractAddress extends SiteAddress {
  deliveryName?: string
  storeName?: string
  storeId?: number | string
}

/** What the cart hands to the confirmation. */
export interface ShipmentExtras extends CartExtras {
  goodsList: ShipmentLine[]
  /** Goods that the contract doesn't name. */
  notContractGoodsList: ShipmentLine[]
  /** The names of presale goods, which are shipped by themselves. */
  isSellingForMiningList: string[]
  addressDic: ContractAddress
  cusDic: Pick<Contract, 'cusId'>
}

export const addressOf = (contract: Contract): ContractAddress => ({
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
