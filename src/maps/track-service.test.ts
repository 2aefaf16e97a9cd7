import { expect, test } from 'vitest'
import { startTestApp } from '../../test/app'
import { isInRing, removeRing, removeServices, ringAround, type Ring } from './track-service'

const point = { longitude: 104.06, latitude: 30.57 }
const away = { longitude: 104.06, latitude: 30.58 }
const province = '四川省'
const address = '四川省成都市天府花园6栋'

test('a place has one ring, which tells who is there', async () => {
  const { sent } = await startTestApp()
  const ring = (await ringAround({ province, address, point })) as Ring
  expect([await isInRing(ring, point), await isInRing(ring, away)]).toEqual([true, false])

  expect(await ringAround({ province, address: '天府花园6栋', point: away })).toEqual(ring)
  expect(await ringAround({ province, address: '天府花园', names: ['', '6栋'], point: away })).toEqual(ring)
  expect(sent('/amap/v1/track/geofence/add/circle')).toHaveLength(1)

  await removeRing(ring)
  expect(await isInRing(ring, point)).toBeUndefined()
  await removeServices([ring.sid])
  await expect(isInRing(ring, point)).rejects.toThrow('服务不存在')
})

test('a ring that exists unseen is no failure, a refusal is', async () => {
  const { world } = await startTestApp()
  world.answer('/amap/v1/track/geofence/add/circle', { body: { errcode: 20009, errdetail: '名称已存在' } })
  await expect(ringAround({ province, address, point })).resolves.toBe('hidden')
  world.answer('/amap/v1/track/service/list', { body: { errcode: 10001, errdetail: 'KEY错误' } })
  await expect(ringAround({ province, address, point })).rejects.toThrow('KEY错误')
})
