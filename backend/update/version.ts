/*
 * Holds one record of the newest app version and sends it in three shapes: to the app, to the
 * content pages and as an app-store lookup. The outbox entry publishes the next version by
 * changing that record in place, so all three answers change together.
 */
import { appVersion, thisRelease } from '../../src/core/app/release-notes'
import type { VersionRecord } from '../../src/core/user/sign-in/app-version'
import { addToOutbox } from '../outbox'
import { records, serverTimeText, type Area } from '../world'

/** The newest package of the app. At first, it is the version that is running. */
const newest = records((): VersionRecord => ({
  appVersion,
  appPath: '',
  appInfo: '',
  createTime: `${thisRelease.date} 09:00:00`,
  modifierName: '',
  modifierId: 0,
}))

/**
 * Raises only the last group of digits and carries nothing over: 2.4.9 becomes 2.4.10.
 */
const nextVersion = appVersion.replace(/\d+$/, last => String(Number(last) + 1))

export const main: Area = server => {
  const { world } = server

  // The argument ends up in modifierName, where the second action puts isForceInstallWgt. The
  // plain action sets it back to empty.
  const publish = (modifierName = '') =>
    Object.assign(newest(world), {
      appVersion: nextVersion,
      appPath: `https://packages.example.com/quendry-${nextVersion}.zip`,
      appInfo: '1、下料清单支持批量修改数量；2、修复部分手机无法保存图片的问题；',
      createTime: serverTimeText(world),
      modifierName,
    })
  addToOutbox(world, `新版本 ${nextVersion} 待发布`, {
    发布: () => void publish(),
    强制安装: () => void publish('isForceInstallWgt'),
  })

  server.route('/app/system/setting/getAppVersion', { fields: ['type'], open: true }, () => newest(world))
}

export const content: Area = server =>
  server.app.post('/index.php/ApiCms/appVersion', context => {
    const { appVersion, appPath } = newest(server.world)
    return context.json({ code: 0, app: { appversion: appVersion, appPath } })
  })

export const services: Area = server =>
  server.app.post('/app-store', context => {
    const { appVersion, appInfo } = newest(server.world)
    return context.json({ resultCount: 1, results: [{ version: appVersion, releaseNotes: appInfo }] })
  })
