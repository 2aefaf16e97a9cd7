export interface ReleaseNotes {
  date: string
  version: string
  title: string
  branchName: string
  /** One numbered line for each change. */
  content: string[]
}

/** The notes of this build. Write new ones for each release. */
export const thisRelease: ReleaseNotes = {
  date: '2026-11-18',
  version: 'V4.3.9.0',
  title: '版本功能介绍',
  branchName: 'origin/main',
  content: [
    '1、登录更稳定，登录信息自动更新；',
    '2、优化商品列表和下料清单的显示；',
    '3、修复已知问题，提升使用体验。',
  ],
}

/** The version of this build as the back-end writes it, without "V". */
export const appVersion = thisRelease.version.slice(1)
