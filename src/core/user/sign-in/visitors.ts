import { isSameData } from '@/platform/copy'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { ClosableView } from '@/platform/use-view'
import { sendEvent, openView } from '@/platform/views'
import { hasVisitorCredential, readCredential, saveCredential, type Credential } from '../credential'
import { settings } from '../../app/settings'
import { removeLoginState } from './sign-out'

declare module '@/platform/store' {
  interface Stored {
    /** Set if the user may close the choice between staff and customer login without signing in. */
    yaoqiudl: 'yaoqiudl'
  }
}

/** Tells whether the user has no account of their own. */
export const isVisitor = () => settings.admitsVisitors && (!store.get('$userId') || hasVisitorCredential())

/** Opens the login and returns `true` if the user is a visitor. */
export function askVisitorToSignIn() {
  if (!isVisitor()) return false
  openView({ view: 'identify', extrasobj: { isVisitors: 'isVisitors' } })
  return true
}

export function openOptionalLogin() {
  store.set('yaoqiudl', 'yaoqiudl')
  openView({ view: 'identify' })
  toast('请登录')
}

/**
 * Returns the login with which visitors see the app as in this province. Provinces without a login use the
 * first one.
 */
export function visitorLogin(province = ''): Credential {
  const visitor = settings.visitors.findLast(one => province && one.province.includes(province))
  return { kind: 'memberWeChat', fields: { openId: (visitor ?? settings.visitors[0])?.openId ?? '' } }
}

/**
 * Shows a visitor the app as in another province: stores the login for this province, with which the home
 * page signs in. Does nothing for users who have signed in.
 */
export async function switchVisitorProvince(province: string, view: ClosableView) {
  if (!isVisitor()) return
  const visitor = visitorLogin(province)
  const present = await readCredential()
  view.mustBeOpen()
  if (isSameData(present?.fields, visitor.fields)) return
  await saveCredential(visitor)
  removeLoginState()
  sendEvent('index', 'refreshpage')
}
