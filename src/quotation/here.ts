import { isAgreePrivacy } from '@/core/user/privacy'
import { failureText } from '@/core/server/request'
import { addressAt, fromPhone } from '@/maps/amap'
import { toast } from '@/platform/dialogs'
import { consent } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'
import { currentPosition, offerPositionSettings } from '@/platform/position'

async function find() {
  if (!isAgreePrivacy()) throw new PhoneFailure('failed', '您还没有同意隐私政策')
  const place = await addressAt(await fromPhone(await currentPosition()))
  if (!place) throw new PhoneFailure('failed', '当前位置没有地址')
  return place
}

/** The address where the phone is. When there is none the user has read why. */
export async function addressHere() {
  if (!(await consent('permissionLocation', '用于填写客户地址，是否允许获取位置信息？'))) return undefined
  try {
    return await find()
  } catch (failure) {
    const offered = failure instanceof PhoneFailure ? await offerPositionSettings(failure) : undefined
    if (offered === undefined) toast(`获取定位位置信息失败：${failureText(failure)}`)
    return undefined
  }
}
