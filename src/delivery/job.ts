import { listIn, withAnswer, yuanAsSent } from '@/core/server/answers'
import { isChangeMap } from '@/core/app/features'
import { shortenedNumber, type Amount } from '@/core/texts/format'
import { post, withFreshToken, type Page } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import type { OpenOptions } from '@/platform/views'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'

// The jobs of a delivery man: goods that he brings or fetches, and money that he couldn't collect.

/** The tabs in which they stand, by the codes that the screens hand on. */
export const jobTabs = { 0: '待配送', 1: '待取货', 2: '欠款审核', 3: '已完成' }
export type JobType = keyof typeof jobTabs

/** How screens name a job. */
export interface JobOf<Type extends JobType> {
  orderNumber: string
  orderType: Type
}

interface Visit {
  receiver?: string
  receiverPhone?: string
  sellerName?: string
  sellerPhone?: string
  remark?: string
}

export interface Shipment extends Visit {
  orderNumber: string
  /** "INITIAL": the goods are still at the warehouse. */
  deliveryStatus?: string
  shippingAddress?: string
  deliveryTime?: string
  /** What is to be collected. */
  collectionAmount?: Amount
}

export interface Pickup extends Visit {
  returnNumber: string
  pickUpAddress?: string
  pickUpTime?: string
}

/** A customer has paid less than was due, and the store hasn't decided yet. */
export interface Arrears extends Pick<Visit, 'sellerName' | 'sellerPhone' | 'remark'> {
  id: number
  orderNumber: string
  /** In words. */
  status?: string
  customerName?: string
  customerPhone?: string
  distributionAddress?: string
  distributionTime?: string
  agencyMoney?: Amount
}

export interface FinishedJob extends Omit<Shipment, 'deliveryStatus'> {
  /** "y": a shipment. */
  isOrderOrReturnOrder?: 'y' | 'n'
  /** In words. */
  auditStatus?: string
  /** When it was confirmed. */
  createTime?: string
}

export interface JobGoods {
  coverImageUri?: string
  skuName?: string
  isGift?: boolean
  sku?: string
  goodsSpecification?: string
  goodsUnit?: string
  retailPrice?: Amount
  qty?: Amount
}

export interface ShipmentDetail extends Shipment {
  /** Whose buyer it is, if a decoration company. */
  storeId?: number
  returnNumber?: string
  goodsList?: JobGoods[]
  /** Taken when the goods were handed over. */
  pictures?: string[]
}

/** A return has its facts under two names each. */
export interface PickupDetail extends Pickup {
  /** Shown in place of the number by which the pickup is confirmed. */
  shipperNumber?: string
  shippingAddress?: string
  deliveryTime?: string
  collectionAmount?: Amount
  goodsList?: JobGoods[]
}

export interface ArrearsDetail {
  agencyMoney?: Amount
  realMoney?: Amount
  paymentMethod?: string
  /** In words. */
  status?: string
  sellerPhone?: string
}

/** Money that he has collected. */
export interface Collected extends Pick<Visit, 'sellerName' | 'sellerPhone'> {
  orderNumber: string
  /** What was due, and what he got. */
  agencyMoney?: Amount
  realMoney?: Amount
  customerName?: string
  customerPhone?: string
  /** In words. */
  paymentMethod?: string
  createTime?: string
}

type Job = Shipment | Pickup | Arrears | FinishedJob

/** A job as its tab tells it. */
type AnyJob = Partial<Pickup & Arrears & FinishedJob>

// Requests

export async function findShipment(orderNumber: string) {
  const fields = { ...meAsUserID(), orderNumber }
  const shipment = await post<ShipmentDetail | undefined>('/app/dispatching/shipper/detail', fields)
  return shipment && withAnswer({ orderNumber }, shipment)
}

export async function findPickup(returnNumber: string) {
  const fields = { ...meAsUserID(), returnNumber }
  const pickup = await post<PickupDetail | undefined>('/app/dispatching/pickUp/detail', fields)
  return pickup && withAnswer({ returnNumber }, pickup)
}

export const findArrears = (arrearsAuditId: number) =>
  post<ArrearsDetail | undefined>('/app/arrearsAudit/details', { ...me(), arrearsAuditId })

/** What finished jobs are searched for; any of it can be empty. */
export interface JobSearch {
  /** A part of the number is enough. */
  orderNumber: string
  startTime: string
  endTime: string
}

const findOpen = {
  0: () => post<Shipment[] | undefined>('/app/dispatching/list', meAsUserID()),
  1: () => post<Pickup[] | undefined>('/app/dispatching/pickUp/list', meAsUserID()),
  2: () => post<Arrears[] | undefined>('/app/arrearsAudit/list', me()),
}

/** The jobs of a tab. Only finished ones come in pages, and can be searched. */
export async function findJobs(
  tab: JobType,
  page: number,
  search?: JobSearch,
): Promise<Page<Job> | undefined> {
  if (tab === 3) return post('/app/dispatching/finish/list', { ...me(), ...search, page, size: 5 })
  return { list: listIn<Job>((await findOpen[tab]()) ?? []) }
}

/**
 * How a job stands now: open, or in which other list, in the server's words. Nothing when it stands in none. Asked after a
 * receipt, a refusal or a pickup that got no answer. Throws as long as nobody knows.
 */
export async function findStanding({ orderNumber, orderType }: JobOf<0 | 1>) {
  const search = { orderNumber, startTime: '', endTime: '' }
  for (const tab of [orderType, 3, 2] as const) {
    const { list = [] } = (await withFreshToken(() => findJobs(tab, 1, search))) ?? {}
    const found: AnyJob | undefined = list.find(
      (job: AnyJob) => orderNumber === (tab === 1 ? job.returnNumber : job.orderNumber),
    )
    const state = found?.auditStatus ?? found?.status
    if (found) return { isOpen: tab === orderType, text: jobTabs[tab] + (state ? `（${state}）` : '') }
  }
  return undefined
}

// In words

const isReturn = (number = '') => number.startsWith('T')

/** Lists show a part of a number; that of a return is shorter. */
export function maskedNumber(number: string | undefined, ofReturn = isReturn(number)) {
  if (!number) return '-'
  return ofReturn ? `${number.slice(0, 5)}****${number.slice(8)}` : shortenedNumber(number)
}

/** Only what is still to be collected must stand out. */
const collected = (amount: Amount, isOver = false) => ({
  label: '代收款：',
  text: yuanAsSent(amount, '0'),
  isSettled: isOver || !Number(amount),
})

interface Place {
  way: '配送' | '取货'
  address?: string
  day?: string
  /** When the job was done. */
  doneAt?: string
}

function visitFacts({ remark = '', ...visit }: Visit, { way, address, day, doneAt }: Place) {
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
      copy: isChangeMap && Boolean(address),
      link: isChangeMap ? undefined : address,
    },
    { label: `${way}日期`, value: day || '-', beside: isShort ? note : undefined },
    !isShort && note,
  ])
}

const placeOf = ({ shippingAddress, deliveryTime }: Omit<Shipment, 'orderNumber'>): Place => ({
  way: '配送',
  address: shippingAddress,
  day: deliveryTime,
})

/** The driver can't hand it over yet. */
export const isAtWarehouse = ({ deliveryStatus }: Pick<Shipment, 'deliveryStatus'>) =>
  deliveryStatus === 'INITIAL'

/** How far a list says that a shipment is. */
export const statusAmong = (jobs: Job[], number: string) =>
  jobs.find((job): job is Shipment => 'deliveryStatus' in job && job.orderNumber === number)?.deliveryStatus

/** A shipment in full. */
export const shipmentCard = (job: Shipment): Card<string> => ({
  title: `出货单号：${job.orderNumber}`,
  status: isAtWarehouse(job) ? { text: '待取货', state: 'act' } : undefined,
  facts: visitFacts(job, placeOf(job)),
  total: Number(job.collectionAmount) ? collected(job.collectionAmount) : undefined,
})

/** A return in full. */
export const pickupCard = (job: PickupDetail): Card<string> => ({
  title: `退货单号：${job.shipperNumber || job.returnNumber || '-'}`,
  facts: visitFacts(job, {
    way: '取货',
    address: job.shippingAddress || job.pickUpAddress,
    day: job.deliveryTime || job.pickUpTime,
  }),
  total: Number(job.collectionAmount) ? collected(job.collectionAmount) : undefined,
})

/** What was collected of a shipment, and how far the decision about the rest is: who asks dials the seller. */
export const arrearsCard = (orderNumber: string, arrears: ArrearsDetail): Card => {
  const { agencyMoney, realMoney, paymentMethod, status = '-', sellerPhone } = arrears
  return {
    title: `出货单号：${orderNumber}`,
    facts: [
      { label: '代收款', value: yuanAsSent(agencyMoney) },
      { label: '实收金额', value: yuanAsSent(realMoney) },
      { label: '付款方式', value: paymentMethod || '-' },
      sellerPhone
        ? { label: '审核状态', value: '', phone: sellerPhone, shownPhone: status, isAlwaysDialled: true }
        : { label: '审核状态', value: status },
    ],
  }
}

// In the lists

const cards = {
  0: (job: Shipment): Card<string> => ({
    ...shipmentCard({ ...job, orderNumber: maskedNumber(job.orderNumber) }),
    total: collected(job.collectionAmount),
  }),
  1: (job: Pickup): Card<string> => ({
    title: `出货单号：${maskedNumber(job.returnNumber, true)}`,
    facts: visitFacts(job, { way: '取货', address: job.pickUpAddress, day: job.pickUpTime }),
  }),
  2: ({ customerName, customerPhone, ...job }: Arrears): Card<string> => ({
    title: `出货单号：${maskedNumber(job.orderNumber)}`,
    status: job.status,
    facts: visitFacts(
      { ...job, receiver: customerName, receiverPhone: customerPhone },
      { way: '配送', address: job.distributionAddress, day: job.distributionTime },
    ),
    total: collected(job.agencyMoney),
  }),
  3: (job: FinishedJob): Card<string> => ({
    title: `${isReturn(job.orderNumber) ? '退货单号' : '出货单号'}：${maskedNumber(job.orderNumber)}`,
    status: job.auditStatus && { text: job.auditStatus, state: 'over' },
    facts: visitFacts(job, {
      ...placeOf(job),
      way: job.isOrderOrReturnOrder === 'n' ? '取货' : '配送',
      doneAt: job.createTime ?? '-',
    }),
    total: collected(job.collectionAmount, true),
  }),
}

export const jobCard = (job: Job, tab: JobType) => cards[tab](job as never)

/** The map on which an address of a job lies. */
export const mapScreen = (address: string): OpenOptions => ({
  view: 'page/dispatching/addressMap',
  extrasobj: { address },
})

/** What tells the jobs of a tab apart. */
export const jobKey = ({ id, returnNumber, orderNumber }: AnyJob) =>
  [id, returnNumber, orderNumber].filter(Boolean).join()

/** The screen that tells all of a job, for whoever taps it in its tab. */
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
