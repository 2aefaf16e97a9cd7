import { qdrShareOrderDetailTitle } from '@/core/constants'
import { settings } from '@/core/settings'
import { currentUser, identityType } from '@/core/user'
import { sharedPage, shareLink } from '@/popups/sharing'

/** Sends somebody else the link by which he can pay an order. It ends when the sheet for sharing has closed. */
export function shareForPayment(orderNo: string, isForAnother = false) {
  const { userId = '', structureName = '', number = '', fitCompayType = '' } = currentUser() ?? {}
  const dataInfo = {
    userId,
    userType: identityType() ?? '0',
    orderNo,
    orderType: isForAnother ? '1' : '',
    structureName,
    number,
    fitCompayType,
    isDebug: settings.isReleaseServer ? '0' : '1',
  }
  return shareLink({
    title: qdrShareOrderDetailTitle,
    link: `${sharedPage(settings.qdrOrderDetailURL)}?dataInfo=${JSON.stringify(dataInfo)}`,
    iosHideQQ: true,
  })
}
