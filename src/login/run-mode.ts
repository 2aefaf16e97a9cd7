import { settings } from '@/core/app/settings'

/** The back-ends by the modes in which testers run the app. */
export const servers = {
  正式: settings.qdrServerUrlRelease,
  测试: settings.qdrServerUrlBeta,
  培训: settings.qdrServerUrlTraining,
  指定: settings.qdrServerUrlTest,
}
export type Mode = keyof typeof servers | '开发'

/** Tells to which server the app sends logins. */
export function describeMode() {
  const [mode = '开发'] = Object.entries(servers).find(([, address]) => address === settings.serverUrl) ?? []
  return `当前为：【${mode}】模式`
}
