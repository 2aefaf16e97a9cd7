import { computed } from 'vue'
import { store } from '@/platform/store'
import type { Path } from '@/platform/views'
import type { CompanyCode, PositionType, PostType, SellerType } from './codes'

/** The login reply's record, stored whole under `userInfo`; later parts of the app add the fields they read. */
export interface User {
  userId: number
  /** Identity type 0 to 8; a member's record has none. */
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
  /** Where the store is, part by part. */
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
  empStructureList?: Position[]
  isPermitManagePay?: boolean
  /** The designers of his customers get back a part of what art paint costs. */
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
  /** Of a project manager: the store that his customer manager works in. */
  salesConsultStoreName?: string
  salesConsultStoreType?: StoreType
  salesConsultStoreId?: number
  supportHotlineResponses?: Hotline[]
  /** A notice that the password must be changed. */
  info?: string
}

/** Direct store, franchise store, distribution company, decoration company, distribution warehouse. */
export type StoreType = 'ZY' | 'JM' | 'FX' | 'ZS' | 'FXCK'

export interface Position {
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

/** By their ids: on these some staff begin and stay. They never come to the home, nor to goods, prices and the cart. */
export const ownScreens = {
  dispatching: 'page/dispatching/dispatching',
  center: 'center',
} satisfies Record<string, Path>

interface Place {
  begins: 'home' | keyof typeof ownScreens
  /** What he has of the shop beside its goods. Who gets deliveries also has addresses, and messages about them. */
  has: ('orders' | 'deliveries' | 'messages')[]
}

const wholeShop: Place = { begins: 'home', has: ['orders', 'deliveries', 'messages'] }

/** Where each role begins, and what it has of the shop. */
const places: Record<Role, Place> = {
  seller: wholeShop,
  storeHead: wholeShop,
  storeManager: wholeShop,
  administrator: wholeShop,
  member: wholeShop,
  projectManager: wholeShop,
  worker: { begins: 'home', has: ['deliveries', 'messages'] },
  deliveryMan: { begins: 'dispatching', has: ['messages'] },
  artCentre: { begins: 'center', has: [] },
}

declare module '@/platform/store' {
  interface Stored {
    // What a login brings
    userInfo: User
    $identityType: { identityType?: number | string }
    $userId: string
    /** The id of his city. */
    userCity: string
    storeId: string
    storeType: StoreType
    /** An empty text for staff who have none. */
    sellerType: SellerType
    /** On an iPhone: the record of the user has none there. */
    empStructureList: Position[]
    fitCompayType: 'CASH' | 'MONTHLY'
    isPermitManagePay: 'true' | 'false'
    rankCode: string
    /** His phone number, as his profile has it. */
    mobile: string
  }
}

const signedIn = computed(() => {
  const user = store.record('userInfo') as User | undefined
  // An iPhone keeps the positions under a key of their own.
  if (user?.empStructureList && !user.empStructureList.length)
    user.empStructureList = store.list('empStructureList')
  return user
})

/** The signed-in user as stored now. The record is shared: don't change it. */
export const currentUser = () => signedIn.value

/** Notes what the user has changed of his own record, until the next login brings it. */
export function changeUser(fields: Partial<User>) {
  const user = store.record('userInfo')
  if (user) store.set('userInfo', { ...user, ...fields })
}

/** The user's role as the server and links call it, whether it was stored as a number or as its digit; `is` asks for it. */
export function identityType(): number | undefined {
  const code = store.record('$identityType')?.identityType
  return code === undefined || code === '' ? undefined : Number(code)
}

export const userId = () => store.get('$userId') ?? ''

/** Whether the user has one of these roles. Before the first sign-in he counts as a visitor, who is a member. */
export const is = (...roles: Role[]) =>
  roles.some(role => identities[role] === (identityType() ?? (userId() ? undefined : identities.member)))

/** Whether he sells in a store: as a customer manager, its head or its manager. */
export const isStoreStaff = () => is('seller', 'storeHead', 'storeManager')

/** What a table has for the user's role; nothing for a role that this version of the app does not know. */
export const byRole = <T>(table: Record<Role, T>) =>
  Object.entries<T>(table).find(([role]) => is(role as Role))?.[1]

/** The id of the screen on which the user begins in place of the home, if he does. */
export function ownScreen() {
  const begins = byRole(places)?.begins
  return begins === 'home' ? undefined : begins
}

export const hasInShop = (part: Place['has'][number]) => Boolean(byRole(places)?.has.includes(part))

/** The user's own phone number, as his profile has it: not every login brings it. */
export const ownPhone = () => store.get('mobile') ?? currentUser()?.mobile

/** The fields by which most requests name the user. */
export const me = () => ({ userId: userId(), identityType: identityType() ?? '' })

/** The same for paths that spell the id otherwise. */
export const meAsUserID = () => ({ userID: userId(), identityType: identityType() ?? '' })

/** Tells users apart: staff and members are numbered separately. */
export const signedInUser = () => `${userId()} ${identityType()}`
