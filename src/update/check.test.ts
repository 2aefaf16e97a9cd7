/*
 * Starts the app against scripted server answers, runs update checks through checkUpdate or the
 * app's own screens, and reads the dialogs and views that follow. A test calls launch first,
 * because it sets the shared app and uses up the app's own first check. The test then sets what
 * the server offers, asks for a check, and lets endPackageLoad decide how the package load ends.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { inView, pressBack, readAlert, screen } from '../../test/app'
import { launchAs, openViewIds } from '../../test/launched'
import { decide, signInAs } from '../../test/sign-in'
import { setQuantity } from '@/buying/material-list'
import { isShown } from '@/core/app/hidden'
import { thisRelease } from '@/core/app/release-notes'
import { settings } from '@/core/app/settings'
import { packageIdsByState } from '@/platform/app-package'
import { choices, questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, sendEvent, openByPath, showPermanentView } from '@/platform/views'
import { checkUpdate } from './check'

const path = '/app/system/setting/getAppVersion'
const latest = '当前版本为最新版本！'
const failedDownload = '下载更新文件失败，请检查网络稍后重试！'
const reinstall = expect.stringContaining('请先卸载后，到应用商城重新下载哦！')

/**
 * A package load shows as an entry in choices, and its answer is the index of the outcome. The
 * rejected promise makes waitFor try again until the load has begun.
 */
async function endPackageLoad(outcome: '更新成功' | '下载失败' | '安装失败' | '安装后无法启动') {
  const choice = await vi.waitFor(() => choices[0] ?? Promise.reject(new Error('No package')))
  choice.answer(choice.options.indexOf(outcome))
}

/**
 * Replaces location.reload before the click, because a real reload would end the test's page.
 * Without one the view stays open, so the last step closes it.
 */
async function restart() {
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const { user } = app
  await user.click(await (await inView('updateLogInfo')).findByRole('button', { name: '立即重启' }))
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  reload.mockRestore()
  closeView('updateLogInfo')
}

let app: Awaited<ReturnType<typeof launchAs>>

/** Starts the app, and waits until its own first check for a new version has ended. */
async function launch(account: string) {
  app = await launchAs(account)
  await vi.waitFor(() => expect(app.sent(path)).not.toEqual([]))
  // Joins the app's first check if it still runs, or starts another. Either way, the alert shows
  // that no check is left running, and the log can be emptied for the test's own requests.
  void checkUpdate()
  expect(await readAlert()).toBe(latest)
  app.world.log.length = 0
}

test('a new version waits until nothing is under way, and runs after the restart', async () => {
  await launch('seller')
  await decide('发布')
  sendEvent('index', 'refreshpage')
  await vi.waitFor(() => expect(choices).toHaveLength(1))
  openByPath({ view: 'page/hotGoods' })
  // The polling for an idle user starts when the load ends, so its timers must already be fake by
  // then.
  vi.useFakeTimers()
  await endPackageLoad('更新成功')
  await vi.advanceTimersByTimeAsync(5000)
  expect(openViewIds()).toEqual(['hotGoods'])
  closeView('hotGoods')
  showPermanentView('cart.html')
  await vi.advanceTimersByTimeAsync(5000)
  expect(openViewIds()).toEqual([])
  showPermanentView('index')
  // Each tap sets the idle count back to zero, and the second that follows has room for two polls
  // of 500 ms, while four in a row are needed. Without a further tap, the next wait completes
  // them.
  for (let taps = 0; taps < 5; taps++) {
    document.body.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(openViewIds()).toEqual([])
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()

  const notes = await inView('updateLogInfo')
  await notes.findByText('1、下料清单支持批量修改数量')
  pressBack()
  expect(openViewIds()).toEqual(['updateLogInfo'])
  await restart()

  // The record is the same as before, but the id of the running package now begins with its
  // version and time, so decideHowToUpdate finds nothing to do.
  void checkUpdate()
  expect(await readAlert()).toBe(latest)
})

test('who asks joins the check under way, and one package is installed', async () => {
  await launch('seller')
  await decide('发布')
  void checkUpdate({ quiet: true })
  void checkUpdate({ quiet: true })
  openByPath({ view: 'page/personal/shezhi' })
  await app.user.click(await screen.findByText('检查更新'))
  await endPackageLoad('更新成功')
  // The user has asked for the check, and reads the result at once, without going back to the home.
  await inView('updateLogInfo')
  // The second quiet call returned at once, and the tap joined the running check and marked it as
  // awaited. So three calls share one request.
  expect(app.sent(path)).toHaveLength(1)
  expect(choices).toEqual([])

  // The package already waits for the restart, so the next check doesn't load it again.
  closeView('updateLogInfo')
  void checkUpdate()
  await inView('updateLogInfo')
})

test('the restart waits for what the user has changed', async () => {
  await launch('seller')
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  openByPath({ view: 'updateLogInfo' })
  const answer = app.world.answer('/app/materialList/add', { delay: Infinity })
  // The answer to the first change is held back, so the second is still unsent when the user taps
  // the button. The restart must wait until both have gone out.
  void setQuantity(2015, 2)
  void setQuantity(2015, 3)
  await app.user.click(await (await inView('updateLogInfo')).findByText('立即重启'))
  await screen.findByText('正在重启...')
  expect(reload).not.toHaveBeenCalled()
  answer()
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  expect(app.sent('/app/materialList/edit/batch')).toHaveLength(1)
})

test('who turns back goes on with the app, and hears of the new version as if he had not asked', async () => {
  await launch('seller')
  await decide('发布')
  const answer = app.world.answer(path, { delay: Infinity })
  void checkUpdate()
  await screen.findByText('正在检查更新...')
  // Going back resolves the promise that races against the check. The cover goes, but the check
  // runs on and is then reported like a quiet one.
  pressBack()
  await vi.waitFor(() => expect(screen.queryByText('正在检查更新...')).toBeNull())
  answer()
  await endPackageLoad('更新成功')
  await inView('updateLogInfo')
  expect(app.sent(path)).toHaveLength(1)
})

test('a failure is told who has asked, and one of the installation everybody', async () => {
  await launch('seller')
  app.world.answer(path, { body: { code: -1, message: '系统维护中' } })
  void checkUpdate()
  expect(await readAlert()).toBe('系统维护中')
  app.world.answer(path, { body: { code: 0, content: null } })
  void checkUpdate()
  expect(await readAlert()).toBe('获取App版本失败!')

  await decide('发布')
  void checkUpdate()
  await endPackageLoad('下载失败')
  expect(await readAlert()).toBe(failedDownload)
  // A failed download isn't urgent, so a quiet check ends without telling it. Awaiting the promise
  // makes sure that nothing can still come.
  const quietly = checkUpdate({ quiet: true })
  await endPackageLoad('下载失败')
  await quietly
  expect(questions).toEqual([])

  void checkUpdate({ quiet: true })
  await endPackageLoad('安装失败')
  expect(await readAlert()).toMatch(/^安装失败\[.+\]：./)
  await vi.waitFor(() => expect(questions[0]?.text).toEqual(reinstall))
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  questions[0]!.answer('yes')
  // The store's page could not be opened: the user reads that its address is in the clipboard, and the app stays open.
  expect(await readAlert()).toMatch(/^已为您复制/)
  expect(open).toHaveBeenCalledOnce()
})

test('a package that can not start is not loaded again', async () => {
  await launch('seller')
  await decide('强制安装')
  void checkUpdate()
  await endPackageLoad('安装后无法启动')
  await restart()
  // The package is now among the failed ones and its version is newer, so the decision is to
  // reinstall. This isn't urgent: the quiet check says nothing, and the next call asks the
  // question.
  await checkUpdate({ quiet: true })
  void checkUpdate()
  await vi.waitFor(() => expect(questions[0]?.text).toEqual(reinstall))
})

test('a package that must be installed is so as often as its record says, and without a limit once', async () => {
  await launch('artcentre')
  const record = {
    appVersion: '4.3.9.0',
    appPath: 'https://example.com/a.zip',
    modifierName: 'isForceInstallWgt',
  }
  const check = (modifierId: number) => {
    app.world.answer(path, { body: { code: 0, content: { ...record, modifierId } } })
    void checkUpdate()
  }
  // With a limit of 2, the stored counts 0 and 1 still allow an installation, even if the package
  // already runs. Each success raises the count.
  for (const count of ['1', '2']) {
    check(2)
    await endPackageLoad('更新成功')
    await restart()
    expect(store.get('isForceInstallWgt')).toBe(count)
  }
  // At a count of 2, the limit of 2 is reached. A limit of 0 allows any count, but a package that
  // already runs is then left alone, or the restarts would have no end.
  for (const modifierId of [2, 0]) {
    check(modifierId)
    expect(await readAlert()).toBe(latest)
  }
})

test('the content server, or the App Store, can take the place of the back-end', async () => {
  await launch('seller')
  await decide('发布')
  isShown.contentServerUpdates = true
  void checkUpdate()
  await endPackageLoad('更新成功')
  // The content server sends no notes about the package.
  await (await inView('updateLogInfo')).findByText(thisRelease.content[0]!)
  closeView('updateLogInfo')

  isShown.appStoreUpdates = true
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  app.world.answer('/app-store', { status: 503 })
  void checkUpdate()
  expect(await readAlert()).toBe('网络连接中断，请重试！')
  void checkUpdate()
  expect(await readAlert()).toMatch(/^QuendryApp已发布新功能：1、.+；！请到AppStore更新哦！$/)
  await vi.waitFor(() => expect(open).toHaveBeenCalledOnce())
  expect(app.sent(path)).toEqual([])
})

test('visitors keep their version, unless they get the new one without a word', async () => {
  await launch('seller')
  await decide('发布')
  await signInAs('visitor')
  await checkUpdate()
  expect(app.sent(path)).toEqual([])
  isShown.exemptUpdates = true
  // For an exempt user, checkUpdate starts the check and drops its result, so even a failed
  // installation, otherwise urgent, isn't told.
  void checkUpdate()
  await endPackageLoad('安装失败')
  await checkUpdate({ quiet: true })
  expect(questions).toEqual([])
})

test('without the company’s key no package is loaded: who asks is led to the store', async () => {
  await launch('seller')
  await decide('发布')
  vi.spyOn(settings, 'takesPackages', 'get').mockReturnValue(false)
  await checkUpdate({ quiet: true })
  expect([choices, questions]).toEqual([[], []])
  void checkUpdate()
  await vi.waitFor(() => expect(questions[0]?.text).toEqual(reinstall))
  expect(choices).toEqual([])
})

test('a phone that runs a package takes others, until the company takes them back', async () => {
  await launch('seller')
  const offerVersion = (appVersion: string) => {
    const content = { appVersion, appPath: 'https://example.com/a.zip', createTime: '2026-12-01 10:00:00' }
    app.world.answer(path, { body: { code: 0, content } })
    void checkUpdate()
  }
  offerVersion('9.1')
  await endPackageLoad('更新成功')
  await restart()
  const { running } = await packageIdsByState()

  // The running package was built without the company's key.
  vi.spyOn(settings, 'takesPackages', 'get').mockReturnValue(false)
  // The setting matters only while no package runs, so this one is loaded all the same.
  offerVersion('9.2')
  await endPackageLoad('更新成功')
  await inView('updateLogInfo')
  closeView('updateLogInfo')
  expect((await packageIdsByState()).next).toMatch(/^9-2/)
  // The waiting 9.2 doesn't belong to this record, so the running 9.1 is set for the next start
  // again. As 9.1 already runs, nothing is loaded.
  offerVersion('9.1')
  expect(await readAlert()).toBe(latest)
  expect(await packageIdsByState()).toMatchObject({ running, next: running })
})
