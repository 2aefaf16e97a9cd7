import { placeFields, type Address, type OrderPlace } from '@/address/address'
import type { HandOff } from '@/buying/hand-off'
import { loadMaterialList, materialListChanged, openCartAtAdded } from '@/buying/material-list'
import { hasArrived, isUnmoved, willBeMoved } from '@/buying/passed-audits'
import type { ListedLine } from '@/buying/server-list'
import type { PricedLine, PricedOrder } from '@/checkout/priced-order'
import { refreshPendingAudits } from '@/core/server/feeds'
import { withoutBreaks, type Amount } from '@/core/texts/format'
import { post, postForEnvelope, Refusal, withFreshToken, type Page } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import { mayHaveHappened } from '@/core/server/work'
import { writeJson } from '@/platform/json'
import { fire } from '@/platform/views'

// Material lists that workers send to their project manager. He passes one into his own material list, from where he
// orders it, or rejects it.

export const auditStatuses = { 1: '待审核', 2: '已审核', 3: '已取消' } as const
export type AuditStatus = keyof typeof auditStatuses

export type AuditNumber = string

export type Reader = 'worker' | 'manager'

/** A row of the lists. */
export interface ListedAudit {
  auditNo: AuditNumber
  /** By which its goods are ordered again. */
  auditHeaderId?: number
  status: AuditStatus
  createTime?: string
  /** Who has sent it. */
  worker?: string
  receiver?: string
  totalGoodsQty?: number
  /** Nothing or 0 until the server has counted it. */
  totalPrice?: Amount
}

export interface Audit extends OrderPlace, Pick<ListedAudit, 'totalGoodsQty' | 'totalPrice'> {
  auditNo: AuditNumber
  createTime?: string
  goodsList?: PricedLine[]
  contractNo?: string
  isOwnerReceiving?: boolean
  remark?: string
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string
  /** The day and the time of day in one text. */
  reservationDeliveryTime?: string
}

/** For a `Listing`; all lists, or those in a state. */
export const auditRequest = (reader: Reader, status: AuditStatus | '') => ({
  path: `/app/material/audit/${reader === 'manager' ? 'manager/' : ''}list`,
  fields: { ...meAsUserID(), status },
  size: 10,
})

/** The goods of a list can come as those of an order or as those of a material list, whose lines have ids of their own. */
type SentLine = PricedLine & Partial<Pick<ListedLine, 'goodsId' | 'qty'>>

const readLine = ({ goodsId, qty, ...line }: SentLine): PricedLine => ({
  ...line,
  id: goodsId ?? line.id,
  goodsQty: line.goodsQty ?? qty,
})

export async function findAudit(auditNo: AuditNumber): Promise<Audit> {
  const envelope = await postForEnvelope<Audit | undefined>('/app/material/audit/details', { auditNo })
  // The server's words tell why there is none.
  if (!envelope.content) throw new Refusal(envelope)
  return { ...envelope.content, goodsList: envelope.content.goodsList?.map(readLine) }
}

/** How far a list is: its record doesn't say, but its row among all lists. */
export async function findStatus(reader: Reader, auditNo: AuditNumber) {
  const { path, fields, size } = auditRequest(reader, '')
  for (let page = 1, pages = 1; page <= pages; page++) {
    const reply = await post<Page<ListedAudit> | undefined>(path, { ...fields, page, size })
    const row = reply?.list?.find(one => one.auditNo === auditNo)
    if (row) return Number(row.status) as AuditStatus
    pages = Number(reply?.pages ?? 0)
  }
  throw new Refusal({ code: 0 })
}

/** What goods cost the worker. A refusal says why he can't send them. */
export const priceForWorker = (
  goodsList: HandOff['materialList'] | HandOff['goodlists'],
  custoermId?: number | string,
) => post<PricedOrder>('/app/goodsMoney/worker', { ...me(), custoermId, goodsList }, { as: 'json' })

interface NewAudit {
  goodlists: HandOff['goodlists']
  address: Address
  /** The day, a blank and the time of day. */
  time: string
  remark: string
}

/** Sends a list to the project manager; its goods leave the worker's own list. */
export async function sendAudit({ goodlists, address, time, remark }: NewAudit) {
  const { deliveryProvince: _province, ...place } = placeFields(address, '')
  const fields = {
    ...meAsUserID(),
    goodsList: writeJson(goodlists),
    ...place,
    ownerName: address.ownerName ?? '',
    ownerPhone: address.ownerPhone ?? '',
    contractNo: address.contractNo ?? '',
    reservationDeliveryTime: time,
    deliveryId: address.id,
    remark: withoutBreaks(remark),
  }
  try {
    await post('/app/material/audit/save', fields)
  } finally {
    fire('center.html', 'OrderNumR')
    void materialListChanged()
  }
}

export const cancelAudit = (auditNo: AuditNumber) => post('/app/material/audit/modify', { auditNo })

/** Puts the goods of an earlier list into the worker's material list. The answer has words for him. */
export async function orderAuditAgain({ auditNo, auditHeaderId }: ListedAudit) {
  try {
    return await postForEnvelope('/app/material/audit/copy', { ...me(), auditNo, auditHeaderId })
  } finally {
    void materialListChanged()
  }
}

/** The project manager's decision. What he passes still has to be moved into his material list. */
export async function decideAudit(auditNo: AuditNumber, isAudited: boolean) {
  const isFirstTry = !isUnmoved(auditNo)
  if (isAudited) willBeMoved(auditNo)
  try {
    await post('/app/material/audit/manager/check', { ...meAsUserID(), auditNo, isAudited })
  } catch (error) {
    if (isFirstTry && !mayHaveHappened(error)) hasArrived(auditNo)
    throw error
  } finally {
    refreshPendingAudits()
  }
}

/** Moves a list that was passed into the project manager's material list, which names it by `auditListRes.auditNo`. */
export async function moveAuditToCart(auditNo: AuditNumber) {
  openCartAtAdded()
  try {
    await post('/app/material/audit/manager/transform/materialList', { ...meAsUserID(), auditNo })
    hasArrived(auditNo)
  } finally {
    void materialListChanged()
  }
}

/** Whether it is there already, after a try that has failed or got no answer. */
export async function isAuditInCart(auditNo: AuditNumber) {
  const { list } = await withFreshToken(loadMaterialList)
  const isThere = list.auditListRes?.auditNo === auditNo
  if (isThere) hasArrived(auditNo)
  return isThere
}
