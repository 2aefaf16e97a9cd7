/*
 * Checks how choosing a city affects the login, and which province a place belongs to. The chooser
 * runs in the test app with a stubbed geolocation, whose answer comes from the shared `position`.
 * Visitors get a new login for the province of their city, while staff keep theirs. The last table
 * tests the lookup of provinces without any screen.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readCredential } from '@/core/user/credential'
import { getToken } from '@/core/server/request'
import { visitorLogin } from '@/core/user/sign-in'
import { questions } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'
import { startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { provinceOfCity } from './served-cities'

let app: Awaited<ReturnType<typeof startTestApp>>
/**
 * What the stubbed geolocation answers: coordinates, or an error code.
 */
let position: { coords: object } | { code: number }

beforeEach(async () => {
  app = await startTestApp()
  // Code 2 means that the position is unavailable, so tests start without a proposal. They can set
  // `position` later, because the stub reads it at each call.
  position = { code: 2 }
  vi.stubGlobal('navigator', {
    ...navigator,
    geolocation: {
      getCurrentPosition: (found: (answer: object) => void, failed: (error: object) => void) =>
        'coords' in position ? found(position) : failed(position),
    },
  })
})

const closed = () => vi.waitFor(() => expect(findView('qdrSelectCity')).toBeUndefined())

test('a visitor goes on in the province of the city chosen', async () => {
  await signInAs('visitor')
  // An empty screen beneath records the `refreshpage` events. Exactly one must arrive after the
  // choice.
  const { heard } = openEmptyScreen('index', 'refreshpage')
  const chooser = await app.open({ view: 'qdrSelectCity' })
  await app.user.type(await chooser.findByPlaceholderText('城市名称'), '郑')
  expect(chooser.queryByText('成都市')).toBeNull()
  await app.user.click(chooser.getByText('郑州市'))
  await closed()
  // The stored login is made from the province, not from the city that was tapped.
  expect((await readCredential())?.fields).toEqual(visitorLogin('河南省').fields)
  await vi.waitFor(() => expect(heard).toHaveLength(1))
})

test('staff stay signed in, whatever they choose', async () => {
  await signInAs('seller')
  const token = getToken()
  await app.user.click(await (await app.open({ view: 'qdrSelectCity' })).findByText('郑州市'))
  await closed()
  // An unchanged token shows that no new login took place.
  expect(getToken()).toBe(token)
})

test('the city where the user is is proposed', async () => {
  position = { coords: { longitude: 104.06, latitude: 30.57, accuracy: 20 } }
  await signInAs('visitor')
  await app.open({ view: 'qdrSelectCity' })
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('您所在位置：天府大道中段88号'))
  questions[0]!.answer('yes')
  await closed()
})

test('who has not signed in has to choose, unless there are no cities', async () => {
  app.world.answer('/app/customer/rest/findCityList', { body: { code: 0, content: [] } })
  const chooser = await app.open({ view: 'qdrSelectCity' })
  await chooser.findByText('没有找到Quendry服务的城市信息！')
  goBack()
  // Going back asks first when no city is known. With an empty list, a yes closes the chooser
  // without a choice.
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('没有定位到你当前的城市信息'))
  questions[0]!.answer('yes')
  await closed()
})

// Districts are found as well as cities, a municipality is its own province, and an unknown name
// gives undefined.
test.each([
  ['成都市', '四川省'],
  ['武侯区', '四川省'],
  ['重庆市', '重庆市'],
  ['无名市', undefined],
])('%s lies in %s', (name, province) => expect(provinceOfCity(name)).toBe(province))
