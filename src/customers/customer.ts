import { userId } from '@/core/user'
import type { Badge } from '@/ui/document-card'

// A customer of the stores. An action that changes one names it: `changes: ['customer', cusId]`.

/** What a customer is, as the server calls it. Small decoration companies pay each order, large ones by the month. */
export const kinds = { member: '6', smallFirm: '2', largeFirm: '21' } as const

/** Empty where a screen doesn't know it; a new one of the server's stays as it came. */
export type Kind = (typeof kinds)[keyof typeof kinds] | ''

/** A row of the customer book. */
export interface Customer {
  /** A member's user id, a decoration company's store id. */
  cusId: number | string
  name?: string
  mobile?: string
  picUrl?: string
  type?: Kind
  customerType?: 'MEMBER' | 'RETAIL' | 'XZ' | 'DZ'
  /** Of a member: for special supply, or an ordinary one. */
  memberType?: string
  /** He has not ordered yet. */
  memberTypes?: string
  levelName?: string
  /** He collects points. */
  attendIntegral?: boolean | string
  /** His tags, with commas between them. */
  cusLabel?: string
  /** Its id, where the server sends it. */
  profession?: number | string
  professionDesc?: string
  createTime?: string
  /** His seller. */
  empId?: number | string
  sellerName?: string
  idnumber?: string
  birthday?: string
  sex?: 'MALE' | 'FEMALE' | 'OTHER' | 'SECRET'
  /** He has an account of his own. */
  acctId?: number | string
  onlineRebate?: boolean
}

/** A company can have the number of a member. */
export const keyOf = ({ cusId, type }: Customer) => (cusId ? `${type} ${cusId}` : '')

/** Kinds go through the app as numbers, too. */
export const kindOf = (type: Kind | number | undefined) => String(type ?? '') as Kind

export const isFirm = (kind: Kind) => kind === kinds.smallFirm || kind === kinds.largeFirm

/** The server knows this kind, and this version of the app doesn't: a member with the same number is somebody else. */
export const isNewKind = (kind: Kind) => !(kind in kindCodes)

const kindCodes: Record<Kind, string> = {
  [kinds.member]: 'HY',
  [kinds.smallFirm]: 'XZ',
  [kinds.largeFirm]: 'DZ',
  '': '',
}

/** How requests for sales, tags and professions call a kind. */
export const codeOfKind = (kind: Kind) => kindCodes[kind] ?? kind

const visitCodes = {
  [kinds.member]: 'HY',
  [kinds.smallFirm]: 'ZS',
  [kinds.largeFirm]: 'DZ',
  '': 'ZS',
} as const

/** How visits call a kind. */
export const visitCodeOf = (kind: Kind) => visitCodes[kind] ?? kind

export const collectsPoints = ({ attendIntegral }: Pick<Customer, 'attendIntegral'>) =>
  String(attendIntegral) === 'true'

/** Each tag once. Stored texts can have nothing between two commas. */
export const tagsIn = (text = '') => [...new Set(text.split(','))].filter(Boolean)

/** What he does for a living, or nothing. Some records have the word "null" for that. */
export const professionOf = ({ professionDesc = '' }: Pick<Customer, 'professionDesc'>) =>
  professionDesc === 'null' ? '' : professionDesc

/** The seller whose customer somebody is, when he isn't the user's own. */
export interface Owner {
  empId: number | string
  sellerName?: string
}

export const ownerOf = ({ empId, sellerName }: Pick<Customer, 'empId' | 'sellerName'>): Owner | undefined =>
  empId && String(empId) !== userId() ? { empId, sellerName } : undefined

const firms: Record<string, Badge> = {
  XZ: { text: '小装', colour: '#0a8548' },
  DZ: { text: '大装', colour: '#0a8548' },
  RETAIL: { text: '零售', colour: '#7d4ac0' },
}

/** What a customer is, in a word. */
export function badgeOf({ customerType, memberType }: Customer): Badge {
  const known = firms[customerType ?? '']
  if (known) return known
  if (memberType === 'ZG') return { text: '专供', colour: '#d8232a' }
  const isOrdinary = memberType === 'FZG' && (!customerType || customerType === 'MEMBER')
  return isOrdinary ? { text: 'VIP', colour: '#c94f00' } : { text: '其他', colour: '#6b6e75' }
}
