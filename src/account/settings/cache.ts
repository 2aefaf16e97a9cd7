import { choosePriceList } from '@/core/staff'
import { deleteFiles, folderSize } from '@/platform/files'
import { store } from '@/platform/store'

/** Pictures, downloads and whatever else the app has put away. */
const folder = '_doc'

export async function cacheSize() {
  const kilobytes = Math.ceil((await folderSize(folder)) / 1024)
  return kilobytes > 1024 ? `${(kilobytes / 1024).toFixed(2)}M` : `${kilobytes}Kb`
}

/** The saved accounts go with the files, and so does what was chosen to look at. */
export async function clearCache() {
  await deleteFiles(folder)
  store.remove('locationLoginList', 'disAgreeAppDelegateTime', 'isForceInstallWgt', 'artPaintGoodsInfo')
  choosePriceList()
}
