/*
 * Plays through visits to prospects on the real screen, from choosing the person to the request
 * that is sent. The position and the camera are set before each test, because the screen needs
 * both for a visit on site. `open` can pass a prospect to the screen; without one, the user has to
 * choose.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, screen, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { storePosition, setPosition } from '../../../test/position'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { canOpenCameraWithoutTap } from '@/platform/live-camera'
import { findView } from '@/platform/views'

// The test environment can't draw on photos.
vi.mock('@/popups/photo/drawing')
vi.mock('@/platform/live-camera')
beforeEach(() => {
  vi.mocked(canOpenCameraWithoutTap).mockReturnValue(true)
  setPosition(storePosition)
})

const path = '/app/user/add/member/visit'

async function start() {
  const app = await startTestApp()
  await signInAs('channel')
  const open = async (extrasobj?: object) => {
    const visit = await app.open({ view: 'page/guide/intentionCusVisit', extrasobj })
    const tap = async (text: string) => app.user.click(await visit.findByText(text))
    async function fill() {
      // The space inside the first line is dropped and the line break becomes a space, so "沟通内容
      // 一", Enter, "二" is sent as "沟通内容一 二".
      for (const label of ['沟通内容', '客户反馈', '下一步计划'])
        await app.user.type(visit.getByPlaceholderText(`请输入${label}`), `${label} 一{Enter}二`)
    }
    return { visit, tap, fill }
  }
  // The request carries its details as JSON text, so they are parsed before they are compared.
  const details = () => app.sent(path).map(({ clockDetailsr }) => JSON.parse(clockDetailsr!))
  return { ...app, open, details }
}

test('a visit to a chosen prospect is his next one; the photo and a place near by prove it', async () => {
  const { open, user, sent, details } = await start()
  const { visit, tap, fill } = await open()
  // Without a chosen prospect, submitting opens the list to choose from.
  await tap('提交')
  const list = await inView('intentionCustomer-choose')
  await user.click(await list.findByText('邹老板'))
  // The screen starts with the phone's place, and a tap on it opens the places near by. Picking
  // one before the photo is taken puts it on the photo.
  await tap('高新旗舰店')
  const places = await inView('visitChooseAddress')
  const field = await places.findByPlaceholderText('输入地址关键字')
  await user.clear(field)
  await user.type(field, '天府花园{Enter}')
  await user.click(await places.findByText('1.天府花园'))
  await visit.findByText('天府花园')

  await tap('拍照')
  await givePhotos('shop.jpg')
  const camera = await inView('qdrPhotoWaterMark')
  await camera.findByRole('img', { name: /拜访次数： 第3次 .*上门拜访.*天府花园/ })
  await user.click(camera.getByText('确定'))
  await visit.findByRole('img', { name: '拜访拍照' })
  await tap('提交')
  await screen.findByText('请输入沟通内容')
  await fill()
  await tap('提交')
  // After sending, the chosen prospect, the photo and the picked place are all gone, and the
  // phone's place is back for the next visit.
  await visit.findByText('请选择拜访对象')
  expect(JSON.parse(sent(path)[0]!.clockHeaderList!)).toMatchObject([{ memberId: 9201, memberType: 'YX' }])
  expect(details()).toMatchObject([
    {
      visitType: '上门',
      visitPosition: expect.stringMatching(/天府花园$/),
      remarks: '沟通内容一 二',
      attribute1: '客户反馈一 二',
      attribute2: '下一步计划一 二',
    },
  ])
  expect(visit.queryByRole('img', { name: '拜访拍照' })).toBeNull()
  await visit.findByText('高新旗舰店')
})

test('who was visited by phone is the next one to be visited, too', async () => {
  const { open, details, sent } = await start()
  const { visit, tap, fill } = await open({ cusInfo: { id: 9203, memberName: '万师傅' } })
  // A visit by phone needs neither photo nor place, so the position is sent empty.
  await tap('电话')
  await fill()
  await tap('提交')
  await screen.findByText('提交成功！')
  // A prospect passed in when the screen opened stays after sending, unlike one chosen from the
  // list. Just the texts are cleared.
  visit.getByText('万师傅')
  expect(visit.getByPlaceholderText('请输入沟通内容')).toHaveProperty('value', '')
  expect(details()).toMatchObject([{ visitType: '电话', visitPosition: '' }])
  expect(JSON.parse(sent(path)[0]!.clockHeaderList!)).toMatchObject([{ memberPhone: '' }])
  expect(findView('intentionCustomer-choose')).toBeUndefined()
  expect(await turnBack()).toBe(false)
})
