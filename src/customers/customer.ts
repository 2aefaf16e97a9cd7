import { userId } from '@/core/user'
import type { Badge } from '@/ui/document-card'

/**
 * The server's codes for the kinds of customers. Small decoration companies pay each order, large ones pay by the
 * month.
 */
export const customerKinds = { member: '6', smallFirm: '2', largeFirm: '21' } as const

/**
 * One of `customerKinds`. Empty if the screen doesn't know the kind. The server can also send a code that is new to the
 * app.
 */
export type CustomerKind = (typeof customerKinds)[keyof typeof customerKinds] | ''

/** A customer in a list from the server. */
export interface Customer {
  /** A member's user id, or a decoration company's store id. */
  cusId: number | string
  name?: string
  mobile?: string
  picUrl?: string
  type?: CustomerKind
  customerType?: 'MEMBER' | 'RETAIL' | 'XZ' | 'DZ'
  /** `ZG`: a member for special supply. `FZG`: an ordinary member. */
  memberType?: string
  /** `ZHY` if the customer has not ordered yet. Otherwise missing. */
  memberTypes?: string
  levelName?: string
  /** Whether the customer collects points. */
  attendIntegral?: boolean | string
  /** The customer's tags, separated by commas. */
  cusLabel?: string
  /** The id of the profession. Some lists of the server leave it out. */
  profession?: number | string
  professionDesc?: string
  createTime?: string
  /** The id of the customer's seller. */
  empId?: number | string
  sellerName?: string
  idnumber?: string
  birthday?: string
  sex?: 'MALE' | 'FEMALE' | 'OTHER' | 'SECRET'
  /** Missing if the customer has no account of their own. */
  acctId?: number | string
  onlineRebate?: boolean
}

/** The id alone isn't unique: a company can have the same id as a member. */
export const customerKey = ({ cusId, type }: Customer) => (cusId ? `${type} ${cusId}` : '')

/** Some screens pass the kind on as a number. */
export const toCustomerKind = (type: CustomerKind | number | undefined) => String(type ?? '') as CustomerKind

export const isDecorationCompany = (kind: CustomerKind) =>
  kind === customerKinds.smallFirm || kind === customerKinds.largeFirm

/** Never take a customer of an unknown kind for a member: a member can have the same id. */
export const isUnknownKind = (kind: CustomerKind) => !(kind in kindCodes)

const kindCodes: Record<CustomerKind, string> = {
  [customerKinds.member]: 'HY',
  [customerKinds.smallFirm]: 'XZ',
  [customerKinds.largeFirm]: 'DZ',
  '': '',
}

/** Returns the code of a kind in requests for sales, tags and professions. */
export const customerTypeCode = (kind: CustomerKind) => kindCodes[kind] ?? kind

const visitCodes = {
  [customerKinds.member]: 'HY',
  [customerKinds.smallFirm]: 'ZS',
  [customerKinds.largeFirm]: 'DZ',
  '': 'ZS',
} as const

/** Returns the code of a kind in requests about visits. */
export const customerTypeForVisits = (kind: CustomerKind) => visitCodes[kind] ?? kind

export const collectsPoints = ({ attendIntegral }: Pick<Customer, 'attendIntegral'>) =>
  String(attendIntegral) === 'true'

export const splitTags = (text = '') => [...new Set(text.split(','))].filter(Boolean)

/** Some records contain the word "null" instead of a profession. */
export const professionOf = ({ professionDesc = '' }: Pick<Customer, 'professionDesc'>) =>
  professionDesc === 'null' ? '' : professionDesc

/** A customer's seller who is not the user. */
export interface OtherSeller {
  empId: number | string
  sellerName?: string
}

/** Returns the customer's seller, unless this is the user. */
export const sellerOtherThanUser = ({
  empId,
  sellerName,
}: Pick<Customer, 'empId' | 'sellerName'>): OtherSeller | undefined =>
  empId && String(empId) !== userId() ? { empId, sellerName } : undefined

const typeBadges: Record<string, Badge> = {
  XZ: { text: '小装', colour: '#0a8548' },
  DZ: { text: '大装', colour: '#0a8548' },
  RETAIL: { text: '零售', colour: '#7d4ac0' },
}

export function customerBadge({ customerType, memberType }: Customer): Badge {
  const known = typeBadges[customerType ?? '']
  if (known) return known
  if (memberType === 'ZG') return { text: '专供', colour: '#d8232a' }
  const isOrdinary = memberType === 'FZG' && (!customerType || customerType === 'MEMBER')
  return isOrdinary ? { text: 'VIP', colour: '#c94f00' } : { text: '其他', colour: '#6b6e75' }
}
