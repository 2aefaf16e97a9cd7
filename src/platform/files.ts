import { Capacitor } from '@capacitor/core'
import type { Directory } from '@capacitor/filesystem'
import { addresses, fileAddress } from './file-address'
import { PhoneFailure } from './phone-failure'
import { transfer } from './transfer'

// The app's own files, under paths that begin with `_doc/` or `_downloads/`. On the phone they stand in the app's
// private folder, in a browser in memory until the page closes.

const pictures = '_doc/pictures/'

/** Here an Android phone's camera leaves each photo that the app has asked for, for good. */
export const cameraFolder = '_camera'

const inMemory = new Map<string, Blob>()

const isOwn = (path: string) => /^_(doc|downloads|camera)(\/|$)/.test(path) && !path.split('/').includes('..')

/**
 * Keeps a picture until it is sent, and gives its path. A name may be chosen where the server reads it; another picture
 * of the same name leaves the first as it is.
 */
export function savePicture(picture: Blob, name = '') {
  const own = Math.random().toString(36).slice(2)
  const type = picture.type === 'image/png' ? 'png' : 'jpg'
  const file = name ? `${own}/${name.replace(/[/\\]/g, '')}` : own
  return saveFile(`${pictures}${file}.${type}`, picture)
}

export async function saveFile(path: string, file: Blob) {
  if (!isOwn(path)) throw new Error(`${path} is no path of the app's own`)
  if (Capacitor.isNativePlatform()) {
    const { Directory, Filesystem } = await import('@capacitor/filesystem')
    const data = await toBase64(file)
    const { uri } = await Filesystem.writeFile({ path, data, directory: Directory.Data, recursive: true })
    addresses.set(path, Capacitor.convertFileSrc(uri))
  } else {
    forget(path)
    inMemory.set(path, file)
    addresses.set(path, URL.createObjectURL(file))
  }
  return path
}

/** A file of the app's own, or one that lies on a server: on a weak line a photo takes its time. */
export async function readFile(path: string): Promise<Blob> {
  const file = await (path.startsWith('http') ? readFromServer(path) : readOwn(path))
  if (!file) throw new PhoneFailure('missing')
  return file
}

/** Nothing when the server doesn't have it: that is no broken line. */
const readFromServer = (address: string) =>
  transfer(address, { timeout: 90_000 }, async answer => {
    if (answer.status === 200) return answer.blob()
    return [403, 404, 410].includes(answer.status) ? undefined : Promise.reject(new Error())
  }).catch(() => Promise.reject(new PhoneFailure('cutOff')))

async function readOwn(path: string) {
  if (!Capacitor.isNativePlatform()) return inMemory.get(path)
  const answer = await fetch(await frameAddress(path))
  return answer.ok ? answer.blob() : undefined
}

/** For a frame: where the page finds a file, also one that an earlier run of the app has saved. */
export const frameAddress = async (path: string) =>
  Capacitor.isNativePlatform() ? Capacitor.convertFileSrc(await fileUri(path)) : fileAddress(path)

/** For other apps on the phone, and for what hands a file to them. */
export async function fileUri(path: string) {
  if (!Capacitor.isNativePlatform() || !isOwn(path)) return fileAddress(path)
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  return (await Filesystem.getUri({ path, directory: Directory.Data })).uri
}

/** What a file is called, by its path or its address on a server. */
export function fileName(path: string) {
  const name = path.split('/').at(-1)!
  if (!path.startsWith('http')) return name
  const [written = ''] = name.split(/[?#]/)
  try {
    return decodeURIComponent(written)
  } catch {
    return written
  }
}

/** In a browser: saves one of the app's own files where the user finds it. */
export function saveFromBrowser(path: string) {
  const link = document.createElement('a')
  link.href = fileAddress(path)
  link.download = fileName(path)
  // A browser that doesn't download it shows it beside the app, not in its place.
  link.target = '_blank'
  link.click()
}

export const fileExists = async (path: string) =>
  Capacitor.isNativePlatform() ? !!(await findOnPhone(path)).type : inMemory.has(path)

/** Deletes a file, or a folder with all it holds. Nobody hears of a failure. */
export const deleteLocalFileOrDirectory = (path: string) => deleteFiles(path).catch(() => {})

/** The same for a user who waits for it. What is not there needs no deletion. */
export async function deleteFiles(path: string) {
  if (!isOwn(path)) return
  for (const known of filesIn(path)) forget(known)
  if (!Capacitor.isNativePlatform()) return
  const { Filesystem, file, type } = await findOnPhone(path)
  if (type === 'directory') await Filesystem.rmdir({ ...file, recursive: true })
  else if (type) await Filesystem.deleteFile(file)
}

/** Deletes what has lain in a folder for longer than that, in milliseconds. In a browser nothing outlasts the page. */
export async function deleteOlder(folder: string, age: number) {
  if (!Capacitor.isNativePlatform()) return
  const { Filesystem, file } = await findOnPhone(folder)
  const { files } = await Filesystem.readdir(file).catch(() => ({ files: [] }))
  for (const { name, mtime } of files)
    if (Date.now() - mtime > age) await deleteLocalFileOrDirectory(`${folder}/${name}`)
}

/** How many bytes a folder of the app's own holds. */
export async function folderSize(path: string): Promise<number> {
  if (!Capacitor.isNativePlatform()) return total(filesIn(path).map(known => inMemory.get(known)!.size))
  const { Filesystem, file, type } = await findOnPhone(path)
  if (!type) return 0
  const { files } = await Filesystem.readdir(file)
  const sizes = files.map(entry =>
    entry.type === 'directory' ? folderSize(`${path}/${entry.name}`) : entry.size,
  )
  return total(await Promise.all(sizes))
}

const total = (sizes: number[]) => sizes.reduce((sum, size) => sum + size, 0)

/** The type is missing when nothing stands there. */
async function findOnPhone(path: string) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const file = path.startsWith(cameraFolder)
    ? { path: path.replace(cameraFolder, 'Pictures'), directory: Directory.External }
    : { path, directory: Directory.Data }
  const found = await Filesystem.stat(file).catch(() => undefined)
  return { Filesystem, file, type: found?.type }
}

/** The known files under a path, which is one of them or a folder. */
const filesIn = (path: string) => {
  const folder = path.endsWith('/') ? path : `${path}/`
  return [...addresses.keys()].filter(known => known === path || known.startsWith(folder))
}

/** Once, when the app starts: pictures that the last run took and never sent. */
export async function clearLeftovers() {
  await deleteLocalFileOrDirectory(pictures)
  await deleteLocalFileOrDirectory(cameraFolder)
}

/**
 * Deletes a photo that the app has read, by the address that camera or album gave: the phone has written this file for the
 * app alone. It is looked for nowhere but in the app's own folders, never in the album.
 */
export async function deletePhoto(address: string) {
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

function forget(path: string) {
  if (inMemory.delete(path)) URL.revokeObjectURL(addresses.get(path)!)
  addresses.delete(path)
}

const toBase64 = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
