import { deliveryAddressFields, type Address, type OrderPlace } from '@/address/address'
import type { StoredCheckout } from '@/buying/hand-off'
import { loadMaterialList, tellMaterialListChange, scrollNextCartToAddedGoods } from '@/buying/material-list'
import {
  forgetGoodsMissingInCart,
  hasGoodsMissingInCart,
  rememberGoodsMissingInCart,
} from '@/buying/passed-audits'
import type { ListedLine } from '@/buying/server-list'
import type { PricedLine, PricedGoods } from '@/checkout/priced-order'
import { refreshPendingAudits } from '@/core/server/feeds'
import { withoutBreaks, type Amount } from '@/core/texts/format'
import { post, postForEnvelope, Refusal, readWithFreshToken, type ListPage } from '@/core/server/request'
import { me, meAsUserID } from '@/core/user'
import { mayHaveHappened } from '@/core/server/work'
import { writeJson } from '@/platform/json'
import { sendEvent } from '@/platform/views'

// Material lists that workers send to their project manager. The project manager rejects a list, or approves it and
// moves its goods into the shopping cart.

export const auditStatuses = { 1: '待审核', 2: '已审核', 3: '已取消' } as const
export type AuditStatus = keyof typeof auditStatuses

export type AuditNumber = string

export type AuditReader = 'worker' | 'manager'

export interface ListedAudit {
  auditNo: AuditNumber
  /** The server needs this id to order the same goods again. */
  auditHeaderId?: number
  status: AuditStatus
  createTime?: string
  /** The worker's name. */
  worker?: string
  receiver?: string
  totalGoodsQty?: number
  /** Missing or 0 until the server has calculated the total. */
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
  /** The day and the time in one text. */
  reservationDeliveryTime?: string
}

/** Without a status, the request asks for all lists. */
export const auditListRequest = (reader: AuditReader, status: AuditStatus | '') => ({
  path: `/app/material/audit/${reader === 'manager' ? 'manager/' : ''}list`,
  fields: { ...meAsUserID(), status },
  size: 10,
})

/**
 * The goods of a material list, as the server sends them: like the goods of an order, or like the lines of a shopping
 * cart. In a cart, `id` names the line and `goodsId` the goods.
 */
type AuditLineAnswer = PricedLine & Partial<Pick<ListedLine, 'goodsId' | 'qty'>>

const readAuditLine = ({ goodsId, qty, ...line }: AuditLineAnswer): PricedLine => ({
  ...line,
  id: goodsId ?? line.id,
  goodsQty: line.goodsQty ?? qty,
})

export async function findAudit(auditNo: AuditNumber): Promise<Audit> {
  const envelope = await postForEnvelope<Audit | undefined>('/app/material/audit/details', { auditNo })
  // If the list doesn't exist, the server's message says why.
  if (!envelope.content) throw new Refusal(envelope)
  return { ...envelope.content, goodsList: envelope.content.goodsList?.map(readAuditLine) }
}

/** Finds the status in the overview of all material lists, page by page: the details of a list don't contain it. */
export async function findAuditStatus(reader: AuditReader, auditNo: AuditNumber) {
  const { path, fields, size } = auditListRequest(reader, '')
  for (let page = 1, pages = 1; page <= pages; page++) {
    const reply = await post<ListPage<ListedAudit> | undefined>(path, { ...fields, page, size })
    const row = reply?.list?.find(one => one.auditNo === auditNo)
    if (row) return Number(row.status) as AuditStatus
    pages = Number(reply?.pages ?? 0)
  }
  throw new Refusal({ code: 0 })
}

/** Asks what the goods cost the worker. Throws a refusal with the reason if the worker can't send them. */
export const findPricesForWorker = (
  goodsList: StoredCheckout['materialList'] | StoredCheckout['goodlists'],
  custoermId?: number | string,
) => post<PricedGoods>('/app/goodsMoney/worker', { ...me(), custoermId, goodsList }, { as: 'json' })

interface NewAudit {
  goodlists: StoredCheckout['goodlists']
  address: Address
  /** The day and the time, separated by a space. */
  time: string
  remark: string
}

/** Sends a material list to the project manager. The server removes its goods from the worker's shopping cart. */
export async function sendAudit({ goodlists, address, time, remark }: NewAudit) {
  const { deliveryProvince: _province, ...place } = deliveryAddressFields(address, '')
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
    sendEvent('center.html', 'OrderNumR')
    void tellMaterialListChange()
  }
}

export const cancelAudit = (auditNo: AuditNumber) => post('/app/material/audit/modify', { auditNo })

/**
 * Adds the goods of an earlier material list to the worker's shopping cart. The answer contains a message for the user.
 */
export async function orderAuditAgain({ auditNo, auditHeaderId }: ListedAudit) {
  try {
    return await postForEnvelope('/app/material/audit/copy', { ...me(), auditNo, auditHeaderId })
  } finally {
    void tellMaterialListChange()
  }
}

/** After an approval, the goods still have to be moved into the shopping cart. */
export async function approveOrRejectAudit(auditNo: AuditNumber, isAudited: boolean) {
  const isFirstTry = !hasGoodsMissingInCart(auditNo)
  if (isAudited) rememberGoodsMissingInCart(auditNo)
  try {
    await post('/app/material/audit/manager/check', { ...meAsUserID(), auditNo, isAudited })
  } catch (error) {
    if (isFirstTry && !mayHaveHappened(error)) forgetGoodsMissingInCart(auditNo)
    throw error
  } finally {
    refreshPendingAudits()
  }
}

/**
 * Moves the goods of an approved list into the project manager's shopping cart. In the cart that the server sends,
 * `auditListRes.auditNo` is the number of this list.
 */
export async function moveAuditToCart(auditNo: AuditNumber) {
  scrollNextCartToAddedGoods()
  try {
    await post('/app/material/audit/manager/transform/materialList', { ...meAsUserID(), auditNo })
    forgetGoodsMissingInCart(auditNo)
  } finally {
    void tellMaterialListChange()
  }
}

/**
 * Returns whether the goods of an approved list are in the shopping cart. Call this if an attempt to move them failed
 * or got no answer.
 */
export async function isAuditInCart(auditNo: AuditNumber) {
  const { list } = await readWithFreshToken(loadMaterialList)
  const isThere = list.auditListRes?.auditNo === auditNo
  if (isThere) forgetGoodsMissingInCart(auditNo)
  return isThere
}
