import { store } from '@/platform/store'
import { baseViews, closeView, reload, showBase, shownBase } from '@/platform/views'
import { removeCredential } from '../credential'

// A phone passes from hand to hand. Every way to another user leads through `forgetUser`: the sign-out, and each login that
// names somebody else, also one that the app sends by itself.

declare module '@/platform/store' {
  interface Stored {
    // Left by older versions, and used by nothing else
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

/** Deletes what a login writes. */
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

/** Ends what the user was working on: whom he served, what he was about to order, and what the tabs show for it. */
export function endWork() {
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

/** Begins the tab in sight anew, and the others when they are next shown. The home signs in by itself. */
export function restartTabs() {
  for (const tab of baseViews.filter(({ id }) => id !== 'index'))
    if (tab.id === shownBase.value) reload(tab)
    else closeView(tab)
}

/** Ends the work of the user, and takes the messages for him off the phone. */
export function forgetUser() {
  endWork()
  void import('../phone-messages').then(({ clearPhone }) => clearPhone())
}

/** Signs the user out. Saved accounts, the phone's settings and search histories stay. */
export function removeStorageItemAfterLogout() {
  removeCredential()
  removeLoginState()
  // Another tab in sight would begin anew for nobody.
  showBase('index')
  forgetUser()
}
