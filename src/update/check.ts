import { ref } from 'vue'
import { copyText } from '@/core/texts/clipboard'
import { isShown } from '@/core/app/hidden'
import { settings } from '@/core/app/settings'
import type { VersionRecord } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { installPackage, loadPackage } from '@/platform/app-package'
import { systemName } from '@/platform/device'
import { alert, confirm, whileWaiting } from '@/platform/dialogs'
import { openOutside, quitApp } from '@/platform/life-cycle'
import { store } from '@/platform/store'
import { openview } from '@/platform/views'
import { untilFree } from './free'
import { countInstall, findTask, forgetInstalls, mustInstall, newId } from './packages'
import { isExempt, notesOf } from './rules'
import { findInAppStore, newestVersion, newestVersionFailure } from './sources'

declare module '@/platform/store' {
  interface Stored {
    disableMoreLoadWGT: string
  }
}

/** How a check has ended. */
interface Ending {
  tell: () => unknown
  /** Also who has not asked must know. */
  isForAll?: boolean
}

interface Check {
  end: Promise<Ending>
  /** Somebody waits for it, with the app covered. */
  isAsked: boolean
}

/** What the user reads while he waits. */
const stage = ref('')
let running: Check | undefined
/** What the user hears of as soon as he has nothing under way. */
let untold: Ending | undefined

const begin = () =>
  (running = {
    isAsked: false,
    end: update().finally(() => {
      running = undefined
    }),
  })

/**
 * Brings the app up to date, once at a time. A quiet check is heard of only when a package waits for the restart or could
 * not be installed, and not before the user has nothing under way. Who asks joins one that is going on.
 */
export async function checkUpdate({ quiet = false } = {}) {
  if (isExempt(currentUser())) return void (isShown.exemptUpdates && !running && begin())
  if (quiet) return running ? undefined : tellWhenFree(begin())
  // A former version may have left it.
  store.remove('disableMoreLoadWGT')
  const check = running ?? begin()
  if (check.isAsked) return
  check.isAsked = true
  // On a weak line it takes minutes: who turns back meanwhile goes on with the app.
  let lift!: () => void
  const lifted = new Promise<void>(resolve => (lift = resolve))
  const ending = await whileWaiting(Promise.race([check.end, lifted]), () => stage.value, lift)
  if (!ending) {
    check.isAsked = false
    return tellWhenFree(check)
  }
  untold = undefined
  await ending.tell()
}

async function tellWhenFree(check: Check) {
  const ending = await check.end
  if (!ending.isForAll || check.isAsked) return
  const isWaiting = untold !== undefined
  untold = ending
  if (isWaiting) return
  const isFree = await untilFree()
  const { tell } = untold ?? {}
  untold = undefined
  if (isFree) await tell?.()
}

const isNewest: Ending = { tell: () => alert('当前版本为最新版本！') }

async function update(): Promise<Ending> {
  stage.value = '正在检查更新...'
  let record: VersionRecord
  let task: Awaited<ReturnType<typeof findTask>>
  try {
    if (isShown.appStoreUpdates && systemName() === 'iOS') return await lookIntoAppStore()
    record = await newestVersion()
    task = await findTask(record)
  } catch (error) {
    const text = newestVersionFailure(error)
    return { tell: () => alert(text) }
  }
  const restart = {
    tell: () => openview({ view: 'updateLogInfo', extrasobj: { info: notesOf(record) } }),
    isForAll: true,
  }
  if (task === 'restart') return restart
  if (!task) return isNewest
  if (task === 'reinstall') return { tell: offerReinstall }

  if (task === 'newer') forgetInstalls()
  const id = newId(record)
  stage.value = '正在下载...'
  try {
    await loadPackage(id, record.appPath ?? '')
  } catch {
    return { tell: () => alert('下载更新文件失败，请检查网络稍后重试！') }
  }

  stage.value = '正在安装...'
  const isForced = mustInstall(record)
  try {
    await installPackage(id)
  } catch (error) {
    const { code = -1, message } = error as { code?: string; message: string }
    const tell = async () => {
      await alert(`安装失败[${code}]：${message}`)
      if (!isForced) await offerReinstall()
    }
    return { tell, isForAll: true }
  }
  if (isForced) countInstall()
  return restart
}

/** The app stays open until the page stands that the user needs next. */
async function offerReinstall() {
  const isPhoneFromApple = systemName() === 'iOS'
  const shop = isPhoneFromApple ? 'AppStore' : '应用商城'
  const question = `QuendryApp已发布新功能版本！请先卸载后，到${shop}重新下载哦！`
  if ((await confirm(question, { yes: '知道了' })) !== 'yes') return
  const address = isPhoneFromApple ? settings.appStorePage : settings.qdrLoadAppURL
  if (await openOutside(address)) {
    if (!isPhoneFromApple) await quitApp()
  } else if (await copyText(address, ''))
    await alert('已为您复制Quendry下载地址，请打开浏览器地址栏粘贴搜索！')
}

async function lookIntoAppStore(): Promise<Ending> {
  const question = await findInAppStore()
  if (!question) return isNewest
  const tell = async () => {
    const answer = await confirm(question, { no: '暂不更新', yes: '去更新' })
    if (answer === 'yes') await openOutside(settings.appStorePage)
  }
  return { tell, isForAll: true }
}
