import { compressAndDeletePhoto, pickPhotos, takePhoto } from '@/platform/camera'
import { alert, pickOptionIndex, toast } from '@/platform/dialogs'
import { savePictureInApp } from '@/platform/files'
import { askToAllowPhoneService } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'

// These functions return the paths of local pictures that are ready to be uploaded. If something fails, the
// user reads it in a toast. Pass a `name` if the server reads the name of the file.

/** Why the app needs the camera or the album. Android users read this before the first use. */
export interface PermissionReasons {
  camera?: string
  album?: string
}

/** `maxCount` is how many more pictures fit, and `max` is how many the screen can hold. */
export async function pickFromAlbum(maxCount: number, { max = maxCount, name = '', explain = '' } = {}) {
  if (maxCount < 1) return refuseMore(max)
  if (explain && !(await askToAllowPhoneService('permissionGallery', explain))) return []
  const photos = await photosOrNone(pickPhotos(maxCount))
  if (photos.length > maxCount) refuseMore(max)
  return savePhotos(photos.slice(0, maxCount), name)
}

export async function takePicture({ name = '', explain = '' } = {}) {
  if (explain && !(await askToAllowPhoneService('permissionCamera', explain))) return undefined
  const [path] = await savePhotos(await photosOrNone(takePhoto().then(photo => [photo])), name)
  return path
}

/** Lets the user add pictures from the album or the camera. */
export async function pickPictures(
  remaining: number,
  {
    max = remaining,
    name,
    title,
    album = '相册选择',
    explain = {},
  }: { max?: number; name?: string; title?: string; album?: string; explain?: PermissionReasons } = {},
) {
  if (remaining < 1) return refuseMore(max)
  const source = await pickOptionIndex([album, '拍照'], title)
  if (source === 0) return pickFromAlbum(remaining, { max, name, explain: explain.album })
  const photo = source === 1 && (await takePicture({ name, explain: explain.camera }))
  return photo ? [photo] : []
}

function refuseMore(max: number): string[] {
  void alert(`最多选择${max}张图片！`)
  return []
}

async function photosOrNone(photos: Promise<string[]>) {
  try {
    return await photos
  } catch (failure) {
    if (!(failure instanceof PhoneFailure)) throw failure
    toast(failure.message)
    return []
  }
}

/** Compresses and saves photos one after another: several large photos at once need too much memory. */
async function savePhotos(photos: string[], name: string) {
  const paths: string[] = []
  for (const photo of photos)
    try {
      paths.push(await savePictureInApp(await compressAndDeletePhoto(photo), name))
    } catch {
      toast('图片获取错误，请重试')
    }
  return paths
}
