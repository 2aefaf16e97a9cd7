/*
 * Builds the groups of rows for the settings screen and the agreements screen. The lists are
 * functions, so the conditions under `shown` are read again on each call and follow the current
 * user. Only the rows for the notes are built once, when the module loads, because they depend on
 * nothing but `notesByType`.
 */
import type { Target } from '@/core/app/destinations'
import { isShown } from '@/core/app/hidden'
import { settings } from '@/core/app/settings'
import { hasShopPart } from '@/core/user'
import { checkUpdate } from '@/update/check'
import { visibleEntries } from '../blocks'
import type { CentreEntry } from '../groups'
import { notesByType } from './notes'

// The rows of the settings and of 协议与说明. Each row says which users see it.

export const settingsRows = () => ownRows().map(visibleEntries)
export const agreementRows = () => [visibleEntries(agreements()), notesRows]

/**
 * `checkUpdate` stands inside a function, so that building the list doesn't start a check.
 */
const ownRows = (): CentreEntry[][] => [
  [
    { title: '个人资料', icon: 'contact-o', to: { view: 'page/personal/oneSetup' } },
    { title: '账号与安全', icon: 'shield-o', to: { view: 'page/personal/accountSafe' } },
    { title: '地址管理', icon: 'location-o', shown: hasShopPart('deliveries') },
    {
      title: '切换账号',
      icon: 'exchange',
      to: { view: 'page/personal/changeAccount', extrasobj: { titleName: '切换账号' } },
    },
  ],
  [
    { title: '意见反馈', icon: 'comment-o', to: { view: 'page/personal/teasing' } },
    { title: '协议与说明', icon: 'description-o', to: { view: 'page/personal/qdrDelegate' } },
    { title: '用户协议', icon: 'orders-o', to: { view: 'page/agreement' } },
    { title: '检查更新', icon: 'upgrade', to: () => void checkUpdate() },
    { title: '更新日志', icon: 'records-o', to: { view: 'updateLog' }, shown: isShown.releaseNotes },
    { title: '关于Quendry', icon: 'info-o', to: { view: 'page/about', id: 'aboutme' } },
  ],
]

const agreements = (): CentreEntry[] => [
  { title: '用户注册协议', to: { view: 'page/agreement', extrasobj: { page: 'agreement' } } },
  { title: '门店推广协议', to: { view: 'page/cooperateDelegate' } },
  { title: '隐私政策', to: webPage('隐私政策', settings.privacyPolicyUrl) },
  { title: '会员积分政策', shown: isShown.pointsPolicy },
]

const webPage = (title: string, apiUrl: string): Target => ({ view: 'qdrWeb', extrasobj: { apiUrl, title } })

/**
 * The key in `notesByType` travels along as `type`, and the notes screen uses it to choose its
 * notices: the row 退换货注意事项 opens `qdrTips` with `{ type: 'goods' }`.
 */
const notesRows = Object.entries(notesByType).map(([type, { title }]): CentreEntry => ({
  title,
  to: { view: 'page/personal/qdrTips', extrasobj: { type } },
}))
