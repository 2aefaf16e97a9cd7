import { removeCredential } from '@/core/credential'
import { quitApp } from '@/platform/life-cycle'
import { store } from '@/platform/store'
import { closeView, fire } from '@/platform/views'

/** Signs the user out and ends the app. Where it can't end itself it goes on as a visitor's. */
export async function refusePrivacyPolicy() {
  store.set('disAgreeAppDelegateTime', String(Math.floor(Date.now() / 1000)))
  removeCredential()
  store.remove(
    'oldToken',
    '$userId',
    '$identityType',
    'makeOrderRemark',
    'makeOrderRemark-time',
    'remark2',
    'remark',
    'auditNo',
    'selectedTabBarItem',
    'targetPage',
    'sellerType',
    'empStructureList',
    'userCity',
    'storeId',
    'materialList',
    'isPermitManagePay',
    'selectedItem',
    'fitCompayType',
    'rankCode',
    'cartNums',
    'yaoqiudl',
    '$addressStorageOrder',
    '$addressStorageY2',
    '$addressStorageTH1',
    '$addressStorage',
    'customerInfo',
    'changeInfo',
    'outTradeNoWX',
    'outTradeNoALi',
  )
  closeView('identify')
  await store.written()
  await quitApp()
  fire('index', 'refreshpage')
}
