import { getToken } from '@/core/request'
import { toast } from '@/platform/dialogs'
import type { PushPayload } from '@/platform/push'
import { openByName, openview } from '@/platform/views'

/** Opens what a push message leads to: a web page, or a screen as "path&id" or "path&id&second id". */
export function openPushTarget({ banner, info }: PushPayload) {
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
  const [view = '', id, auditId = -1] = banner.split('&')
  // Each screen reads the id under a name of its own.
  const ids = { type: id, orderNo: id, goodId: id, tradeId: id, isAudit: id }
  openByName({ view, create: true, extrasobj: { ...ids, auditId } })
}
