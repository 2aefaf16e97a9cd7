import { deviceId, deviceInfo, systemName } from '@/platform/device'
import { hasVisitorCredential } from '../credential'
import type { DateRecord } from '../../texts/dates'
import { post, postForEnvelope, Refusal } from '../../server/request'
import { appVersion } from '../../app/release-notes'
import { settings } from '../../app/settings'
import { identities, type User } from '..'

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

/** The newest package of the app, as the back-end names it. */
export interface VersionRecord {
  appVersion?: string
  appPath?: string
  /** What is new, item by item. */
  appInfo?: string
  createTime?: DateRecord | string
  /** Who installs the package whatever its version; or "isHiddenWXLogin". */
  modifierName?: string
  /** How often they do; 0 is without limit. */
  modifierId?: number | string
}

export const systemCode = () => (systemName() === 'iOS' ? 2 : 1)

export async function loadVersionRecord() {
  const path = '/app/system/setting/getAppVersion'
  const envelope = await postForEnvelope<VersionRecord>(path, { type: systemCode() }, { token: false })
  if (!envelope.content) throw new Refusal(envelope)
  return envelope.content
}

/** Whether the WeChat login is offered; the back-end can hide it on iPhones. */
export async function isShowWXloginButton() {
  if (systemName() !== 'iOS') return true
  try {
    return (await loadVersionRecord()).modifierName !== 'isHiddenWXLogin'
  } catch {
    return true
  }
}
