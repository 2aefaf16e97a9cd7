import { deviceId, deviceInfo, systemName } from '@/platform/device'
import { hasVisitorCredential } from '../credential'
import type { DateParts } from '../../texts/dates'
import { post, postForEnvelope, Refusal } from '../../server/request'
import { appVersion } from '../../app/release-notes'
import { settings } from '../../app/settings'
import { identities, type User } from '..'

/** A failure is ignored. */
export async function reportAppVersion({ userId, type = identities.member }: User) {
  try {
    // Only users who have logged in have accepted the agreement, so the id of a visitor's phone isn't sent.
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
    // Not reported: the next login tries again.
  }
}

/** The newest version of the app, as the server describes it. */
export interface VersionRecord {
  appVersion?: string
  appPath?: string
  /** What is new in this version, as a list in one text. */
  appInfo?: string
  createTime?: DateParts | string
  /**
   * The users who must install this version, whatever version they have; or "isHiddenWXLogin", which hides the WeChat
   * login on iPhones.
   */
  modifierName?: string
  /** How often each user in `modifierName` must install the version. 0 means without limit. */
  modifierId?: number | string
}

export const systemCode = () => (systemName() === 'iOS' ? 2 : 1)

export async function loadNewestAppVersion() {
  const path = '/app/system/setting/getAppVersion'
  const envelope = await postForEnvelope<VersionRecord>(path, { type: systemCode() }, { token: false })
  if (!envelope.content) throw new Refusal(envelope)
  return envelope.content
}

/** The server can hide the WeChat login on iPhones. */
export async function isWeChatLoginOffered() {
  if (systemName() !== 'iOS') return true
  try {
    return (await loadNewestAppVersion()).modifierName !== 'isHiddenWXLogin'
  } catch {
    return true
  }
}
