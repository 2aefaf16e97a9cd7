import { Capacitor } from '@capacitor/core'
import { fileUri, saveFromBrowser } from './files'

/** Puts a picture of the app's own files into the phone's album; a browser downloads it. Throws when the album refuses. */
export async function saveToAlbum(path: string) {
  if (!Capacitor.isNativePlatform()) {
    saveFromBrowser(path)
    return
  }
  const { Media } = await import('@capacitor-community/media')
  const picture = { path: await fileUri(path) }
  if (Capacitor.getPlatform() === 'ios') {
    await Media.savePhoto(picture)
    return
  }
  // Android takes pictures only into an album of the app's own; making it fails when it exists.
  const name = 'Quendry'
  await Media.createAlbum({ name }).catch(() => {})
  await Media.savePhoto({ ...picture, albumIdentifier: `${(await Media.getAlbumsPath()).path}/${name}` })
}
