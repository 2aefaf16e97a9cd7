import { computed } from 'vue'
import { store } from '@/platform/store'
import type { ScreenPath } from '@/platform/views'
import type { CompanyCode, PositionType, PostType, SellerType } from './codes'

/**
 * The signed-in user, as the server sends the record at a login. It is stored under `userInfo`. Only the
 * fields that the app reads are listed.
 */
export interface User {
  userId: number
  /** The role, as a number of `identities`. Missing for members. */
  type?: number | string
  userName?: string
  name?: string
  mobile?: string
  /** The WeChat identity bound to the account. */
  openId?: string
  cityId?: number
  storeId?: number
  storeName?: string
  storeAddress?: string
  /** The address of the store, in four parts. */
  province?: string
  city?: string
  area?: string
  detailedAddress?: string
  storeCode?: string
  storeType?: StoreType
  sellerType?: SellerType
  postType?: PostType
  positionType?: PositionType
  fitCompayType?: 'CASH' | 'MONTHLY'
  buyingCoupons?: boolean
  /** The code of the user's branch company. */
  number?: CompanyCode
  structureName?: string
  structureNumber?: CompanyCode
  structureCode?: CompanyCode
  empStructureList?: JobPosition[]
  isPermitManagePay?: boolean
  /** Designers who work for this user's customers get back a part of the price of art paint. */
  isMemberRebate?: boolean
  openKeepAccounts?: boolean
  attendIntegral?: boolean
  isExist?: boolean
  isRank?: 'yes' | 'no'
  isRetailMembers?: 'yes' | 'no'
  rankCode?: string
  salesConsultId?: number
  salesConsultName?: string
  salesConsultPhone?: string
  /** Only for project managers: the store of their customer manager. */
  salesConsultStoreName?: string
  salesConsultStoreType?: StoreType
  salesConsultStoreId?: number
  supportHotlineResponses?: Hotline[]
  /** The reason why the user must change the password. Missing if there is none. */
  info?: string
}

/** In this order: direct store, franchise store, distribution company, decoration company, distribution warehouse. */
export type StoreType = 'ZY' | 'JM' | 'FX' | 'ZS' | 'FXCK'

export interface JobPosition {
  positionId: number
  position: string
}

export interface Hotline {
  name: string
  supportHotline: string
  type?: string
}

export const identities = {
  seller: 0,
  deliveryMan: 1,
  projectManager: 2,
  worker: 3,
  storeHead: 4,
  storeManager: 5,
  member: 6,
  administrator: 7,
  artCentre: 8,
} as const

export type Role = keyof typeof identities

/**
 * The screens, by view id, on which drivers and staff of the art-paint centre work. These users never see the
 * home page, goods, prices or the cart.
 */
export const workScreens = {
  dispatching: 'page/dispatching/dispatching',
  center: 'center',
} satisfies Record<string, ScreenPath>

interface RoleAccess {
  firstScreen: 'home' | keyof typeof workScreens
  /**
   * The parts of the shop that the role has besides goods. `deliveries` includes the user's addresses and
   * messages about deliveries.
   */
  shopParts: ('orders' | 'deliveries' | 'messages')[]
}

const wholeShop: RoleAccess = { firstScreen: 'home', shopParts: ['orders', 'deliveries', 'messages'] }

const accessByRole: Record<Role, RoleAccess> = {
  seller: wholeShop,
  storeHead: wholeShop,
  storeManager: wholeShop,
  administrator: wholeShop,
  member: wholeShop,
  projectManager: wholeShop,
  worker: { firstScreen: 'home', shopParts: ['deliveries', 'messages'] },
  deliveryMan: { firstScreen: 'dispatching', shopParts: ['messages'] },
  artCentre: { firstScreen: 'center', shopParts: [] },
}

declare module '@/platform/store' {
  interface Stored {
    // Written at each login
    userInfo: User
    $identityType: { identityType?: number | string }
    $userId: string
    /** The id of the user's city. */
    userCity: string
    storeId: string
    storeType: StoreType
    /** An empty text for staff without a seller type. */
    sellerType: SellerType
    /** The user's positions. On an iPhone, they are stored only here, and not in `userInfo`. */
    empStructureList: JobPosition[]
    fitCompayType: 'CASH' | 'MONTHLY'
    isPermitManagePay: 'true' | 'false'
    rankCode: string
    /** The user's phone number from the profile. */
    mobile: string
  }
}

const signedIn = computed(() => {
  const user = store.record('userInfo') as User | undefined
  // On an iPhone, the positions are stored under a key of their own.
  if (user?.empStructureList && !user.empStructureList.length)
    user.empStructureList = store.list('empStructureList')
  return user
})

/** Returns the record of the signed-in user. All callers share it: don't change it. */
export const currentUser = () => signedIn.value

/** Changes the stored record after the user has edited their own data. The next login replaces the whole record. */
export function updateStoredUser(fields: Partial<User>) {
  const user = store.record('userInfo')
  if (user) store.set('userInfo', { ...user, ...fields })
}

/** Returns the role of the user as the number that the server and links use. To check the role, call `is`. */
export function identityType(): number | undefined {
  const code = store.record('$identityType')?.identityType
  return code === undefined || code === '' ? undefined : Number(code)
}

export const userId = () => store.get('$userId') ?? ''

/** Tells whether the user has one of these roles. Before the first login, the user counts as a member. */
export const is = (...roles: Role[]) =>
  roles.some(role => identities[role] === (identityType() ?? (userId() ? undefined : identities.member)))

export const isStoreStaff = () => is('seller', 'storeHead', 'storeManager')

/** Returns `undefined` for a role that this version of the app doesn't know. */
export const valueForUserRole = <T>(table: Record<Role, T>) =>
  Object.entries<T>(table).find(([role]) => is(role as Role))?.[1]

/** Returns `undefined` if the user starts on the home page. */
export function workScreenId() {
  const screen = valueForUserRole(accessByRole)?.firstScreen
  return screen === 'home' ? undefined : screen
}

export const hasShopPart = (part: RoleAccess['shopParts'][number]) =>
  Boolean(valueForUserRole(accessByRole)?.shopParts.includes(part))

/**
 * Returns the user's phone number from the profile. If the profile isn't known yet, it comes from the login, which can
 * lack it.
 */
export const ownPhone = () => store.get('mobile') ?? currentUser()?.mobile

/** Returns the fields that name the user in most requests. */
export const me = () => ({ userId: userId(), identityType: identityType() ?? '' })

/** Returns the same fields as `me`, for paths that spell the id `userID`. */
export const meAsUserID = () => ({ userID: userId(), identityType: identityType() ?? '' })

/** Returns a text that no other user has. `userId` isn't enough, because staff and members are numbered separately. */
export const uniqueUserId = () => `${userId()} ${identityType()}`
