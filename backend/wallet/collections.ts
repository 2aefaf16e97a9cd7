/*
 * Takes money from customers through code payments and records it as advance receipts, which the
 * list route then shows to the store. The collecting handler checks the promotion and the amount
 * first and stores nothing itself: the receipt is created in the callback that it hands to
 * startCodePayment. A new receipt has no uses, and the listed used amount is derived from the
 * receipt at each request.
 */
import { toDateParts } from '../../src/core/texts/dates'
import type { ReceiptMovement, ReceiptRecord } from '../../src/wallet/collection/records'
import { activities } from '../company/activities'
import { findStore } from '../company/company'
import { startCodePayment } from '../payment/pay-codes'
import { callerOf } from '../company/people'
import { pageOf, refuse, type Area, type Call } from '../world'
import { unusedAmount, receipts, usedAmount, type Receipt } from './receipts'

// Money that sellers collect from customers: it becomes an advance receipt.

function collect(call: Call) {
  const { world, fields } = call
  // The receipt belongs to the store of the caller; the storeId among the request's fields is not
  // consulted.
  const { storeId = 0 } = callerOf(call).user
  const { customerId, customerName = '', customerPhone, customerType = '', actNumber, remark } = fields
  const { salesConsultName = '', salesConsultPhone = '' } = fields
  const payAmount = Number(fields.payAmount)
  const activity = activities(world).find(one => one.actNumber === actNumber)
  // An unknown promotion number is refused here too, because the missing activity has no
  // partakeObject that could equal the customer type. Without a number, this check is skipped.
  if (actNumber && activity?.partakeObject !== customerType) refuse('该付款人不能参加此活动！')
  // Paying exactly the minimum is allowed. Without a promotion the minimum is 0.
  if (payAmount < (activity?.minAmount ?? 0)) refuse(`付款金额不能小于${activity?.minAmount}元！`)

  // The callback receives the way of payment and the reply code, which the receipt needs and which
  // aren't known before.
  return startCodePayment(call, payAmount, `${customerName}付预收款`, (payType, replyCode) => {
    const id = world.nextId()
    // Added at the front, so the list route shows the latest receipt first. The id is also the end
    // of the receipt's number, which keeps the number as unique as the id.
    receipts(world).unshift({
      id,
      storeId,
      advOrderNo: `YS${world.now().getFullYear()}${id}`,
      payAmount,
      returnAmount: 0,
      paidAt: world.now().getTime(),
      payType,
      replyCode,
      actNumber,
      actTitle: activity?.title,
      customerId,
      customerName,
      customerPhone,
      customerType,
      salesConsultName,
      salesConsultPhone,
      remark,
      uses: [],
    })
  })
}

const toDateRecord = (time: number) => toDateParts(new Date(time))

/**
 * One payment creates a receipt, so the list of payments has a single entry with the full amount.
 * The uses become one movement each, while useAmount at the top is their total from usedAmount.
 */
function receiptRecord(receipt: Receipt): ReceiptRecord {
  const { payType, payAmount, remark, replyCode, uses } = receipt
  return {
    id: receipt.id,
    advOrderNo: receipt.advOrderNo,
    payType,
    actNumber: receipt.actNumber,
    actTitle: receipt.actTitle,
    storeName: findStore(receipt.storeId)?.name,
    salesConsultName: receipt.salesConsultName,
    salesConsultPhone: receipt.salesConsultPhone,
    customerName: receipt.customerName,
    customerPhone: receipt.customerPhone,
    customerType: receipt.customerType,
    payAmount,
    useAmount: usedAmount(receipt),
    returnAmount: receipt.returnAmount,
    remark,
    paymentDetailsList: [{ replyCode, payType, payTime: toDateRecord(receipt.paidAt), payAmount, remark }],
    detailDOList: uses.map(({ time, ordNo, useAmount }): ReceiptMovement => ({
      ordNo,
      useTime: toDateRecord(time),
      useAmount,
    })),
  }
}

export const main: Area = server => {
  const seller = ['structureCode', 'structureName', 'storeId', 'storeName']
  const manager = ['salesConsultId', 'salesConsultName', 'salesConsultPhone']
  const customer = ['customerId', 'customerName', 'customerPhone', 'customerType']
  const company = ['customerStoreId?', 'customerStoreName?']
  const money = ['remark', 'payAmount', 'payMethod', 'actNumber?', 'actTitle?']
  const fields = ['userId', 'identityType', ...seller, ...manager, ...customer, ...company, ...money]
  // The three routes share one handler and the same fields.
  for (const processor of ['tonglianPay', 'wechatpay', 'alipay'])
    server.route(`/app/${processor}/advancePayment/pay`, { fields }, collect)

  server.route(
    '/app/advOrder/page/condition',
    { fields: ['userId', 'identityType', 'keywords', 'getType', 'page', 'size'] },
    call => {
      const { storeId } = callerOf(call).user
      const { keywords = '', getType } = call.fields
      // The value 'paUsed' keeps only receipts with money left; other values of getType don't
      // filter. The keywords may match number, name or phone, and empty ones match everything.
      const found = receipts(call.world).filter(
        receipt =>
          receipt.storeId === storeId &&
          (getType !== 'paUsed' || unusedAmount(receipt) > 0) &&
          `${receipt.advOrderNo} ${receipt.customerName} ${receipt.customerPhone}`.includes(keywords),
      )
      // Paging comes after the filter, so the total counts all matches and not just this page.
      return pageOf(found.map(receiptRecord), call.fields, 'total')
    },
  )
}
