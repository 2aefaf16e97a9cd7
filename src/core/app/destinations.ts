/*
 * Translates the Chinese titles used by the menu, the home and the personal centre into screens
 * with their extras, and opens them. `openDestination` is the way in: it looks a title up in a
 * freshly built table, or takes a ready target, and then opens the screen, calls the function or
 * says that the entry isn't available. The table reads the signed-in user, his rights and some
 * settings while it is built, so the same title can lead to different screens. The account
 * application is the entry that decides only when it is called.
 */
import { alert, toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { notAvailableText, openView, type OpenOptions, type ScreenPath } from '@/platform/views'
import { knownArtRights, pendingAuditCount } from '../server/feeds'
import { isShown } from './hidden'
import { settings } from './settings'
import { currentUser, isStoreStaff } from '../user'

/** A screen to open, or a function to call instead. */
export type Target = { [P in ScreenPath]: OpenOptions<P> }[ScreenPath] | (() => unknown)

/** Returns the screens that the function menu, the home and the personal centre open, by their titles. */
function destinationsByTitle() {
  // Art-paint screens get the user's rights as an extra.
  const configArtInfo = knownArtRights()
  // Built anew at each call, because several entries depend on the moment: store staff get another
  // pre-deposit screen, and the count of waiting audits is copied into the extras as a plain
  // value. A table kept from an earlier call would go on showing the former user's destinations.
  // The titles are also the keys that callers pass, so renaming one here breaks its entry wherever
  // the old title is still used.
  return {
    我的账户: { view: 'page/wallet' },
    我的预存款: isStoreStaff() ? { view: 'page/guide/sellerPreDepositb' } : { view: 'page/wallet' },
    门店预存款: { view: 'page/guide/storePreDepositb2', id: 'storePreDepositb' },
    我的预收款: { view: 'page/guide/myPaymentCode' },
    产品券: { view: 'page/productCoupon/productCouponInfoList' },
    我的产品券: { view: 'page/productCoupon/productCouponGoodsList' },
    优惠券: { view: 'page/personal/myCoupon' },
    我的积分: { view: 'page/personal/integralInfo' },
    积分兑换: { view: 'page/personal/integralExchange' },
    积分等级: { view: 'page/personal/integralLevel' },
    会员积分政策: {
      view: 'qdrWeb',
      extrasobj: { apiUrl: pointsPolicyAddress(), title: 'Quendry会员积分政策' },
    },
    商品兑换: { view: 'page/personal/goodsExchange' },
    我的Quencoin: { view: 'page/personal/quencoin' },
    签到记录: { view: 'page/personal/signInDay' },
    信用额度: { view: 'page/guide/guideCredit' },
    信用额度管理: { view: 'page/guide/creditLimitJMS' },
    信用金记录: { view: 'page/manager/backMoney' },
    本期账单及还款: { view: 'page/manager/billList' },
    查看历史账单: { view: 'page/manager/billHistory' },
    欠款审核: { view: 'page/guide/debateAudit' },
    欠款查询: { view: 'page/guide/debtsQuery', id: 'debateQuery' },
    预算费用: { view: 'page/Audit/auditHome' },

    所有订单: { view: 'page/personal/myOrderList' },
    待付款: { view: 'page/personal/myOrderList', extrasobj: { type: '1' } },
    待收货: { view: 'page/personal/myOrderList', extrasobj: { type: '2' } },
    待评价: { view: 'page/personal/myOrderRTList', extrasobj: { type: 'pingjia' } },
    退货: { view: 'page/personal/myOrderRTList' },
    专供代付款: { view: 'page/personal/myOrderList', extrasobj: { type: 'dai' } },
    专供已付款: { view: 'page/personal/myOrderList', extrasobj: { type: 'yi' } },
    门店出货记账: { view: 'page/personal/myOrderList', extrasobj: { type: 'jmsKeepAccounts' } },
    料单申请: { view: 'page/worker/workerlistCheck' },
    料单审核: { view: 'page/manager/listCheck', extrasobj: { waitCheck: pendingAuditCount.value || '' } },
    拍照下单: { view: 'page/personal/pzOrderList' },
    大宗合同: { view: 'page/contractmanager/contractmanager' },
    要货单: { view: 'page/myJMSOrder/myJMSOrderList', extrasobj: { name: '要货单' } },
    出货单: { view: 'page/myJMSOrder/myJMSOrderList', extrasobj: { name: '出货单' } },
    退货单: { view: 'page/myJMSOrder/myJMSReturnOrderList', extrasobj: { name: '退货单' } },
    地址管理: { view: 'page/personal/address' },
    账号申请书: openAccountApplication,

    效果: { view: 'page/artPaint/artPaintStoreNew', id: 'artPaintStore', reOpen: true },
    效果订单: {
      view: 'page/artPaint/artPaintManager',
      extrasobj: { parentTitle: '效果订单', configArtInfo },
    },
    效果收退款: {
      view: 'page/artPaint/artPaintManagerFinance',
      extrasobj: { parentTitle: '效果收退款', configArtInfo },
    },
    效果收退款订单: {
      view: 'page/artPaint/artPaintManagerFinance',
      extrasobj: { parentTitle: '效果待付款订单', configArtInfo },
    },
    效果设计单: { view: 'page/artPaint/artPaintOrderList', extrasobj: { configArtInfo } },
    效果意向单: {
      view: 'page/artPaint/artPaintManagerIntent',
      extrasobj: { parentTitle: '效果意向单', configArtInfo },
    },
    效果修补单: {
      view: 'page/artPaint/artPaintRepair',
      extrasobj: { parentTitle: '效果订单-修补单', configArtInfo },
    },
    打样申请: { view: 'page/proofing/proofing' },
    我的工单: {
      view: 'page/artPaint/artPaintManager',
      extrasobj: { parentTitle: '我的工单', configArtInfo },
    },
    效果单班表: {
      view: 'page/artPaint/artPaintWorkSchedule',
      extrasobj: { parentTitle: '效果单班表', configArtInfo },
    },
    技师打卡统计: {
      view: 'page/artPaint/artPaintSigninList',
      extrasobj: { parentTitle: '效果单打卡统计', configArtInfo },
    },

    拜访与打卡: { view: 'page/guide/visitMyCustomer2', id: 'visitMyCustomer' },
    客户拜访记录: { view: 'page/guide/visitMyCustomerList' },
    会员服务记录: { view: 'page/guide/serviceLog' },
    注册会员: { view: 'page/guide/myCustomerRegister', extrasobj: { type: 'add-cus' } },
    我的顾客: { view: 'page/guide/myCustomerNew' },
    外部客户: { view: 'page/guide/intentionCustomer' },
    外部客户拜访: { view: 'page/guide/intentionCusVisit' },
    我的工人: { view: 'page/manager/workerList' },
    邀请下单人: { view: 'page/manager/createXZEmployee' },
    工地管理: { view: 'page/guide/siteManageList' },
    业绩统计: isShown.terminalSales
      ? { view: 'page/guide/achievementInfo', id: 'achievementNewTest' }
      : { view: 'page/guide/achievement' },
    日会流程表: { view: 'page/dailyStatistics/sellerLog' },
    我的名片: { view: 'page/guide/myBusinessCard' },
    我的二维码: { view: 'page/guide/myCode' },

    涂料: { view: 'page/goodsOilList' },
    找平: { view: 'page/leveling', extrasobj: { page: 1 } },
    辅料: { view: 'page/goodsOtherList' },
    工序包: { view: 'page/gxb' },
    专供商品: { view: 'page/specialGoods' },
    商品收藏: { view: 'page/personal/collect' },
    浏览记录: { view: 'page/history' },
    调色板: { view: 'page/palette/palette' },
    配色坊: { view: 'page/palette/paletteAreaNew' },
    匠人社区: { view: 'page/craftsman/craftsmanHome' },

    消息: { view: 'page/personal/message' },
    设置: { view: 'page/personal/shezhi' },
    客服热线: { view: 'consultTel' },
    我的视频: { view: 'qdrDemo' },
    Quendry一站式家装服务号: { view: 'page/guide/myCode', id: 'qrCode', extrasobj: { parentId: 'center' } },
    分享服务号: { view: 'page/guide/myCode', extrasobj: { parentId: 'center' } },
    分享App: {
      view: 'shareSheet',
      extrasobj: {
        title: '推荐一个特别有用的APP给你',
        text: '我在Quendry买基材好便宜，上午下单下午就送到，质量一流，推荐给您使用！',
        link: settings.downloadPageUrl,
      },
    },
    分享Tintora: {
      view: 'qdrShareView',
      extrasobj: { offer: 'colours', titleName: 'QuendryTintora', shareUrl: 'pages/index/index' },
    },
  } satisfies Record<string, Target>
}

/**
 * The exact titles as a union. This works because the table is checked with `satisfies`: an
 * annotation as `Record<string, Target>` would accept the same entries but widen the keys to
 * `string`, and a misspelt title would no longer be a type error.
 */
export type Destination = keyof ReturnType<typeof destinationsByTitle>

/**
 * `to` can be a title of the menu. Such titles can come from the server or the phone's store: if the app doesn't know
 * one, the user reads that it isn't open yet.
 */
export function openDestination(to: string | Target) {
  // The map finds only the table's own titles. Indexing the object with a text from outside would
  // also find inherited members: `constructor`, for example, would give a function, which would
  // then be called below instead of being reported as unknown. A target that isn't text skips the
  // table.
  const target =
    typeof to === 'string' ? new Map<string, Target>(Object.entries(destinationsByTitle())).get(to) : to
  // A title that isn't in the table ends in a toast, not an error. Functions such as the one for
  // 账号申请书 are called and their result is dropped, so they have to report their own failures.
  if (!target) toast(notAvailableText)
  else if (typeof target === 'function') target()
  else openView(target as OpenOptions)
}

/** Each branch company has its own rules for points. */
function pointsPolicyAddress() {
  const number = currentUser()?.number
  // A user with the number 12 gets the address with `?number=12`. Without a user or a number the
  // plain address is used. The number starts the query, so the configured address must not contain
  // one already.
  return settings.pointsPolicyUrl + (number ? `?number=${number}` : '')
}

declare module '@/platform/store' {
  // Merges into the store's own interface, which gives `store.record('huevraAccountApply')` its
  // type. `type` may be a number or text, so compare it only after `Number()`.
  interface Stored {
    /** The banner on the home that leads to the account application. */
    huevraAccountApply: { name: string; url: string; type: number | string }
  }
}

/**
 * Opens the form in which a decoration company applies for an account: the app's own screen, or the web page of a
 * banner on the home.
 */
function openAccountApplication() {
  const banner = store.record('huevraAccountApply')
  // No banner, or one of type 0, means the app's own form. This is decided before the address is
  // looked at, so a banner `{ type: '0', url }` doesn't open its page. An empty text as type also
  // becomes 0, while a missing type becomes NaN and goes on to the address.
  if (!banner || Number(banner.type) === 0) {
    openView({ view: 'page/other/qdrDesginOpinionInfo' })
  } else if (/^https?:/i.test(banner.url ?? '')) {
    // Away from the release server the configured page opens instead of the banner's, but the
    // banner keeps its name. Its address must have passed the check above even then, although it
    // isn't used.
    const bannerUrl = settings.isReleaseServer ? banner.url : settings.companyApplicationURL
    openView({ view: 'bannerTpl', extrasobj: { bannerUrl, bannerName: banner.name } })
  } else {
    // A missing address ends here too, since it is checked as an empty text. Nobody waits for the
    // alert to be closed; `void` marks that as intended.
    void alert('无效的访问地址，请联系开发人员检查配置！')
  }
}
