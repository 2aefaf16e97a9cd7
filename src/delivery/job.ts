import { parseList, mergeAnswer, yuanAsReceived } from '@/core/server/answers'
import { usesNationalMap } from '@/core/app/features'
import { maskedOrderNumber, type Amount } from '@/core/texts/format'
import { post, readWithFreshToken, type ListPage } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import type { OpenOptions } from '@/platform/views'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'

// The jobs of a driver: goods to deliver, returned goods to pick up, and payments that were too small.

/**
 * The tabs of the driver's home. Each job belongs to one of them; screens pass the number of the tab as `orderType`.
 */
export const jobTabs = { 0: '待配送', 1: '待取货', 2: '欠款审核', 3: '已完成' }
export type JobType = keyof typeof jobTabs

/** The number and type of a job, as screens pass them on. */
export interface JobReference<Type extends JobType> {
  orderNumber: string
  orderType: Type
}

interface JobContacts {
  receiver?: string
  receiverPhone?: string
  sellerName?: string
  sellerPhone?: string
  remark?: string
}

export interface DeliveryShipment extends JobContacts {
  orderNumber: string
  /** "INITIAL" means that the goods are still at the warehouse. */
  deliveryStatus?: string
  shippingAddress?: string
  deliveryTime?: string
  collectionAmount?: Amount
}

export interface ReturnPickup extends JobContacts {
  returnNumber: string
  pickUpAddress?: string
  pickUpTime?: string
}

/** A payment that was smaller than the amount due. The store hasn't approved it yet. */
export interface ArrearsJob extends Pick<JobContacts, 'sellerName' | 'sellerPhone' | 'remark'> {
  id: number
  orderNumber: string
  /** The state of the store's approval, as a text. */
  status?: string
  customerName?: string
  customerPhone?: string
  distributionAddress?: string
  distributionTime?: string
  agencyMoney?: Amount
}

export interface FinishedJob extends Omit<DeliveryShipment, 'deliveryStatus'> {
  /** "y" for a shipment, "n" for a return. */
  isOrderOrReturnOrder?: 'y' | 'n'
  /** The state of the job, as a text. */
  auditStatus?: string
  /** When the driver confirmed the job. */
  createTime?: string
}

export interface JobGoodsLine {
  coverImageUri?: string
  skuName?: string
  isGift?: boolean
  sku?: string
  goodsSpecification?: string
  goodsUnit?: string
  retailPrice?: Amount
  qty?: Amount
}

export interface ShipmentDetail extends DeliveryShipment {
  /** The id of the decoration company that has ordered the goods. Missing for other customers. */
  storeId?: number
  returnNumber?: string
  goodsList?: JobGoodsLine[]
  /** Photos that were taken when the customer received the goods. */
  pictures?: string[]
}

/** A return with all its data. The server sends the address and the date under two names each. */
export interface PickupDetail extends ReturnPickup {
  /** The number to show. The driver's confirmation needs `returnNumber` instead. */
  shipperNumber?: string
  shippingAddress?: string
  deliveryTime?: string
  collectionAmount?: Amount
  goodsList?: JobGoodsLine[]
}

export interface ReportedArrearsDetail {
  agencyMoney?: Amount
  realMoney?: Amount
  paymentMethod?: string
  /** The state of the store's approval, as a text. */
  status?: string
  sellerPhone?: string
}

export interface CollectedPayment extends Pick<JobContacts, 'sellerName' | 'sellerPhone'> {
  orderNumber: string
  /** The amount due. `realMoney` is the amount that the driver has received. */
  agencyMoney?: Amount
  realMoney?: Amount
  customerName?: string
  customerPhone?: string
  /** The name of the method, such as "现金". */
  paymentMethod?: string
  createTime?: string
}

type Job = DeliveryShipment | ReturnPickup | ArrearsJob | FinishedJob

/** The fields of all kinds of jobs. A single job has only some of them. */
type AnyJob = Partial<ReturnPickup & ArrearsJob & FinishedJob>

// Requests

export async function findShipment(orderNumber: string) {
  const fields = { ...meAsUserID(), orderNumber }
  const shipment = await post<ShipmentDetail | undefined>('/app/dispatching/shipper/detail', fields)
  return shipment && mergeAnswer({ orderNumber }, shipment)
}

export async function findPickup(returnNumber: string) {
  const fields = { ...meAsUserID(), returnNumber }
  const pickup = await post<PickupDetail | undefined>('/app/dispatching/pickUp/detail', fields)
  return pickup && mergeAnswer({ returnNumber }, pickup)
}

export const findReportedArrears = (arrearsAuditId: number) =>
  post<ReportedArrearsDetail | undefined>('/app/arrearsAudit/details', { ...me(), arrearsAuditId })

/** What the driver searches for among finished jobs. Empty fields are ignored. */
export interface JobSearch {
  /** The order number, or a part of it. */
  orderNumber: string
  startTime: string
  endTime: string
}

const findOpenJobs = {
  0: () => post<DeliveryShipment[] | undefined>('/app/dispatching/list', meAsUserID()),
  1: () => post<ReturnPickup[] | undefined>('/app/dispatching/pickUp/list', meAsUserID()),
  2: () => post<ArrearsJob[] | undefined>('/app/arrearsAudit/list', me()),
}

/** Finds the jobs of a tab. Only finished jobs come in pages, and only they can be searched. */
export async function findJobs(
  tab: JobType,
  page: number,
  search?: JobSearch,
): Promise<ListPage<Job> | undefined> {
  if (tab === 3) return post('/app/dispatching/finish/list', { ...me(), ...search, page, size: 5 })
  return { list: parseList<Job>((await findOpenJobs[tab]()) ?? []) }
}

/**
 * Looks for a job in the lists, after a request that got no answer. `isOpen` tells whether the driver still has to do
 * the job, `text` is its state in Chinese. Returns nothing if no list contains the job. Throws if the server doesn't
 * answer.
 */
export async function findJobState({ orderNumber, orderType }: JobReference<0 | 1>) {
  const search = { orderNumber, startTime: '', endTime: '' }
  for (const tab of [orderType, 3, 2] as const) {
    const { list = [] } = (await readWithFreshToken(() => findJobs(tab, 1, search))) ?? {}
    const found: AnyJob | undefined = list.find(
      (job: AnyJob) => orderNumber === (tab === 1 ? job.returnNumber : job.orderNumber),
    )
    const state = found?.auditStatus ?? found?.status
    if (found) return { isOpen: tab === orderType, text: jobTabs[tab] + (state ? `（${state}）` : '') }
  }
  return undefined
}

// Texts

const isReturnNumber = (number = '') => number.startsWith('T')

/** Returns the number of a job with some digits hidden, as lists show it. Fewer digits are hidden for a return. */
export function maskedJobNumber(number: string | undefined, ofReturn = isReturnNumber(number)) {
  if (!number) return '-'
  return ofReturn ? `${number.slice(0, 5)}****${number.slice(8)}` : maskedOrderNumber(number)
}

/** Returns the amount to collect. It is highlighted only while the driver still has to collect money. */
const collectionTotal = (amount: Amount, isOver = false) => ({
  label: '代收款：',
  text: yuanAsReceived(amount, '0'),
  isSettled: isOver || !Number(amount),
})

interface JobPlace {
  way: '配送' | '取货'
  address?: string
  day?: string
  /** When the driver confirmed the job. Missing for open jobs. */
  doneAt?: string
}

function jobFacts({ remark = '', ...visit }: JobContacts, { way, address, day, doneAt }: JobPlace) {
  const note = { label: '订单备注', value: remark || '无备注' }
  const isShort = note.value.length < 9
  return facts<string>([
    { label: '联系人', value: visit.receiver || '-', phone: visit.receiverPhone },
    { label: '导购', value: visit.sellerName || '-', phone: visit.sellerPhone },
    doneAt !== undefined && { label: '确认时间', value: doneAt.slice(0, 16) },
    {
      label: `${way}地址`,
      value: address || '-',
      leads: true,
      copy: usesNationalMap && Boolean(address),
      link: usesNationalMap ? undefined : address,
    },
    { label: `${way}日期`, value: day || '-', beside: isShort ? note : undefined },
    !isShort && note,
  ])
}

const shipmentPlace = ({
  shippingAddress,
  deliveryTime,
}: Omit<DeliveryShipment, 'orderNumber'>): JobPlace => ({
  way: '配送',
  address: shippingAddress,
  day: deliveryTime,
})

/** The driver can't deliver these goods yet. */
export const isAtWarehouse = ({ deliveryStatus }: Pick<DeliveryShipment, 'deliveryStatus'>) =>
  deliveryStatus === 'INITIAL'

export const listedShipmentStatus = (jobs: Job[], number: string) =>
  jobs.find((job): job is DeliveryShipment => 'deliveryStatus' in job && job.orderNumber === number)
    ?.deliveryStatus

/** Returns the card on the page of a shipment. */
export const deliveryShipmentCard = (job: DeliveryShipment): Card<string> => ({
  title: `出货单号：${job.orderNumber}`,
  status: isAtWarehouse(job) ? { text: '待取货', state: 'act' } : undefined,
  facts: jobFacts(job, shipmentPlace(job)),
  total: Number(job.collectionAmount) ? collectionTotal(job.collectionAmount) : undefined,
})

/** Returns the card on the page of a return. */
export const pickupCard = (job: PickupDetail): Card<string> => ({
  title: `退货单号：${job.shipperNumber || job.returnNumber || '-'}`,
  facts: jobFacts(job, {
    way: '取货',
    address: job.shippingAddress || job.pickUpAddress,
    day: job.deliveryTime || job.pickUpTime,
  }),
  total: Number(job.collectionAmount) ? collectionTotal(job.collectionAmount) : undefined,
})

/**
 * Returns the card with the collected amount and the state of the store's approval. A tap on the state calls the
 * seller.
 */
export const reportedArrearsCard = (orderNumber: string, arrears: ReportedArrearsDetail): Card => {
  const { agencyMoney, realMoney, paymentMethod, status = '-', sellerPhone } = arrears
  return {
    title: `出货单号：${orderNumber}`,
    facts: [
      { label: '代收款', value: yuanAsReceived(agencyMoney) },
      { label: '实收金额', value: yuanAsReceived(realMoney) },
      { label: '付款方式', value: paymentMethod || '-' },
      sellerPhone
        ? { label: '审核状态', value: '', phone: sellerPhone, shownPhone: status, isAlwaysDialled: true }
        : { label: '审核状态', value: status },
    ],
  }
}

// Cards in lists

const cards = {
  0: (job: DeliveryShipment): Card<string> => ({
    ...deliveryShipmentCard({ ...job, orderNumber: maskedJobNumber(job.orderNumber) }),
    total: collectionTotal(job.collectionAmount),
  }),
  1: (job: ReturnPickup): Card<string> => ({
    title: `出货单号：${maskedJobNumber(job.returnNumber, true)}`,
    facts: jobFacts(job, { way: '取货', address: job.pickUpAddress, day: job.pickUpTime }),
  }),
  2: ({ customerName, customerPhone, ...job }: ArrearsJob): Card<string> => ({
    title: `出货单号：${maskedJobNumber(job.orderNumber)}`,
    status: job.status,
    facts: jobFacts(
      { ...job, receiver: customerName, receiverPhone: customerPhone },
      { way: '配送', address: job.distributionAddress, day: job.distributionTime },
    ),
    total: collectionTotal(job.agencyMoney),
  }),
  3: (job: FinishedJob): Card<string> => ({
    title: `${isReturnNumber(job.orderNumber) ? '退货单号' : '出货单号'}：${maskedJobNumber(job.orderNumber)}`,
    status: job.auditStatus && { text: job.auditStatus, state: 'over' },
    facts: jobFacts(job, {
      ...shipmentPlace(job),
      way: job.isOrderOrReturnOrder === 'n' ? '取货' : '配送',
      doneAt: job.createTime ?? '-',
    }),
    total: collectionTotal(job.collectionAmount, true),
  }),
}

export const jobCard = (job: Job, tab: JobType) => cards[tab](job as never)

export const addressMapScreen = (address: string): OpenOptions => ({
  view: 'page/dispatching/addressMap',
  extrasobj: { address },
})

/** Returns a key that is unique among the jobs of a tab. */
export const jobKey = ({ id, returnNumber, orderNumber }: AnyJob) =>
  [id, returnNumber, orderNumber].filter(Boolean).join()

export function jobScreen(job: Job, orderType: JobType): OpenOptions {
  const { id: orderNumberid = 0, returnNumber = '', orderNumber = '', isOrderOrReturnOrder }: AnyJob = job
  const shipment = 'page/dispatching/deliveryInfo'
  const pickup = 'page/dispatching/returnInfo'
  switch (orderType) {
    case 0:
      return { view: shipment, extrasobj: { orderNumber, orderType } }
    case 1:
      return { view: pickup, extrasobj: { orderNumber: returnNumber, orderType } }
    case 2:
      return {
        view: 'page/dispatching/dispatchingAudit',
        extrasobj: { orderNumber, orderNumberid, orderType },
      }
    case 3:
      return {
        view: isOrderOrReturnOrder === 'y' ? shipment : pickup,
        extrasobj: { orderNumber, orderType },
      }
  }
}
