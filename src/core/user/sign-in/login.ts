import { systemName } from '@/platform/device'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { fire, openview } from '@/platform/views'
import {
  isLoginRefused,
  isStored,
  protectCredential,
  storeCredential,
  type Credential,
  type LoginKind,
  type StoredCredential,
} from '../credential'
import { getToken, send, TransportFailure, type Envelope } from '../../server/request'
import { settings } from '../../app/settings'
import { currentUser, identities, is, ownScreen, ownScreens, signedInUser, type User } from '..'
import { saveLoginInfoToLocation } from './accounts'
import { recordAppVersionAction } from './app-version'
import { endWork, forgetUser, removeLoginState, restartTabs } from './sign-out'

const paths: Record<LoginKind, string> = {
  staffAccount: '/app/employee/login',
  staffWeChat: '/app/employee/quick/login',
  staffCode: '/app/employee/tempPassword/login',
  memberWeChat: '/app/customer/login',
  memberCode: '/app/customer/tempPassword/login',
}

const codeTypes: Partial<Record<LoginKind, string>> = {
  staffCode: 'emp-loginSMSCode',
  memberCode: 'cus-loginSMSCode',
}

export interface LoginReply {
  envelope: Envelope<User>
  token: string
}

export const isMemberLogin = (kind: LoginKind) => kind === 'memberWeChat' || kind === 'memberCode'

/** By these a WeChat login also binds the identity to the account with this phone number. */
export interface WeChatBinding {
  phone: string
  verificationCode: string
  /** Who binds it to his own account. */
  userId?: string
}

/**
 * Logs in and gives the reply, whatever its code. Nothing is stored yet. A success that names no user, or brings no token
 * for him, counts as no answer.
 */
export async function requestLogin(
  { kind, fields }: Credential,
  binding?: WeChatBinding,
): Promise<LoginReply> {
  const { deviceId, clientId } = settings
  const device = { deviceId, clientId, systemType: systemName() }
  const sent = { ...fields, ...binding, type: codeTypes[kind], ...device }
  const reply = await send<User>(paths[kind], sent, { token: false })
  const { code, content } = reply.envelope
  const isSomebody = content?.userId !== undefined && (!isMemberLogin(kind) || content.isExist)
  if (code === 0 && !(isSomebody && reply.token)) throw new TransportFailure('parsererror', 200)
  return reply
}

/** Why the server refused a login, in its own words if it has any. */
export const refusalText = ({ code, message }: Envelope) =>
  message || (code === 10500 ? '帐号异常，请重新登录！' : `帐号异常code=${code}，请重新登录！`)

/**
 * The same of the login that is stored. The code of a text message serves for a while only: nobody has typed a wrong one.
 */
export function endText({ kind }: Pick<StoredCredential, 'kind'>, envelope: Envelope) {
  const isOfCode =
    (kind === 'staffCode' || kind === 'memberCode') && /密码|验证码/.test(envelope.message ?? '')
  return isOfCode ? '登录已过期，请重新登录！' : refusalText(envelope)
}

/** What the store holds of the user's record under keys of its own, too. */
const alsoAlone = [
  'storeType',
  'storeId',
  'sellerType',
  'fitCompayType',
  'isPermitManagePay',
  'rankCode',
] as const

/**
 * Makes the user of a successful reply the signed-in one and gives the record. Nothing comes back when the user can't
 * go on: an account that this app doesn't serve, a staff login too long ago. He has been led elsewhere then.
 *
 * A login with the stored credential counts only as long as that is stored: a late reply never undoes a newer login.
 */
export async function storeLogin(
  login: Credential | StoredCredential,
  { envelope, token }: LoginReply,
  viewId: string,
): Promise<User | undefined> {
  const user = envelope.content!
  const isMember = isMemberLogin(login.kind)
  const credential = 'secret' in login ? login : await protectCredential(login)
  if ('secret' in login && !isStored(login)) return undefined

  const [former, hasMoved] = [signedInUser(), isInOtherStore(user)]
  removeLoginState()
  if (!isMember && !isServed(user)) {
    void alert(`您的帐号类型type=${user.type ?? ''}不支持使用App，请检查重新登录或联系客服人员处理！`)
    openview({ view: 'identify' })
    return undefined
  }
  storeCredential(credential)
  const positions = user.empStructureList ?? []
  store.set('oldToken', token)
  store.set('$identityType', { identityType: isMember ? '6' : user.type })
  store.set('$userId', String(user.userId))
  store.set('userCity', user.cityId?.toString())
  for (const key of alsoAlone) store.set(key, user[key]?.toString())
  store.set('empStructureList', positions.length ? positions : undefined)
  if (signedInUser() !== former) forgetUser()
  else if (hasMoved) endWork()

  const isValid = isMember || isValidDateWithLogin(viewId)
  // An iPhone keeps the positions under their own key only.
  const isSplit = systemName() === 'iOS' && positions.length > 0
  if (isValid) store.set('userInfo', isSplit ? { ...user, empStructureList: [] } : user)

  void recordAppVersionAction(user)
  if (login.kind === 'staffAccount') await saveLoginInfoToLocation(login.fields, user)
  return isValid ? user : undefined
}

/** Tells whether staff were moved since their last login: in another store they have other customers and prices. */
export const isInOtherStore = ({ storeId }: User) =>
  !is('member') && ![undefined, storeId?.toString()].includes(store.get('storeId'))

const isServed = ({ type }: User) =>
  type === undefined || Object.values(identities).some(code => code === Number(type))

declare module '@/platform/store' {
  interface Stored {
    /** When staff last logged in on the login screen, in seconds. */
    overDateLogin: string
  }
}

const longestTime = 90 * 24 * 60 * 60
const now = () => Math.floor(Date.now() / 1000)

/** Whether staff have to log in on the login screen again: 90 days after they last did. */
const isLoginTooOld = () => now() - Number(store.get('overDateLogin') ?? Infinity) > longestTime

/** False: the login screen is open, and the login under way ends there. */
export function isValidDateWithLogin(viewId: string) {
  if (viewId === 'login' || !Number(store.get('overDateLogin'))) store.set('overDateLogin', String(now()))
  else if (isLoginTooOld()) {
    const info = '为了保护您及会员资料安全，请您重新登录账号！'
    openview({ view: 'login', extrasobj: { info, fromVC: 'indexVC' } })
    return false
  }
  return true
}

/** Leads staff whose password is too old to the screen that changes it. False: the password is good. */
export async function demandNewPassword({ info }: User, fromVC: 'indexVC' | 'loginVC') {
  if (!info) return false
  await alert(info, { title: '提示', button: '确定' })
  openview({ view: 'page/personal/fix_password', extrasobj: { info, fromVC } })
  return true
}

/** Opens the screen of their own on which some staff work; false for everybody who begins at the home. */
export function openOwnScreen() {
  const id = ownScreen()
  if (!id) return false
  // It can be open as a tab, too.
  fire(`${id}.html`, 'refresh')
  fire(id, 'refresh')
  openview({ view: ownScreens[id], id })
  return true
}

/** Whether the stored user will see the home: his next sign-in leads him to none of the screens above. */
export function beginsAtHome() {
  const user = currentUser()
  const isFree = user && !user.info && !isLoginRefused() && !ownScreen()
  return Boolean(isFree && getToken() && (is('member') || !isLoginTooOld()))
}

/** Leads staff to where they begin; true for those who begin at the home. */
export function leadStaffOn() {
  if (openOwnScreen()) return false
  restartTabs()
  return true
}
