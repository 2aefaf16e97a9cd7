import { appVersion } from '@/core/app/release-notes'
import { settings } from '@/core/app/settings'
import type { VersionRecord } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { usePackageAtNextStart, packageIdsByState } from '@/platform/app-package'
import { store } from '@/platform/store'
import { isExemptFromUpdates, isPackageForced, isNewerVersion } from './rules'

declare module '@/platform/store' {
  interface Stored {
    /** How often the user has installed a forced package. A newer version resets the number. */
    isForceInstallWgt: string
  }
}

const forcedInstalls = () => Number.parseInt(store.get('isForceInstallWgt') ?? '', 10) || 0
export const countForcedInstall = () => store.set('isForceInstallWgt', String(forcedInstalls() + 1))
export const resetForcedInstalls = () => store.remove('isForceInstallWgt')

/** Tells whether the signed-in user must install a package even if it isn't newer than the running version. */
export function isForcedOnCurrentUser(record: VersionRecord) {
  const user = currentUser()
  return !isExemptFromUpdates(user) && isPackageForced(record, user, forcedInstalls())
}

/**
 * Returns the start of the ids of a record's packages. An id is also the name of a folder, so it has only
 * letters, digits and hyphens.
 */
const packageIdStart = ({ appVersion: version = '', createTime = '' }: VersionRecord) =>
  `${[version, JSON.stringify(createTime)].join('-').replace(/[^a-z\d]+/gi, '-')}-`

/** The id ends with the time, because the same package can be installed several times. */
export const newPackageId = (record: VersionRecord) => packageIdStart(record) + Date.now().toString(36)

/**
 * Returns what the app must do with the package of a record. A package can contain a lower version than its record
 * says. So the app also checks whether this package already runs or could not start: otherwise it would load the
 * package without end.
 */
export async function decideHowToUpdate(record: VersionRecord) {
  const { running, next, failed } = await packageIdsByState()
  const isOfRecord = (id: string | null) => id?.startsWith(packageIdStart(record)) ?? false
  if (next !== running) {
    if (isOfRecord(next)) return 'restart'
    // The company has withdrawn the package that waits for the restart: the running one stays.
    await usePackageAtNextStart(running)
  }
  const newer = isNewerVersion(record.appVersion, appVersion)
  if (failed.some(isOfRecord)) return newer ? 'reinstall' : undefined
  const isEndless = isOfRecord(running) && Number(record.modifierId) === 0
  const isAgain = isForcedOnCurrentUser(record) && !isEndless
  const task = newer && !isOfRecord(running) ? 'newer' : isAgain ? 'forced' : undefined
  // Without the company's key, an installed app can't check packages: the user has to install it again. An app that
  // already runs a package has the key. For any other app, `takesPackages` tells.
  return task && running === null && !settings.takesPackages ? 'reinstall' : task
}
