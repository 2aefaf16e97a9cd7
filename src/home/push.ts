import { watch } from 'vue'
import { getToken } from '@/core/server/request'
import { isLoginNeeded } from '@/core/user/sign-in'
import { uniqueUserId } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { onPushTap, type PushPayload } from '@/platform/push'
import { findView, openByPath, openView } from '@/platform/views'

const loginScreens = ['login', 'loginSMSCode', 'identify', 'fix_password']

const waitUntilLoggedIn = () =>
  new Promise<void>(resolve => {
    const isFree = () => !isLoginNeeded() && !loginScreens.some(findView)
    const stop = watch(isFree, () => {
      stop()
      resolve()
    })
  })

/** Opens the target of a push message: a web page, or a screen in the form "path&id" or "path&id&second id". */
export async function openPushTarget({ banner, info }: PushPayload) {
  if (!banner) return
  if (/http/i.test(banner)) {
    openView({ view: 'bannerTpl', extrasobj: { bannerUrl: banner, bannerName: info } })
    return
  }
  if (!getToken()) {
    toast('请登录')
    openView({ view: 'identify' })
    return
  }
  if (isLoginNeeded()) {
    const user = uniqueUserId()
    await waitUntilLoggedIn()
    // Another user has logged in. The message was not meant for them.
    if (uniqueUserId() !== user) return
  }
  const [view = '', id, auditId = -1] = banner.split('&')
  // Each screen expects the id in another field.
  const ids = { type: id, orderNo: id, goodId: id, tradeId: id, isAudit: id }
  openByPath({ view, create: true, extrasobj: { ...ids, auditId } })
}

export const openPushTargetsOnTap = () => onPushTap(openPushTarget)
