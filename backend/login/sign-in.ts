/*
 * Keeps the codes sent by text message and turns a proven identity into a session. The login
 * routes find a person by account name, WeChat identity or phone number, check the proof and end
 * in `signIn`, which stores a token in `world.sessions` and returns the user's record. `lastCodes`
 * holds one code per phone, which the next one replaces, while `loginCodes` collects those that
 * have served for a login. Binding a WeChat identity needs the last code; the two logins with a
 * temporary password accept both kinds.
 */
import { addToOutbox } from '../outbox'
import { hotlines, people, type Person } from '../company/people'
import { fillMissingFields, records, refuse, type Area, type Call, type World } from '../world'

/** The last code sent to each phone. */
const lastCodes = records(() => new Map<string, string>())

/**
 * The codes with which users have signed in, by phone. They stay valid, because the app sends them again for silent
 * logins.
 */
const loginCodes = records(() => new Map<string, Set<string>>())

/** Sends a code of six digits by text message; the outbox shows it. */
export function sendCode(world: World, mobile: string) {
  // Gives 100000 to 999999, so the code has six digits without padding: a random 0 gives 100000,
  // and 0.5 gives 550000.
  const code = String(Math.floor(100_000 + Math.random() * 900_000))
  lastCodes(world).set(mobile, code)
  addToOutbox(world, `短信 ${mobile}：您的验证码是 ${code}`)
}

/**
 * False for a phone to which no code was sent, because undefined equals no text.
 */
export const isLastCode = (world: World, mobile: string, code: string) =>
  lastCodes(world).get(mobile) === code

export const mustBeLastCode = (world: World, phone = '', code = '') =>
  isLastCode(world, phone, code) || refuse('验证码错误或已失效，请重新输入！')

/**
 * Accepts the last code and remembers it, or accepts one remembered earlier. If 111111 served for
 * a login and 222222 is sent afterwards, both pass. Had 111111 not been used before 222222
 * replaced it, it would fail.
 */
function isLoginCode(world: World, mobile: string, code: string) {
  const used = loginCodes(world).get(mobile) ?? new Set()
  // Stores the set only after a correct code, so wrong guesses add no entries.
  if (isLastCode(world, mobile, code)) loginCodes(world).set(mobile, used.add(code))
  return used.has(code)
}

/** Makes a user's login codes valid for the user's new phone number. */
export function moveLoginCodes(world: World, from = '', to: string) {
  const used = loginCodes(world).get(from)
  if (used) loginCodes(world).set(to, used)
}

/**
 * Ends the sessions of all users at once, not of a single one.
 */
export const expireTokens = (world: World) => world.sessions.clear()

function signIn({ world, header }: Call, person: Person) {
  // Comes before the token is made, so people of a closed store get no session, whichever login
  // they use.
  if (person.storeClosed)
    refuse('您所属的门店已失效，请联系客服！', 10500, { supportHotlineResponses: hotlines })
  const token = crypto.randomUUID()
  const { user, openId } = person
  // A user without a `type` counts as identity 6, which the loyalty code treats as a member.
  world.sessions.set(token, { userId: user.userId, identityType: Number(user.type ?? 6), openId })
  header('token', token)
  // The user goes first in the list because only the first record of the result is taken.
  const [record] = fillMissingFields([user, ...people(world).map(one => one.user)])
  return { ...record, openId }
}

export const isStaff = (person: Person) => person.account !== undefined

export const main: Area = server => {
  const device = ['deviceId', 'clientId', 'systemType']
  const path = (fields: string[]) => ({ fields: [...fields, ...device], open: true })

  server.route('/app/employee/login', path(['name', 'password']), call => {
    const { name, password } = call.fields
    // Only the typed name is put into lower case, so stored accounts must be in lower case to be
    // found.
    const person = people(call.world).find(one => one.account === name!.toLowerCase())
    // An unknown account and a wrong password get the same answer.
    if (!person || btoa(person.password) !== password) return refuse('账号或密码错误，请重新输入！')
    return signIn(call, person)
  })

  // With a phone number and its code, this request also binds the WeChat identity to the account with this number.
  const binding = ['phone?', 'verificationCode?', 'userId?']
  server.route('/app/employee/quick/login', path(['openId', ...binding]), call => {
    const { openId = '', phone, verificationCode = '', userId } = call.fields
    const staff = people(call.world).filter(isStaff)
    // The test for an empty `openId` keeps a request without one from matching an entry whose
    // `openId` is empty too.
    const holder = staff.find(one => openId && one.openId === openId)
    // Without a phone number this is a plain login with a WeChat identity that is already bound.
    // Its refusal has a code of its own, 10400.
    if (phone === undefined)
      return holder ? signIn(call, holder) : refuse('该微信未绑定员工账号，请先绑定！', 10400)
    // Asks for the last code, not for a remembered login code, because a binding changes the
    // account.
    if (!isLastCode(call.world, phone, verificationCode)) refuse('验证码错误，请重新输入！')
    const person = staff.find(({ user }) => user.mobile === phone)
    // `userId` is optional, but if it is sent, it must belong to the employee with this phone
    // number.
    if (!openId || !person || (userId && userId !== String(person.user.userId)))
      return refuse('该手机号不是您的员工账号！')
    // A WeChat identity belongs to at most one employee. Binding it again to the same person
    // passes.
    if (holder && holder !== person) refuse('该微信已绑定其他员工账号！')
    person.openId = openId
    return signIn(call, person)
  })

  server.route('/app/customer/login', path(['openId']), call => {
    const { openId } = call.fields
    // Staff are left out, because an employee can have bound the same WeChat identity.
    const person = people(call.world).find(one => !isStaff(one) && openId && one.openId === openId)
    return person ? signIn(call, person) : refuse('您还没有注册账号，请先注册！')
  })

  server.route('/app/employee/tempPassword/login', path(['type', 'phone', 'password']), call => {
    const { phone = '', password = '' } = call.fields
    const person = people(call.world).find(one => isStaff(one) && one.user.mobile === phone)
    if (!person) return refuse('该手机号不是员工账号！')
    return isLoginCode(call.world, phone, password)
      ? signIn(call, person)
      : refuse('验证码错误，请重新输入！')
  })

  server.route('/app/customer/tempPassword/login', path(['type', 'mobile', 'password']), call => {
    const { mobile = '', password = '' } = call.fields
    const person = people(call.world).find(one => !isStaff(one) && one.user.mobile === mobile)
    // Tells a phone that never got a code apart from a wrong code. That the number is not
    // registered comes out only after the code has proved right.
    if (!lastCodes(call.world).has(mobile)) return refuse('请先获取临时密码！')
    if (!isLoginCode(call.world, mobile, password)) return refuse('验证码错误，请重新输入！')
    return person ? signIn(call, person) : refuse('该手机号还没有注册！')
  })

  server.route(
    '/app/sms/send/tempPassword',
    { fields: ['mobile', 'type'], open: true },
    ({ world, fields }) => sendCode(world, fields.mobile!),
  )

  const version = [
    'userId',
    'identityType',
    'deviceId',
    'mobileBrand',
    'systemType',
    'systemVersion',
    'appVersion',
  ]
  server.route('/app/system/setting/recordAppVersion', { fields: version, open: true }, () => null)

  server.route('/app/system/setting/weChatLoginStatus', { fields: ['version'], open: true }, () => ({
    isWeChatLoginAllowed: true,
  }))
}
