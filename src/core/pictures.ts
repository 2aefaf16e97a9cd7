import { saveToAlbum } from '@/platform/album'
import { choose, toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { deleteLocalFileOrDirectory, fileName, readFile, savePicture } from '@/platform/files'
import { consent } from '@/platform/permissions'
import { download, upload } from '@/platform/transfer'
import { isEnvelope, readAnswer } from './exchange'
import { checkToken, failureText, orNothing, Refusal, sentNow, type Envelope } from './request'
import { settings } from './settings'
import { userId } from './user'

/** By these the back-end files a picture. */
const pictureKinds = {
  businessCard: 1,
  paymentVoucher: 4,
  contract: 5,
  construction: 6,
  requisitionProof: 7,
  prospectVisit: 8,
}

/**
 * Sends a local picture and gives its address on the server. When that fails the user is told, and the text is empty.
 * `token` stands in for the user's own.
 */
export async function uploadPictureToService(path: string, kind: keyof typeof pictureKinds, token?: string) {
  try {
    const type = pictureKinds[kind]
    const picture = { file: path }
    const address = await postPictures<string>('/app/goods/uploadImg', { type }, picture, undefined, token)
    if (!address) throw new Refusal({ code: 0, message: uploadFailed })
    return address
  } catch (failure) {
    toast(failureText(failure))
    return ''
  }
}

const isUploaded = (picture: string) => picture.startsWith('http')

/**
 * Sends pictures, and gives their addresses joined by commas. In the list they stand by their address from then on, so
 * that none is sent twice. When one fails, the user reads why, and what was to follow ends.
 */
export async function uploadPictures(pictures: string[], kind: keyof typeof pictureKinds) {
  const send = async (picture: string, place: number) => {
    const address = isUploaded(picture) ? picture : await uploadPictureToService(picture, kind)
    if (!address || address === picture) return
    pictures[place] = address
    await deleteLocalFileOrDirectory(picture)
  }
  await Promise.all(pictures.map(send))
  if (!pictures.every(isUploaded)) throw new Ended()
  return pictures.join()
}

/**
 * Sends fields together with pictures, and gives the content of the answer. Each goes under its name, several of a list
 * under the same one; a plain list goes under "0", "1", …, and a `Map` keeps its order also with such names. Pictures that
 * are on the server already are sent once more: such a request replaces all that its record had. A failure is a `Refusal`
 * with the words for the user.
 */
export const postPictures = async <T>(...request: Parameters<typeof sendPictures>) =>
  (await sendPictures<T>(...request)).content

/** The same for those who need the whole answer. */
export async function sendPictures<T>(
  path: string,
  fields: object,
  pictures: Record<string, string | string[]> | string[] | Map<string, string>,
  timeout = settings.isTimeOut,
  token?: string,
) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields))
    if (value !== undefined) form.append(name, String(value ?? ''))
  for (const [name, named] of pictures instanceof Map ? pictures : Object.entries(pictures))
    for (const picture of [named].flat()) {
      const file = await orNothing(() => readFile(picture))
      if (!file) throw new Refusal({ code: 0, message: uploadFailed })
      form.append(name, file, fileName(picture))
    }
  const sent = sentNow()
  const headers = { Authorization: token ?? sent.token }
  const { status, text } = await upload(settings.serverUrl + path, form, { headers, timeout })
  const answer = readAnswer(text)
  const reply = isEnvelope(answer) ? (answer as Envelope<T>) : undefined
  if (status === 200 && reply?.code === 0) return reply
  if (reply && token === undefined) await checkToken(reply, sent)
  throw failed(status, reply)
}

const uploadFailed = '图片上传失败，请稍后重试！'

function failed(status: number, reply?: Envelope) {
  const reason = [500, 503, 401].includes(status) ? '上传图片较大，请修改图片再试！！' : uploadFailed
  const isLost = !reply && (status < 300 || status >= 500)
  return new Refusal({ code: status, ...reply, message: reply?.message || reason }, isLost)
}

/** Keeps a picture that the app has made itself, under a name that tells when and for whom. */
export const saveDrawing = (picture: Blob, name = 'drawScreen') =>
  savePicture(picture, `${name}${Date.now()}${userId()}`)

/** Puts a picture, given by its address or as a local file, into the phone's album. An album that refuses says nothing. */
export async function savePictureInPhotoes(picture: string) {
  if (!(await consent('permissionWriteGallery', '用于保存图片到相册，是否允许保存照片？')) || !picture) return
  let path = picture
  if (picture.includes('http')) {
    const file = await download(picture, { timeout: settings.isTimeOut })
    if (!file) return toast('保存失败')
    path = await savePicture(file)
  }
  try {
    await saveToAlbum(path)
  } catch {
    return
  }
  toast('保存成功')
}

/** For a picture on which the user's finger rests. */
export async function offerToSave(picture: string) {
  if ((await choose(['保存图片'], '请选择您的操作')) === 0) await savePictureInPhotoes(picture)
}
