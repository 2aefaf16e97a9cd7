import { settings } from '@/core/app/settings'

/** The addresses of the servers. Testers choose one by its mode. */
export const serverUrls = {
  正式: settings.releaseServerUrl,
  测试: settings.testServerUrl,
  培训: settings.trainingServerUrl,
  指定: settings.collectionTestServerUrl,
}
export type ServerMode = keyof typeof serverUrls | '开发'

/** Returns a text that names the server to which the app sends logins. */
export function serverModeText() {
  const [mode = '开发'] =
    Object.entries(serverUrls).find(([, address]) => address === settings.serverUrl) ?? []
  return `当前为：【${mode}】模式`
}
