import type { Profile } from '@/core/server/feeds'
import { phoneMaskedInTraining } from '@/core/texts/format'
import { isOfCorvale, userHas } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { byRole, is } from '@/core/user'
import { isHighLevel, isProven } from '@/loyalty/points/accounts'

/** The user's own picture, or the one for all who have none. */
export const pictureOf = (picUrl?: string) => (picUrl?.includes('http') ? picUrl : settings.qdrUserImgURL)

interface Line {
  label: string
  text: string
  /** A tap calls it. */
  phone?: string
}

/** What the card says about its user, below the name. */
export function cardLines(profile: Profile): Line[] {
  const { number = '', mobile, sendQty, balance, cityName, guideName, guideMobile } = profile
  const account = { label: '用户ID：', text: number.length === 11 ? phoneMaskedInTraining(number) : number }
  const phone = (missing: string) => ({ label: '手机号：', text: phoneMaskedInTraining(mobile) || missing })
  const lines = byRole<Line[]>({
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
  !(userHas('isPermitManagePay', false) || isOfCorvale())

/** Whether the user has proved who he is. Nothing when it isn't worth a word: only members of high levels are asked to. */
export function hasProved(profile: Profile) {
  const isAsked = is('member') || (is('projectManager') && userHas('fitCompayType', 'CASH'))
  if (!isAsked) return undefined
  return isProven(profile) || (isHighLevel(profile.levelName) ? false : undefined)
}
