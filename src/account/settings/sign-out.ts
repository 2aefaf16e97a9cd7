import { ignoreFailure, send, withFreshToken, type Envelope } from '@/core/server/request'
import { removeStorageItemAfterLogout } from '@/core/user/sign-in'
import { is, me } from '@/core/user'
import { alert, confirm, toast } from '@/platform/dialogs'
import { closeView, fire, openview, stack } from '@/platform/views'

/**
 * Signs the user out and offers the logins. What he looked at closes. `identify` closes the settings by itself: only who
 * comes from there may go on as a visitor.
 */
export function signOut(text?: string) {
  removeStorageItemAfterLogout()
  stack.filter(({ id }) => id !== 'shezhi').forEach(page => closeView(page))
  fire('index', 'pagerefresh')
  openview({ view: 'identify' })
  toast(text)
}

export async function askToSignOut() {
  if ((await confirm('确认退出登录？')) === 'yes') signOut('退出成功')
}

/** Staff accounts are closed by operations, or by the decoration firm: here their users only sign out. */
export async function deleteAccount() {
  if ((await confirm(deletionQuestion())) !== 'yes') return
  if (!is('member')) return signOut('注销成功')
  const isDone = await withFreshToken(unbindWeChat).then(
    reply => reply.code === 0 || isUnbound(reply),
    ignoreFailure,
  )
  signOut(isDone ? '注销成功' : undefined)
  if (!isDone) void alert('您已退出登录，但没有收到微信解绑成功的确认，微信可能仍与该账号绑定，请联系客服！')
}

function deletionQuestion() {
  if (is('member')) return '确认注销账号？'
  const contact = is('projectManager', 'worker') ? '与所属客户经理/老板反馈' : '联系运营人员处理'
  return `确认注销账号？请${contact}注销账号相关事项，我们会根据运营反馈信息处理注销账号相关事项。`
}

/** Takes the WeChat identity from the user's account. Asked twice, it does no harm. */
export async function unbindWeChat() {
  const path = is('member') ? '/app/customer/unbinding/weChat' : '/app/employee/unbinding/openId'
  const { envelope } = await send(path, me())
  return envelope
}

/** Only the words of the answer tell for certain, whatever its code. */
export const isUnbound = ({ message = '' }: Envelope) => message.includes('解除微信绑定成功')
