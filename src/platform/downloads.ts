import { Capacitor } from '@capacitor/core'
import { uncoverAppWhile } from './dialogs'
import {
  tryToDeleteFiles,
  deleteFilesOlderThan,
  fileExists,
  fileName,
  fileUriForOtherApps,
  readFile,
  saveFile,
  downloadInBrowser,
} from './files'
import { readJson } from './json'
import { PhoneFailure } from './phone-failure'
import { download } from './transfer'

// Downloaded documents stay on the phone until the user deletes them. Many documents have the same file name, so each
// has its own folder. The folder's name is a hash of the document's address or `id`.

export interface RemoteFile {
  address: string
  /** The file name that the user knows, such as "1月账单.pdf". Missing if the address ends with this name. */
  name?: string
  /** Identifies the file if its address changes with each download. */
  id?: string
}

interface DownloadRequest {
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
}

/** Thrown if the server has sent a message in place of the document. */
export class DocumentRefused extends PhoneFailure {
  constructor(readonly answer: { code: number; message?: string }) {
    super('failed', downloadFailed)
  }
}

const downloadFailed = '下载失败!'

/** Returns nothing if the document hasn't been downloaded completely. */
export async function findDownloadedFile(file: RemoteFile) {
  const path = await localPath(file)
  return (await fileExists(path)) ? path : undefined
}

const weekFolder = '_doc/week'

/**
 * Returns a PDF document, and keeps it on the phone for a week. Use it for documents that users open often and that the
 * company may replace. Returns nothing if the download fails.
 */
export async function readCachedPdf(address: string) {
  await deleteFilesOlderThan(weekFolder, 7 * 24 * 3_600_000)
  const path = `${weekFolder}/${await hashOf(address)}`
  if (await fileExists(path)) return readFile(path)
  const file = await download(address, { timeout: 120_000 })
  // A server may send an error page in place of the document.
  const isDocument = file && (await new Response(file.slice(0, 1024)).text()).includes('%PDF')
  // Saving fails on a full phone. The incomplete file is then deleted, and the user still sees the document.
  if (isDocument) await saveFile(path, file).catch(() => tryToDeleteFiles(path))
  return file
}

const runningDownloads = new Map<string, Promise<void>>()

/** Returns the path of a document on the phone. Downloads it if it isn't there yet. Throws a `PhoneFailure`. */
export async function downloadFile(file: RemoteFile, request: DownloadRequest = {}) {
  const path = await localPath(file)
  const currentDownload =
    runningDownloads.get(path) ??
    downloadTo(path, file.address, request).finally(() => runningDownloads.delete(path))
  runningDownloads.set(path, currentDownload)
  await currentDownload
  return path
}

/**
 * Shows a file in the phone's viewer; a browser downloads it. Throws a `PhoneFailure` if no app on the phone can show
 * it.
 */
export async function openFile(path: string) {
  if (!Capacitor.isNativePlatform()) return downloadInBrowser(path)
  const { FileOpener } = await import('@capacitor-community/file-opener')
  const contentType = contentTypes[path.split('.').at(-1)!.toLowerCase()]
  try {
    await uncoverAppWhile(FileOpener.open({ filePath: await fileUriForOtherApps(path), contentType }))
  } catch {
    throw new PhoneFailure('unsupported', '打开失败')
  }
}

const office = 'application/vnd.openxmlformats-officedocument'

/** Content types by file extension. Android doesn't recognise them by itself if the file name contains Chinese. */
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

async function localPath({ address, name = fileName(address), id = address }: RemoteFile) {
  // Shortens a long name from the front: a phone allows 255 bytes, and the viewer needs the extension.
  const file = name.replace(/[/\\]/g, '').slice(-80)
  if (!/^https?:/.test(address) || !file)
    throw new PhoneFailure('missing', '文件下载地址异常，请联系管理员！')
  return `_doc/downloads/${await hashOf(id)}/${file}`
}

async function hashOf(text: string) {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return [...new Uint8Array(digest)].map(byte => byte.toString(16).padStart(2, '0')).join('')
}

async function downloadTo(path: string, address: string, request: DownloadRequest) {
  if (await fileExists(path)) return
  if (Capacitor.isNativePlatform()) return downloadOnPhone(path, address, request)
  const file = await download(address, { ...request, timeout: 120_000 })
  if (!file) throw new PhoneFailure('failed', downloadFailed)
  await mustBeDocument(file)
  await saveFile(path, file)
}

/**
 * Downloads a document to the phone's disk. The file gets its final name only when it is complete: the connection may
 * break, the disk may be full, and the app may close meanwhile.
 */
async function downloadOnPhone(path: string, address: string, request: DownloadRequest) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const directory = Directory.Data
  const folder = path.slice(0, path.lastIndexOf('/'))
  const part = { path: `${path}.part`, directory }
  const timeouts = { connectTimeout: 30_000, readTimeout: 30_000 }
  try {
    // `mkdir` fails if the folder exists.
    await Filesystem.mkdir({ path: folder, directory, recursive: true }).catch(() => {})
    await Filesystem.downloadFile({ ...part, url: new URL(address).href, ...request, ...timeouts })
    if ((await Filesystem.stat(part)).size < maxRefusalSize) await mustBeDocument(await readFile(part.path))
    await Filesystem.rename({ from: part.path, to: path, directory, toDirectory: directory })
  } catch (failure) {
    await Filesystem.deleteFile(part).catch(() => {})
    throw failure instanceof DocumentRefused ? failure : new PhoneFailure('failed', downloadFailed)
  }
}

const maxRefusalSize = 10_000

/**
 * Throws if the file is a message of the server. A server may send such a message with status 200 if it has no document
 * or refuses it.
 */
async function mustBeDocument(file: Blob) {
  if (file.size >= maxRefusalSize) return
  const answer = readJson<DocumentRefused['answer']>(await new Response(file).text())
  if (answer?.code !== undefined) throw new DocumentRefused({ ...answer, code: Number(answer.code) })
}
