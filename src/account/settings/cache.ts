import { sum } from '@/core/texts/format'
import { choosePriceList } from '@/core/user/staff'
import { cameraFolder, deleteFiles, folderSize } from '@/platform/files'
import { store } from '@/platform/store'

/** Pictures, downloads and whatever else the app has put away. */
const folders = ['_doc', cameraFolder]

export async function cacheSize() {
  const kilobytes = Math.ceil(sum(await Promise.all(folders.map(folderSize))) / 1024)
  return kilobytes > 1024 ? `${(kilobytes / 1024).toFixed(2)}M` : `${kilobytes}Kb`
}

/** The saved accounts go with the files, and so does what was chosen to look at. */
export async function clearCache() {
  await Promise.all(folders.map(deleteFiles))
  store.remove('locationLoginList', 'disAgreeAppDelegateTime', 'isForceInstallWgt', 'artPaintGoodsInfo')
  choosePriceList()
}
