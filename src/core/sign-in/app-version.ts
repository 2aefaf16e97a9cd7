import { deviceId, deviceInfo, systemName } from '@/platform/device'
import { hasVisitorCredential } from '../credential'
import { post } from '../request'
import { appVersion } from '../release-notes'
import { settings } from '../settings'
import { identities, type User } from '../user'

/** Tells the back-end which version runs on which phone. Nobody waits for the answer. */
export async function recordAppVersionAction({ userId, type = identities.member }: User) {
  try {
    // Visitors have agreed to nothing; whoever logs in has ticked the agreement.
    const id = hasVisitorCredential() ? undefined : await deviceId()
    const { model, systemVersion } = await deviceInfo()
    const fields = {
      userId,
      identityType: type,
      deviceId: id || settings.deviceId,
      mobileBrand: model,
      systemType: systemName(),
      systemVersion,
      appVersion,
    }
    await post('/app/system/setting/recordAppVersion', fields, { token: false })
  } catch {
    // The next login records it.
  }
}

/** Whether the WeChat login is offered; the back-end can hide it on iPhones. */
export async function isShowWXloginButton() {
  if (systemName() !== 'iOS') return true
  try {
    const path = '/app/system/setting/getAppVersion'
    const version = await post<{ modifierName?: string }>(path, { type: 2 }, { token: false })
    return version.modifierName !== 'isHiddenWXLogin'
  } catch {
    return true
  }
}
