/*
 * Runs the photo, place and sending code of a visit together on one small screen. The place code
 * gets the photo's ref, so a place picked later also changes a photo already taken, and the photo
 * component asks for its position through `renew`. Sending goes through `visits.create`, which
 * handles a request that got no answer. Both tests call `start` first, because opening the screen
 * is what fills `photo`.
 */
import { defineComponent, h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { inView, readAlert, startTestApp } from '../../test/app'
import { givePhotos } from '../../test/photos'
import { storePosition, setPosition } from '../../test/position'
import { signInAs } from '../../test/sign-in'
import { useAction } from '@/core/server/work'
import { usePhoneLocator } from '@/maps/here'
import { locateUser } from '@/maps/location'
import { questions } from '@/platform/dialogs'
import { readFile } from '@/platform/files'
import { canOpenCameraWithoutTap } from '@/platform/live-camera'
import { page, registerScreens } from '@/platform/screens'
import { closeView, findView } from '@/platform/views'
import { useClockInOrVisitCreation } from './filing'
import { useTemporaryPhoto, type ClockInPhoto } from './photo'
import { useVisitPlace } from './place'
import { addVisit } from './visit'
import VisitPhoto from './VisitPhoto.vue'

// The test environment can't draw on photos.
vi.mock('@/popups/photo/drawing')
vi.mock('@/platform/live-camera')
// `void` matters here: `mockReturnValue` returns the mock, which is a function, and Vitest would
// call a function returned from `beforeEach` as a cleanup after the test.
beforeEach(() => void vi.mocked(canOpenCameraWithoutTap).mockReturnValue(true))

/**
 * Set when the screen is set up, so that the tests can read the path of the file. It has no value
 * before `start` has opened the screen.
 */
let photo: ReturnType<typeof useTemporaryPhoto>
const target = {
  empId: 100,
  memberId: 4001,
  memberType: 'HY',
  memberName: '王女士',
  memberPhone: '1',
} as const

/** A small screen that takes the photo of a visit and sends the visit. */
const Visiting = defineComponent(() => {
  const position = usePhoneLocator(locateUser)
  photo = useTemporaryPhoto()
  const { refresh, renew } = useVisitPlace(position, photo)
  const visits = useClockInOrVisitCreation('visit')
  // Reads `photo.value` when the visit is sent, not when the screen is set up, so a retaken photo
  // is the one that goes out.
  const send = () =>
    addVisit([target], {
      day: '2026-03-05',
      way: '上门',
      remarks: '',
      photo: photo.value,
    })
  const { run } = useAction(() => visits.create(send))
  return () => [
    h(VisitPhoto, {
      title: '打卡照片',
      caption: '第1次拍照',
      colour: 'red',
      time: '09:07',
      locate: renew,
      occasion: () => ({ by: 'seller' as const, visitList: [target] }),
      shownAs: '拍照打卡',
      modelValue: photo.value,
      'onUpdate:modelValue': (taken?: ClockInPhoto) => (photo.value = taken),
      onRefresh: refresh,
    }),
    h('button', { onClick: () => run() }, '提交'),
  ]
})
registerScreens({ visiting: page(async () => ({ default: Visiting })) })

async function start() {
  setPosition(storePosition)
  const app = await startTestApp()
  await signInAs('seller')
  const view = await app.open({ view: 'visiting' })
  const tap = async (text: string) => app.user.click(await view.findByText(text))
  // Returns the path of the new photo's file. On a retake the screen may still show the earlier
  // picture, so finding an image isn't enough: the camera view must be gone, too, before the path
  // is read.
  async function takePhoto(button: string) {
    await tap(button)
    await givePhotos('door.jpg')
    const camera = await inView('qdrPhotoWaterMark')
    await camera.findByRole('img', { name: /拜访客户： 王女士 客户经理： 林晓 .*武侯区天府大道/ })
    await app.user.click(await camera.findByText('确定'))
    await view.findByRole('img', { name: '拍照打卡' })
    await vi.waitFor(() => expect(findView('qdrPhotoWaterMark')).toBeUndefined())
    return photo.value!.path
  }
  return { ...app, view, tap, takePhoto }
}

test('a photo needs a position, and is forgotten once another or none takes its place', async () => {
  const { tap, takePhoto } = await start()
  await tap('第1次拍照')
  await vi.waitFor(() => expect(questions[0]?.text).toBe('位置信息有误，请刷新您的位置信息！'))
  questions[0]!.answer('yes')
  await vi.waitFor(() => expect(questions).toHaveLength(0))

  const first = await takePhoto('第1次拍照')
  const second = await takePhoto('重新拍照')
  await expect(readFile(first)).rejects.toThrow()
  await expect(readFile(second)).resolves.toBeTruthy()
  // Closing the screen ends its scope, which deletes the last photo. Nothing waits for that
  // deletion, so the check below is repeated until reading fails.
  closeView('visiting')
  await vi.waitFor(() => expect(readFile(second)).rejects.toThrow())
})

test('a visit without an answer leads to the records, and is sent again only when that is wanted', async () => {
  const { tap, takePhoto, sent } = await start()
  await tap('第1次拍照')
  // `waitFor` tries again while its callback throws, so this also waits until there is a question
  // to answer.
  await vi.waitFor(() => questions[0]!.answer('yes'))
  await takePhoto('第1次拍照')
  // `fetch` rejects with a TypeError when the connection fails, which leaves open whether the
  // server got the request. Just the next call fails; later ones reach the wrapped `fetch`. The
  // stub therefore has to come after the photo is taken and right before sending.
  vi.stubGlobal('fetch', vi.fn(fetch).mockRejectedValueOnce(new TypeError('cut off')))
  await tap('提交')
  expect(await readAlert()).toContain('操作可能已经成功')
  expect(findView('visitMyCustomerList')?.extras).toEqual({ type: 'visit' })

  closeView('visitMyCustomerList')
  await tap('提交')
  await vi.waitFor(() => expect(questions[0]?.text).toMatch('上次打卡可能已经成功'))
  questions[0]!.answer('yes')
  // One visit arrives, not two, because the call that was cut off never reached the wrapped
  // `fetch`.
  await vi.waitFor(() => expect(sent('/app/user/add/member/visit')).toHaveLength(1))
})
