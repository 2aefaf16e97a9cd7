import { createHash } from 'node:crypto'
import { areaList } from '@vant/area-data'
import { getContext } from 'hono/context-storage'
import { regionByCode } from '../../src/address/regions'
import { refuse, type Area } from '../world'

// Splits a pasted address into name, phone and region. The company's server signs the request to the courier platform,
// because the key must not be in the app. Set COURIER_URL, COURIER_APP_ID and COURIER_KEY to ask the real platform.

const { COURIER_URL: url, COURIER_APP_ID: appId = 'example', COURIER_KEY: key = 'example' } = process.env

const method = 'cloud.address.resolve'
const sign = (ts: string) =>
  createHash('md5')
    .update(appId + method + ts + key)
    .digest('hex')

export const main: Area = server =>
  server.route('/address/parse', { fields: ['text'] }, async ({ world, fields: { text } }) => {
    const ts = String(world.now().getTime())
    // The platform expects one contact in the text (`multimode: false`), and answers with the street or township in a
    // field of its own (`resolveTown: 2`).
    const data = JSON.stringify({ multimode: false, text, resolveTown: 2 })
    const body = new URLSearchParams({ method, app_id: appId, ts, sign: sign(ts), data })
    const platform = url ?? new URL('/servers/services/courier/api', getContext().req.url).href
    const reply = await (await fetch(platform, { method: 'POST', body })).json()
    return reply.code === 0 && reply.data ? reply.data : refuse(reply.msg || '地址解析失败!')
  })

// The courier platform

const labels = /(收货人|收件人|联系人|姓名|手机号?码?|联系电话|电话|所在地区|收货地址|详细地址|地址)\s*[:：]/g
const phone = /(?:\+?86[ -]?)?(1\d{2}[ -]?\d{4}[ -]?\d{4})(?!\d)|0\d{2,3}-?\d{7,8}/

/**
 * Finds the province, city or district with which the text begins. Its name can be short, such as 四川 for 四川省. For a
 * district, this counts only after its province or city: alone, 王五 is more likely a person than 王五镇.
 */
function findLeadingArea(text: string, list: Record<string, string>, within = '') {
  for (const [code, name] of Object.entries(list)) {
    if (!code.startsWith(within)) continue
    const forms = within || list !== areaList.county_list ? [name, name.slice(0, -1)] : [name]
    const length = forms.find(form => form.length > 1 && text.startsWith(form))?.length
    if (length) return { code, length }
  }
  return undefined
}

/** Splits an address into province, city, district and the rest. Each of the first three may be missing. */
function splitOffRegion(address: string) {
  let [code, rest] = ['', address]
  for (const [list, digits] of [
    [areaList.province_list, 2],
    [areaList.city_list, 4],
    [areaList.county_list, 6],
  ] as const) {
    const found = findLeadingArea(rest, list, code)
    if (!found) continue
    code = found.code.slice(0, digits)
    rest = rest.slice(found.length)
  }
  return { ...regionByCode(code.padEnd(6, '0')), rest }
}

function parseContact(text: string) {
  const [found = '', mobile = ''] = phone.exec(text) ?? []
  const words = text
    .replace(found, ' ')
    .replace(labels, ' ')
    .split(/[\s,，;；、]+/)
  const isName = (word: string) =>
    /^\p{Script=Han}{2,4}$/u.test(word) && !/[镇乡村路道街]$/.test(word) && splitOffRegion(word).rest === word
  const name = words.find(isName) ?? ''
  const { province, city, county, rest } = splitOffRegion(words.filter(word => word !== name).join(''))
  const town = /^.{2,5}?(街道|镇|乡)/.exec(rest)?.[0] ?? ''
  return {
    name,
    mobile: mobile.replace(/\D/g, ''),
    phone: mobile ? '' : found,
    province_name: province,
    city_name: city,
    county_name: county,
    town_name: town,
    detail: rest.slice(town.length),
  }
}

export const services: Area = server =>
  server.route(
    '/courier/api',
    {
      fields: ['method', 'app_id', 'ts', 'sign', 'data'],
      open: true,
      refusal: msg => ({ code: 401, msg }),
    },
    ({ fields: { method: called, app_id, ts = '', sign: signature, data = '' } }) => {
      const isKnown = called === method && app_id === appId && /^\d{13}$/.test(ts)
      if (!isKnown || signature !== sign(ts)) refuse('签名错误')
      return { code: 0, msg: '', data: [parseContact(JSON.parse(data).text)] }
    },
  )
