/*
 * Asks for permission, then turns the phone's position into an address by way of Amap's
 * coordinates. Failures of that lookup are gathered in one place, so the caller gets a place or
 * undefined.
 */
import { mayAskForLocation } from '@/core/user/privacy'
import { failureText } from '@/core/server/request'
import { findAmapAddressAt, convertToAmapPoint } from '@/maps/amap'
import { toast } from '@/platform/dialogs'
import { askToAllowPhoneService } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'
import { currentPosition, offerPositionSettings } from '@/platform/position'

async function findPlace() {
  if (!mayAskForLocation()) throw new PhoneFailure('failed', '您还没有同意隐私政策')
  const place = await findAmapAddressAt(await convertToAmapPoint(await currentPosition()))
  if (!place) throw new PhoneFailure('failed', '当前位置没有地址')
  return place
}

/** If the address can't be found, the user reads why, and nothing is returned. */
export async function findAddressOfCurrentPosition() {
  if (!(await askToAllowPhoneService('permissionLocation', '用于填写客户地址，是否允许获取位置信息？')))
    return undefined
  try {
    // Without `await`, a rejection would leave the function past the `catch` below.
    return await findPlace()
  } catch (failure) {
    // The toast follows only if this offer returns undefined, so a user who was offered the
    // settings isn't told twice.
    const offered = failure instanceof PhoneFailure ? await offerPositionSettings(failure) : undefined
    if (offered === undefined) toast(`获取定位位置信息失败：${failureText(failure)}`)
    return undefined
  }
}
