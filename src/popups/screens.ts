/*
 * Registers the popups and pages that several areas share, so that other code can open them by
 * name. Each entry ties a name to a component and to two types: what the opener passes in
 * `extrasobj`, and what the screen answers. A component is imported only when its arrow function
 * runs. The type of the whole table is then merged into the platform's `Views`, so a changed name
 * or type here also changes the declared views.
 */
import type { Hotline } from '@/core/user'
import { page, popup } from '@/platform/screens'
import type { PickedContact } from './contacts'
import type { HistoryQuestion, StatusQuestion } from './customer/follow-up'
import type { SalesQuestion } from './customer/sales'
import type { InputDialog, InputDialogs } from './input-dialogs'
import type { IdQuestion, QuantityQuestion } from './keypad/questions'
import type { ListPickerQuestion } from './lists'
import type { NamedItem, PickupPlace } from './names/items'
import type { PictureNotice } from './notices/colours'
import type { DesignerQuestion, SellerQuestion } from './persons'
import type { PhotoOccasion } from './photo/watermark'
import type { ShareExtras } from './sharing/offers'
import type { Shareable } from './sharing'
import type { CompanyWithManagers, NoticesQuestion } from './tips'
import type { GiftRow } from './notices/gifts'
import type { RedemptionCodeType } from './warrant-code'

// Popups and pages that several areas share

interface HotlineExtras {
  /** If this list is missing or empty, the user's own hotlines are shown. */
  hotlineList?: Hotline[]
  tipsInfo?: string
  /** Shows that the store's account needs more money, instead of the hotlines. */
  itemType?: 'storePreDeposit'
}

/**
 * The answer to this question is a list of strings, as the entry `qdrCustomAlertView` below
 * declares.
 */
interface AddPicturesQuestion {
  title?: string
  /** How many pictures the user can still add. */
  maxCount: number
  /** Pictures on the server that the user can choose again. */
  sellerCerInfoList?: { apiPath?: string; title?: string }[]
}

/**
 * `type` takes the same two values that `createRedemptionCode` and `isRedemptionCodeValid` send to
 * the server, so a new kind of code must be added to `RedemptionCodeType` first. The popup answers
 * with a string.
 */
interface RedemptionCodeQuestion {
  type: RedemptionCodeType
  cusInfo?: { cusId: number | string; cusName?: string }
  warrantCode?: string
}

/**
 * The keys are used at run time too: `openBannerLink` takes a screen's name from the text of a
 * banner, which the compiler can't check, so a renamed key can break such links silently. Two
 * names may load one component, as with `page/scanCode` and `page/scanCodeTest`. The table has no
 * type annotation because `typeof screens` must keep each name with its own types. Where the
 * answer is `unknown`, a helper such as `pickCompanyManager` narrows it for its callers.
 */
const screens = {
  consultTel: popup<HotlineExtras>(() => import('./consultTel.vue')),
  qdrCommonView: popup<ListPickerQuestion, unknown>(() => import('./qdrCommonView.vue')),
  'commonview/qdrPayListView': popup<ListPickerQuestion, unknown>(() => import('./qdrCommonView.vue'), {
    older: true,
  }),
  qdrCustomAlertView: popup<AddPicturesQuestion, string[]>(() => import('./qdrCustomAlertView.vue')),
  qdrCustomInputAlertView: popup<
    { dialog: InputDialog; question: InputDialogs[InputDialog]['takes'] },
    unknown
  >(() => import('./qdrCustomInputAlertView.vue')),
  qdrCustomKeyBoardView: popup<IdQuestion | QuantityQuestion, number>(
    () => import('./qdrCustomKeyBoardView.vue'),
  ),
  qdrCustomNoticeView: popup<{ tempInfo: PictureNotice }, true>(() => import('./qdrCustomNoticeView.vue')),
  qdrCustomPopverView: popup<StatusQuestion | HistoryQuestion | SalesQuestion, true>(
    () => import('./qdrCustomPopverView.vue'),
  ),
  qdrShareView: popup<ShareExtras, 'guide'>(() => import('./qdrShareView.vue')),
  qdrWarrantCodeView: popup<RedemptionCodeQuestion, string>(() => import('./qdrWarrantCodeView.vue')),
  'page/artPaint/chooseDesigner': page<DesignerQuestion | SellerQuestion, unknown>(
    () => import('./chooseDesigner.vue'),
  ),
  'page/mailList': page<undefined, PickedContact>(() => import('./mailList.vue')),
  'page/selectItem': page<{ title: string; selectedItemDic?: PickupPlace }, PickupPlace>(
    () => import('./selectItem.vue'),
  ),
  'page/sortItemList': page<
    { title: string; list: NamedItem[]; chosen?: NamedItem[]; several?: boolean },
    NamedItem[]
  >(() => import('./sortItemList.vue')),
  shareSheet: popup<Shareable>(() => import('./shareSheet.vue')),
  bannerTpl: page<{ bannerUrl?: string; bannerName?: string }>(() => import('./bannerTpl.vue')),
  qdrError: page(() => import('./qdrError.vue')),
  qdrPhotoWaterMark: page<PhotoOccasion, string>(() => import('./qdrPhotoWaterMark.vue')),
  qdrSafeDelegate: popup(() => import('./qdrSafeDelegate.vue')),
  qdrStopService: popup<{ content?: string }>(() => import('./qdrStopService.vue')),
  qdrTipsAndDelegate: popup<
    NoticesQuestion | { gifts: GiftRow[] } | { company: CompanyWithManagers },
    unknown
  >(() => import('./qdrTipsAndDelegate.vue')),
  qdrWeb: page<{ apiUrl?: string; title?: string }>(() => import('./qdrWeb.vue')),
  'page/agreement': page<{ page?: string }>(() => import('./agreement.vue')),
  'page/agreementSafe': page(() => import('./agreementSafe.vue')),
  'page/scanCode': page<undefined, string>(() => import('./scanCode.vue')),
  'page/scanCodeTest': page<undefined, string>(() => import('./scanCode.vue'), { onlyRegistration: true }),
  'page/showGoodsPicture': page<{ urlList?: string | string[]; title?: string; goodsName?: string }>(
    () => import('./showGoodsPicture.vue'),
  ),
}
export default screens

/**
 * An interface can only extend a named type, not a `typeof` expression, so the alias is needed.
 */
type Here = typeof screens
/**
 * Interfaces with the same name merge, so this adds members to `Views` and `UpdateData` and
 * replaces nothing. The body of `Views` is empty because all its new members come from `Here`.
 */
declare module '@/platform/views' {
  interface Views extends Here {}
  interface UpdateData {
    /** The digits of an identity number that the user has typed so far. The keypad sends them after each key. */
    IDNumber?: string
    isDone?: boolean
  }
}
/**
 * The literal type allows a single string under this key, so the only information is whether it
 * has been stored.
 */
declare module '@/platform/store' {
  interface Stored {
    isSeeStopServiceNotice: 'ISeeNotice'
  }
}
