import { alert, questions, toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { openview } from '@/platform/views'
import { isStored, readCredential, type StoredCredential } from '../credential'
import { getToken, TransportFailure, type Envelope } from '../request'
import { userId, type User } from '../user'
import { demandNewPassword, requestLogin, storeLogin } from './login'

/** Logs in with the stored credential. Nothing comes back without an answer, or when a newer login has replaced it. */
async function logInAgain(login: StoredCredential) {
  try {
    const reply = await requestLogin(login)
    return isStored(login) ? reply : undefined
  } catch (error) {
    if (error instanceof TransportFailure) return undefined
    throw error
  }
}

let renewing: Promise<boolean> | undefined

/** Gets a new token in the background; whoever asks meanwhile shares it. Nothing else of the login changes. */
export const renewToken = () =>
  (renewing ??= renew().finally(() => {
    renewing = undefined
  }))

async function renew() {
  const login = getToken() ? await readCredential() : undefined
  const reply = login && (await logInAgain(login))
  if (!reply) return false
  const { envelope, token } = reply
  if (envelope.code === -1 || envelope.code === 10500) toast(envelope.message)
  // After a switch of accounts the credential can be another user's, who is not signed in yet.
  if (envelope.code !== 0 || !token || String(envelope.content.userId) !== userId()) return false
  store.set('oldToken', token)
  return true
}

const notice = '登录信息失效，已为您更新信息，请重试!'
const isNoticeOpen = () => questions.some(({ text }) => text === notice)

/** Renews the token when an answer says that it has expired. Views that meet this together share one renewal. */
export async function resetToken({ code, message }: Envelope) {
  if (code !== 1000 || message !== 'TOKEN过期' || isNoticeOpen()) return
  if ((await renewToken()) && !isNoticeOpen()) await alert(notice)
}

/**
 * Logs in again to bring the user's role and rights up to date. False when the screen can't rely on it: without an
 * answer it goes on with what it knows, in every other case the user has been led elsewhere.
 */
export async function loginAppWithType(viewId: string) {
  const login = await readCredential()
  if (!login) {
    openview({ view: 'identify' })
    return false
  }
  const reply = await logInAgain(login)
  if (!reply) return false
  const { code, message, content } = reply.envelope
  if (code !== 0) {
    const fallback = code === 10500 ? '帐号异常，请重新登录！' : `帐号异常code=${code}，请重新登录！`
    toast(message || fallback)
    if (code !== 10500 || content?.supportHotlineResponses) openIdentify(reply.envelope)
    return false
  }
  const user = await storeLogin(login, reply, viewId)
  return user !== undefined && !(await demandNewPassword(user, 'indexVC'))
}

/** Opens the choice between the logins, with the hotlines to call when the user's store is no longer valid. */
export const openIdentify = ({ code, content }: Envelope<User | null>) =>
  openview({
    view: 'identify',
    extrasobj: code === 10500 ? { hotlineList: content?.supportHotlineResponses ?? [] } : {},
  })
