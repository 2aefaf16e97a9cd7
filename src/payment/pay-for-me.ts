import { qdrShareOrderDetailTitle } from '@/core/trade/constants'
import { yuan, type Amount } from '@/core/texts/format'
import { settings } from '@/core/app/settings'
import { currentUser, me } from '@/core/user'
import { linkWithData } from '@/core/texts/web-address'
import { shareCard, sharedPage, shareLink } from '@/popups/sharing'

/** Sends somebody else the link by which he can pay an order. It ends when the sheet for sharing has closed. */
export function shareForPayment(orderNo: string, isForAnother = false) {
  const { userId = '', structureName = '', number = '', fitCompayType = '' } = currentUser() ?? {}
  return shareLink({
    title: qdrShareOrderDetailTitle,
    link: linkWithData(sharedPage(settings.qdrOrderDetailURL), {
      userId,
      userType: me().identityType || '0',
      orderNo,
      orderType: isForAnother ? '1' : '',
      structureName,
      number,
      fitCompayType,
      isDebug: settings.isReleaseServer ? '0' : '1',
    }),
    iosHideQQ: true,
  })
}

/**
 * Sends a friend the card that opens the cashier's mini program, which takes from it what is to be paid: the document's
 * path ("/repayment/pay") and number. True once the card is sent. Without a cashier this can't be offered.
 */
export async function shareForCashier(path: string, orderNumber: string, amount: Amount) {
  const { cashier } = settings
  if (!cashier) return false
  const wanted = { path, ...me(), orderNumber, payAmount: amount, amountPayable: amount }
  const query = Object.entries(wanted).map(([name, value]) => [name, String(value)])
  return shareCard({
    title: `请帮忙付款${yuan(amount)}`,
    text: `单号：${orderNumber}`,
    picture: settings.qdrShareImgURL,
    program: cashier.id,
    page: `${cashier.path}?${new URLSearchParams(query)}`,
  })
}
