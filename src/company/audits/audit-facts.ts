/*
 * Turns a material list into the labelled facts and the total that its screens show. Missing data
 * is either left out or replaced by a fixed text, depending on the field and on who reads. The
 * results of the conditions go to `facts` as they are, which drops the false ones.
 */
import { addressFromOrder, addressLine } from '@/address/address'
import { yuan, amountWithoutCommas } from '@/core/texts/format'
import { facts } from '@/ui/facts'
import type { Audit, AuditReader } from './audits'

/**
 * A missing total and a total of 0 both read "待计算", while 12.5 reads "¥12.50".
 */
export const auditTotalText = ({ totalPrice }: Audit) =>
  Number(totalPrice) ? yuan(totalPrice!, amountWithoutCommas) : '待计算'

export const auditNumberFacts = ({ auditNo, createTime, contractNo }: Audit) =>
  facts([
    { label: '料单编号', value: auditNo, copy: true },
    createTime && { label: '提交时间', value: createTime },
    contractNo && { label: '合同编号', value: contractNo },
  ])

/**
 * Returns the facts about the delivery of a material list. If the worker has left a field empty, the project manager
 * reads "无".
 */
export function auditDeliveryFacts(audit: Audit, reader: AuditReader) {
  const { receiver, receiverPhone, ownerName, ownerPhone } = audit
  // A phone without a name still makes a fact. With neither, the worker gets false, so the line
  // disappears.
  const fact = (label: string, value = '', phone?: string, leads = false) => {
    if (value || phone) return { label, value, phone, leads }
    return reader === 'manager' && { label, value: '无' }
  }
  return facts([
    fact('收货人', receiver, receiverPhone),
    fact('配送地址', addressLine(addressFromOrder(audit)), undefined, true),
    fact('配送时间', audit.reservationDeliveryTime),
    reader === 'worker' && fact('业主', ownerName, ownerPhone),
    { label: '业主收货', value: audit.isOwnerReceiving ? '是' : '否' },
    { label: '备注', value: audit.remark || '无备注' },
  ])
}
