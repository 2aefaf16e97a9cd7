import { store } from '@/platform/store'
import type { MiniProgram } from '@/platform/wechat'
import { backEnds, backstage, downloadPage, isInvented, sharePictures, standIn, storage } from './servers'

declare module '@/platform/store' {
  interface Stored {
    /** The addresses of the back-end and of the partner decoration firm, as chosen on this phone. */
    SURL: string
    SURLCV: string
  }
}

// The build's settings. Each can be set at build time by the variable named; `.env.example` lists them, and tells what a
// release lacks without them. In development the stand-in servers that `npm start` brings along take their place.

const env = import.meta.env

const invented = isInvented
  ? {
      /** A stand-in takes any key. */
      key: 'stand-in',
      miniPrograms: ['gh_000000000001', 'gh_000000000002', 'gh_000000000003', 'gh_000000000004'],
      operator: 'Quendry运营公司',
      adminHotlines: '028-80000003,028-80000004',
      informationMail: 'it@quendry.example',
      brandHotline: '028-80000005',
      /** The stand-in's store manager. */
      contractApprover: '105',
      visitors: ['chengdu', 'zhengzhou', 'chongqing', 'guiyang', 'xian'].map(city => `20260101${city}`),
      weChatId: 'oTest0000000000000000000seller',
    }
  : undefined

/** The key of a map service; without one it is off. */
const mapKey = (server: string | undefined, key: string | undefined) => (server ? key : invented?.key) || ''

const colours = { release: env.VITE_SERVER_RELEASE, test: env.VITE_SERVER_TEST }

/** What a setting joins by commas. */
const listed = (texts = '') =>
  texts
    .split(',')
    .map(text => text.trim())
    .filter(Boolean)

export const settings = {
  /** Time-outs in milliseconds: every ordinary request; order creation and the requests that name it. */
  isTimeOut: 30_000,
  isLongTimeOut: 40_000,

  /** The back-ends of the run modes: 正式, 测试, 培训, 指定. */
  qdrServerUrlRelease: backEnds.release,
  qdrServerUrlBeta: backEnds.test,
  qdrServerUrlTraining: env.VITE_SERVER_TRAINING || standIn('training'),
  qdrServerUrlTest: env.VITE_SERVER_COLLECTION || standIn('collection'),

  /** The back-end's base address, as chosen on this phone. */
  get serverUrl(): string {
    return store.get('SURL') ?? settings.qdrServerUrlRelease
  },
  get isReleaseServer() {
    return settings.serverUrl === settings.qdrServerUrlRelease
  },
  /** Whoever works against another server than the real one shall see it, by this name. */
  get testMode(): '测试' | '培训' | '开发' | undefined {
    if (settings.isReleaseServer) return undefined
    if (settings.serverUrl === settings.qdrServerUrlBeta) return '测试'
    return settings.serverUrl === settings.qdrServerUrlTraining ? '培训' : '开发'
  },
  /** The test server's pages for people outside the app. */
  get testPages(): string | undefined {
    return env.VITE_BACKSTAGE_TEST
  },
  /** The back-office web server, with its pages for people outside the app. */
  get qdrServerBackstageUrl(): string {
    return settings.isReleaseServer ? backstage.release : backstage.test
  },
  /** There a decoration company asks for an account, as it does in the app. */
  get companyApplicationURL(): string {
    return `${settings.qdrServerBackstageUrl}/qrcode/register/qdrDesginOpinionInfo/HVX`
  },
  /** The colour collections; the company's own back-end answers for them. */
  get serverColorUrl(): string {
    return (settings.isReleaseServer ? colours.release : colours.test) || standIn('colours')
  },
  /** The content server. */
  oCms: env.VITE_CONTENT || standIn('content'),
  /** The partner decoration firm's address service. */
  cvServerUrlRelease: env.VITE_PARTNER_RELEASE || standIn('partner'),
  cvServerUrlBeta: env.VITE_PARTNER_TEST || standIn('partner'),
  get serverUrlCV(): string {
    return store.get('SURLCV') ?? settings.cvServerUrlRelease
  },

  /** The map services: where they answer, where their pictures of the map lie, and the app's key, without which they are off. */
  nationalMap: {
    server: env.VITE_MAP || standIn('services/map'),
    tiles: env.VITE_MAP_TILES || standIn('services/map'),
    website: env.VITE_MAP_WEBSITE || 'https://www.tianditu.gov.cn',
    key: mapKey(env.VITE_MAP, env.VITE_MAP_KEY),
  },
  amap: {
    server: env.VITE_AMAP || standIn('services/amap'),
    tiles: env.VITE_AMAP_TILES || standIn('services/amap'),
    /** Its track service, which watches rings around places. */
    tracks: env.VITE_AMAP_TRACKS || standIn('services/amap'),
    key: mapKey(env.VITE_AMAP, env.VITE_AMAP_KEY),
  },
  /** The company's own address that takes pasted addresses apart. */
  addressParser: env.VITE_ADDRESS_PARSER || standIn('main/address/parse'),
  /** The company's own address that tells which training videos lie in its WeChat account. */
  trainingVideos: env.VITE_TRAINING_VIDEOS || standIn('main/videos'),
  /** The company's own address that tells who has signed in through WeChat. */
  weChatProfile: env.VITE_WECHAT_PROFILE || standIn('main/wechat/profile'),

  /** The object storage with the company's pictures, without a slash at the end. */
  storageUrl: storage,
  qdrUserImgURL: env.VITE_AVATAR || `${storage}/qdr-app/logo/1024.png`,
  qdrLogoImgURL: sharePictures.logo,
  qdrShareImgURL: sharePictures.article,
  qdrShareGoodsImgURL: env.VITE_SHARE_GOODS_PICTURE || `${storage}/app/images/ui/分享缩略图/goods_share.png`,
  qdrYXMPShareImgURL: env.VITE_SHARE_COUPON_PICTURE || `${storage}/mp-preferred/qdr_share.jpg`,
  memberCardPictureURL: env.VITE_SHARE_MEMBER_PICTURE || `${storage}/mp-preferred/member_card.jpg`,
  qdrPrivacyPolicy: env.VITE_PRIVACY_POLICY || `${storage}/app/privacyPolicy/qdrPrivacyPolicy.html`,
  qdrIntegralPolicy: env.VITE_POINTS_POLICY || `${storage}/app/privacyPolicy/qdrIntegralPolicy.html`,

  /** The terms of the accounts with which decoration companies try the design software. */
  playerAgreement: env.VITE_PLAYER_AGREEMENT || `${storage}/app/privacyPolicy/playerAgreement.html`,

  /** The company that the users' agreements are made with, and its seal. */
  operatorName: env.VITE_OPERATOR || invented?.operator || '',
  operatorAddress: env.VITE_OPERATOR_ADDRESS || '',
  officialSealURL: env.VITE_OFFICIAL_SEAL || `${storage}/app/images/official_seal.png`,

  /** Pages for people outside the app: always those of the release server. */
  qdrLoadAppURL: downloadPage,
  appStorePage: env.VITE_PAGE_APP_STORE || downloadPage,
  /** Where the App Store tells which version it has, and the app's number there. */
  appStoreLookup: env.VITE_APP_STORE_LOOKUP || standIn('services/app-store'),
  appStoreId: env.VITE_APP_STORE_ID || '',
  qdrGoodsDetailURL: env.VITE_PAGE_GOODS || `${backstage.release}/productPromotion/qdrGoodsDetail`,
  qdrOrderDetailURL: env.VITE_PAGE_ORDER || `${backstage.release}/productPromotion/qdrOrderDetail`,
  qdrPayURL: env.VITE_PAGE_PAY || `${backstage.release}/productPromotion/qdrPay`,
  /** The folder with those of the colour palette. */
  palettePages: env.VITE_PAGES_PALETTE || `${backstage.release}/qdrWeb0/page`,

  /** Other companies' pages for choosing colours: their cards, walls in a colour, the colours of a photo. */
  colourTools: {
    cards: env.VITE_COLOUR_CARDS || standIn('services/colour-tools/cards'),
    wall: env.VITE_COLOUR_WALL || standIn('services/colour-tools/wall'),
    match: env.VITE_COLOUR_MATCH || standIn('services/colour-tools/match'),
    /** The cards once more, as an older page. */
    older: env.VITE_COLOUR_CARDS_OLDER || standIn('services/colour-tools/older'),
  },
  /** The workbook with the Durelle brand's colours. */
  durelleColours: env.VITE_DURELLE_COLOURS || `${storage}/app/durelle/colours.xlsx`,

  /** WeChat mini programs: the colour collections; the members' service, coupon codes and registration. */
  wxAppId: env.VITE_MINI_PROGRAM_COLOURS || invented?.miniPrograms[0] || '',
  wxAppIdVLR: env.VITE_MINI_PROGRAM_SERVICE || invented?.miniPrograms[1] || '',
  wxAppIdYX: env.VITE_MINI_PROGRAM_COUPONS || invented?.miniPrograms[2] || '',
  memberMiniProgramId: env.VITE_MINI_PROGRAM_MEMBERS || invented?.miniPrograms[3] || '',
  /** The page in which WeChat payments through Allinpay are made; without one WeChat itself takes them. */
  get cashier(): MiniProgram | undefined {
    const id = env.VITE_MINI_PROGRAM_CASHIER
    const path = env.VITE_MINI_PROGRAM_CASHIER_PAGE || 'pages/pay/pay'
    return id ? { id, path, type: settings.isReleaseServer ? 0 : 2 } : undefined
  },
  /** Whom to call about the rights of a decoration company. */
  adminHotlines: listed(env.VITE_ADMIN_HOTLINES || invented?.adminHotlines),
  /** Who changes what staff can't change on their business cards by themselves. */
  informationMail: env.VITE_INFORMATION_MAIL || invented?.informationMail || '',
  /** The number that stands on every business card. */
  brandHotline: env.VITE_BRAND_HOTLINE || invented?.brandHotline || '',

  /** The user who passes or rejects bulk-sales contracts. Without one nobody does. */
  contractApproverUserId: env.VITE_CONTRACT_APPROVER || invented?.contractApprover || '',

  /** Who sees the materials of all art-paint orders. */
  requisitionViewerUserId: env.VITE_REQUISITION_VIEWER || '12278',

  /** Whether the app knows the company's signature: without it no package could be installed, and none is loaded. */
  get takesPackages() {
    return Boolean(env.VITE_UPDATE_KEY || invented)
  },

  /** Staff and members who stay with the version of the app that they have, for tests. */
  usersWithoutUpdates: listed(env.VITE_USERS_WITHOUT_UPDATES),

  /** The day on which all points end; those of Zhengzhou's company end later. */
  pointsEnd: env.VITE_POINTS_END || '2026-01-31',
  pointsEndZhengzhou: env.VITE_POINTS_END_ZHENGZHOU || '2026-03-31',

  /** The user who passes or rejects requests for sample boards beside the operations department. */
  proofingAuditorUserId: env.VITE_PROOFING_AUDITOR || '11528',

  /** The decoration company whose deliveries need photos of the delivery note and of the goods. */
  deliveryNoteStoreId: env.VITE_DELIVERY_NOTE_STORE || '718',

  /** The branch companies whose franchise stores can pay requisitions online, by name. */
  onlineRequisitionCompanies: listed(
    env.VITE_ONLINE_REQUISITION_COMPANIES || 'Eastmere城区分公司,Norwell分公司',
  ),

  /** The store on whose art-paint orders a dispatcher may change prices. */
  priceEditStoreName: env.VITE_PRICE_EDIT_STORE || 'WestvaleThornby店',

  /** The folder with the rules for surcharges on art-paint work, as pictures. */
  surchargePolicies: env.VITE_SURCHARGE_POLICIES || `${storage}/app/images/surcharges`,

  /** What every login sends in place of the phone's own identifiers, which would need the user's consent. */
  deviceId: env.VITE_DEVICE_ID || '0f3c5a7e9b1d2468ace013579bdf2468',
  clientId: env.VITE_CLIENT_ID || '7d1e9c3b5a8f4026b8d1f3a5c7e90246',

  /** Plain addresses of former versions, replaced at start by the servers' present ones. */
  retiredRelease: listed(env.VITE_RETIRED_RELEASE),
  retiredTest: listed(env.VITE_RETIRED_TEST),

  /** Member identities by which someone without an account looks around, one per province; the first is the default. */
  visitors: [
    { province: '四川省', openId: env.VITE_VISITOR_SICHUAN || invented?.visitors[0] },
    { province: '河南省', openId: env.VITE_VISITOR_HENAN || invented?.visitors[1] },
    { province: '重庆市', openId: env.VITE_VISITOR_CHONGQING || invented?.visitors[2] },
    { province: '贵州省', openId: env.VITE_VISITOR_GUIZHOU || invented?.visitors[3] },
    { province: '陕西省', openId: env.VITE_VISITOR_SHAANXI || invented?.visitors[4] },
  ].filter(({ openId }) => openId),
  get isVisitorsMode() {
    return env.VITE_VISITORS !== 'off' && settings.visitors.length > 0
  },

  /** For tests on a phone without WeChat: its logins take this identity at once. Never on in a release. */
  isLocalWeiXinLogin: env.VITE_LOCAL_WECHAT === 'on',
  QDR_Test_OpenId: env.VITE_LOCAL_WECHAT_ID || invented?.weChatId || '',
}

/** The address that a server has now; a former version may have stored another one. */
export function presentAddress(address: string) {
  if (settings.retiredRelease.includes(address)) return settings.qdrServerUrlRelease
  return settings.retiredTest.includes(address) ? settings.qdrServerUrlBeta : address
}
