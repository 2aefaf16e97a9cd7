import { store } from '@/platform/store'
import type { MiniProgramPage } from '@/platform/wechat'
import {
  backEndUrls,
  backOfficeUrls,
  downloadPage,
  usesInventedSettings,
  sharePictures,
  standInUrl,
  storageUrl,
} from './servers'

declare module '@/platform/store' {
  interface Stored {
    /** The addresses of the back-end and of the partner decoration firm, as chosen on this phone. */
    SURL: string
    SURLCV: string
  }
}

// The settings of this build. Each one can be set at build time by its variable. `.env.example` lists the variables and
// says what a release lacks without them. During development, the stand-ins that `npm start` starts replace missing
// servers.

const env = import.meta.env

const invented = usesInventedSettings
  ? {
      /** The stand-in accepts any key. */
      key: 'stand-in',
      miniPrograms: ['gh_000000000001', 'gh_000000000002', 'gh_000000000003', 'gh_000000000004'],
      operator: 'Quendry运营公司',
      adminHotlines: '028-80000003,028-80000004',
      informationMail: 'it@quendry.example',
      brandHotline: '028-80000005',
      /** The user id of the store manager in the stand-in. */
      contractApprover: '105',
      visitors: ['chengdu', 'zhengzhou', 'chongqing', 'guiyang', 'xian'].map(city => `20260101${city}`),
      weChatId: 'oTest0000000000000000000seller',
    }
  : undefined

/** An empty key switches the map service off. */
const mapKey = (server: string | undefined, key: string | undefined) => (server ? key : invented?.key) || ''

const colours = { release: env.VITE_SERVER_RELEASE, test: env.VITE_SERVER_TEST }

const splitList = (texts = '') =>
  texts
    .split(',')
    .map(text => text.trim())
    .filter(Boolean)

export const settings = {
  /** Time limits in milliseconds. The long one is for creating orders, and for requests that ask for it. */
  requestTimeout: 30_000,
  longRequestTimeout: 40_000,

  /** The back-ends that a tester can choose on the phone: 正式, 测试, 培训, 指定. */
  releaseServerUrl: backEndUrls.release,
  testServerUrl: backEndUrls.test,
  trainingServerUrl: env.VITE_SERVER_TRAINING || standInUrl('training'),
  collectionTestServerUrl: env.VITE_SERVER_COLLECTION || standInUrl('collection'),

  /** The address of the back-end that is chosen on this phone. */
  get serverUrl(): string {
    return store.get('SURL') ?? settings.releaseServerUrl
  },
  get isReleaseServer() {
    return settings.serverUrl === settings.releaseServerUrl
  },
  /** The name of the chosen back-end, to warn the user that it isn't the real one. Missing for the real one. */
  get testMode(): '测试' | '培训' | '开发' | undefined {
    if (settings.isReleaseServer) return undefined
    if (settings.serverUrl === settings.testServerUrl) return '测试'
    return settings.serverUrl === settings.trainingServerUrl ? '培训' : '开发'
  },
  /** The address of the test server's web pages for people outside the app. */
  get testPages(): string | undefined {
    return env.VITE_BACKSTAGE_TEST
  },
  /** This server also has the web pages for people outside the app. */
  get backOfficeUrl(): string {
    return settings.isReleaseServer ? backOfficeUrls.release : backOfficeUrls.test
  },
  /** The web page on which a decoration company applies for an account. */
  get companyApplicationURL(): string {
    return `${settings.backOfficeUrl}/qrcode/register/qdrDesginOpinionInfo/HVX`
  },
  /** The server with the colour collections, a part of the company's own back-end. */
  get colourServerUrl(): string {
    return (settings.isReleaseServer ? colours.release : colours.test) || standInUrl('colours')
  },
  /** The server with articles, videos and other content. */
  contentServerUrl: env.VITE_CONTENT || standInUrl('content'),
  /** The addresses of the partner decoration firm, which keeps the addresses of its building projects. */
  partnerReleaseServerUrl: env.VITE_PARTNER_RELEASE || standInUrl('partner'),
  partnerTestServerUrl: env.VITE_PARTNER_TEST || standInUrl('partner'),
  get partnerServerUrl(): string {
    return store.get('SURLCV') ?? settings.partnerReleaseServerUrl
  },

  /** The map services. `tiles` is the address of the map pictures. Without a key, the service is switched off. */
  nationalMap: {
    server: env.VITE_MAP || standInUrl('services/map'),
    tiles: env.VITE_MAP_TILES || standInUrl('services/map'),
    website: env.VITE_MAP_WEBSITE || 'https://www.tianditu.gov.cn',
    key: mapKey(env.VITE_MAP, env.VITE_MAP_KEY),
  },
  amap: {
    server: env.VITE_AMAP || standInUrl('services/amap'),
    tiles: env.VITE_AMAP_TILES || standInUrl('services/amap'),
    /** AMap's track service. It tells whether somebody is within a certain distance of a place. */
    tracks: env.VITE_AMAP_TRACKS || standInUrl('services/amap'),
    key: mapKey(env.VITE_AMAP, env.VITE_AMAP_KEY),
  },
  /** The address of the company's service that splits a pasted address into its parts. */
  addressParser: env.VITE_ADDRESS_PARSER || standInUrl('main/address/parse'),
  /** The address of the company's service that lists the training videos in its WeChat account. */
  trainingVideos: env.VITE_TRAINING_VIDEOS || standInUrl('main/videos'),
  /** The address of the company's service that tells who has signed in through WeChat. */
  weChatProfile: env.VITE_WECHAT_PROFILE || standInUrl('main/wechat/profile'),

  /** The address of the server with the company's pictures, without a slash at the end. */
  storageUrl,
  defaultAvatarUrl: env.VITE_AVATAR || `${storageUrl}/qdr-app/logo/1024.png`,
  logoUrl: sharePictures.logo,
  sharePictureUrl: sharePictures.article,
  goodsSharePictureUrl:
    env.VITE_SHARE_GOODS_PICTURE || `${storageUrl}/app/images/ui/分享缩略图/goods_share.png`,
  couponSharePictureUrl: env.VITE_SHARE_COUPON_PICTURE || `${storageUrl}/mp-preferred/qdr_share.jpg`,
  memberCardPictureUrl: env.VITE_SHARE_MEMBER_PICTURE || `${storageUrl}/mp-preferred/member_card.jpg`,
  privacyPolicyUrl: env.VITE_PRIVACY_POLICY || `${storageUrl}/app/privacyPolicy/qdrPrivacyPolicy.html`,
  pointsPolicyUrl: env.VITE_POINTS_POLICY || `${storageUrl}/app/privacyPolicy/qdrIntegralPolicy.html`,

  /** The terms for decoration companies that try the design software. */
  playerAgreement: env.VITE_PLAYER_AGREEMENT || `${storageUrl}/app/privacyPolicy/playerAgreement.html`,

  /** The company with which users make their agreements, and its seal. */
  operatorName: env.VITE_OPERATOR || invented?.operator || '',
  operatorAddress: env.VITE_OPERATOR_ADDRESS || '',
  officialSealURL: env.VITE_OFFICIAL_SEAL || `${storageUrl}/app/images/official_seal.png`,

  /** Web pages for people outside the app. They are always on the release server. */
  downloadPageUrl: downloadPage,
  appStorePage: env.VITE_PAGE_APP_STORE || downloadPage,
  /** The address at which the App Store tells its newest version of the app, and the app's number there. */
  appStoreLookup: env.VITE_APP_STORE_LOOKUP || standInUrl('services/app-store'),
  appStoreId: env.VITE_APP_STORE_ID || '',
  goodsPageUrl: env.VITE_PAGE_GOODS || `${backOfficeUrls.release}/productPromotion/qdrGoodsDetail`,
  orderPageUrl: env.VITE_PAGE_ORDER || `${backOfficeUrls.release}/productPromotion/qdrOrderDetail`,
  paymentPageUrl: env.VITE_PAGE_PAY || `${backOfficeUrls.release}/productPromotion/qdrPay`,
  palettePages: env.VITE_PAGES_PALETTE || `${backOfficeUrls.release}/qdrWeb0/page`,

  /**
   * Web pages of other companies for choosing colours: colour cards, a wall in a colour, and the colours of a photo.
   */
  colourTools: {
    cards: env.VITE_COLOUR_CARDS || standInUrl('services/colour-tools/cards'),
    wall: env.VITE_COLOUR_WALL || standInUrl('services/colour-tools/wall'),
    match: env.VITE_COLOUR_MATCH || standInUrl('services/colour-tools/match'),
    /** An older version of the page `cards`. */
    older: env.VITE_COLOUR_CARDS_OLDER || standInUrl('services/colour-tools/older'),
  },
  durelleColours: env.VITE_DURELLE_COLOURS || `${storageUrl}/app/durelle/colours.xlsx`,

  /**
   * The ids of WeChat mini programs: for colour collections, for the members' service, for coupon codes, and for the
   * registration of members.
   */
  colourMiniProgramId: env.VITE_MINI_PROGRAM_COLOURS || invented?.miniPrograms[0] || '',
  serviceMiniProgramId: env.VITE_MINI_PROGRAM_SERVICE || invented?.miniPrograms[1] || '',
  couponMiniProgramId: env.VITE_MINI_PROGRAM_COUPONS || invented?.miniPrograms[2] || '',
  memberMiniProgramId: env.VITE_MINI_PROGRAM_MEMBERS || invented?.miniPrograms[3] || '',
  /** The mini program that takes WeChat payments through Allinpay. If it is missing, WeChat takes them itself. */
  get cashier(): MiniProgramPage | undefined {
    const id = env.VITE_MINI_PROGRAM_CASHIER
    const path = env.VITE_MINI_PROGRAM_CASHIER_PAGE || 'pages/pay/pay'
    return id ? { id, path, type: settings.isReleaseServer ? 0 : 2 } : undefined
  },
  /** The phone numbers to call about the rights of a decoration company. */
  adminHotlines: splitList(env.VITE_ADMIN_HOTLINES || invented?.adminHotlines),
  /** The mail address for changes of business cards that staff can't make themselves. */
  informationMail: env.VITE_INFORMATION_MAIL || invented?.informationMail || '',
  /** The phone number on every business card. */
  brandHotline: env.VITE_BRAND_HOTLINE || invented?.brandHotline || '',

  /** The user who approves or rejects bulk-sales contracts. Without this setting, nobody can. */
  contractApproverUserId: env.VITE_CONTRACT_APPROVER || invented?.contractApprover || '',

  /** The user who sees the materials of all art-paint orders. */
  requisitionViewerUserId: env.VITE_REQUISITION_VIEWER || '12278',

  /**
   * Tells whether the app can check the company's signature. If it can't, it downloads no new versions, because it
   * could not install them.
   */
  get takesPackages() {
    return Boolean(env.VITE_UPDATE_KEY || invented)
  },

  /** Staff and members whose app is never updated, for tests. */
  usersWithoutUpdates: splitList(env.VITE_USERS_WITHOUT_UPDATES),

  /** The day on which all points expire, except those of the Zhengzhou company. */
  pointsEnd: env.VITE_POINTS_END || '2026-01-31',
  pointsEndZhengzhou: env.VITE_POINTS_END_ZHENGZHOU || '2026-03-31',

  /** The user who approves or rejects requests for sample boards, besides the operations department. */
  proofingAuditorUserId: env.VITE_PROOFING_AUDITOR || '11528',

  /** The decoration company whose deliveries need photos of the delivery note and of the goods. */
  deliveryNoteStoreId: env.VITE_DELIVERY_NOTE_STORE || '718',

  /** The names of the branch companies whose franchise stores can pay requisitions online. */
  onlineRequisitionCompanies: splitList(
    env.VITE_ONLINE_REQUISITION_COMPANIES || 'Eastmere城区分公司,Norwell分公司',
  ),

  /** The store on whose art-paint orders a dispatcher may change prices. */
  priceEditStoreName: env.VITE_PRICE_EDIT_STORE || 'WestvaleThornby店',

  /** The folder with pictures of the rules for surcharges on art-paint work. */
  surchargePolicies: env.VITE_SURCHARGE_POLICIES || `${storageUrl}/app/images/surcharges`,

  /** The ids that every login sends. They replace the phone's own ids, which would need the user's consent. */
  deviceId: env.VITE_DEVICE_ID || '0f3c5a7e9b1d2468ace013579bdf2468',
  clientId: env.VITE_CLIENT_ID || '7d1e9c3b5a8f4026b8d1f3a5c7e90246',

  /** Server addresses of former versions. At start, the app replaces a stored one by the present address. */
  retiredRelease: splitList(env.VITE_RETIRED_RELEASE),
  retiredTest: splitList(env.VITE_RETIRED_TEST),

  /** The members as whom visitors without an account use the app, one for each province. The first is the default. */
  visitors: [
    { province: '四川省', openId: env.VITE_VISITOR_SICHUAN || invented?.visitors[0] },
    { province: '河南省', openId: env.VITE_VISITOR_HENAN || invented?.visitors[1] },
    { province: '重庆市', openId: env.VITE_VISITOR_CHONGQING || invented?.visitors[2] },
    { province: '贵州省', openId: env.VITE_VISITOR_GUIZHOU || invented?.visitors[3] },
    { province: '陕西省', openId: env.VITE_VISITOR_SHAANXI || invented?.visitors[4] },
  ].filter(({ openId }) => openId),
  get admitsVisitors() {
    return env.VITE_VISITORS !== 'off' && settings.visitors.length > 0
  },

  /** Signs in as a fixed WeChat user at once, for tests on a phone without WeChat. Never on in a release. */
  usesLocalWeChatLogin: env.VITE_LOCAL_WECHAT === 'on',
  localWeChatOpenId: env.VITE_LOCAL_WECHAT_ID || invented?.weChatId || '',
}

/** A former version of the app may have stored an old address. */
export function replaceRetiredServerUrl(address: string) {
  if (settings.retiredRelease.includes(address)) return settings.releaseServerUrl
  return settings.retiredTest.includes(address) ? settings.testServerUrl : address
}
