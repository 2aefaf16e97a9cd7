import { isShown } from '@/core/app/hidden'
import { postToOutsideService } from '@/core/server/outside-service'
import { appVersion } from '@/core/app/release-notes'
import { loadFailureText, Refusal, postAllowingRefusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { loadNewestAppVersion, systemCode, type VersionRecord } from '@/core/user/sign-in'
import { isNewerVersion } from './rules'

// The newest version comes from the company's server. Two switches in `hidden.ts` replace it by the content
// server or the App Store.

export const loadNewestVersion = () =>
  isShown.contentServerUpdates ? loadFromContentServer() : loadNewestAppVersion()

export const newestVersionFailureText = (failure: unknown) =>
  loadFailureText(failure, isShown.contentServerUpdates ? '获取App版本失败！' : '获取App版本失败!')

/** Loads the newest version from the content server, which sends only the version and the address of its package. */
async function loadFromContentServer(): Promise<VersionRecord> {
  const path = '/index.php/ApiCms/appVersion'
  const { envelope } = await postAllowingRefusal(
    path,
    { type: systemCode() },
    { base: settings.contentServerUrl, token: false },
  )
  const { app } = envelope as { app?: { appversion?: string; appPath?: string } }
  if (envelope.code !== 0 || !app) throw new Refusal({ code: envelope.code, message: '获取App版本失败' })
  const { appversion, appPath = '' } = app
  return {
    appVersion: appversion,
    appPath: appPath.includes('http') ? appPath : settings.contentServerUrl + appPath,
  }
}

/** Returns a question that offers the user the new version in the App Store. Returns undefined if there is none. */
export async function findAppStoreUpdateQuestion() {
  type Answer = { results?: { version?: string; releaseNotes?: string }[] }
  const { results = [] } = await postToOutsideService<Answer>(settings.appStoreLookup, {
    id: settings.appStoreId,
  })
  const [app] = results
  if (!app || results.length > 1 || !isNewerVersion(app.version, appVersion)) return undefined
  return `QuendryApp已发布新功能${app.releaseNotes ? `：${app.releaseNotes}` : ''}！请到AppStore更新哦！`
}
