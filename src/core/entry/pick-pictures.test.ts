/*
 * Runs the picking of pictures against a camera, settings and file system that exist only in
 * memory. The mocked plugins share one set of paths, so a test can fill the disk, take or pick
 * photos and then compare what is left. The second half checks what the user sees when the camera
 * fails.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { questions, toasts } from '@/platform/dialogs'
import { deleteUnsentPictures } from '@/platform/files'
import { onPhone, pluginError } from '../../../test/phone'
import { pickFromAlbum, takePicture } from './pick-pictures'
import { useAction } from '../server/work'

/** The phone's files, as "FOLDER/path". */
const disk = vi.hoisted(() => new Set<string>())
/**
 * Vitest moves `vi.mock` above the imports, so what its factories use has to be created by
 * `vi.hoisted`.
 */
const camera = vi.hoisted(() => ({
  getPhoto: vi.fn<() => Promise<{ webPath: string }>>(),
  checkPermissions: vi.fn<() => Promise<object>>(),
}))
const open = vi.hoisted(() => vi.fn<() => Promise<void>>())

vi.mock('@capacitor/camera', () => ({ Camera: camera, CameraResultType: {}, CameraSource: {} }))
vi.mock('capacitor-native-settings', () => ({
  AndroidSettings: {},
  IOSSettings: {},
  NativeSettings: { open },
}))
vi.mock('@capacitor/filesystem', () => {
  interface Place {
    directory: string
    path: string
  }
  const at = ({ directory, path }: Place) => `${directory}/${path}`
  // Finds the place itself and what lies below it. The closing slashes keep `CACHE/a` from
  // matching `CACHE/ab`, and an empty path gives `DATA//`, which is reduced to `DATA/`.
  const under = (place: Place) =>
    [...disk].filter(file => `${file}/`.startsWith(`${at(place)}/`.replace('//', '/')))
  return {
    Directory: { Data: 'DATA', External: 'EXTERNAL', Cache: 'CACHE' },
    Filesystem: {
      writeFile: async (place: Place) => {
        disk.add(at(place))
        return { uri: `file:///${at(place)}` }
      },
      // Folders are not stored: one exists only as long as some file lies under it.
      stat: async (place: Place) => {
        if (!under(place).length) throw new Error('missing')
        return { type: disk.has(at(place)) ? 'file' : 'directory' }
      },
      deleteFile: async (place: Place) => void disk.delete(at(place)),
      rmdir: async (place: Place) => under(place).forEach(file => disk.delete(file)),
    },
  }
})

beforeEach(() => {
  onPhone()
  disk.clear()
  open.mockClear()
})

test('a photo leaves nothing but its small copy, which the next start deletes; the album keeps its own', async () => {
  const nothing = { fillRect() {}, drawImage() {} } as unknown as GPUCanvasContext
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(nothing)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(done => done(new Blob(['small'])))
  vi.spyOn(HTMLImageElement.prototype, 'decode').mockResolvedValue()
  const own = 'EXTERNAL/Pictures/JPEG_20260305_0900_1.jpg'
  const copy = 'CACHE/1000000034.1772672400.jpeg'
  // These must survive the picking. `CACHE/IMG_1.jpg` has the same file name as the album's photo
  // below, so deleting by name alone would be noticed.
  const others = ['EXTERNAL/Pictures/JPEG_0.jpg', 'CACHE/IMG_1.jpg', 'DATA/_downloads/a.pdf']
  ;[own, copy, ...others].forEach(file => disk.add(file))

  const local = 'https://localhost/_capacitor_file_'
  const folder = `${local}/storage/emulated/0/Android/data/com.quendry.app/files/Pictures`
  camera.getPhoto.mockResolvedValueOnce({ webPath: `${folder}/JPEG_20260305_0900_1.jpg` })
  const taken = await takePicture()
  camera.getPhoto.mockResolvedValueOnce({
    webPath: `${local}/data/user/0/com.quendry.app/cache/1000000034.1772672400.jpeg`,
  })
  const [picked] = await pickFromAlbum(1)
  camera.getPhoto.mockResolvedValueOnce({ webPath: `${local}/storage/emulated/0/DCIM/Camera/IMG_1.jpg` })
  const [fromAlbum] = await pickFromAlbum(1)
  const small = [taken, picked, fromAlbum].map(path => `DATA/${path}`)
  // Waits, because the large files may vanish after the paths are returned. A set keeps the order
  // of insertion, so the small copies come last, in the order they were saved.
  await vi.waitFor(() => expect([...disk]).toEqual([...others, ...small]))

  await deleteUnsentPictures()
  // The start also clears the photo left over in `EXTERNAL/Pictures`, the first of `others`, but
  // neither the cached file nor the download.
  expect([...disk]).toEqual(others.slice(1))
})

test.each([
  ['a no for good', 'User denied access to camera', 'denied', '您还没有开启相机权限'],
  ['a no for this time', 'User denied access to camera', 'prompt-with-rationale', '授权失败'],
  ['a picture that lies only in the cloud', 'Error loading image', 'granted', '图片获取错误，请重试'],
])('after %s the user reads what helps', async (_, message, permission, text) => {
  vi.spyOn(console, 'error').mockReturnValue()
  camera.getPhoto.mockRejectedValueOnce(pluginError(message))
  camera.checkPermissions.mockResolvedValue({ camera: permission })
  const { run: take } = useAction(takePicture)
  const taking = take()
  // The run is not awaited yet, since after a final refusal it shows a question that is answered
  // below.
  await vi.waitFor(() => expect(questions[0]?.text ?? toasts[0]?.text).toBe(text))
  questions[0]?.answer('yes')
  // `takePicture` turns a `PhoneFailure` into a toast and returns undefined, so the action still
  // counts as done; a final refusal is passed on to `useAction` and gives false.
  expect(await taking).toBe(permission !== 'denied')
  expect(open).toHaveBeenCalledTimes(permission === 'denied' ? 1 : 0)
  expect(toasts).toHaveLength(permission === 'denied' ? 0 : 1)
})
