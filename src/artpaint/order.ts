import type { OrderPlace } from '@/address/address'
import { listIn, withLists } from '@/core/server/answers'
import { artLines, type ArtLine, type ProductLine } from '@/core/trade/art-lines'
import { intentDepositSku, type ArtPaintPayment } from '@/core/trade/constants'
import { knownArtRights, type ArtRights } from '@/core/server/feeds'
import type { Amount } from '@/core/texts/format'
import { failureText, post, Refusal, TransportFailure, withFreshToken } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { is, me, userId } from '@/core/user'
import { toast } from '@/platform/dialogs'

// An art-paint order as the server sends it, and what the user is to it.

type Id = number | string

/** An intent order waits for its effects first; every step but the last leads to the next. */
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

/** The ids of a line's qualified workers, and whether the user may work on the line. */
type LineRights = { [Line in ArtLine as `idsOf${Line}`]?: Id[] } & {
  [Line in ArtLine as `whetherConstructOf${Line}`]?: boolean
}

export interface ArtPaintOrder extends LineRights, OrderPlace {
  /** Its own number, and that of the order by which the deposit was paid. */
  fwOrderNo: string
  orderNo?: string
  status: ArtOrderStatus
  /** The customer manager does what else the dispatch and the delivery centre do. */
  sellerDispatch?: boolean
  /** The user dispatches this order. */
  whetherDispatcher?: boolean
  createTime?: string
  canceledTime?: string
  remark?: string
  decoration?: string
  /** The days that the customer would like, "2026-01-05". */
  baseInspectTime?: string
  constructTime?: string

  // Money
  totalMoney?: Amount
  /** The payments that can be made now. */
  enableFwPayType?: ArtPaintPayment[]
  /** What was left to finance or to the boss of a franchise store. */
  unpaidInfo?: { status: 'UNPAID' | 'PAID' | 'CANCEL_ORDER'; orderNo: string; orderType: ArtPaintPayment }
  fwOrderPayInfoVOList?: OrderPayment[]

  // Who has to do with it
  storeId?: Id
  storeName?: string
  empName?: string
  empNamePhone?: string
  /** The customer's home store and his manager there. */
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
  /** Members, small and large decoration firms. */
  cusType?: 'LS' | 'HY' | 'XZ' | 'DZ'
  customerId?: Id
  customerName?: string
  customerPhone?: string
  customerType?: string
  /** False: the customer belongs to another manager. */
  ascriptionSeller?: boolean
  designerId?: Id
  designerName?: string
  designerPhone?: string
  designerStoreId?: Id
  /** Who serves the order in the store. */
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

  // What is done
  /** Pictures of the contract, joined by commas. */
  orderPhotos?: string
  fwConstructInfoList?: OrderLine[]
  surchargeInfoVOList?: Surcharge[]
  surchargeList?: SurchargeKind[]
  /** Who may change the dates of his own work. */
  ids?: Id[]
  employees?: ArtWorker[]
  /** The newest first. */
  fwDispatchedWorkerInfoDOList?: DispatchRecord[]
  repairInfoDOList?: RepairSummary[]
  repairConstructInfoDOList?: RepairedArea[]
  storeWarehouseRecipientsInfos?: ArtRequisition[]
}

/** An intent order holds its deposit in place of effects, which are still to be chosen. */
export const isIntent = ({ fwConstructInfoList = [] }: ArtPaintOrder) =>
  fwConstructInfoList.some(({ sku }) => sku === intentDepositSku)

/** The walls are finished. They may still be repaired. */
export const isBuilt = ({ status }: Pick<ArtPaintOrder, 'status'>) =>
  status === 'COMPLETED' || status === 'FINISHED'

export interface OrderPayment {
  fwPayType: ArtPaintPayment | 'CANCEL_ORDER' | 'REPAYMENT_ORDER' | 'REPAIR_ORDER'
  orderNo?: string
  orderMoney?: Amount
  payType?: string
  /** Milliseconds, or a date-time text. */
  orderTime?: number | string
}

export interface OrderLine {
  id: Id
  gid?: Id
  sku?: string
  skuName?: string
  goodsPircture?: string
  companyFlag?: ArtLine
  /** Of a square metre: as ordered, as changed by the seller, and the least. */
  price?: Amount
  actualPrice?: Amount
  vipPrice?: Amount
  /** 原浆: the lowest price, as a part of the retail price. */
  minRetailPrice?: Amount
  goodsUnit?: string
  goodsSpecification?: string
  styleId?: number
  styleNumber?: string
  styleName?: string
  colorNumber?: string
  area?: string
  /** Of a mural's wall, in centimetres. */
  height?: Amount
  width?: Amount
  /** Square metres: as inspected, and as planned. */
  baseInspectAcreage?: Amount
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

export interface Surcharge {
  id?: Id
  companyFlag?: ProductLine
  /** The name; the code stands beside it. */
  surchargeType?: string
  surchargeTypeValue?: string
  unitPrice?: Amount
  unit?: string
  qty?: Amount
  totalPrice?: Amount
}

/** A surcharge that the branch takes. Here the type is the code. */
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
  /** The lines that he works on, joined by commas. */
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
  /** Each joined by commas; a single id can be a number. */
  constructorIds?: Id
  constructorNames?: string
  constructorPhones?: string
  /** Milliseconds. */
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
  /** Milliseconds. */
  shipDate?: number
  recipientsCss?: 'CKLY' | 'MDLY'
  storeName?: string
  whName?: string
  receiverName?: string
  recipientsPhone?: string
  remarks?: string
}

// The user

/** What the screen from which an order was opened says of the user. */
export interface OrderOpener {
  /** The menu entry he came from. */
  parentTitle?: string
  configArtInfo?: ArtRights
  /** He dispatches, also where none of his rights says so. */
  isDispatcher?: boolean
}

/** Works for the delivery centre. Its dispatchers don't count: they hand the orders out. */
export const isCentreStaff = () => is('artCentre') && !userHas('positionType', 'JFZX_DDY')

/** Tells by photos from the site of an order how far the work is. */
export const mayClockIn = ({ status }: { status?: ArtOrderStatus }) =>
  isCentreStaff() && status !== 'CANCELED'

/** Carries out the work. Those who lead it or hand it out see orders as the sellers do. */
export const isArtWorker = () => isCentreStaff() && !userHas('positionType', 'JFZX_ZJ', 'XMJL')

const dispatchLines: ProductLine[] = [...artLines, 'ALL']

/** By what the opener says, or an order once it is known. */
export const dispatches = (
  { configArtInfo, isDispatcher }: OrderOpener,
  order?: Pick<ArtPaintOrder, 'whetherDispatcher'>,
) =>
  Boolean(
    isDispatcher ||
    dispatchLines.some(line => configArtInfo?.[`dispatch_${line}`]) ||
    order?.whetherDispatcher,
  )

/** The user's part in an order or a repair. Whoever is of the delivery centre counts as that first, then as a dispatcher. */
export function roleIn(
  order: Pick<ArtPaintOrder, 'sellerId' | 'creatorId' | 'whetherDispatcher'>,
  opener: OrderOpener,
) {
  const isUser = (id: Id | undefined) => id !== undefined && Number(id) === Number(userId())
  return {
    isCentre: isCentreStaff(),
    isDispatcher: dispatches(opener, order),
    isSeller: isUser(order.sellerId),
    isCreator: isUser(order.creatorId),
  }
}

export type OrderRole = ReturnType<typeof roleIn>

/** What he sees of orders: 1 his own, 2 those he dispatches, 3 all that have to do with his business. */
export type Sight = 1 | 2 | 3

/** `otherwise`: what he sees if he neither has the overview nor dispatches. Each screen has a rule of its own for it. */
export function sightOf(opener: OrderOpener, otherwise: Sight, order?: ArtPaintOrder): Sight {
  const { showAppData, companyFlag } = opener.configArtInfo ?? {}
  if (showAppData && companyFlag) return 3
  return dispatches(opener, order) ? 2 : otherwise
}

/** The fields by which an order is asked for; a link to it carries them, too. */
export const orderQuestion = (artLacquerNo: string, opener: OrderOpener, known?: ArtPaintOrder) => ({
  ...me(),
  artLacquerNo,
  type: sightOf(opener, isCentreStaff() && opener.parentTitle !== '我的工单' ? 3 : 1, known),
})

export type OrderQuestion = ReturnType<typeof orderQuestion>

/** For a screen that knows nothing but the number. */
export const loadOrderByNumber = (number: string) =>
  loadArtOrder(orderQuestion(number, { configArtInfo: knownArtRights() }))

export async function loadArtOrder(question: OrderQuestion) {
  const path = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
  const order = await post<ArtPaintOrder | undefined>(path, question)
  if (!order) return undefined
  const { fwConstructInfoList = [], fwOrderPayInfoVOList = [] } = order
  return {
    ...withLists(order, ['employees', 'ids', ...artLines.map(line => `idsOf${line}`)]),
    fwConstructInfoList: listIn(fwConstructInfoList),
    fwOrderPayInfoVOList: listIn(fwOrderPayInfoVOList),
  }
}

/** The order behind a record that can be read without it, too: the user reads why it is missing. */
export const orderBehind = (ask: () => Promise<ArtPaintOrder | undefined>) =>
  withFreshToken(ask).catch((error: unknown) => {
    if (!(error instanceof Refusal) && !(error instanceof TransportFailure)) throw error
    toast(failureText(error, '获取效果订单详情失败,请重试!'))
    return undefined
  })
