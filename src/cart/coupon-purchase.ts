import { checkOut, type CheckoutView } from '@/buying/hand-off'
import { couponDepositSku } from '@/core/trade/constants'
import { failureText, post } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { mayChangePriceList, servedFirm } from '@/core/user/staff'
import { is, isStoreStaff } from '@/core/user'
import { isVisibleGoods, type GoodsLine } from '@/goods/goods'
import { inContext } from '@/goods/requests'
import { alert } from '@/platform/dialogs'

// Product coupons: paid for now, and turned into goods later.

/** Whether the company lets the user buy product coupons. Large decoration firms buy none. */
export function canBuyCoupons() {
  const isFirms = is('projectManager', 'worker')
  const isLargeFirms = isFirms && userHas('fitCompayType', 'MONTHLY')
  return userHas('buyingCoupons', true) && !isLargeFirms && !mayChangePriceList()
}

export function openCouponCart(view: CheckoutView) {
  const firm = servedFirm()
  if (firm && !firm.buyingCoupons && is('seller'))
    return void alert(
      `您选择的【${firm.storeName || '--'}-${firm.cusName}】没有开通买券权限，请联系客服人员开通或选择其他顾客买券！`,
    )
  view.open({ view: 'couponCart' })
}

/** Store staff sell coupons for a deposit, too: it is ordered like any goods. */
export const canTakeDeposit = () =>
  isStoreStaff() && userHas('storeType', 'ZY', 'JM') && !mayChangePriceList()

export async function buyWithDeposit(view: CheckoutView) {
  const missing = '未找到涂料定金价目表信息哦'
  let found: GoodsLine[] | undefined
  try {
    found = await post('/app/goods/search', inContext({ keywords: couponDepositSku }))
  } catch (failure) {
    return alert(failureText(failure, `${missing}！`))
  }
  if (!found?.length) return alert(`${missing}！`)
  const deposit = found.findLast(isVisibleGoods)
  if (!deposit) return alert(missing)
  const { id, priceType } = deposit
  await checkOut(view, {
    from: 'deposit',
    lines: [{ id, qty: '1', couponId: '', goodsLineType: 'GOODS', priceType }],
  })
}

/** A customer manager buys product coupons for himself, with the goods handed on last. No screen offers it yet. */
export const buyForOneself = (view: CheckoutView) =>
  view.open({
    view: 'page/order/chooseGift',
    extrasobj: { cusId: '', buyType: 'COUPON', isSellerBuyCoupon: 'SELLER_PRODUCT_COUPON' },
  })
