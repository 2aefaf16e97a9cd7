import { ref } from 'vue'
import { saveToAlbum } from '@/platform/album'
import { keepAwake } from '@/platform/awake'
import { choose, telling, toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { deleteLocalFileOrDirectory, fileName, readFile, savePicture } from '@/platform/files'
import { consent, offerServiceSettings } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'
import { download, upload } from '@/platform/transfer'
import { isEnvelope, readAnswer } from './exchange'
import { checkToken, failureText, ignoreFailure, Refusal, sentNow, type Envelope } from './request'
import { settings } from '../app/settings'
import { userId } from '../user'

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
  const own = pictures.filter(picture => !isUploaded(picture))
  await inTurn(own, async picture => {
    const address = await uploadPictureToService(picture, kind)
    if (!address) throw new Ended()
    pictures[pictures.indexOf(picture)] = address
    await deleteLocalFileOrDirectory(picture)
  })
  return pictures.join()
}

/**
 * Sends each of several pictures by itself. Side by side each would take the time of all on a weak line, and all would be
 * lost when it breaks.
 */
export function inTurn<T>(pictures: T[], send: (picture: T) => Promise<unknown>) {
  const count = ref(0)
  const sendAll = async () => {
    for (const picture of pictures) {
      count.value++
      await send(picture)
    }
  }
  return tellSending(() => `正在上传图片 ${count.value}/${pictures.length}`, sendAll())
}

/** On a weak line it takes minutes, and whoever ends the app then loses what he has entered. */
function tellSending<T>(what: () => string, sending: Promise<T>) {
  const isSlow = ref(false)
  const timer = setTimeout(() => (isSlow.value = true), 10_000)
  const text = () => `${what()}…${isSlow.value ? '\n网络较慢，请耐心等待' : ''}`
  return telling(text, keepAwake(sending)).finally(() => clearTimeout(timer))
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
export function sendPictures<T>(...request: Parameters<typeof sendForm>) {
  const count = listOf(request[2]).flatMap(([, named]) => named).length
  const sending = sendForm<T>(...request)
  return count ? tellSending(() => `正在上传${count}张图片`, sending) : sending
}

type Pictures = Record<string, string | string[]> | string[] | Map<string, string>
const listOf = (pictures: Pictures) => (pictures instanceof Map ? [...pictures] : Object.entries(pictures))

/** Of one that is gone for good the user reads which it is: trying again helps only when the line broke. */
async function readPicture(picture: string, all: string[]) {
  try {
    return await readFile(picture)
  } catch (failure) {
    ignoreFailure(failure)
    const isGone = failure instanceof PhoneFailure && failure.reason === 'missing'
    const place = all.length > 1 ? `第${all.indexOf(picture) + 1}张` : ''
    const message = isGone ? `${place}图片已不存在，请删除后重新上传！` : uploadFailed
    throw new Refusal({ code: 0, message })
  }
}

async function sendForm<T>(
  path: string,
  fields: object,
  pictures: Pictures,
  timeout = settings.isTimeOut,
  token?: string,
) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields))
    if (value !== undefined) form.append(name, String(value ?? ''))
  const all = listOf(pictures).flatMap(([, named]) => named)
  for (const [name, named] of listOf(pictures))
    for (const picture of [named].flat())
      form.append(name, await readPicture(picture, all), fileName(picture))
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

/**
 * Puts a picture, given by its address or as a local file, into the phone's album. Who doesn't allow that is offered the
 * settings; about any other refusal of the album nothing is said.
 */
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
  } catch (error) {
    // An iPhone asks only once.
    if ((error as { code?: string }).code === 'accessDenied')
      await offerServiceSettings('您还没有开启相册权限')
    return
  }
  toast('保存成功')
}

/** For a picture on which the user's finger rests. */
export async function offerToSave(picture: string) {
  if ((await choose(['保存图片'], '请选择您的操作')) === 0) await savePictureInPhotoes(picture)
}
