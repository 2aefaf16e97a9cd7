import { page, popup } from '@/platform/screens'

// The shared popup views that answer their opener.
const screens = {
  consultTel: popup(() => import('./consultTel.vue')),
  qdrCommonView: popup(() => import('./qdrCommonView.vue')),
  'commonview/qdrPayListView': popup(() => import('./qdrCommonView.vue'), { older: true }),
  qdrCustomAlertView: popup(() => import('./qdrCustomAlertView.vue')),
  qdrCustomInputAlertView: popup(() => import('./qdrCustomInputAlertView.vue')),
  qdrCustomKeyBoardView: popup(() => import('./qdrCustomKeyBoardView.vue')),
  qdrCustomNoticeView: popup(() => import('./qdrCustomNoticeView.vue')),
  qdrCustomPopverView: popup(() => import('./qdrCustomPopverView.vue')),
  qdrShareView: popup(() => import('./qdrShareView.vue')),
  qdrWarrantCodeView: popup(() => import('./qdrWarrantCodeView.vue')),
  'page/artPaint/chooseDesigner': page(() => import('./chooseDesigner.vue')),
  'page/mailList': page(() => import('./mailList.vue')),
  'page/selectItem': page(() => import('./selectItem.vue')),
  'page/sortItemList': page(() => import('./sortItemList.vue')),
  shareSheet: popup(() => import('./shareSheet.vue')),
  bannerTpl: page(() => import('./bannerTpl.vue')),
  qdrError: page(() => import('./qdrError.vue')),
  qdrPhotoWaterMark: page(() => import('./qdrPhotoWaterMark.vue')),
  qdrSafeDelegate: popup(() => import('./qdrSafeDelegate.vue')),
  qdrStopService: popup(() => import('./qdrStopService.vue')),
  qdrTipsAndDelegate: popup(() => import('./qdrTipsAndDelegate.vue')),
  qdrWeb: page(() => import('./qdrWeb.vue')),
  'page/agreement': page(() => import('./agreement.vue')),
  'page/agreementSafe': page(() => import('./agreementSafe.vue')),
  'page/scanCode': page(() => import('./scanCode.vue')),
  'page/scanCodeTest': page(() => import('./scanCode.vue'), { onlyRegistration: true }),
  'page/showGoodsPicture': page(() => import('./showGoodsPicture.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
