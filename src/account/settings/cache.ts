import { sum } from '@/core/texts/format'
import { choosePriceList } from '@/core/user/staff'
import { cameraFolder, deleteFiles, folderSize } from '@/platform/files'
import { store } from '@/platform/store'

/** The folders with pictures, downloads and all other files of the app. */
const folders = ['_doc', cameraFolder]

/** Returns the size of the stored files as a text, such as "12Kb". */
export async function measureCache() {
  const kilobytes = Math.ceil(sum(await Promise.all(folders.map(folderSize))) / 1024)
  return kilobytes > 1024 ? `${(kilobytes / 1024).toFixed(2)}M` : `${kilobytes}Kb`
}

/** Deletes the stored files and the saved accounts, and shows the prices of the user's own store again. */
export async function clearCache() {
  await Promise.all(folders.map(deleteFiles))
  store.remove('locationLoginList', 'disAgreeAppDelegateTime', 'isForceInstallWgt', 'artPaintGoodsInfo')
  choosePriceList()
}
