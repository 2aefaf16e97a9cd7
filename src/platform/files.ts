import { Capacitor } from '@capacitor/core'
import type { Directory } from '@capacitor/filesystem'
import { addressByPath, fileAddress } from './file-address'
import { PhoneFailure } from './phone-failure'
import { sendHttpRequest } from './transfer'

// The app's own files have paths that begin with `_doc/` or `_downloads/`. On a phone, they are in the app's private
// folder. In a browser, they stay in memory until the page closes.

const pictureFolder = '_doc/pictures/'

/** The folder in which an Android phone leaves every photo that the app has taken. The phone doesn't delete them. */
export const cameraFolder = '_camera'

const inMemory = new Map<string, Blob>()

const isOwnPath = (path: string) =>
  /^_(doc|downloads|camera)(\/|$)/.test(path) && !path.split('/').includes('..')

/**
 * Saves a picture until it is sent, and returns its path. Needs a `name` only if the server reads the file name.
 * Pictures with the same name don't replace each other.
 */
export function savePictureInApp(picture: Blob, name = '') {
  const uniqueName = Math.random().toString(36).slice(2)
  const type = picture.type === 'image/png' ? 'png' : 'jpg'
  const file = name ? `${uniqueName}/${name.replace(/[/\\]/g, '')}` : uniqueName
  return saveFile(`${pictureFolder}${file}.${type}`, picture)
}

export async function saveFile(path: string, file: Blob) {
  if (!isOwnPath(path)) throw new Error(`${path} is no path of the app's own`)
  if (Capacitor.isNativePlatform()) {
    const { Directory, Filesystem } = await import('@capacitor/filesystem')
    const data = await toBase64(file)
    const { uri } = await Filesystem.writeFile({ path, data, directory: Directory.Data, recursive: true })
    addressByPath.set(path, Capacitor.convertFileSrc(uri))
  } else {
    forgetFile(path)
    inMemory.set(path, file)
    addressByPath.set(path, URL.createObjectURL(file))
  }
  return path
}

/**
 * Returns one of the app's own files, or a file from a server. Throws a `PhoneFailure` if the file is missing or the
 * connection breaks.
 */
export async function readFile(path: string): Promise<Blob> {
  const file = await (path.startsWith('http') ? readFromServer(path) : readOwn(path))
  if (!file) throw new PhoneFailure('missing')
  return file
}

/**
 * Returns nothing if the server has no such file or refuses it. Throws if the connection breaks. The long timeout is
 * for photos on a weak connection.
 */
const readFromServer = (address: string) =>
  sendHttpRequest(address, { timeout: 90_000 }, async answer => {
    if (answer.status === 200) return answer.blob()
    return [403, 404, 410].includes(answer.status) ? undefined : Promise.reject(new Error())
  }).catch(() => Promise.reject(new PhoneFailure('cutOff')))

async function readOwn(path: string) {
  if (!Capacitor.isNativePlatform()) return inMemory.get(path)
  const answer = await fetch(await fileAddressForFrame(path))
  return answer.ok ? answer.blob() : undefined
}

/** Returns the address of a file for an `<iframe>`. Also finds files that were saved before the app's last start. */
export const fileAddressForFrame = async (path: string) =>
  Capacitor.isNativePlatform() ? Capacitor.convertFileSrc(await fileUriForOtherApps(path)) : fileAddress(path)

/** Returns the address of a file for other apps on the phone, and for plugins that pass the file to them. */
export async function fileUriForOtherApps(path: string) {
  if (!Capacitor.isNativePlatform() || !isOwnPath(path)) return fileAddress(path)
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  return (await Filesystem.getUri({ path, directory: Directory.Data })).uri
}

/** `path` can also be a web address. */
export function fileName(path: string) {
  const name = path.split('/').at(-1)!
  if (!path.startsWith('http')) return name
  const [encodedName = ''] = name.split(/[?#]/)
  try {
    return decodeURIComponent(encodedName)
  } catch {
    return encodedName
  }
}

export function downloadInBrowser(path: string) {
  const link = document.createElement('a')
  link.href = fileAddress(path)
  link.download = fileName(path)
  // If the browser shows the file instead of downloading it, the file opens in a new tab, and the app stays open.
  link.target = '_blank'
  link.click()
}

export const fileExists = async (path: string) =>
  Capacitor.isNativePlatform() ? !!(await findOnPhone(path)).type : inMemory.has(path)

export const tryToDeleteFiles = (path: string) => deleteFiles(path).catch(() => {})

/** Deletes a file, or a folder with everything in it. Throws if this fails; a missing file is no error. */
export async function deleteFiles(path: string) {
  if (!isOwnPath(path)) return
  for (const known of knownPathsIn(path)) forgetFile(known)
  if (!Capacitor.isNativePlatform()) return
  const { Filesystem, file, type } = await findOnPhone(path)
  if (type === 'directory') await Filesystem.rmdir({ ...file, recursive: true })
  else if (type) await Filesystem.deleteFile(file)
}

/**
 * Deletes the files in a folder that are older than `age` milliseconds. Does nothing in a browser, where files don't
 * outlast the page.
 */
export async function deleteFilesOlderThan(folder: string, age: number) {
  if (!Capacitor.isNativePlatform()) return
  const { Filesystem, file } = await findOnPhone(folder)
  const { files } = await Filesystem.readdir(file).catch(() => ({ files: [] }))
  for (const { name, mtime } of files)
    if (Date.now() - mtime > age) await tryToDeleteFiles(`${folder}/${name}`)
}

/** Returns the size in bytes. */
export async function folderSize(path: string): Promise<number> {
  if (!Capacitor.isNativePlatform()) return sumOf(knownPathsIn(path).map(known => inMemory.get(known)!.size))
  const { Filesystem, file, type } = await findOnPhone(path)
  if (!type) return 0
  const { files } = await Filesystem.readdir(file)
  const sizes = files.map(entry =>
    entry.type === 'directory' ? folderSize(`${path}/${entry.name}`) : entry.size,
  )
  return sumOf(await Promise.all(sizes))
}

const sumOf = (sizes: number[]) => sizes.reduce((sum, size) => sum + size, 0)

/** Looks for a file or a folder. `type` is missing if there is none. */
async function findOnPhone(path: string) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const file = path.startsWith(cameraFolder)
    ? { path: path.replace(cameraFolder, 'Pictures'), directory: Directory.External }
    : { path, directory: Directory.Data }
  const found = await Filesystem.stat(file).catch(() => undefined)
  return { Filesystem, file, type: found?.type }
}

/**
 * Returns the paths of files that the app has saved since its start: the file at `path`, or all files in the folder
 * `path`.
 */
const knownPathsIn = (path: string) => {
  const folder = path.endsWith('/') ? path : `${path}/`
  return [...addressByPath.keys()].filter(known => known === path || known.startsWith(folder))
}

/** Deletes pictures that the app took before its last start and never sent. Call this once, when the app starts. */
export async function deleteUnsentPictures() {
  await tryToDeleteFiles(pictureFolder)
  await tryToDeleteFiles(cameraFolder)
}

/**
 * Deletes a photo after the app has read it. `address` is what the camera or the album has returned: a copy that the
 * phone has made for the app. Photos in the user's album are never deleted.
 */
export async function deletePhotoCopy(address: string) {
  const [, folder, name] = /\/(files\/Pictures|cache|tmp)\/([^/]+)$/.exec(address) ?? []
  if (!name || !Capacitor.isNativePlatform()) return
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const files: Record<string, { path: string; directory: Directory }> = {
    'files/Pictures': { path: `Pictures/${name}`, directory: Directory.External },
    cache: { path: name, directory: Directory.Cache },
    tmp: { path: name, directory: Directory.Temporary },
  }
  await Filesystem.deleteFile(files[folder!]!).catch(() => {})
}

function forgetFile(path: string) {
  if (inMemory.delete(path)) URL.revokeObjectURL(addressByPath.get(path)!)
  addressByPath.delete(path)
}

const toBase64 = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
