import { watch } from 'vue'
import { getToken } from '@/core/server/request'
import { isLoginRefused } from '@/core/user/credential'
import { currentUser, signedInUser } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { onPushTap, type PushPayload } from '@/platform/push'
import { findView, openByName, openview } from '@/platform/views'

/** The user has to log in again, or to change his password, before he sees anything. */
const isHeldUp = () => !currentUser() || Boolean(currentUser()!.info) || isLoginRefused()
const loginScreens = ['login', 'loginSMSCode', 'identify', 'fix_password']

const untilFree = () =>
  new Promise<void>(resolve => {
    const isFree = () => !isHeldUp() && !loginScreens.some(findView)
    const stop = watch(isFree, () => {
      stop()
      resolve()
    })
  })

/** Opens what a push message leads to: a web page, or a screen as "path&id" or "path&id&second id". */
export async function openPushTarget({ banner, info }: PushPayload) {
  if (!banner) return
  if (/http/i.test(banner)) {
    openview({ view: 'bannerTpl', extrasobj: { bannerUrl: banner, bannerName: info } })
    return
  }
  if (!getToken()) {
    toast('请登录')
    openview({ view: 'identify' })
    return
  }
  if (isHeldUp()) {
    const user = signedInUser()
    await untilFree()
    // It was not for whoever has logged in.
    if (signedInUser() !== user) return
  }
  const [view = '', id, auditId = -1] = banner.split('&')
  // Each screen reads the id under a name of its own.
  const ids = { type: id, orderNo: id, goodId: id, tradeId: id, isAudit: id }
  openByName({ view, create: true, extrasobj: { ...ids, auditId } })
}

/** From now on a tap on a message leads there. */
export const openTapped = () => onPushTap(openPushTarget)
