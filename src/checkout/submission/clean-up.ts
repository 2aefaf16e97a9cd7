import { linesToDelete } from '@/buying/hand-off'
import { materialListChanged, removeLines } from '@/buying/material-list'
import { orNothing } from '@/core/server/request'
import { serveCustomer, servedFirm, forServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import { store } from '@/platform/store'
import { fire } from '@/platform/views'
import { forgetRemark } from '../remark'

/**
 * An order exists: the next one begins without the customer whom staff served, and without what was noted for this one.
 * All screens are told.
 */
export function forgetOrdering() {
  store.remove('jmsKeepAccounts', 'goodsWarrantCodeInfo', 'cashWarrantCodeInfo')
  store.remove('remark2', 'remark', 'auditNo')
  forgetRemark()
  serveCustomer()
}

/** The same after goods or product coupons were ordered: they leave the material list. */
export function finishCheckout() {
  const lines = linesToDelete()
  const firm = servedFirm() && forServedCustomer(me())
  forgetOrdering()
  store.remove('cusPreDepositPromotionList')
  // The server clears the list of whoever orders. That of the company served is left to the app; a line that stays does
  // no harm.
  if (firm && lines.length) void orNothing(() => removeLines(lines, firm))
  void materialListChanged()
  for (const id of ['noDelivery', 'productCoupon', 'productCouponInfoList', 'productCouponGoodsList'])
    fire(id, 'refresh')
}
