import { alert, toast } from './dialogs'
import { askToAllowPhoneService } from './permissions'
import { PhoneFailure } from './phone-failure'
import { isPhoneSimulated } from './simulation'

/**
 * Opens the phone's dialler with a number; the dialler asks before it calls. In a row that can be tapped, use
 * `@click.stop` for the button.
 */
export async function callPhone(phone: string) {
  if (
    !(await askToAllowPhoneService('permissionPhone', '用于快速拨打电话咨询信息，是否允许拨打电话？')) ||
    !phone
  )
    return
  if (isPhoneSimulated()) return alert(phone, { title: '模拟拨打电话' })
  const { AppLauncher } = await import('@capacitor/app-launcher')
  const { completed } = await AppLauncher.openUrl({ url: `tel:${encodeURIComponent(phone)}` })
  if (!completed) toast(new PhoneFailure('unsupported').message)
}
