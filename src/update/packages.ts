import { appVersion } from '@/core/app/release-notes'
import { settings } from '@/core/app/settings'
import type { VersionRecord } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { installPackage, knownPackages } from '@/platform/app-package'
import { store } from '@/platform/store'
import { isExempt, isForced, isNewer } from './rules'

declare module '@/platform/store' {
  interface Stored {
    /** How often the user has installed a package that he need not have; each newer version begins anew. */
    isForceInstallWgt: string
  }
}

const installs = () => Number.parseInt(store.get('isForceInstallWgt') ?? '', 10) || 0
export const countInstall = () => store.set('isForceInstallWgt', String(installs() + 1))
export const forgetInstalls = () => store.remove('isForceInstallWgt')

export function mustInstall(record: VersionRecord) {
  const user = currentUser()
  return !isExempt(user) && isForced(record, user, installs())
}

/** With this the ids of a record's packages begin: letters, digits and hyphens, for they name folders. */
const nameOf = ({ appVersion: version = '', createTime = '' }: VersionRecord) =>
  `${[version, JSON.stringify(createTime)].join('-').replace(/[^a-z\d]+/gi, '-')}-`

/** The same package can be installed several times. */
export const newId = (record: VersionRecord) => nameOf(record) + Date.now().toString(36)

/**
 * What is to be done about the package of a record. Its own version may be lower than the record says: once it runs, or
 * could not start, it is not due again, or the app would load it without end.
 */
export async function findTask(record: VersionRecord) {
  const { running, next, failed } = await knownPackages()
  const isIt = (id: string | null) => id?.startsWith(nameOf(record)) ?? false
  if (next !== running) {
    if (isIt(next)) return 'restart'
    // The company has taken it back since.
    await installPackage(running)
  }
  const newer = isNewer(record.appVersion, appVersion)
  if (failed.some(isIt)) return newer ? 'reinstall' : undefined
  const isWithoutEnd = isIt(running) && Number(record.modifierId) === 0
  const isAgain = mustInstall(record) && !isWithoutEnd
  const task = newer && !isIt(running) ? 'newer' : isAgain ? 'forced' : undefined
  // A phone that runs a package takes others, even if this one was built without the company's key.
  return task && running === null && !settings.takesPackages ? 'reinstall' : task
}
