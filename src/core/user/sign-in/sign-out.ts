import { store } from '@/platform/store'
import { removeCredential } from '../credential'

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

/** What a login writes: none of it may stay for the next user. */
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

/** What the user was working on: whom he served, what he was about to order. */
export const removeWork = () =>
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
  )

/** Signs the user out. Saved accounts, the phone's settings and search histories stay. */
export function removeStorageItemAfterLogout() {
  removeCredential()
  removeLoginState()
  removeWork()
  // Who registers signs before he has a login: only his sign-out can take that along.
  store.remove('cooperateDelegate', 'cooperateSignInfo')
}
