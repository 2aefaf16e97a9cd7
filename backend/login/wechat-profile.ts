import { askWeChat } from '../wechat'
import { refuse, type Area } from '../world'

// The WeChat profile of a user. WeChat tells it only to a server that knows the app's secret, which must not be in the
// app. So the app sends the login code to the company's server. Set WECHAT_API, WECHAT_LOGIN_APP_ID and
// WECHAT_LOGIN_SECRET to ask the real WeChat.

const { WECHAT_LOGIN_APP_ID: appid = 'wx-example', WECHAT_LOGIN_SECRET: secret = 'example' } = process.env

interface WeChatLogin {
  access_token: string
  openid: string
}

interface WeChatProfile {
  openid: string
  nickname: string
  sex: number
  headimgurl: string
}

export const main: Area = server =>
  server.route('/wechat/profile', { fields: ['code'], open: true }, async ({ fields: { code = '' } }) => {
    const question = { appid, secret, code, grant_type: 'authorization_code' }
    const { access_token, openid } = await askWeChat<WeChatLogin>('sns/oauth2/access_token', question)
    const profile = await askWeChat<WeChatProfile>('sns/userinfo', { access_token, openid })
    return { openid, nickname: profile.nickname, sex: profile.sex, headimgurl: profile.headimgurl }
  })

// The answers of WeChat

/** By login code. */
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
