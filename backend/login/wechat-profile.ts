import { askWeChat } from '../wechat'
import { refuse, type Area } from '../world'

// Who has signed in through WeChat. It tells only whoever knows the secret of the app, which must not be in the app: so the
// app sends the code of the login to the company's server. With these settings that asks the real WeChat.

const { WECHAT_LOGIN_APP_ID: appid = 'wx-example', WECHAT_LOGIN_SECRET: secret = 'example' } = process.env

interface Login {
  access_token: string
  openid: string
}

interface Profile {
  openid: string
  nickname: string
  sex: number
  headimgurl: string
}

export const main: Area = server =>
  server.route('/wechat/profile', { fields: ['code'], open: true }, async ({ fields: { code = '' } }) => {
    const question = { appid, secret, code, grant_type: 'authorization_code' }
    const { access_token, openid } = await askWeChat<Login>('sns/oauth2/access_token', question)
    const profile = await askWeChat<Profile>('sns/userinfo', { access_token, openid })
    return { openid, nickname: profile.nickname, sex: profile.sex, headimgurl: profile.headimgurl }
  })

// WeChat

/** By the codes of their logins, which in place of secret texts tell who it is. */
const nicknames: Partial<Record<string, string>> = {
  seller: '微信员工',
  member: '微信会员',
  nobody: '未绑定的微信',
}
const openIdOf = (name: string) => `oTest0000000000000000000${name}`

export const services: Area = server => {
  const options = {
    takes: 'query',
    open: true,
    refusal: (errmsg: string) => ({ errcode: 40029, errmsg }),
  } as const

  server.route(
    '/wechat/sns/oauth2/access_token',
    { fields: ['appid', 'secret', 'code', 'grant_type'], ...options },
    ({ fields: { code = '' } }) =>
      code in nicknames ? { access_token: `token-${code}`, openid: openIdOf(code) } : refuse('invalid code'),
  )
  server.route(
    '/wechat/sns/userinfo',
    { fields: ['access_token', 'openid'], ...options },
    ({ fields: { access_token = '', openid = '' } }) => {
      const name = access_token.replace('token-', '')
      if (openid !== openIdOf(name)) refuse('invalid openid')
      return { openid, nickname: nicknames[name], sex: 0, headimgurl: '', privilege: [] }
    },
  )
}
