import { linesToDelete } from '@/buying/hand-off'
import { tellMaterialListChange, removeLines } from '@/buying/material-list'
import { orNothing } from '@/core/server/request'
import { serveCustomer, servedFirmBuyer, withIdsOfServedFirm } from '@/core/user/staff'
import { me } from '@/core/user'
import { store } from '@/platform/store'
import { sendEvent } from '@/platform/views'
import { forgetRemark } from '../remark'

/**
 * Forgets what was stored for an order that has been placed, and stops serving its customer. All screens are told,
 * because other prices may apply then.
 */
export function forgetPlacedOrderAndCustomer() {
  store.remove('jmsKeepAccounts', 'goodsWarrantCodeInfo', 'cashWarrantCodeInfo')
  store.remove('remark2', 'remark', 'auditNo')
  forgetRemark()
  serveCustomer()
}

/** Cleans up after goods or product coupons were ordered, and removes them from the material list. */
export function cleanUpAfterOrder() {
  const lines = linesToDelete()
  const firm = servedFirmBuyer() && withIdsOfServedFirm(me())
  forgetPlacedOrderAndCustomer()
  store.remove('cusPreDepositPromotionList')
  // The server removes ordered lines from the list of the user who orders. If staff serve a decoration company, the app
  // must remove the lines from the company's list. A failure is ignored, because the order exists anyway.
  if (firm && lines.length) void orNothing(() => removeLines(lines, firm))
  void tellMaterialListChange()
  for (const id of ['noDelivery', 'productCoupon', 'productCouponInfoList', 'productCouponGoodsList'])
    sendEvent(id, 'refresh')
}
