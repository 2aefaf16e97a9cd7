import { systemName } from '@/platform/device'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { sendEvent, openView } from '@/platform/views'
import {
  isStoredLoginRefused,
  isLoginStillStored,
  encryptCredential,
  storeCredential,
  type Credential,
  type LoginKind,
  type StoredCredential,
} from '../credential'
import { getToken, postAllowingRefusal, TransportFailure, type Envelope } from '../../server/request'
import { settings } from '../../app/settings'
import { currentUser, identities, is, workScreenId, workScreens, uniqueUserId, type User } from '..'
import { saveAccount } from './accounts'
import { reportAppVersion } from './app-version'
import { deleteUnfinishedWork, clearWorkAndNotifications, removeLoginState } from './sign-out'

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

/**
 * The fields with which a WeChat login also binds the WeChat identity to the staff account that has this
 * phone number.
 */
export interface WeChatBinding {
  phone: string
  verificationCode: string
  /** Set if the user is signed in already. */
  userId?: string
}

/**
 * Sends a login and returns the reply, also if the server refuses. Stores nothing: `signInFromReply` does that.
 * Throws a `TransportFailure` if a successful reply lacks the user or the token.
 */
export async function requestLogin(
  { kind, fields }: Credential,
  binding?: WeChatBinding,
): Promise<LoginReply> {
  const { deviceId, clientId } = settings
  const device = { deviceId, clientId, systemType: systemName() }
  const sent = { ...fields, ...binding, type: codeTypes[kind], ...device }
  const reply = await postAllowingRefusal<User>(paths[kind], sent, { token: false })
  const { code, content } = reply.envelope
  const hasUser = content?.userId !== undefined && (!isMemberLogin(kind) || content.isExist)
  if (code === 0 && !(hasUser && reply.token)) throw new TransportFailure('parsererror', 200)
  return reply
}

export const loginRefusalText = ({ code, message }: Envelope) =>
  message || (code === 10500 ? '帐号异常，请重新登录！' : `帐号异常code=${code}，请重新登录！`)

/**
 * Returns the reason why the server refused the stored login. The code of a text message expires after a
 * while: the user then reads that the login has expired, and not that the code is wrong.
 */
export function storedLoginRefusalText({ kind }: Pick<StoredCredential, 'kind'>, envelope: Envelope) {
  const isExpiredCode =
    (kind === 'staffCode' || kind === 'memberCode') && /密码|验证码/.test(envelope.message ?? '')
  return isExpiredCode ? '登录已过期，请重新登录！' : loginRefusalText(envelope)
}

/** Fields of the user's record that are also stored under keys of their own. */
const fieldsWithOwnKey = [
  'storeType',
  'storeId',
  'sellerType',
  'fitCompayType',
  'isPermitManagePay',
  'rankCode',
] as const

/**
 * Signs in the user of a successful reply and returns the user's record. Returns `undefined` if the app doesn't support
 * the account, or if a staff login is too old. Another screen has then been opened.
 * Also returns `undefined` if the stored login was replaced meanwhile: a late reply never undoes a newer login.
 */
export async function signInFromReply(
  login: Credential | StoredCredential,
  { envelope, token }: LoginReply,
  viewId: string,
): Promise<User | undefined> {
  const user = envelope.content!
  const isMember = isMemberLogin(login.kind)
  const credential = 'secret' in login ? login : await encryptCredential(login)
  if ('secret' in login && !isLoginStillStored(login)) return undefined

  const [former, hasNewStore] = [uniqueUserId(), hasChangedStore(user)]
  removeLoginState()
  if (!isMember && !isSupported(user)) {
    void alert(`您的帐号类型type=${user.type ?? ''}不支持使用App，请检查重新登录或联系客服人员处理！`)
    openView({ view: 'identify' })
    return undefined
  }
  storeCredential(credential)
  const positions = user.empStructureList ?? []
  store.set('oldToken', token)
  store.set('$identityType', { identityType: isMember ? '6' : user.type })
  store.set('$userId', String(user.userId))
  store.set('userCity', user.cityId?.toString())
  for (const key of fieldsWithOwnKey) store.set(key, user[key]?.toString())
  store.set('empStructureList', positions.length ? positions : undefined)
  if (uniqueUserId() !== former) clearWorkAndNotifications()
  else if (hasNewStore) deleteUnfinishedWork()

  const isValid = isMember || requireRecentLogin(viewId)
  // On an iPhone, the positions are stored only under their own key.
  const isSplit = systemName() === 'iOS' && positions.length > 0
  if (isValid) store.set('userInfo', isSplit ? { ...user, empStructureList: [] } : user)

  void reportAppVersion(user)
  if (login.kind === 'staffAccount') await saveAccount(login.fields, user)
  return isValid ? user : undefined
}

/**
 * Tells whether a staff member works in another store than at the last login. Customers and prices are
 * different there.
 */
export const hasChangedStore = ({ storeId }: User) =>
  !is('member') && ![undefined, storeId?.toString()].includes(store.get('storeId'))

const isSupported = ({ type }: User) =>
  type === undefined || Object.values(identities).some(code => code === Number(type))

declare module '@/platform/store' {
  interface Stored {
    /** When staff last logged in on the login screen, in seconds. */
    overDateLogin: string
  }
}

const longestTime = 90 * 24 * 60 * 60
const now = () => Math.floor(Date.now() / 1000)

/** Tells whether staff must log in on the login screen again: 90 days after the last time. */
const isLoginTooOld = () => now() - Number(store.get('overDateLogin') ?? Infinity) > longestTime

/**
 * Returns whether the last login on the login screen is recent enough, or else opens this screen. On the login screen
 * itself, notes the time of the login.
 */
export function requireRecentLogin(viewId: string) {
  if (viewId === 'login' || !Number(store.get('overDateLogin'))) store.set('overDateLogin', String(now()))
  else if (isLoginTooOld()) {
    const info = '为了保护您及会员资料安全，请您重新登录账号！'
    openView({ view: 'login', extrasobj: { info, fromVC: 'indexVC' } })
    return false
  }
  return true
}

/** If the server demands a new password, tells the user why, opens the screen for it and returns `true`. */
export async function openPasswordChangeIfDue({ info }: User, fromVC: 'indexVC' | 'loginVC') {
  if (!info) return false
  await alert(info, { title: '提示', button: '确定' })
  openView({ view: 'page/personal/fix_password', extrasobj: { info, fromVC } })
  return true
}

/** Returns `false` for users who start on the home page. */
export function openWorkScreen() {
  const id = workScreenId()
  if (!id) return false
  // The screen can also be open as a tab, whose id ends in ".html".
  sendEvent(`${id}.html`, 'refresh')
  sendEvent(id, 'refresh')
  openView({ view: workScreens[id], id })
  return true
}

/** Returns whether the user has to log in again, or to change the password, before anything may be shown. */
export function isLoginNeeded() {
  const user = currentUser()
  return !user || Boolean(user.info) || isStoredLoginRefused()
}

/**
 * Tells whether the stored user will see the home page next, and not a login, the screen for a new password
 * or a work screen.
 */
export function willStartAtHome() {
  const hasNoOtherScreen = !isLoginNeeded() && !workScreenId()
  return Boolean(hasNoOtherScreen && getToken() && (is('member') || !isLoginTooOld()))
}
