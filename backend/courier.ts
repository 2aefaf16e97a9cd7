import { createHash } from 'node:crypto'
import { getContext } from 'hono/context-storage'
import { places } from './places'
import { refuse, type Area } from './world'

// Pasted addresses. A courier platform takes them apart, for requests signed with a key that must not be in the app: so
// the app asks the company's server, which signs and passes on. With these settings it asks the real platform.

const { COURIER_URL: url, COURIER_APP_ID: appId = 'example', COURIER_KEY: key = 'example' } = process.env

const method = 'cloud.address.resolve'
const sign = (ts: string) =>
  createHash('md5')
    .update(appId + method + ts + key)
    .digest('hex')

export const main: Area = server =>
  server.route('/address/parse', { fields: ['text'] }, async ({ world, fields: { text } }) => {
    const ts = String(world.now().getTime())
    // One contact in the whole text, with the street or township apart.
    const data = JSON.stringify({ multimode: false, text, resolveTown: 2 })
    const body = new URLSearchParams({ method, app_id: appId, ts, sign: sign(ts), data })
    const platform = url ?? new URL('/servers/services/courier/api', getContext().req.url).href
    const reply = await (await fetch(platform, { method: 'POST', body })).json()
    return reply.code === 0 && reply.data ? reply.data : refuse(reply.msg || '地址解析失败!')
  })

// The platform

const area = /(?<province>[^省市]{2,6}省)?(?<city>[^市]{2,5}市)(?<county>[^区县市]{1,6}[区县市])/

function takeApart(text: string) {
  const mobile = /1\d{10}/.exec(text.replace(/(\d)[ -](?=\d)/g, '$1'))?.[0]
  const words = text.replace(/[\d -]{11,}/, ' ').split(/[\s,，;；:：]+/)
  const name = words.find(word => /^\p{Script=Han}{2,4}$/u.test(word))
  const address = words.filter(word => word !== name).join('')
  const { province, city, county } = area.exec(address)?.groups ?? {}
  const rest = address.slice(address.search(area) + (area.exec(address)?.[0].length ?? 0))
  const town = /^.{2,5}?(街道|镇|乡)/.exec(rest)?.[0] ?? ''
  return {
    name,
    mobile,
    province_name: province ?? places.find(place => place.city === city)?.province,
    city_name: city,
    county_name: county,
    town_name: town,
    detail: rest.slice(town.length),
  }
}

export const services: Area = server =>
  server.route(
    '/courier/api',
    { fields: ['method', 'app_id', 'ts', 'sign', 'data'], open: true, plain: true },
    ({ fields }) =>
      fields.sign === sign(fields.ts!)
        ? { code: 0, msg: '', data: [takeApart(JSON.parse(fields.data!).text)] }
        : { code: 401, msg: '签名错误' },
  )
