import { compressPicture, pickPhotos, takePhoto } from '@/platform/camera'
import { alert, choose, toast } from '@/platform/dialogs'
import { savePicture } from '@/platform/files'
import { consent } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'

// All of these answer paths of local pictures, ready to be sent. What went wrong has been said in a toast. A `name` is for
// files whose name the server reads.

/** What Android users read before the first use. */
export interface Explanation {
  camera?: string
  album?: string
}

/** The user picks from the album. `max` is what the screen holds at most, `maxCount` what still fits. */
export async function qdrGalleryImgsSelected(
  maxCount: number,
  { max = maxCount, name = '', explain = '' } = {},
) {
  if (maxCount < 1) return tooMany(max)
  if (explain && !(await consent('permissionGallery', explain))) return []
  const photos = await orNone(pickPhotos(maxCount))
  if (photos.length > maxCount) tooMany(max)
  return keep(photos.slice(0, maxCount), name)
}

/** The user takes one photo. */
export async function qdrGetImage({ name = '', explain = '' } = {}) {
  if (explain && !(await consent('permissionCamera', explain))) return undefined
  const [path] = await keep(await orNone(takePhoto().then(photo => [photo])), name)
  return path
}

/** The user adds pictures from the album or the camera. */
export async function tapItemAddImageAction(
  remaining: number,
  {
    max = remaining,
    name,
    title,
    album = '相册选择',
    explain = {},
  }: { max?: number; name?: string; title?: string; album?: string; explain?: Explanation } = {},
) {
  if (remaining < 1) return tooMany(max)
  const source = await choose([album, '拍照'], title)
  if (source === 0) return qdrGalleryImgsSelected(remaining, { max, name, explain: explain.album })
  const photo = source === 1 && (await qdrGetImage({ name, explain: explain.camera }))
  return photo ? [photo] : []
}

function tooMany(max: number): string[] {
  void alert(`最多选择${max}张图片！`)
  return []
}

async function orNone(photos: Promise<string[]>) {
  try {
    return await photos
  } catch (failure) {
    if (!(failure instanceof PhoneFailure)) throw failure
    toast(failure.message)
    return []
  }
}

/** One after another: large photos side by side are too much for a phone's memory. */
async function keep(photos: string[], name: string) {
  const paths: string[] = []
  for (const photo of photos)
    try {
      paths.push(await savePicture(await compressPicture(photo), name))
    } catch {
      toast('图片获取错误，请重试')
    }
  return paths
}
