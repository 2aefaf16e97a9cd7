import { ref } from 'vue'
import { saveToAlbum } from '@/platform/album'
import { keepScreenOn } from '@/platform/awake'
import { pickOptionIndex, setWaitingTextWhile, toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { tryToDeleteFiles, fileName, readFile, savePictureInApp } from '@/platform/files'
import { askToAllowPhoneService, offerPermissionSettings } from '@/platform/permissions'
import { PhoneFailure } from '@/platform/phone-failure'
import { download, uploadForm } from '@/platform/transfer'
import { isEnvelope, parseAnswer } from './exchange'
import {
  throwIfTokenExpired,
  failureText,
  ignoreFailure,
  Refusal,
  tokenSentNow,
  type Envelope,
} from './request'
import { settings } from '../app/settings'
import { userId } from '../user'

/** The server's numbers for the kinds of pictures. */
const pictureKinds = {
  businessCard: 1,
  paymentVoucher: 4,
  contract: 5,
  construction: 6,
  requisitionProof: 7,
  prospectVisit: 8,
}

/**
 * Uploads a picture from the phone and returns its address on the server. If this fails, the user reads why, and the
 * result is an empty text. `token` replaces the stored login token.
 */
export async function uploadPicture(path: string, kind: keyof typeof pictureKinds, token?: string) {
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
 * Uploads all pictures that are not on the server yet, and returns the addresses of all, joined by commas. Puts each
 * new address into the list, so that another try doesn't send this picture again. If an upload fails, the user reads
 * why, and the action ends.
 */
export async function uploadPictures(pictures: string[], kind: keyof typeof pictureKinds) {
  const own = pictures.filter(picture => !isUploaded(picture))
  await uploadInTurn(own, async picture => {
    const address = await uploadPicture(picture, kind)
    if (!address) throw new ActionEnded()
    pictures[pictures.indexOf(picture)] = address
    await tryToDeleteFiles(picture)
  })
  return pictures.join()
}

/**
 * Uploads pictures one after another and shows the progress. On a weak connection, uploads at the same time would slow
 * each other down, and all would be lost if the connection broke.
 */
export function uploadInTurn<T>(pictures: T[], send: (picture: T) => Promise<unknown>) {
  const count = ref(0)
  const sendAll = async () => {
    for (const picture of pictures) {
      count.value++
      await send(picture)
    }
  }
  return showProgress(() => `正在上传图片 ${count.value}/${pictures.length}`, sendAll())
}

/**
 * Shows the progress of an upload and keeps the phone awake. After 10 seconds the user is asked for patience: closing
 * the app would lose what was entered.
 */
function showProgress<T>(what: () => string, sending: Promise<T>) {
  const isSlow = ref(false)
  const timer = setTimeout(() => (isSlow.value = true), 10_000)
  const text = () => `${what()}…${isSlow.value ? '\n网络较慢，请耐心等待' : ''}`
  return setWaitingTextWhile(text, keepScreenOn(sending)).finally(() => clearTimeout(timer))
}

/**
 * Sends fields and pictures in one request, and returns the content of the answer. The request replaces all pictures of
 * the record, so also pass those that are on the server already. Throws a `Refusal` with the text for the user.
 */
export const postPictures = async <T>(...request: Parameters<typeof postPicturesForEnvelope>) =>
  (await postPicturesForEnvelope<T>(...request)).content

/** Works like `postPictures`, but returns the whole answer. */
export function postPicturesForEnvelope<T>(...request: Parameters<typeof sendForm>) {
  const count = pictureFields(request[2]).flatMap(([, named]) => named).length
  const sending = sendForm<T>(...request)
  return count ? showProgress(() => `正在上传${count}张图片`, sending) : sending
}

/**
 * Pictures by the names of their fields; a field can have several. In a plain list, the names are "0", "1", and so on.
 * A `Map` keeps its order even if the names are numbers.
 */
type Pictures = Record<string, string | string[]> | string[] | Map<string, string>
const pictureFields = (pictures: Pictures) =>
  pictures instanceof Map ? [...pictures] : Object.entries(pictures)

/**
 * Reads a picture for an upload. If the phone no longer has the file, the user reads which picture is missing: trying
 * again would not help.
 */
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
  timeout = settings.requestTimeout,
  token?: string,
) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields))
    if (value !== undefined) form.append(name, String(value ?? ''))
  const all = pictureFields(pictures).flatMap(([, named]) => named)
  for (const [name, named] of pictureFields(pictures))
    for (const picture of [named].flat())
      form.append(name, await readPicture(picture, all), fileName(picture))
  const sent = tokenSentNow()
  const headers = { Authorization: token ?? sent.token }
  const { status, text } = await uploadForm(settings.serverUrl + path, form, { headers, timeout })
  const answer = parseAnswer(text)
  const reply = isEnvelope(answer) ? (answer as Envelope<T>) : undefined
  if (status === 200 && reply?.code === 0) return reply
  if (reply && token === undefined) await throwIfTokenExpired(reply, sent)
  throw uploadRefusal(status, reply)
}

const uploadFailed = '图片上传失败，请稍后重试！'

function uploadRefusal(status: number, reply?: Envelope) {
  const reason = [500, 503, 401].includes(status) ? '上传图片较大，请修改图片再试！！' : uploadFailed
  const isLost = !reply && (status < 300 || status >= 500)
  return new Refusal({ code: status, ...reply, message: reply?.message || reason }, isLost)
}

/** Saves a picture that the app has drawn, and returns the path of the file. */
export const saveDrawingAsFile = (picture: Blob, name = 'drawScreen') =>
  savePictureInApp(picture, `${name}${Date.now()}${userId()}`)

/**
 * Saves a picture to the phone's album. `picture` is an address or a local file. If the user has not allowed this, the
 * app offers to open the phone's settings; other refusals of the album show nothing.
 */
export async function savePictureToAlbum(picture: string) {
  if (
    !(await askToAllowPhoneService('permissionWriteGallery', '用于保存图片到相册，是否允许保存照片？')) ||
    !picture
  )
    return
  let path = picture
  if (picture.includes('http')) {
    const file = await download(picture, { timeout: settings.requestTimeout })
    if (!file) return toast('保存失败')
    path = await savePictureInApp(file)
  }
  try {
    await saveToAlbum(path)
  } catch (error) {
    // An iPhone asks for this permission only once.
    if ((error as { code?: string }).code === 'accessDenied')
      await offerPermissionSettings('您还没有开启相册权限')
    return
  }
  toast('保存成功')
}

/** Offers to save a picture after a long press on it. */
export async function offerToSavePicture(picture: string) {
  if ((await pickOptionIndex(['保存图片'], '请选择您的操作')) === 0) await savePictureToAlbum(picture)
}
