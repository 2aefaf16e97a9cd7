import { Capacitor } from '@capacitor/core'
import { fileUriForOtherApps, downloadInBrowser } from './files'

/** Saves one of the app's own pictures in the phone's album; a browser downloads it. Throws if the album refuses. */
export async function saveToAlbum(path: string) {
  if (!Capacitor.isNativePlatform()) {
    downloadInBrowser(path)
    return
  }
  const { Media } = await import('@capacitor-community/media')
  const picture = { path: await fileUriForOtherApps(path) }
  if (Capacitor.getPlatform() === 'ios') {
    await Media.savePhoto(picture)
    return
  }
  // Android needs an album of the app's own for the picture. `createAlbum` fails if the album already exists.
  const name = 'Quendry'
  await Media.createAlbum({ name }).catch(() => {})
  await Media.savePhoto({ ...picture, albumIdentifier: `${(await Media.getAlbumsPath()).path}/${name}` })
}
