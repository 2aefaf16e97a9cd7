import { alert, toast } from './dialogs'
import { consent } from './permissions'
import { PhoneFailure } from './phone-failure'
import { isSimulated } from './simulation'

/** Hands a number to the phone's dialler, which asks before it calls. In a row that can be tapped itself use `@click.stop`. */
export async function callPhone(phone: string) {
  if (!(await consent('permissionPhone', '用于快速拨打电话咨询信息，是否允许拨打电话？')) || !phone) return
  if (isSimulated()) return alert(phone, { title: '模拟拨打电话' })
  const { AppLauncher } = await import('@capacitor/app-launcher')
  const { completed } = await AppLauncher.openUrl({ url: `tel:${encodeURIComponent(phone)}` })
  if (!completed) toast(new PhoneFailure('unsupported').message)
}
