import { servicesUrl } from '../drawings'
import { askWeChat } from '../wechat'
import { records, refuse, type Area, type World } from '../world'
import video from './training.mp4?inline'

// Training videos. Some are in the company's WeChat account, whose secret must not be in the app. So the app asks the
// company's server, and this server asks WeChat. Set WECHAT_API, WECHAT_APP_ID and WECHAT_SECRET to ask the real
// WeChat.

const { WECHAT_APP_ID: appid = 'wx-example', WECHAT_SECRET: secret = 'example' } = process.env

const keptToken = records(() => ({ token: '', ends: 0 }))

/** Returns the token for WeChat. It is valid for two hours and kept, because WeChat gives out only a few a day. */
async function weChatToken(world: World) {
  const kept = keptToken(world)
  const now = world.now().getTime()
  if (now < kept.ends) return kept.token
  const query = { grant_type: 'client_credential', appid, secret }
  const { access_token, expires_in = 7200 } = await askWeChat<{ access_token: string; expires_in?: number }>(
    'cgi-bin/token',
    query,
  )
  Object.assign(kept, { token: access_token, ends: now + expires_in * 1000 })
  return access_token
}

export const main: Area = server => {
  server.route('/videos/list', {}, async ({ world }) =>
    askWeChat(
      'cgi-bin/material/batchget_material',
      { access_token: await weChatToken(world) },
      { type: 'video', offset: 0, count: 20 },
    ),
  )
  server.route('/videos/address', { fields: ['media_id'] }, async ({ world, fields: { media_id } }) =>
    askWeChat('cgi-bin/material/get_material', { access_token: await weChatToken(world) }, { media_id }),
  )
}

// The videos at WeChat and on the company's file server

const cover = (article: number) => servicesUrl(`/storage/cms/images/school-${article}.jpg`)
const source = () => servicesUrl('/storage/videos/training.mp4')

const materials = () => [
  { media_id: 'paint-1', name: '净味漆滚涂示范', size: '38.2MB', cover_url: cover(62) },
  { media_id: 'level-1', name: '墙面找平三步走', size: '52.7MB', cover_url: cover(61) },
  { media_id: 'art-1', name: '艺术漆纹理手法', size: '120.4MB', cover_url: cover(63) },
]

const trainingVideos: [type: string, title: string, size?: string][] = [
  ['涂料施工', '内墙漆施工全流程', '899.3MB'],
  ['涂料施工', '旧墙翻新怎么做', '96MB'],
  ['艺术漆', '艺术漆批刮手法', '214.5MB'],
  ['艺术漆', '一面肌理墙的诞生'],
  ['找平基材', '石膏找平与阴阳角', '148MB'],
]

/** Returns the list of videos that staff keep on the content server. */
export const trainingCatalogue = () => ({
  typeList: ['全部', ...new Set(trainingVideos.map(([type]) => type))],
  videoList: trainingVideos.map(([type, title, videoSize], index) => ({
    id: String(index + 1),
    type,
    title,
    coverImageURL: cover(60 + index),
    source: source(),
    videoSize,
  })),
})

export const services: Area = server => {
  const refusal = (errmsg: string) => ({ errcode: 40001, errmsg })
  const isSignedIn = ({ access_token }: { access_token?: string }) =>
    access_token?.startsWith('token-') || refuse('invalid credential, access_token is invalid')

  const login = ['grant_type', 'appid', 'secret']
  server.route(
    '/wechat/cgi-bin/token',
    { fields: login, takes: 'query', open: true, refusal },
    ({ world }) => ({ access_token: `token-${world.nextId()}`, expires_in: 7200 }),
  )
  server.route(
    '/wechat/cgi-bin/material/batchget_material',
    { takes: 'json', open: true, refusal },
    ({ fields }) => isSignedIn(fields) && { item: materials() },
  )
  server.route(
    '/wechat/cgi-bin/material/get_material',
    { takes: 'json', open: true, refusal },
    ({ fields, json }) => {
      isSignedIn(fields)
      const { media_id } = json as { media_id: string }
      if (!materials().some(one => one.media_id === media_id)) refuse('invalid media_id')
      return { down_url: source() }
    },
  )

  const bytes = Buffer.from(video.slice(video.indexOf(',') + 1), 'base64')
  server.app.get('/storage/videos/training.mp4', context =>
    context.body(bytes, 200, { 'Content-Type': 'video/mp4' }),
  )
}
