import { store } from '@/platform/store'
import { permanentViews, closeView, restartView, showPermanentView, shownPermanentId } from '@/platform/views'
import { removeCredential } from '../credential'

// Several people can use the same phone. So `clearWorkAndNotifications` runs at every sign-out, and at every login of
// another user, even if the app has logged in by itself.

declare module '@/platform/store' {
  interface Stored {
    // Only older versions of the app write these
    isClickedButton: string
    selectedTabBarItem: string
    isAuthCount: string
    selectedItem: string
    $addressStorageOrder: string
    $addressStorageY2: string
    $addressStorageTH1: string
    $addressStorage: string
    outTradeNoWX: string
    outTradeNoALi: string
    inArtPaintManagerCount: string
    showRightButtonCount: string
  }
}

/** Deletes the token and what a login has stored about the user. The login itself stays stored. */
export const removeLoginState = () =>
  store.remove(
    'oldToken',
    '$userId',
    '$identityType',
    'userInfo',
    'userCity',
    'storeType',
    'storeId',
    'sellerType',
    'empStructureList',
    'fitCompayType',
    'isPermitManagePay',
    'rankCode',
  )

/** Deletes what the user was working on, such as the served customer and unfinished orders, and reloads the tabs. */
export function deleteUnfinishedWork() {
  store.remove(
    'firstShowViewTime',
    'isClickedButton',
    'integralStoreDic',
    'makeOrderRemark',
    'makeOrderRemark-time',
    'remark2',
    'remark',
    'auditNo',
    'selectedTabBarItem',
    'targetPage',
    'isSeeStopServiceNotice',
    'isAuthCount',
    'materialList',
    'selectedItem',
    'cartNums',
    'cartCouponInfo',
    'cashWarrantCodeInfo',
    'goodsWarrantCodeInfo',
    'yaoqiudl',
    '$addressStorageOrder',
    '$addressStorageY2',
    '$addressStorageTH1',
    '$addressStorage',
    'customerInfo',
    'changeInfo',
    'outTradeNoWX',
    'outTradeNoALi',
    'artPaintGoodsInfo',
    'inArtPaintManagerCount',
    'inMyJMSOrderListCount',
    'showRightButtonCount',
    'huevraAccountApply',
    'jmsKeepAccounts',
    'configArtInfo',
    'mobile',
    'cooperateDelegate',
    'cooperateSignInfo',
    '$waterFastGoods',
  )
  restartTabs()
}

/**
 * Reloads the visible tab, and the others when the user opens them. The home page is left out, because it
 * signs in by itself.
 */
export function restartTabs() {
  for (const tab of permanentViews.filter(({ id }) => id !== 'index'))
    if (tab.id === shownPermanentId.value) restartView(tab)
    else closeView(tab)
}

export function clearWorkAndNotifications() {
  deleteUnfinishedWork()
  void import('../phone-messages').then(({ clearNotifications }) => clearNotifications())
}

/** Saved accounts, the phone's settings and search histories stay. */
export function endSession() {
  removeCredential()
  removeLoginState()
  // `clearWorkAndNotifications` would otherwise reload the visible tab without a user.
  showPermanentView('index')
  clearWorkAndNotifications()
}
