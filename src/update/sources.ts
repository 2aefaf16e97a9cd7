import { isShown } from '@/core/app/hidden'
import { tellOutside } from '@/core/server/outside-service'
import { appVersion } from '@/core/app/release-notes'
import { loadFailureText, Refusal, send } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { loadVersionRecord, systemCode, type VersionRecord } from '@/core/user/sign-in'
import { isNewer } from './rules'

// Who tells the newest version: the back-end, or one of the two that can take its place.

export const newestVersion = () =>
  isShown.contentServerUpdates ? loadFromContentServer() : loadVersionRecord()

export const newestVersionFailure = (failure: unknown) =>
  loadFailureText(failure, isShown.contentServerUpdates ? '获取App版本失败！' : '获取App版本失败!')

/** It names only the version and its package. */
async function loadFromContentServer(): Promise<VersionRecord> {
  const path = '/index.php/ApiCms/appVersion'
  const { envelope } = await send(path, { type: systemCode() }, { base: settings.oCms, token: false })
  const { app } = envelope as { app?: { appversion?: string; appPath?: string } }
  if (envelope.code !== 0 || !app) throw new Refusal({ code: envelope.code, message: '获取App版本失败' })
  const { appversion, appPath = '' } = app
  return { appVersion: appversion, appPath: appPath.includes('http') ? appPath : settings.oCms + appPath }
}

/** What the App Store has to offer: the question whether the user wants it. Nothing when he has it. */
export async function findInAppStore() {
  type Answer = { results?: { version?: string; releaseNotes?: string }[] }
  const { results = [] } = await tellOutside<Answer>(settings.appStoreLookup, { id: settings.appStoreId })
  const [app] = results
  if (!app || results.length > 1 || !isNewer(app.version, appVersion)) return undefined
  return `QuendryApp已发布新功能${app.releaseNotes ? `：${app.releaseNotes}` : ''}！请到AppStore更新哦！`
}
