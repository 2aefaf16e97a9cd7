/*
 * Opens a screen that holds just a `PicturePicker` in the test app, adds and removes pictures as a
 * user does, and compares the model with the images shown. The screen and its two refs are shared
 * by the tests, so each test sets `pictures` before it starts. `ask` keeps its value once set: the
 * tests of album and camera must run before the last one.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { page, registerScreens } from '@/platform/screens'
import { screen, startTestApp } from '../../test/app'
import { givePhotos } from '../../test/photos'
import PicturePicker from './PicturePicker.vue'

const pictures = ref<string[]>([])
const ask = ref<(max: number) => Promise<string[]>>()
/**
 * The refs are read while drawing, so a test that sets one also updates the picker.
 */
const Vouchers = defineComponent(
  () => () =>
    h(PicturePicker, {
      max: 3,
      ask: ask.value,
      modelValue: pictures.value,
      'onUpdate:modelValue': now => (pictures.value = now),
    }),
)
registerScreens({ vouchers: page(async () => ({ default: Vouchers })) })

test('pictures come from album and camera up to the maximum, show at once and can be removed', async () => {
  pictures.value = ['https://example.com/sent.jpg']
  const app = await startTestApp()
  const view = await app.open({ view: 'vouchers' })
  const shown = () => view.queryAllByRole('img').map(image => image.getAttribute('src'))

  await app.user.click(await view.findByRole('button', { name: '添加图片' }))
  await app.user.click(await screen.findByText('拍照'))
  await givePhotos('site.jpg')
  await vi.waitFor(() => expect(shown()).toHaveLength(2))
  // The model keeps the path of the stored file, but the image shows a `blob:` address, so the two
  // differ.
  expect(pictures.value[1]).toMatch(/^_doc\/.+\.jpg$/)
  expect(shown()).toEqual(['https://example.com/sent.jpg', expect.stringMatching(/^blob:/)])

  await app.user.click(view.getByRole('button', { name: '添加图片' }))
  await app.user.click(await screen.findByText('相册选择'))
  await givePhotos('receipt.jpg')
  await vi.waitFor(() => expect(shown()).toHaveLength(3))
  expect(view.queryByRole('button', { name: '添加图片' })).toBeNull()

  await app.user.click(view.getAllByRole('button', { name: '删除图片' })[0]!)
  expect(shown()).toHaveLength(2)
  expect(pictures.value).not.toContain('https://example.com/sent.jpg')
})

test('more pictures than fit are cut, abandoning the album changes nothing', async () => {
  pictures.value = []
  const app = await startTestApp()
  const view = await app.open({ view: 'vouchers' })
  const openAlbum = async () => {
    await app.user.click(await view.findByRole('button', { name: '添加图片' }))
    await app.user.click(await screen.findByText('相册选择'))
    // The input may appear a moment after the tap. `waitFor` tries again as long as the promise is
    // rejected.
    return vi.waitFor(() => document.querySelector('input[type=file]') ?? Promise.reject())
  }

  // A browser sends `cancel` when the user closes the file dialog without a choice.
  fireEvent(await openAlbum(), new Event('cancel'))
  await screen.findByText('用户取消')
  expect(pictures.value).toEqual([])

  await openAlbum()
  await givePhotos('1.jpg', '2.jpg', '3.jpg', '4.jpg')
  await screen.findByText('最多选择3张图片！')
  await vi.waitFor(() => expect(pictures.value).toHaveLength(3))
})

test('a screen can ask for the pictures that still fit in a way of its own', async () => {
  pictures.value = ['https://example.com/sent.jpg']
  // One of three places is taken, so `max` is 2 and the last picture is 1.jpg.
  ask.value = async max => Array.from({ length: max }, (_, index) => `https://example.com/${index}.jpg`)
  const app = await startTestApp()
  const view = await app.open({ view: 'vouchers' })
  await app.user.click(await view.findByRole('button', { name: '添加图片' }))
  await vi.waitFor(() => expect(pictures.value).toHaveLength(3))
  expect(pictures.value.at(-1)).toBe('https://example.com/1.jpg')
})
