import type { Profile } from '@/core/server/feeds'
import { phoneMaskedOnTestServer } from '@/core/texts/format'
import { isCorvaleUser, userHas } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { valueForUserRole, is } from '@/core/user'
import { needsIdentityProof, hasProvedIdentity } from '@/loyalty/points/accounts'

export const avatarUrl = (picUrl?: string) => (picUrl?.includes('http') ? picUrl : settings.defaultAvatarUrl)

interface CardLine {
  label: string
  text: string
  /** The number that a tap on the phone icon calls. */
  phone?: string
}

export function userCardLines(profile: Profile): CardLine[] {
  const { number = '', mobile, sendQty, balance, cityName, guideName, guideMobile } = profile
  const account = { label: '用户ID：', text: number.length === 11 ? phoneMaskedOnTestServer(number) : number }
  const phone = (missing: string) => ({ label: '手机号：', text: phoneMaskedOnTestServer(mobile) || missing })
  const lines = valueForUserRole<CardLine[]>({
    seller: [account, phone('未填写')],
    storeHead: [account],
    storeManager: [account],
    member: [
      { label: '导购：', text: guideName || '无', phone: guideMobile },
      { label: '城市：', text: cityName ?? '' },
    ],
    projectManager: seesBalance() ? [account, { label: '预存款：', text: `¥${balance || 0}` }] : [account],
    worker: [account],
    artCentre: [phone('-')],
    administrator: [account],
    deliveryMan: [account, phone('-'), { label: '配送数量:', text: String(sendQty || 0) }],
  })
  return lines ?? [account]
}

const seesBalance = () =>
  userHas('sellerType', 'COMPANY_BOSS', 'SUPERVISOR') ||
  !(userHas('isPermitManagePay', false) || isCorvaleUser())

/**
 * Returns `true` if the user has proved their identity, `false` if the user still must, and nothing if the user doesn't
 * have to. In the last case, the card shows no tag.
 */
export function identityTagState(profile: Profile) {
  const isAsked = is('member') || (is('projectManager') && userHas('fitCompayType', 'CASH'))
  if (!isAsked) return undefined
  return hasProvedIdentity(profile) || (needsIdentityProof(profile.levelName) ? false : undefined)
}
