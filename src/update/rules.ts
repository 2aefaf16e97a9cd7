import { formatServerMoment } from '@/core/texts/dates'
import { thisRelease, type ReleaseNotes } from '@/core/app/release-notes'
import { settings } from '@/core/app/settings'
import type { VersionRecord } from '@/core/user/sign-in'
import { identities, type User } from '@/core/user'

/**
 * Tells whether the server offers a higher version than the running one. A version that can't be read is not
 * higher.
 */
export function isNewerVersion(offered: unknown, running: string) {
  if (typeof offered !== 'string' || !offered || !running) return false
  const places = Math.max(...[offered, running].map(text => text.split('.').length))
  return versionNumber(offered, places) > versionNumber(running, places)
}

/**
 * Returns a version as a number with two digits for each place: "4.3.9" becomes 40309. With four `places`, it becomes
 * 4030900.
 */
function versionNumber(version: string, places: number) {
  const parts = version.replace(/[\r\n]/g, '').split('.')
  // Adds the places that are missing. A version without dots, such as "4030901", already has all its places.
  while (parts.length > 1 && parts.length < places) parts.push('0')
  const digits = parts.map(part => (part.length === 1 ? `0${part}` : part)).join('')
  return /^\s*\d+\s*$/.test(digits) ? Number(digits) : NaN
}

const userType = ({ type }: User) => Number(type ?? identities.member)

/**
 * Tells whether a user keeps the installed version: visitors, test accounts, members without a seller, and the users
 * named in the settings do.
 */
export function isExemptFromUpdates(user: User | undefined) {
  if (!user) return false
  const { name = '', userName = '', userId, salesConsultId } = user
  const type = userType(user)
  if (type !== identities.member && type !== identities.seller) return false
  return (
    /游客|测试/.test(name) ||
    (type === identities.member && !Number(salesConsultId)) ||
    settings.usersWithoutUpdates.includes(String(userId)) ||
    (type === identities.seller && userName.includes('测试'))
  )
}

/**
 * Tells whether this user must install a package even if it isn't newer. `installs` is how often the user has
 * already done so.
 */
export function isPackageForced(
  { modifierName, modifierId }: VersionRecord,
  user: User | undefined,
  installs: number,
) {
  if (!modifierName || !isUserInScope(modifierName, user)) return false
  const limit = Number.parseInt(String(modifierId), 10)
  return limit === 0 || installs < limit
}

/**
 * Tells whether a record means this user. `scope` lists users like "emp-12,cus-345"; "isForceInstallWgt"
 * means everybody.
 */
function isUserInScope(scope: string, user: User | undefined) {
  if (scope === 'isForceInstallWgt') return true
  const tag = user && `${userType(user) === identities.member ? 'cus' : 'emp'}-${user.userId}`
  return scope.split(',').some(entry => entry.trim() === tag)
}

/** Returns what is new in a package. If the record doesn't tell, returns the notes of the running version. */
export function packageNotes({ appInfo, appVersion, createTime }: VersionRecord): ReleaseNotes {
  if (!appInfo) return thisRelease
  const items = appInfo.split(appInfo.includes(';') ? ';' : '；').filter(Boolean)
  return {
    ...thisRelease,
    content: items.length ? items : thisRelease.content,
    version: appVersion || thisRelease.version,
    date: createTime ? formatServerMoment('isYMD', createTime) : thisRelease.date,
  }
}
