import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import {
  askWhetherInGeofence,
  removeGeofence,
  removeGeofencesOfProvinces,
  findOrCreateGeofence,
  type Geofence,
} from './track-service'

const point = { longitude: 104.06, latitude: 30.57 }
const away = { longitude: 104.06, latitude: 30.58 }
const province = '四川省'
const address = '四川省成都市天府花园6栋'

test('a place has one ring, which tells who is there', async () => {
  const { sent } = await startTestApp()
  const ring = (await findOrCreateGeofence({ province, address, point })) as Geofence
  expect([await askWhetherInGeofence(ring, point), await askWhetherInGeofence(ring, away)]).toEqual([
    true,
    false,
  ])

  expect(await findOrCreateGeofence({ province, address: '天府花园6栋', point: away })).toEqual(ring)
  expect(
    await findOrCreateGeofence({ province, address: '天府花园', names: ['', '6栋'], point: away }),
  ).toEqual(ring)
  expect(sent('/amap/v1/track/geofence/add/circle')).toHaveLength(1)

  await removeGeofence(ring)
  expect(await askWhetherInGeofence(ring, point)).toBeUndefined()
  await removeGeofencesOfProvinces([ring.sid])
  await expect(askWhetherInGeofence(ring, point)).rejects.toThrow('服务不存在')
})

test('a ring that exists unseen is no failure, a refusal is', async () => {
  const { world } = await startTestApp()
  world.answer('/amap/v1/track/geofence/add/circle', { body: { errcode: 20009, errdetail: '名称已存在' } })
  await expect(findOrCreateGeofence({ province, address, point })).resolves.toBe('hidden')
  world.answer('/amap/v1/track/service/list', { body: { errcode: 10001, errdetail: 'KEY错误' } })
  await expect(findOrCreateGeofence({ province, address, point })).rejects.toThrow('KEY错误')
})
