import { shortenedMoment } from '@/core/texts/dates'
import { thisRelease, type ReleaseNotes } from '@/core/app/release-notes'
import { settings } from '@/core/app/settings'
import type { VersionRecord } from '@/core/user/sign-in'
import { identities, type User } from '@/core/user'

/** Whether the back-end's version is higher than the one that runs. What can't be read is not. */
export function isNewer(offered: unknown, running: string) {
  if (typeof offered !== 'string' || !offered || !running) return false
  const places = Math.max(...[offered, running].map(text => text.split('.').length))
  return versionNumber(offered, places) > versionNumber(running, places)
}

/** Two digits for each place: "4.3.9" is 40309, and 4030900 beside a version of four places. */
function versionNumber(version: string, places: number) {
  const parts = version.replace(/[\r\n]/g, '').split('.')
  // A text without dots is such a number already.
  while (parts.length > 1 && parts.length < places) parts.push('0')
  const digits = parts.map(part => (part.length === 1 ? `0${part}` : part)).join('')
  return /^\s*\d+\s*$/.test(digits) ? Number(digits) : NaN
}

const typeOf = ({ type }: User) => Number(type ?? identities.member)

/** Visitors, test accounts and members without a seller stay with the version they have. */
export function isExempt(user: User | undefined) {
  if (!user) return false
  const { name = '', userName = '', userId, salesConsultId } = user
  const type = typeOf(user)
  if (type !== identities.member && type !== identities.seller) return false
  return (
    /游客|测试/.test(name) ||
    (type === identities.member && !Number(salesConsultId)) ||
    settings.usersWithoutUpdates.includes(String(userId)) ||
    (type === identities.seller && userName.includes('测试'))
  )
}

/** Whether this user installs the package whatever its version; `installs` counts how often he has. */
export function isForced(
  { modifierName, modifierId }: VersionRecord,
  user: User | undefined,
  installs: number,
) {
  if (!modifierName || !isMeant(modifierName, user)) return false
  const limit = Number.parseInt(String(modifierId), 10)
  return limit === 0 || installs < limit
}

function isMeant(scope: string, user: User | undefined) {
  if (scope === 'isForceInstallWgt') return true
  const tag = user && `${typeOf(user) === identities.member ? 'cus' : 'emp'}-${user.userId}`
  return scope.split(',').some(entry => entry.trim() === tag)
}

/** What is new in the package; a record without words leaves those of the running version. */
export function notesOf({ appInfo, appVersion, createTime }: VersionRecord): ReleaseNotes {
  if (!appInfo) return thisRelease
  const items = appInfo.split(appInfo.includes(';') ? ';' : '；').filter(Boolean)
  return {
    ...thisRelease,
    content: items.length ? items : thisRelease.content,
    version: appVersion || thisRelease.version,
    date: createTime ? shortenedMoment('isYMD', createTime) : thisRelease.date,
  }
}
