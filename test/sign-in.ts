import type { Credential } from '@/core/user/credential'
import { post } from '@/core/server/request'
import { requestLogin, signInFromReply, toBase64, visitorLogin } from '@/core/user/sign-in'
import type { User } from '@/core/user'

/**
 * Signs in as an account of the stand-in (`seller`, `driver`, …), as `member` or as `visitor`. The app must have been
 * started by `startTestApp`. `fields` change the account's record at the stand-in. If they name another store or
 * company, the fields that depend on it also change.
 */
export async function signInAs(name: string, fields?: Partial<User>) {
  const login = loginOf(name)
  if (fields) await post('/people/change', { login: login.fields, fields }, { as: 'json', token: false })
  const reply = await requestLogin(login)
  if (reply.envelope.code !== 0) throw new Error(reply.envelope.message)
  const user = await signInFromReply(login, reply, 'login')
  if (!user) throw new Error(`${name} can’t use the app`)
  return user
}

function loginOf(name: string): Credential {
  if (name === 'visitor') return visitorLogin()
  if (name === 'member' || name === 'closed')
    return { kind: 'memberWeChat', fields: { openId: `oTest0000000000000000000${name}` } }
  return { kind: 'staffAccount', fields: { name, password: toBase64('demo1234') } }
}

/** Finds a pattern in the stand-in's outbox. The newest message comes first. */
export async function findInOutbox(pattern: RegExp) {
  const outbox = await fetch('/servers/main/outbox').then(answer => answer.text())
  return pattern.exec(outbox)!
}

/** Decides for a person outside the app: presses the newest button in the outbox that has this text. */
export const decide = async (decision: string) =>
  fetch(`/servers/main/${(await findInOutbox(new RegExp(`outbox/\\d+/${decision}`)))[0]}`)

/** Returns the code in the last text message. */
export const lastCode = async () => (await findInOutbox(/验证码是 (\d{6})/))[1]!
