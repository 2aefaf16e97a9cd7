import { ignoreFailure, postAllowingRefusal, readWithFreshToken, type Envelope } from '@/core/server/request'
import { endSession } from '@/core/user/sign-in'
import { is, me } from '@/core/user'
import { alert, askYesOrNo, toast } from '@/platform/dialogs'
import { closeView, sendEvent, openView, viewStack } from '@/platform/views'

/**
 * Signs the user out, closes the open screens and shows the choice between staff and customer login (`identify`). The
 * settings stay open, because they tell `identify` that the user has signed out and may go on as a visitor. `identify`
 * then closes them.
 */
export function signOut(toastText?: string) {
  endSession()
  viewStack.filter(({ id }) => id !== 'shezhi').forEach(page => closeView(page))
  sendEvent('index', 'pagerefresh')
  openView({ view: 'identify' })
  toast(toastText)
}

export async function askToSignOut() {
  if ((await askYesOrNo('确认退出登录？')) === 'yes') signOut('退出成功')
}

/**
 * Asks the user, then removes a member's WeChat id and signs the member out. Staff are only signed out: the company or
 * the decoration firm closes their accounts.
 */
export async function askToUnbindAndSignOut() {
  if ((await askYesOrNo(deletionQuestion())) !== 'yes') return
  if (!is('member')) return signOut('注销成功')
  const isDone = await readWithFreshToken(unbindWeChat).then(
    reply => reply.code === 0 || isWeChatUnbound(reply),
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

/** A second request does no harm. */
export async function unbindWeChat() {
  const path = is('member') ? '/app/customer/unbinding/weChat' : '/app/employee/unbinding/openId'
  const { envelope } = await postAllowingRefusal(path, me())
  return envelope
}

/**
 * Returns whether the server has removed the WeChat id. Only the message of the reply tells this for certain, not its
 * code.
 */
export const isWeChatUnbound = ({ message = '' }: Envelope) => message.includes('解除微信绑定成功')
