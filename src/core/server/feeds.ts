import { computed, shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { ProductLine } from '../trade/art-lines'
import type { intentDepositSku } from '../trade/constants'
import { answerUnlessRefused } from './refusals'
import { ignoreFailure, orNothing, post, Refusal, readWithFreshToken, type ListPage } from './request'
import { saveAccountOwnerName } from '../user/sign-in'
import { is, me, meAsUserID, uniqueUserId, userId } from '../user'

// Data of the signed-in user that several screens show.

/**
 * Shares one answer between several screens. If a screen asks while a request is running, it gets the same answer. An
 * answer only counts for the user who was signed in at the time of the request. `keep` stores it.
 */
export function shareAnswer<T>(ask: () => Promise<T>, keep?: (content: T) => void) {
  const answer = shallowRef<{ user: string; content: T }>()
  let running: { user: string; reply: Promise<T | undefined> } | undefined

  async function question(user: string) {
    const content = await readWithFreshToken(ask).finally(
      () => running?.user === user && (running = undefined),
    )
    if (uniqueUserId() !== user) return undefined
    answer.value = { user, content }
    keep?.(content)
    return content
  }

  /** Throws if the request fails. Returns `undefined` if another user has signed in meanwhile. */
  function load() {
    const user = uniqueUserId()
    if (running?.user !== user) running = { user, reply: question(user) }
    return running.reply
  }

  /**
   * Asks again after a change. A request that is already running may have missed the change, so another one follows.
   */
  async function renew() {
    const user = uniqueUserId()
    if (running?.user === user) await Promise.allSettled([running.reply])
    return uniqueUserId() === user ? load() : undefined
  }

  return {
    /** The last answer for the signed-in user. It stays when a later request fails. */
    data: computed(() => (answer.value?.user === uniqueUserId() ? answer.value.content : undefined)),
    load,
    renew,
    /** Asks again in the background. The user reads nothing if this fails. */
    refresh: () => void renew().catch(ignoreFailure),
  }
}

/** The data on the signed-in user's card. */
export interface Profile {
  name?: string
  /** The number of the user's account. Staff can sign in with it. */
  number?: string
  mobile?: string
  picUrl?: string
  cityId?: number
  cityName?: string
  guideName?: string
  guideMobile?: string
  balance?: number
  /** How many coins the user has. */
  lb?: number
  cashCouponQty?: number
  productCouponQty?: number
  /** The user can still sign in today to collect coins. */
  canSign?: boolean
  isRealAuthentication?: boolean | string
  levelName?: string
  /** How many deliveries the driver has (配送数量). */
  sendQty?: number
}

const askProfile = () => post<Profile | undefined>('/app/user/homepage', me())

export const profile = shareAnswer(askProfile, content => {
  if (!content) return
  const { mobile, name } = content
  saveAccountOwnerName(content)
  if (mobile) store.set('mobile', mobile)
  // Customers order for themselves, so new addresses begin with their own name and phone.
  if (is('member', 'projectManager'))
    store.set('customerInfo', {
      cusId: userId(),
      cusPhone: mobile || undefined,
      cusName: name || undefined,
    })
})

/** Loads the signed-in user's card. If the server refuses, the user reads why. Any failure returns `undefined`. */
export const loadOwnProfile = () =>
  orNothing(() => answerUnlessRefused(profile.renew(), ({ message }) => toast(message)))

export interface UnreadCounts {
  logisticMsg?: number
  notifyMsg?: number
}

const unreadCounts = shareAnswer(() =>
  post<UnreadCounts | undefined>('/app/user/message/unread/number', me()),
)
export const refreshUnreadMessages = unreadCounts.refresh
export const unreadMessageCounts = computed(() => {
  const { logisticMsg, notifyMsg } = unreadCounts.data.value ?? {}
  return { deliveries: Number(logisticMsg) || 0, notices: Number(notifyMsg) || 0 }
})
export const hasUnreadMessages = computed(() =>
  Object.values(unreadMessageCounts.value).some(count => count > 0),
)

/** Loads the lists of materials that a project manager has yet to check. The app only shows how many there are. */
const pendingAuditPage = shareAnswer(() => {
  const fields = { ...meAsUserID(), status: 1, page: 1, size: 5 }
  return post<ListPage<unknown> | undefined>('/app/material/audit/manager/list', fields)
})
export const refreshPendingAudits = pendingAuditPage.refresh
export const pendingAuditCount = computed(() => Number(pendingAuditPage.data.value?.total) || 0)

/** What the user may see and do in the art-paint business. The store and many extras hold it as `configArtInfo`. */
export type ArtRights = {
  /**
   * Whether the user may add or leave out steps of the work, and so change the price. The key ends with the product
   * line; 0 means neither, 1 only add, 2 only leave out, any other number both.
   */
  [key: `isChangePrice-${string}`]: number | string | undefined
  /**
   * The product lines whose orders the user follows, joined by commas. If there are none, the app ignores `showAppData`
   * and `showJmsData`.
   */
  companyFlag?: string
  /** True if the user sees all orders in the user's line of business. */
  showAppData?: boolean
  /** True if the user sees the design orders, and in the art-paint centre all repairs. */
  showJmsData?: boolean
  /** True if the user settles the payments that were left to the finance department. */
  unpaidinfo?: boolean
} & { [Line in ProductLine as `dispatch_${Line}`]?: boolean } & {
  [Line in ProductLine | typeof intentDepositSku]?: string
}

declare module '@/platform/store' {
  interface Stored {
    configArtInfo: ArtRights
  }
}

export const artRights = shareAnswer(
  async () => {
    // The rights of an earlier user must not stay if the request fails.
    store.remove('configArtInfo')
    const path = '/app/artLacquer/getFwPayProportionConfigure'
    const rights = await post<ArtRights | undefined>(path, me())
    if (!rights) throw new Refusal({ code: 0, content: rights })
    return rights
  },
  rights => store.set('configArtInfo', rights),
)

/** Returns the last answer, or what the phone has stored, without asking the server. */
export const knownArtRights = () => artRights.data.value ?? store.record('configArtInfo')
