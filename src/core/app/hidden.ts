/** What is complete but not shown at present: true brings it back. */
export const isShown = {
  // The home page
  /** Where a visitor is, and so whose goods and prices he sees. */
  location: false,
  /** What this version brings, line by line. */
  releaseNotes: false,
  /** The code of the company's WeChat service account. */
  serviceAccount: false,
  /** Slides about colours. */
  colourBanner: false,
  /** All special-supply ranks that the server names, in place of the fixed one. */
  ranks: false,
  colourWorkshop: false,
  craftsmen: false,
  /**
   * Shortcuts that the user chooses, in place of the tiles of his role. They belong to the phone: whoever signs in there
   * next finds them, too.
   */
  shortcuts: false,
  /** The goods of today's promotions. */
  promotions: false,
  /** The articles on the home page can be shared from there. */
  articleSharing: false,
  /** Shows a newcomer once where things are. */
  guide: false,

  // The goods
  /** The goods tab with the tree of categories can also put first what sells best. */
  salesOrder: false,

  // The colour workshop
  /**
   * Its tools give way to Durelle's own colours, which can be searched by voice; what goes with a colour is drawn by lot
   * so far. The native projects need the plugin for it, which `capacitor.config.ts` leaves out; `npm test` then names the
   * texts that iPhones want. Android wants the intent `android.speech.RecognitionService` among the `queries` of its
   * manifest.
   */
  durelle: false,

  // The craftsmen
  /** They are listed apart by the paint that they work with. */
  craftsmenByPaint: false,

  // The personal centre
  /**
   * The whole function menu as icons, in place of the rows. Some rows have no icon: 效果修补单, 门店出货记账, 信用金记录, and
   * for the art-paint centre 效果订单 and 效果打样单. With `shortcuts` project managers don't find 料单审核 any more.
   */
  functionMenu: false,
  /** Members sign in day by day and collect coins. */
  coins: false,
  /** What a member level brings, as a sheet over the levels. */
  levelBenefits: false,
  // Single rows
  businessCard: false,
  /** It can be saved as a picture, and its own page shares it, too. */
  cardActions: false,
  workOrders: false,
  /** What franchise stores give back. The server has no list of it yet: these are examples, and say so. */
  returnOrders: false,
  dailyMeeting: false,
  creditLimits: false,
  processPackages: false,
  ownCode: false,
  bills: false,
  videos: false,
  /** The own code and that of the service account stand on one screen, side by side. */
  codeChoice: false,

  // The settings
  /** The rules of the members' points, as a web page. */
  pointsPolicy: false,

  // New versions
  /** iPhones get them from the App Store, and not as packages. */
  appStoreUpdates: false,
  /** The content server tells which is the newest, in place of the back-end. */
  contentServerUpdates: false,
  /** Visitors and test accounts get them too, and hear nothing of it. */
  exemptUpdates: false,

  // The login
  /**
   * Staff sign in with a finger once they have allowed it in the settings. The iPhone project needs
   * `NSFaceIDUsageDescription` for it.
   */
  fingerprint: false,
  /** Two more ways to log in, under the choice between staff and customers. */
  quickLogins: false,
  /** Staff log in by code above the form for the password, in place of a screen of its own. */
  codeLoginPopup: false,
  /** New members scan the code of whoever brought them. */
  invitationScanner: false,

  // Customers
  /** The page of a customer counts his product coupons, and leads to them. */
  customerCoupons: false,
  /** Sellers choose how a member gets his rebate: online or not. */
  rebateWay: false,
  /** Whoever registers a customer ticks that the agreement is accepted. */
  registrationAgreement: false,
  /** A decoration company that tries the design software ticks that its terms are accepted. */
  playerAgreement: false,

  // Orders
  /**
   * An order names the tax rate of its invoice, and the tax is paid with it. Nobody can order without a rate, members
   * included. What is paid from a balance lowers the tax, though 税率说明 says otherwise.
   */
  taxRate: false,
  /** The detail that a contract opens of its orders takes their payment, too. */
  contractOrderPayment: false,
  /** The detail of an order that is owed for takes its payment, cancels it and rates its goods, too. */
  debtOrderActions: false,
  /** Where staff choose the customer of an order, they can still book it as a shipment of the store. */
  bookingWithCustomer: false,
  /** How the customer's painters will apply the paint. */
  paintProcess: false,
  /** What coins take off is asked for by itself, not only told with the prices. */
  coinQuery: false,
  /** The general rules for surcharges on art-paint work can be shared. */
  surchargePolicySharing: false,

  // Art-paint orders
  /** From the order itself the delivery centre's workers clock in on the site, not only from their lists. */
  siteClockIn: false,
  /** They clock in for each step of the work, in place of once a day. */
  stepClockIns: false,
  /** AMap's track service can tell who is at the site, in place of the distance on the national map. */
  trackedClockIn: false,
  /** A finger that rests on an example of their photos can save it. */
  exampleSaving: false,
  /** From a repair the user sees who works where on which day. */
  repairSchedule: false,
  /** Loyalty coins take something off the first payment or the tail. */
  artPaintCoins: false,
  /** Workers find the finished orders that they repaired in a tab of their own. */
  repairedOrders: false,
  /** From the list of orders the user finds what franchise stores have ordered for them. */
  artPaintRequisitions: false,
  /** Whoever places an order sees on which days the workers are free. */
  workSchedule: false,
  /** A customer manager takes his order over from the dispatch and the delivery centre. */
  editionChange: false,

  // Addresses
  /** Art-paint and proofing orders take no address without a street; the user finds it by the map's places. */
  artPaintStreets: false,
  /** People of the partner firm also find the addresses that they keep themselves, beside the firm's projects. */
  partnersOwnAddresses: false,
  /** From the order the user finds a new delivery address on a map; staff who sell coupons take the address back. */
  orderMap: false,

  // The daily meeting
  /** Store staff also submit their sheet from its older page, which asks for every figure. */
  fullSheets: false,

  // Sales performance
  /** The home leads to the page that tells apart where sales were made, in place of the usual one. */
  terminalSales: false,
  /** That page also counts members. */
  salesMembers: false,

  // Payment
  /** Orders can be paid by bank card, as top-ups and bills can. */
  bankCard: false,
  /** Top-ups and withdrawals let sellers change between their own account and the store's. */
  accountChoice: false,
  /** Where finance collects money, the code to pay by can stand on the page, not only in a popup. */
  codeOnPage: false,
  /** The code by which somebody else pays can be kept as a picture. */
  payCodePicture: false,

  // Web pages for people outside the app
  /** An article or order that somebody passes on in WeChat has a card of its own there, in place of the bare link. */
  shareCard: false,
  /** An order is paid through WeChat's library, which then closes the page. */
  libraryPayment: false,
  /** Whoever is to pay an order can keep its link as a code, or have another phone open it. */
  linkCode: false,
  /** The page of an order leads into the app, which needs `qdrapp:` addresses on the phone for it. */
  appLink: false,
}
