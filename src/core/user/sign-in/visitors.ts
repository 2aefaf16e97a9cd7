import { sameData } from '@/platform/copy'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { Chooser } from '@/platform/use-view'
import { fire, openview } from '@/platform/views'
import { hasVisitorCredential, readCredential, saveCredential, type Credential } from '../credential'
import { settings } from '../../app/settings'
import { removeLoginState } from './sign-out'

declare module '@/platform/store' {
  interface Stored {
    /** Whoever signs in can turn back. */
    yaoqiudl: 'yaoqiudl'
  }
}

/** Whether a visitor uses the app, who is then asked to sign in; `quiet` only tells. */
export function isVisitors({ quiet = false } = {}) {
  const answer = settings.isVisitorsMode && (!store.get('$userId') || hasVisitorCredential())
  if (answer && !quiet) openview({ view: 'identify', extrasobj: { isVisitors: 'isVisitors' } })
  return answer
}

/** Offers a visitor the logins; he may close them again. */
export function signInVisitor() {
  store.set('yaoqiudl', 'yaoqiudl')
  openview({ view: 'identify' })
  toast('请登录')
}

/** The login by which visitors look around in a province; the first province stands for all that have none. */
export function visitorOf(province = ''): Credential {
  const visitor = settings.visitors.findLast(one => province && one.province.includes(province))
  return { kind: 'memberWeChat', fields: { openId: (visitor ?? settings.visitors[0])?.openId ?? '' } }
}

/** Shows a visitor the app as it is in another province; the launch view signs in there. Users stay who they are. */
export async function getVisitorsWithCity(province: string, view: Chooser) {
  if (!isVisitors({ quiet: true })) return
  const visitor = visitorOf(province)
  const present = await readCredential()
  view.mustBeOpen()
  if (sameData(present?.fields, visitor.fields)) return
  await saveCredential(visitor)
  removeLoginState()
  fire('index', 'refreshpage')
}
