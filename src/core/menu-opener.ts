/*
 * Turns the title of a menu entry into a view and opens it. `openViewWithItem` handles two titles
 * itself and looks up the others in the table from `screens`, which is built anew for each such
 * tap, so it follows the store and the kind of user at that moment. The account application
 * chooses its page from a stored banner instead, and can also be opened directly. Home shortcuts
 * bypass the table, as their names are already part of the view path.
 */
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { openview, type NamedOptions, type OpenOptions } from '@/platform/views'
import type { MenuItem } from './menu'
import { settings } from './settings'
import { isSeller } from './user'

/** The screens behind the entries of the function menu. Those of orders and art paint take the user's rights along. */
function screens(): Partial<Record<string, NamedOptions>> {
  const configArtInfo = store.json('configArtInfo')
  const orders = 'page/personal/myOrderList'
  // Several entries can share a screen: "效果订单" and "我的工单" both open `artPaintManager` and differ
  // only in `parentTitle`. Without a title, as for "效果设计单", it is passed as `undefined`.
  const artPaint = (screen: string, parentTitle?: string) => ({
    view: `page/artPaint/${screen}`,
    extrasobj: { parentTitle, configArtInfo },
  })
  // The keys are compared with the menu titles character by character, so a renamed entry needs
  // the same change here. Where `id` is given, it differs from the last part of the path, as
  // `storePreDepositb` does for `storePreDepositb2`. Order entries share one view and are told
  // apart by `type`.
  return {
    我的预存款: { view: isSeller() ? 'page/guide/sellerPreDepositb' : 'page/wallet' },
    门店预存款: { view: 'page/guide/storePreDepositb2', id: 'storePreDepositb' },
    产品券: { view: 'page/productCoupon/productCouponInfoList' },
    优惠券: { view: 'page/personal/myCoupon' },
    积分兑换: { view: 'page/personal/integralExchange' },
    积分等级: { view: 'page/personal/integralLevel' },
    信用额度: { view: 'page/guide/guideCredit' },
    欠款审核: { view: 'page/guide/debateAudit' },
    欠款查询: { view: 'page/guide/debtsQuery', id: 'debateQuery' },

    所有订单: { view: orders, extrasobj: { configArtInfo } },
    料单申请: { view: 'page/worker/workerlistCheck' },
    待付款: { view: orders, extrasobj: { type: '1', configArtInfo } },
    待收货: { view: orders, extrasobj: { type: '2', configArtInfo } },
    待评价: { view: 'page/personal/myOrderRTList', extrasobj: { type: 'pingjia' } },
    退货: { view: 'page/personal/myOrderRTList' },
    专供代付款: { view: orders, extrasobj: { type: 'dai' } },
    专供已付款: { view: orders, extrasobj: { type: 'yi' } },
    拍照下单: { view: 'page/personal/pzOrderList' },
    大宗合同: { view: 'page/contractmanager/contractmanager' },
    地址管理: { view: 'page/personal/address' },

    效果订单: artPaint('artPaintManager', '效果订单'),
    效果收退款: artPaint('artPaintManagerFinance', '效果收退款'),
    效果设计单: artPaint('artPaintOrderList'),
    效果意向单: artPaint('artPaintManagerIntent', '效果意向单'),
    打样申请: { view: 'page/proofing/proofing' },
    我的工单: artPaint('artPaintManager', '我的工单'),
    效果单班表: artPaint('artPaintWorkSchedule', '效果单班表'),
    技师打卡统计: artPaint('artPaintSigninList', '效果单打卡统计'),

    要货单: { view: 'page/myJMSOrder/myJMSOrderList', extrasobj: { name: '要货单' } },
    出货单: { view: 'page/myJMSOrder/myJMSOrderList', extrasobj: { name: '出货单' } },
    预算费用: { view: 'page/Audit/auditHome' },

    拜访与打卡: { view: 'page/guide/visitMyCustomer2', id: 'visitMyCustomer' },
    我的名片: { view: 'page/guide/myBusinessCard' },
    我的二维码: { view: 'page/guide/myCode' },
    我的顾客: { view: 'page/guide/myCustomerNew' },
    我的工人: { view: 'page/manager/workerList' },
    业绩统计: { view: 'page/guide/achievement' },

    商品收藏: { view: 'page/personal/collect' },
    浏览记录: { view: 'page/history' },
    调色板: { view: 'page/palette/palette' },
    分享App: {
      view: 'shareSheet',
      extrasobj: {
        title: '推荐一个特别有用的APP给你',
        text: '我在Quendry买基材好便宜，上午下单下午就送到，质量一流，推荐给您使用！',
        link: settings.qdrLoadAppURL,
      },
    },
    分享Tintora: {
      view: 'qdrShareView',
      extrasobj: {
        titleName: 'QuendryTintora',
        shareUrl: 'pages/index/index',
        fromViewId: 'qdrFunctionCenter',
      },
    },
    分享服务号: { view: 'page/guide/myCode', extrasobj: { parentId: 'center' } },
    邀请下单人: { view: 'page/manager/createXZEmployee' },
  }
}

/** Opens an entry of the function menu by its title. "更多" takes the shortcuts that home shows. */
export function openViewWithItem(title: string, homeList: MenuItem[] = []) {
  // These two come before the table because fixed options don't suffice: one depends on the stored
  // banner, the other hands on the caller's `homeList`.
  if (title === '账号申请书') return openAccountApplication()
  if (title === '更多') return void openview({ view: 'qdrFunctionCenter', extrasobj: { homeList } })
  const screen = screens()[title]
  // A title that isn't in the table opens nothing and shows no message.
  if (screen) openview(screen as OpenOptions)
}

/** The account application of decoration companies: the app's own page, or the one that a home banner names. */
export function openAccountApplication() {
  const banner = store.json<{ name?: string; url?: string; type?: number | string }>('huevraAccountApply')
  // `Number` makes 0 and "0" equal, so both lead to the app's own page, as does a missing banner.
  // A banner without `type` gives NaN and goes on to the check of its address.
  if (!banner || Number(banner.type) === 0) {
    const extrasobj = { bannerUrl: '', bannerName: '', fromView: 'XZ' }
    openview({ view: 'page/other/qdrDesginOpinionInfo', extrasobj })
  } else if (/^https?:/i.test(banner.url ?? '')) {
    // Only a release server uses the banner's own address. Elsewhere the address must still begin
    // with http or https to get here, but is then replaced by the page on the configured backstage
    // server.
    const bannerUrl = settings.isReleaseServer
      ? banner.url
      : `${settings.qdrServerBackstageUrl}/qrcode/register/qdrDesginOpinionInfo/HVX`
    openview({ view: 'bannerTpl', extrasobj: { bannerUrl, bannerName: banner.name } })
  } else {
    // Reached when a banner with another type has no address, or one such as "page/x" that isn't a
    // web address. The function doesn't wait until the message is closed.
    void alert('无效的访问地址，请联系开发人员检查配置！')
  }
}

/** Opens a shortcut of the home page or the personal centre. */
export const bindItemAction = (name: 'serviceLog' | 'myPaymentCode') =>
  openview({ view: `page/guide/${name}` })
