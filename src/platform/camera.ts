import { whileUserActs } from './dialogs'
import { deletePhoto } from './files'
import { endRefused } from './permissions'
import { failureOf, PhoneFailure } from './phone-failure'

/** JPEG qualities, 1 to 100: of every photo before it is sent, and of pictures that the app has drawn itself. */
export const compressImageQuality = 25
export const saveImageQuality = 40

/** In pixels: the small print of a receipt stays readable, and a photo fits every phone's memory. */
const longestSide = 2560

const options = { quality: 90, width: longestSide, height: longestSide }

/**
 * Takes a photo and gives its address for the page: `compressPicture` reads and deletes it, and so does everybody else, by
 * `deletePhoto`. Throws a `PhoneFailure` when there is none. With `toAlbum` the phone's album gets it, too.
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
  return (await orFailure('camera', Camera.getPhoto(photo))).webPath!
}

/** The same for photos that the user picks from the album. Not every phone knows a limit: more may come. */
export async function pickPhotos(limit: number) {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  if (limit === 1) {
    const photo = { ...options, resultType: CameraResultType.Uri, source: CameraSource.Photos }
    return [(await orFailure('photos', Camera.getPhoto(photo))).webPath!]
  }
  const { photos } = await orFailure('photos', Camera.pickImages({ ...options, limit }))
  return photos.map(({ webPath }) => webPath)
}

const services = { camera: '相机', photos: '相册' }

async function orFailure<T>(service: keyof typeof services, answer: Promise<T>) {
  try {
    return await whileUserActs(answer)
  } catch (error) {
    const failure = failureOf(error)
    if (failure.reason === 'refused') {
      const { Camera } = await import('@capacitor/camera')
      return endRefused((await Camera.checkPermissions())[service], services[service])
    }
    // Some lie only in the cloud, others are damaged.
    throw failure.reason === 'failed' ? new PhoneFailure('failed', '图片获取错误，请重试') : failure
  }
}

/** A picture ready to be drawn. Older phones have no `createImageBitmap`. */
export function readPicture(file: Blob) {
  const address = URL.createObjectURL(file)
  return loadPicture(address).finally(() => URL.revokeObjectURL(address))
}

/** A picture by its address, ready to be drawn; it throws when there is none that can be read. */
export async function loadPicture(address: string) {
  const picture = new Image()
  picture.src = address
  await picture.decode()
  return picture
}

/** A photo as it is sent: upright, not too large, on white where it was transparent. The phone's own file goes. */
export const compressPicture = async (address: string) => {
  try {
    return await drawSmall(await loadPicture(address), longestSide, compressImageQuality)
  } finally {
    await deletePhoto(address)
  }
}

/** A picture as a JPEG whose sides have this many pixels at most. */
export async function drawSmall(picture: HTMLImageElement, side: number, quality?: number) {
  const canvas = document.createElement('canvas')
  const scale = Math.min(1, side / Math.max(picture.naturalWidth, picture.naturalHeight))
  canvas.width = picture.naturalWidth * scale
  canvas.height = picture.naturalHeight * scale
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const small = await toJpeg(canvas, quality)
  // Phones give a canvas's memory back late, unless it shrinks.
  canvas.width = 0
  return small
}

export const toJpeg = (canvas: HTMLCanvasElement, quality = saveImageQuality) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      blob => (blob ? resolve(blob) : reject(new PhoneFailure('failed'))),
      'image/jpeg',
      quality / 100,
    ),
  )
