import { Capacitor } from '@capacitor/core'
import { whileUserActs } from './dialogs'
import {
  deleteLocalFileOrDirectory,
  deleteOlder,
  fileExists,
  fileName,
  fileUri,
  readFile,
  saveFile,
  saveFromBrowser,
} from './files'
import { readJson } from './json'
import { PhoneFailure } from './phone-failure'
import { download } from './transfer'

// Documents from a server stay on the phone until the user deletes them. Each has a folder by its whole address, for many
// are called alike.

export interface RemoteFile {
  address: string
  /** What the user knows it by, where its address does not say so: "1月账单.pdf". */
  name?: string
  /** Tells it apart, where its address is another one each time. */
  id?: string
}

interface Request {
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
}

/** The server answered with words in place of the document. */
export class NoDocument extends PhoneFailure {
  constructor(readonly answer: { code: number; message?: string }) {
    super('failed', downloadFailed)
  }
}

const downloadFailed = '下载失败!'

/** The path of a document that was downloaded; nothing when it was not, or has not wholly arrived. */
export async function findDownload(file: RemoteFile) {
  const path = await pathOf(file)
  return (await fileExists(path)) ? path : undefined
}

const passing = '_doc/week'

/** A PDF document that many open again and again, and that the company may replace: the phone keeps it for a week. */
export async function readForAWeek(address: string) {
  await deleteOlder(passing, 7 * 24 * 3_600_000)
  const path = `${passing}/${await digestOf(address)}`
  if (await fileExists(path)) return readFile(path)
  const file = await download(address, { timeout: 120_000 })
  // A server may answer with a page that tells of a failure.
  const isDocument = file && (await new Response(file.slice(0, 1024)).text()).includes('%PDF')
  // A full phone shows it all the same, and keeps no part of it.
  if (isDocument) await saveFile(path, file).catch(() => deleteLocalFileOrDirectory(path))
  return file
}

const arriving = new Map<string, Promise<void>>()

/** Gives the path of a document, and downloads it unless it is there. A `PhoneFailure` has the words for the user. */
export async function downloadFile(file: RemoteFile, request: Request = {}) {
  const path = await pathOf(file)
  const arrival =
    arriving.get(path) ?? receive(path, file.address, request).finally(() => arriving.delete(path))
  arriving.set(path, arrival)
  await arrival
  return path
}

/** Shows a file in the phone's own viewer; a browser saves it. A `PhoneFailure` when nothing on the phone can show it. */
export async function openFile(path: string) {
  if (!Capacitor.isNativePlatform()) return saveFromBrowser(path)
  const { FileOpener } = await import('@capacitor-community/file-opener')
  const contentType = contentTypes[path.split('.').at(-1)!.toLowerCase()]
  try {
    await whileUserActs(FileOpener.open({ filePath: await fileUri(path), contentType }))
  } catch {
    throw new PhoneFailure('unsupported', '打开失败')
  }
}

const office = 'application/vnd.openxmlformats-officedocument'

/** Android finds them out by itself only where a name has no Chinese in it. */
const contentTypes: Record<string, string> = {
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: `${office}.wordprocessingml.document`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${office}.spreadsheetml.sheet`,
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${office}.presentationml.presentation`,
  txt: 'text/plain',
  jpg: 'image/jpeg',
  png: 'image/png',
  mp4: 'video/mp4',
}

async function pathOf({ address, name = fileName(address), id = address }: RemoteFile) {
  // The end of a long name: a phone takes 255 bytes, and the viewer goes by what the name ends in.
  const file = name.replace(/[/\\]/g, '').slice(-80)
  if (!/^https?:/.test(address) || !file)
    throw new PhoneFailure('missing', '文件下载地址异常，请联系管理员！')
  return `_doc/downloads/${await digestOf(id)}/${file}`
}

async function digestOf(text: string) {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return [...new Uint8Array(digest)].map(byte => byte.toString(16).padStart(2, '0')).join('')
}

async function receive(path: string, address: string, request: Request) {
  if (await fileExists(path)) return
  if (Capacitor.isNativePlatform()) return receiveOnPhone(path, address, request)
  const file = await download(address, { ...request, timeout: 120_000 })
  if (!file) throw new PhoneFailure('failed', downloadFailed)
  await refuseWords(file)
  await saveFile(path, file)
}

/**
 * The phone writes a file as it comes. It gets its name when it is whole: the connection may break, the disk may be full,
 * and the app may end meanwhile.
 */
async function receiveOnPhone(path: string, address: string, request: Request) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const directory = Directory.Data
  const folder = path.slice(0, path.lastIndexOf('/'))
  const part = { path: `${path}.part`, directory }
  const silence = { connectTimeout: 30_000, readTimeout: 30_000 }
  try {
    // It fails when the folder is there.
    await Filesystem.mkdir({ path: folder, directory, recursive: true }).catch(() => {})
    await Filesystem.downloadFile({ ...part, url: new URL(address).href, ...request, ...silence })
    if ((await Filesystem.stat(part)).size < longestWords) await refuseWords(await readFile(part.path))
    await Filesystem.rename({ from: part.path, to: path, directory, toDirectory: directory })
  } catch (failure) {
    await Filesystem.deleteFile(part).catch(() => {})
    throw failure instanceof NoDocument ? failure : new PhoneFailure('failed', downloadFailed)
  }
}

const longestWords = 10_000

/** A server that has no document, or refuses it, may say so with status 200. */
async function refuseWords(file: Blob) {
  if (file.size >= longestWords) return
  const answer = readJson<NoDocument['answer']>(await new Response(file).text())
  if (answer?.code !== undefined) throw new NoDocument({ ...answer, code: Number(answer.code) })
}
