import { uncoverAppWhile } from './dialogs'
import { deletePhotoCopy } from './files'
import { endBecausePermissionMissing } from './permissions'
import { toPhoneFailure, PhoneFailure } from './phone-failure'

/** JPEG quality, from 1 to 100, of each photo that the app sends. */
export const photoQuality = 25
/** JPEG quality, from 1 to 100, of pictures that the app has drawn. */
export const drawingQuality = 40

/**
 * The longest side of a photo in pixels. The small print of a receipt stays readable, and every phone has
 * enough memory for the photo.
 */
const longestSide = 2560

const options = { quality: 90, width: longestSide, height: longestSide }

/**
 * Takes a photo and returns its address. Throws a `PhoneFailure` if there is none. The caller must delete the
 * photo with `compressAndDeletePhoto` or `deletePhotoCopy`. `toAlbum` also saves it in the phone's album.
 */
export async function takePhoto({ toAlbum = false } = {}) {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  const photo = {
    ...options,
    resultType: CameraResultType.Uri,
    source: CameraSource.Camera,
    saveToGallery: toAlbum,
    webUseInput: true,
  }
  return (await orPhotoFailure('camera', Camera.getPhoto(photo))).webPath!
}

/**
 * Lets the user pick photos from the album, and returns their addresses. Some phones ignore the limit and
 * return more. Throws a `PhoneFailure` if there are none. The caller must delete these copies with
 * `compressAndDeletePhoto` or `deletePhotoCopy`.
 */
export async function pickPhotos(limit: number) {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  if (limit === 1) {
    const photo = { ...options, resultType: CameraResultType.Uri, source: CameraSource.Photos }
    return [(await orPhotoFailure('photos', Camera.getPhoto(photo))).webPath!]
  }
  const { photos } = await orPhotoFailure('photos', Camera.pickImages({ ...options, limit }))
  return photos.map(({ webPath }) => webPath)
}

const services = { camera: '相机', photos: '相册' }

async function orPhotoFailure<T>(service: keyof typeof services, answer: Promise<T>) {
  try {
    return await uncoverAppWhile(answer)
  } catch (error) {
    const failure = toPhoneFailure(error)
    if (failure.reason === 'refused') {
      const { Camera } = await import('@capacitor/camera')
      return endBecausePermissionMissing((await Camera.checkPermissions())[service], services[service])
    }
    // The phone can't read a photo that is damaged or only in the cloud.
    throw failure.reason === 'failed' ? new PhoneFailure('failed', '图片获取错误，请重试') : failure
  }
}

/** Loads a picture file, so that it can be drawn. Older phones have no `createImageBitmap`. */
export function imageFromFile(file: Blob) {
  const address = URL.createObjectURL(file)
  return loadImage(address).finally(() => URL.revokeObjectURL(address))
}

/** Throws if there is no readable picture at the address. */
export async function loadImage(address: string) {
  const picture = new Image()
  picture.src = address
  await picture.decode()
  return picture
}

/**
 * Returns a photo as the app sends it: upright, not too large, and white where it was transparent. Deletes
 * the original, even on failure.
 */
export const compressAndDeletePhoto = async (address: string) => {
  try {
    return await scaledJpeg(await loadImage(address), longestSide, photoQuality)
  } finally {
    await deletePhotoCopy(address)
  }
}

/** Scales a picture down, so that no side is longer than `side` pixels. */
export async function scaledJpeg(picture: HTMLImageElement, side: number, quality?: number) {
  const canvas = document.createElement('canvas')
  const scale = Math.min(1, side / Math.max(picture.naturalWidth, picture.naturalHeight))
  canvas.width = picture.naturalWidth * scale
  canvas.height = picture.naturalHeight * scale
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const small = await toJpeg(canvas, quality)
  // Shrinks the canvas: otherwise phones free its memory late.
  canvas.width = 0
  return small
}

export const toJpeg = (canvas: HTMLCanvasElement, quality = drawingQuality) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      blob => (blob ? resolve(blob) : reject(new PhoneFailure('failed'))),
      'image/jpeg',
      quality / 100,
    ),
  )
