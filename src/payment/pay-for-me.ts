import { sharedOrderTitle } from '@/core/trade/constants'
import { yuan, type Amount } from '@/core/texts/format'
import { settings } from '@/core/app/settings'
import { currentUser, me } from '@/core/user'
import { linkWithData } from '@/core/texts/web-address'
import { shareMiniProgramCard, pageAddressOnCurrentServer, openShareSheet } from '@/popups/sharing'

/**
 * Lets the user send somebody a link that opens the order for payment. The promise resolves when the sheet for sharing
 * has closed.
 */
export function sharePaymentLink(orderNo: string, isForAnother = false) {
  const { userId = '', structureName = '', number = '', fitCompayType = '' } = currentUser() ?? {}
  return openShareSheet({
    title: sharedOrderTitle,
    link: linkWithData(pageAddressOnCurrentServer(settings.orderPageUrl), {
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
 * Sends a friend a card that opens the cashier's mini program in WeChat, where the friend can pay. `path`
 * ("/repayment/pay") and `orderNumber` tell the program what is paid. Returns whether the card was sent; without a
 * cashier in the settings it can't be.
 */
export async function sharePaymentCard(path: string, orderNumber: string, amount: Amount) {
  const { cashier } = settings
  if (!cashier) return false
  const wanted = { path, ...me(), orderNumber, payAmount: amount, amountPayable: amount }
  const query = Object.entries(wanted).map(([name, value]) => [name, String(value)])
  return shareMiniProgramCard({
    title: `请帮忙付款${yuan(amount)}`,
    text: `单号：${orderNumber}`,
    picture: settings.sharePictureUrl,
    program: cashier.id,
    page: `${cashier.path}?${new URLSearchParams(query)}`,
  })
}
