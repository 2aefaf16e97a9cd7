/** Functions that are complete but switched off. Write `true` to show one. */
export const isShown = {
  // The home page
  /** Shows visitors where they are. They see the goods and prices of this province, and can change it. */
  location: false,
  releaseNotes: false,
  /** Shows the QR code of the company's WeChat service account. */
  serviceAccount: false,
  colourBanner: false,
  /** Shows all ranks of customers with special supply (专供) that the server sends, in place of a fixed rank. */
  ranks: false,
  colourWorkshop: false,
  craftsmen: false,
  /**
   * Shows shortcuts that the user chooses, in place of the tiles for the user's role. They are stored on the phone: the
   * next user who signs in there sees them, too.
   */
  shortcuts: false,
  /** Shows the goods of today's promotions. */
  promotions: false,
  /** Lets the user share articles directly from the home. */
  articleSharing: false,
  /** Shows new users once where to find things. */
  guide: false,

  // The goods
  /** Lets the user sort the goods by sales, in the layout of the goods tab with the tree of categories. */
  salesOrder: false,

  // The colour workshop
  /**
   * Opens the colours of the Durelle brand in place of the workshop's own tools. The colours that the app suggests to
   * go with a colour are only random examples. To search by voice, the phone projects need a plugin that
   * `capacitor.config.ts` leaves out. `npm test` then names the texts that iPhones need; Android needs the intent
   * `android.speech.RecognitionService` under `queries` in its manifest.
   */
  durelle: false,

  // The craftsmen
  /** Lists the craftsmen separately for each paint that they work with. */
  craftsmenByPaint: false,

  // The personal centre
  /**
   * Shows the whole function menu as icons, in place of the rows. These functions are missing there: 效果修补单, 门店出货记账,
   * 信用金记录, and for the art-paint centre 效果订单 and 效果打样单. If `shortcuts` is on as well, project managers can't find 料单审核.
   */
  functionMenu: false,
  /** Lets members sign in every day to collect coins. */
  coins: false,
  /** Shows the benefits of a member level in a sheet above the levels. */
  levelBenefits: false,
  // Single rows of the personal centre
  businessCard: false,
  /** Lets the user save the business card as a picture, and share it from its own page, too. */
  cardActions: false,
  workOrders: false,
  /**
   * Lists the goods that franchise stores return. The server has no such list yet, so the screen shows examples and
   * says so.
   */
  returnOrders: false,
  dailyMeeting: false,
  creditLimits: false,
  processPackages: false,
  ownCode: false,
  bills: false,
  videos: false,
  /** Lets the user switch on one screen between two QR codes: their own, and that of the company's service account. */
  codeChoice: false,

  // The settings
  pointsPolicy: false,

  // New versions
  /** Sends iPhones to the App Store for new versions, in place of a package. */
  appStoreUpdates: false,
  /** Asks the content server for the newest version, in place of the back-end. */
  contentServerUpdates: false,
  /** Also updates the app of visitors and test accounts, without telling them. */
  exemptUpdates: false,

  // The login
  /**
   * Lets staff sign in with a fingerprint, after they have allowed this in the settings. The iPhone project needs
   * `NSFaceIDUsageDescription` for this.
   */
  fingerprint: false,
  /** Shows two more ways to sign in, below the choice between staff and customers. */
  quickLogins: false,
  /** Lets staff sign in with a code in a popup above the password form, in place of a separate screen. */
  codeLoginPopup: false,
  /** Lets new members scan the code of the person who invited them. */
  invitationScanner: false,

  // Customers
  /** Shows the number of a customer's product coupons on the customer's page, with a link to them. */
  customerCoupons: false,
  /** Lets sellers choose whether a member gets rebates online. */
  rebateWay: false,
  /** Makes the user accept the agreement before registering a customer. */
  registrationAgreement: false,
  /** Makes a decoration company accept the terms before it tries the design software. */
  playerAgreement: false,

  // Orders
  /**
   * Adds a tax rate for the invoice to each order, and the tax to what the customer pays. Nobody can order without
   * choosing a rate, not even members. Money from a balance lowers the tax, although 税率说明 says otherwise.
   */
  taxRate: false,
  /** Lets the user pay an order on the screen that opens from its contract. */
  contractOrderPayment: false,
  /** Lets the user pay, cancel and rate an order on the screen that opens from the list of debts. */
  debtOrderActions: false,
  /**
   * Also lets staff book an order as a shipment of the store (门店出货记账) while they choose the customer. Such an order
   * isn't delivered.
   */
  bookingWithCustomer: false,
  /** Asks how the customer's painters will apply the paint. */
  paintProcess: false,
  /**
   * Asks the server separately how much the customer's coins take off the price, in place of reading it from the answer
   * with the prices.
   */
  coinQuery: false,
  /** Lets the user share the general rules for surcharges on art-paint work. */
  surchargePolicySharing: false,

  // Art-paint orders
  /** Lets workers of the delivery centre clock in from the order itself, and not only from their lists. */
  siteClockIn: false,
  /** Makes workers clock in for each step of the work, in place of once a day. */
  stepClockIns: false,
  /**
   * Uses AMap's track service to check whether a worker is at the site, in place of the distance on the national map.
   */
  trackedClockIn: false,
  /** Lets workers save an example photo with a long press. */
  exampleSaving: false,
  /** Shows from a repair order which worker is where on which day. */
  repairSchedule: false,
  /** Lets the customer use coins for the first payment or the final payment. */
  artPaintCoins: false,
  /** Gives workers a separate tab for the finished orders that they have repaired. */
  repairedOrders: false,
  /** Links from the list of art-paint orders to what franchise stores have ordered for them. */
  artPaintRequisitions: false,
  /** Shows the days on which the workers are free to the user who places an order. */
  workSchedule: false,
  /** Lets a customer manager take over an order from the dispatcher and the delivery centre. */
  editionChange: false,

  // Addresses
  /**
   * Refuses addresses without a street for art-paint orders and sample boards. The user finds the street by searching
   * the map for a place.
   */
  artPaintStreets: false,
  /** Shows people of the partner firm not only the addresses of the firm's projects, but also their own. */
  partnersOwnAddresses: false,
  /**
   * Adds a button to the address in an order. With it, the user adds a new delivery address on a map. If staff order
   * product coupons, the button removes the address instead.
   */
  orderMap: false,

  // The daily meeting
  /** Lets store staff submit their daily sheet on its older page as well. That page asks for all figures. */
  fullSheets: false,

  // Sales performance
  /** Opens sales figures by place of sale from the home, in place of the usual page. */
  terminalSales: false,
  /** Also shows the numbers of members on the page that `terminalSales` opens. */
  salesMembers: false,

  // Payment
  /** Lets the user pay an order by bank card, like top-ups and bills. */
  bankCard: false,
  /** Lets sellers choose between their own account and the store's for top-ups and withdrawals. */
  accountChoice: false,
  /** Shows the QR code for a payment on the page where finance collects money, and not only in a popup. */
  codeOnPage: false,
  /** Lets the user save a picture of the QR code that another person scans to pay. */
  payCodePicture: false,

  // Web pages for people outside the app
  /** Shows articles and orders that are shared in WeChat as a card, in place of the bare link. */
  shareCard: false,
  /** Pays an order through WeChat's library, which closes the page afterwards. */
  libraryPayment: false,
  /** Shows the link to an order as a QR code, so that the payer can save it or open it on another phone. */
  linkCode: false,
  /** Links from the web page of an order to the app. The phone must open `qdrapp:` addresses with the app for this. */
  appLink: false,
}
