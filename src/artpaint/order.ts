import type { OrderPlace } from '@/address/address'
import { parseList, withLists } from '@/core/server/answers'
import { artLines, type ArtLine, type ProductLine } from '@/core/trade/art-lines'
import { intentDepositSku, type ArtPaintPayment } from '@/core/trade/constants'
import { knownArtRights, type ArtRights } from '@/core/server/feeds'
import type { Amount } from '@/core/texts/format'
import { failureText, post, Refusal, TransportFailure, readWithFreshToken } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { is, me, userId } from '@/core/user'
import { toast } from '@/platform/dialogs'

// An art-paint order as the server sends it, and the user's role in it.

type Id = number | string

/**
 * The states of an order, in the sequence of the work. Only an order without chosen effects begins with
 * `TO_BE_CONFIRMED`.
 */
export type ArtOrderStatus =
  | 'TO_BE_CONFIRMED'
  | 'DISTRIBUTION'
  | 'PENDING_INSPECTION'
  | 'PENDING_INSPECTION_COMPLETED'
  | 'NOT_CONSTRUCTION'
  | 'UNDER_CONSTRUCTION'
  | 'COMPLETED'
  | 'FINISHED'
  | 'CANCELED'

/** The ids of the workers who are qualified for each product line, and whether the user may work on the line. */
type LineRights = { [Line in ArtLine as `idsOf${Line}`]?: Id[] } & {
  [Line in ArtLine as `whetherConstructOf${Line}`]?: boolean
}

export interface ArtPaintOrder extends LineRights, OrderPlace {
  /** The number of this order. */
  fwOrderNo: string
  /** The number of the order with which the deposit was paid. */
  orderNo?: string
  status: ArtOrderStatus
  /** Whether the seller does the work of the dispatcher and the delivery centre, too. */
  sellerDispatch?: boolean
  /** Whether the user dispatches this order. */
  whetherDispatcher?: boolean
  createTime?: string
  canceledTime?: string
  remark?: string
  decoration?: string
  /** The day on which the customer would like the inspection, such as `2026-01-05`. */
  baseInspectTime?: string
  /** The day on which the customer would like the work to begin. */
  constructTime?: string

  // Money
  totalMoney?: Amount
  /** The payments that can be made now. */
  enableFwPayType?: ArtPaintPayment[]
  /** The payment that was left to finance, or to the boss of a franchise store. */
  unpaidInfo?: { status: 'UNPAID' | 'PAID' | 'CANCEL_ORDER'; orderNo: string; orderType: ArtPaintPayment }
  fwOrderPayInfoVOList?: OrderPayment[]

  // People
  storeId?: Id
  storeName?: string
  empName?: string
  empNamePhone?: string
  /** The customer's own store, and the seller who serves the customer there. */
  gstoreName?: string
  gempName?: string
  gempNamePhone?: string
  sellerId?: Id
  sellerName?: string
  sellerPhone?: string
  creatorId?: Id
  creatorIdentityType?: Id
  structureCode?: string
  cityName?: string
  /**
   * `LS` is a retail customer, `HY` a member, `XZ` a small and `DZ` a large decoration firm. Screens call a retail
   * customer 会员, and a member 设计师.
   */
  cusType?: 'LS' | 'HY' | 'XZ' | 'DZ'
  customerId?: Id
  customerName?: string
  customerPhone?: string
  customerType?: string
  /** False if the customer belongs to another seller. */
  ascriptionSeller?: boolean
  designerId?: Id
  designerName?: string
  designerPhone?: string
  designerStoreId?: Id
  /** The employee who serves the order in the store. */
  assistEmpId?: Id
  assistEmpName?: string
  assistEmpPhone?: string
  assistStoreId?: Id
  assistStoreName?: string
  /** The decoration firm and its project manager. */
  zsStoreId?: Id
  zsStoreName?: string
  zsEmpName?: string
  zsEmpNamePhone?: string
  cashStoreName?: string
  ownerName?: string
  ownerPhone?: string
  contactPeople?: string
  contactPhone?: string
  referrer?: string
  referrerPhone?: string
  recommender?: string
  recommenderPhone?: string

  // Work
  /** Pictures of the contract, joined by commas. */
  orderPhotos?: string
  fwConstructInfoList?: ArtOrderLine[]
  surchargeInfoVOList?: ArtSurcharge[]
  surchargeList?: SurchargeKind[]
  /** The ids of the workers who may change the days of their own work. */
  ids?: Id[]
  employees?: ArtWorker[]
  /** The dispatches and reports of the order, the newest first. */
  fwDispatchedWorkerInfoDOList?: DispatchRecord[]
  repairInfoDOList?: RepairSummary[]
  repairConstructInfoDOList?: RepairedArea[]
  storeWarehouseRecipientsInfos?: ArtRequisition[]
}

/** Whether the order holds only its deposit, because the effects are still to be chosen. */
export const isIntentOrder = ({ fwConstructInfoList = [] }: ArtPaintOrder) =>
  fwConstructInfoList.some(({ sku }) => sku === intentDepositSku)

/** Whether all walls are painted. The last payment may still be due. */
export const hasFinishedWalls = ({ status }: Pick<ArtPaintOrder, 'status'>) =>
  status === 'COMPLETED' || status === 'FINISHED'

export interface OrderPayment {
  fwPayType: ArtPaintPayment | 'CANCEL_ORDER' | 'REPAYMENT_ORDER' | 'REPAIR_ORDER'
  orderNo?: string
  orderMoney?: Amount
  payType?: string
  /** The time of the payment, in milliseconds or as a text. */
  orderTime?: number | string
}

export interface ArtOrderLine {
  id: Id
  gid?: Id
  sku?: string
  skuName?: string
  goodsPircture?: string
  companyFlag?: ArtLine
  /** The price per square metre at which the line was ordered. */
  price?: Amount
  /** The price per square metre that the seller has set. */
  actualPrice?: Amount
  /** The price per square metre for members. */
  vipPrice?: Amount
  /** The lowest allowed price of 原浆, as a fraction of the retail price. */
  minRetailPrice?: Amount
  goodsUnit?: string
  goodsSpecification?: string
  styleId?: number
  styleNumber?: string
  styleName?: string
  colorNumber?: string
  area?: string
  /** The height of a mural's wall, in centimetres. */
  height?: Amount
  width?: Amount
  /** The measured area, in square metres. */
  baseInspectAcreage?: Amount
  /** The planned area, in square metres. */
  constructAcreage?: Amount
  goodsLevelType?: string
  addProcedure?: Amount
  subtractProcedure?: Amount
  proofingNo?: string
  samplePlate?: string
  categoryId?: number
  typeId?: number
  typeName?: string
  priceType?: string
  workArea?: Amount
  workCost?: Amount
  imgPicture?: string
  threeDimensionPicture?: string
}

export interface ArtSurcharge {
  id?: Id
  companyFlag?: ProductLine
  /** The name of the surcharge. `surchargeTypeValue` is its code. */
  surchargeType?: string
  surchargeTypeValue?: string
  unitPrice?: Amount
  unit?: string
  qty?: Amount
  totalPrice?: Amount
}

/** A kind of surcharge that the order's branch offers, with its price. `surchargeType` is the code. */
export interface SurchargeKind {
  structureCode?: string
  surchargeName?: string
  surchargeType?: string
  unitPrice?: Amount
  unit?: string
}

export interface ArtWorker {
  id: Id
  name?: string
  mobile?: string
  /** The codes of the product lines on which the worker works, joined by commas. */
  companyFlags?: string
  workerGroupId?: Id
  workerGroupName?: string
  groupType?: string
  groupLeader?: boolean
}

export type DispatchKind =
  | 'DISTRIBUTION'
  | 'CHANGE_DISTRIBUTION'
  | 'BASIC_INSPECTION'
  | 'DISPATCHED_WORKER'
  | 'CHANGE_DISPATCHED_WORKER'
  | 'CONSTRUCTION'
  | 'REPAIR_WORKER'
  | 'CHANGE_REPAIR_WORKER'
  | 'REPAIR_CONSTRUCTION'
  | 'EDITION_CHANGE'
  | 'DISPATCHER_CHANGE'

export interface DispatchRecord {
  id?: Id
  fwDispatchType: DispatchKind
  deliveryResult?: 'QUALIFIED' | 'UNQUALIFIED'
  companyFlag?: ArtLine
  workerGroupId?: Id
  workerGroupName?: string
  /** The ids of the workers, joined by commas. A single id can be a number. */
  constructorIds?: Id
  constructorNames?: string
  constructorPhones?: string
  /** The day of the inspection, in milliseconds. */
  baseInspectTime?: number
  constructTime?: number
  finish?: number
  createTime?: RepairSummary['createTime']
  createDate?: string
  creatorName?: string
  remark?: string
  pictures?: string
}

export interface RepairSummary {
  repairOrderNo: string
  createTime?: string | Record<'year' | 'monthValue' | 'dayOfMonth' | 'hour' | 'minute' | 'second', number>
  totalPrice?: Amount
  statusDesc?: string
}

export interface RepairedArea {
  repairOrderNo: string
  acreage?: Amount
}

/** Materials that were taken for the order, from a warehouse or a store. */
export interface ArtRequisition {
  transNumber?: string
  recipientsName?: string
  status?: number
  /** The time of shipping, in milliseconds. */
  shipDate?: number
  recipientsCss?: 'CKLY' | 'MDLY'
  storeName?: string
  whName?: string
  receiverName?: string
  recipientsPhone?: string
  remarks?: string
}

// The user

/** What the screen from which an order was opened tells about the user. */
export interface OrderOpener {
  /** The title of the menu entry that led to the order. */
  parentTitle?: string
  configArtInfo?: ArtRights
  /** Whether the user dispatches orders, even if none of the user's rights says so. */
  isDispatcher?: boolean
}

/** Whether the user works for the delivery centre. Its dispatchers don't count, because they only hand out the work. */
export const isArtWorkerOrLeader = () => is('artCentre') && !userHas('positionType', 'JFZX_DDY')

/** Whether the user may send photos from the site that show how far the work is. */
export const mayClockIn = ({ status }: { status?: ArtOrderStatus }) =>
  isArtWorkerOrLeader() && status !== 'CANCELED'

/**
 * Whether the user carries out the work. Those who lead it or hand it out don't count: they see orders as
 * sellers do.
 */
export const isArtWorker = () => isArtWorkerOrLeader() && !userHas('positionType', 'JFZX_ZJ', 'XMJL')

const dispatchLines: ProductLine[] = [...artLines, 'ALL']

/** Whether the user dispatches orders. Either the opener or the order can say so. */
export const mayDispatch = (
  { configArtInfo, isDispatcher }: OrderOpener,
  order?: Pick<ArtPaintOrder, 'whetherDispatcher'>,
) =>
  Boolean(
    isDispatcher ||
    dispatchLines.some(line => configArtInfo?.[`dispatch_${line}`]) ||
    order?.whetherDispatcher,
  )

/**
 * Returns the user's roles in an order or a repair. Several can be true: `isCentre` then counts first, and
 * `isDispatcher` second.
 */
export function userRoleIn(
  order: Pick<ArtPaintOrder, 'sellerId' | 'creatorId' | 'whetherDispatcher'>,
  opener: OrderOpener,
) {
  const isUser = (id: Id | undefined) => id !== undefined && Number(id) === Number(userId())
  return {
    isCentre: isArtWorkerOrLeader(),
    isDispatcher: mayDispatch(opener, order),
    isSeller: isUser(order.sellerId),
    isCreator: isUser(order.creatorId),
  }
}

export type OrderRole = ReturnType<typeof userRoleIn>

/**
 * Which orders the user sees: 1 the user's own, 2 those that the user dispatches, 3 all in the user's line of
 * business.
 */
export type OrderScope = 1 | 2 | 3

/**
 * Returns which orders the user sees. `otherwise` is the answer for users who neither see all orders nor dispatch: it
 * differs from screen to screen.
 */
export function visibleOrderScope(
  opener: OrderOpener,
  otherwise: OrderScope,
  order?: ArtPaintOrder,
): OrderScope {
  const { showAppData, companyFlag } = opener.configArtInfo ?? {}
  if (showAppData && companyFlag) return 3
  return mayDispatch(opener, order) ? 2 : otherwise
}

/** Returns the fields of the request that loads an order. Shared links to the order contain some of them, too. */
export const orderRequestFields = (artLacquerNo: string, opener: OrderOpener, known?: ArtPaintOrder) => ({
  ...me(),
  artLacquerNo,
  type: visibleOrderScope(opener, isArtWorkerOrLeader() && opener.parentTitle !== '我的工单' ? 3 : 1, known),
})

export type OrderRequestFields = ReturnType<typeof orderRequestFields>

export const loadOrderByNumber = (number: string) =>
  loadArtOrder(orderRequestFields(number, { configArtInfo: knownArtRights() }))

export async function loadArtOrder(question: OrderRequestFields) {
  const path = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
  const order = await post<ArtPaintOrder | undefined>(path, question)
  if (!order) return undefined
  const { fwConstructInfoList = [], fwOrderPayInfoVOList = [] } = order
  return {
    ...withLists(order, ['employees', 'ids', ...artLines.map(line => `idsOf${line}`)]),
    fwConstructInfoList: parseList(fwConstructInfoList),
    fwOrderPayInfoVOList: parseList(fwOrderPayInfoVOList),
  }
}

/** Loads an order that the screen can do without. If this fails, the user reads why, and the result is undefined. */
export const loadOptionalOrder = (ask: () => Promise<ArtPaintOrder | undefined>) =>
  readWithFreshToken(ask).catch((error: unknown) => {
    if (!(error instanceof Refusal) && !(error instanceof TransportFailure)) throw error
    toast(failureText(error, '获取效果订单详情失败,请重试!'))
    return undefined
  })
