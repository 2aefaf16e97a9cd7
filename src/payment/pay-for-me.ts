import { qdrShareOrderDetailTitle } from '@/core/constants'
import { settings } from '@/core/settings'
import { currentUser, identityType } from '@/core/user'
import { linkWithData } from '@/core/web-address'
import { sharedPage, shareLink } from '@/popups/sharing'

/** Sends somebody else the link by which he can pay an order. It ends when the sheet for sharing has closed. */
export function shareForPayment(orderNo: string, isForAnother = false) {
  const { userId = '', structureName = '', number = '', fitCompayType = '' } = currentUser() ?? {}
  return shareLink({
    title: qdrShareOrderDetailTitle,
    link: linkWithData(sharedPage(settings.qdrOrderDetailURL), {
      userId,
      userType: identityType() ?? '0',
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
