import { ref } from 'vue'
import { copyText } from '@/core/texts/clipboard'
import { isShown } from '@/core/app/hidden'
import { settings } from '@/core/app/settings'
import type { VersionRecord } from '@/core/user/sign-in'
import { currentUser } from '@/core/user'
import { usePackageAtNextStart, downloadPackage } from '@/platform/app-package'
import { systemName } from '@/platform/device'
import { alert, askYesOrNo, coverAppWhile } from '@/platform/dialogs'
import { openInBrowser, quitApp } from '@/platform/life-cycle'
import { store } from '@/platform/store'
import { openView } from '@/platform/views'
import { waitUntilUserIdle } from './free'
import {
  countForcedInstall,
  decideHowToUpdate,
  resetForcedInstalls,
  isForcedOnCurrentUser,
  newPackageId,
} from './packages'
import { isExemptFromUpdates, packageNotes } from './rules'
import { findAppStoreUpdateQuestion, loadNewestVersion, newestVersionFailureText } from './sources'

declare module '@/platform/store' {
  interface Stored {
    disableMoreLoadWGT: string
  }
}

interface CheckResult {
  tell: () => unknown
  /** The user reads the result even without having asked for the check. */
  isUrgent?: boolean
}

interface Check {
  end: Promise<CheckResult>
  /** A user waits for the check, and the app is covered. */
  isAwaited: boolean
}

const stageText = ref('')
let running: Check | undefined
/** A result that the user reads as soon as nothing else is under way. */
let unreportedResult: CheckResult | undefined

const startCheck = () =>
  (running = {
    isAwaited: false,
    end: installUpdate().finally(() => {
      running = undefined
    }),
  })

/**
 * Looks for a new version of the app and installs it. If a check is already running, a user who asks waits for this
 * one. After a quiet check, the user reads only an urgent result, such as a package that waits for the restart or could
 * not be installed, and only when nothing else is under way.
 */
export async function checkUpdate({ quiet = false } = {}) {
  if (isExemptFromUpdates(currentUser())) return void (isShown.exemptUpdates && !running && startCheck())
  if (quiet) return running ? undefined : reportWhenUserIdle(startCheck())
  // An older version of the app may have left this value.
  store.remove('disableMoreLoadWGT')
  const check = running ?? startCheck()
  if (check.isAwaited) return
  check.isAwaited = true
  // Lets the user go on with the back key: on a slow connection, the check can take minutes.
  let stopWaiting!: () => void
  const stopped = new Promise<void>(resolve => (stopWaiting = resolve))
  const result = await coverAppWhile(Promise.race([check.end, stopped]), () => stageText.value, stopWaiting)
  if (!result) {
    check.isAwaited = false
    return reportWhenUserIdle(check)
  }
  unreportedResult = undefined
  await result.tell()
}

async function reportWhenUserIdle(check: Check) {
  const result = await check.end
  if (!result.isUrgent || check.isAwaited) return
  const isWaiting = unreportedResult !== undefined
  unreportedResult = result
  if (isWaiting) return
  const isFree = await waitUntilUserIdle()
  const { tell } = unreportedResult ?? {}
  unreportedResult = undefined
  if (isFree) await tell?.()
}

const noUpdate: CheckResult = { tell: () => alert('当前版本为最新版本！') }

async function installUpdate(): Promise<CheckResult> {
  stageText.value = '正在检查更新...'
  let record: VersionRecord
  let task: Awaited<ReturnType<typeof decideHowToUpdate>>
  try {
    if (isShown.appStoreUpdates && systemName() === 'iOS') return await checkAppStore()
    record = await loadNewestVersion()
    task = await decideHowToUpdate(record)
  } catch (error) {
    const text = newestVersionFailureText(error)
    return { tell: () => alert(text) }
  }
  const restart = {
    tell: () => openView({ view: 'updateLogInfo', extrasobj: { info: packageNotes(record) } }),
    isUrgent: true,
  }
  if (task === 'restart') return restart
  if (!task) return noUpdate
  if (task === 'reinstall') return { tell: offerReinstall }

  if (task === 'newer') resetForcedInstalls()
  const id = newPackageId(record)
  stageText.value = '正在下载...'
  try {
    await downloadPackage(id, record.appPath ?? '')
  } catch {
    return { tell: () => alert('下载更新文件失败，请检查网络稍后重试！') }
  }

  stageText.value = '正在安装...'
  const isForced = isForcedOnCurrentUser(record)
  try {
    await usePackageAtNextStart(id)
  } catch (error) {
    const { code = -1, message } = error as { code?: string; message: string }
    const tell = async () => {
      await alert(`安装失败[${code}]：${message}`)
      if (!isForced) await offerReinstall()
    }
    return { tell, isUrgent: true }
  }
  if (isForced) countForcedInstall()
  return restart
}

/**
 * Asks the user to install the app again from the store, and opens the store's page. An Android app then closes, but
 * only if the page has opened.
 */
async function offerReinstall() {
  const isPhoneFromApple = systemName() === 'iOS'
  const shop = isPhoneFromApple ? 'AppStore' : '应用商城'
  const question = `QuendryApp已发布新功能版本！请先卸载后，到${shop}重新下载哦！`
  if ((await askYesOrNo(question, { yes: '知道了' })) !== 'yes') return
  const address = isPhoneFromApple ? settings.appStorePage : settings.downloadPageUrl
  if (await openInBrowser(address)) {
    if (!isPhoneFromApple) await quitApp()
  } else if (await copyText(address, ''))
    await alert('已为您复制Quendry下载地址，请打开浏览器地址栏粘贴搜索！')
}

async function checkAppStore(): Promise<CheckResult> {
  const question = await findAppStoreUpdateQuestion()
  if (!question) return noUpdate
  const tell = async () => {
    const answer = await askYesOrNo(question, { no: '暂不更新', yes: '去更新' })
    if (answer === 'yes') await openInBrowser(settings.appStorePage)
  }
  return { tell, isUrgent: true }
}
