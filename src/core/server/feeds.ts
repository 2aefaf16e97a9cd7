import { computed, shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { ProductLine } from '../trade/art-lines'
import type { intentDepositSku } from '../trade/constants'
import { unlessRefused } from './refusals'
import { ignoreFailure, orNothing, post, Refusal, withFreshToken, type Page } from './request'
import { saveLoginInfoWithName } from '../user/sign-in'
import { is, me, meAsUserID, signedInUser, userId } from '../user'

// What several screens show of the signed-in user.

/**
 * An answer that several screens share: whoever asks while a question is on its way waits for the same reply. It
 * counts only for the user who was signed in when it was asked; `keep` puts it away.
 */
export function feed<T>(ask: () => Promise<T>, keep?: (content: T) => void) {
  const answer = shallowRef<{ user: string; content: T }>()
  let running: { user: string; reply: Promise<T | undefined> } | undefined

  async function question(user: string) {
    const content = await withFreshToken(ask).finally(() => running?.user === user && (running = undefined))
    if (signedInUser() !== user) return undefined
    answer.value = { user, content }
    keep?.(content)
    return content
  }

  /** Asks the server. Throws as requests do; nothing comes back when somebody else has signed in meanwhile. */
  function load() {
    const user = signedInUser()
    if (running?.user !== user) running = { user, reply: question(user) }
    return running.reply
  }

  /** Asks after a change: a question that was on its way before may have missed it, so another one follows. */
  async function renew() {
    const user = signedInUser()
    if (running?.user === user) await Promise.allSettled([running.reply])
    return signedInUser() === user ? load() : undefined
  }

  return {
    /** The last answer for the present user; a failure leaves it. */
    data: computed(() => (answer.value?.user === signedInUser() ? answer.value.content : undefined)),
    load,
    renew,
    /** Renews it in the background: nobody hears of a failure. */
    refresh: () => void renew().catch(ignoreFailure),
  }
}

/** The user's card. */
export interface Profile {
  name?: string
  /** The account's number. */
  number?: string
  mobile?: string
  picUrl?: string
  cityId?: number
  cityName?: string
  guideName?: string
  guideMobile?: string
  balance?: number
  /** Coins. */
  lb?: number
  cashCouponQty?: number
  productCouponQty?: number
  /** Whether today's sign-in is still open. */
  canSign?: boolean
  isRealAuthentication?: boolean | string
  levelName?: string
  /** Deliveries of a delivery man. */
  sendQty?: number
}

const askProfile = () => post<Profile | undefined>('/app/user/homepage', me())

export const profile = feed(askProfile, content => {
  if (!content) return
  const { mobile, name } = content
  saveLoginInfoWithName(content)
  if (mobile) store.set('mobile', mobile)
  // Customers are their own customer: new addresses begin with their name and phone.
  if (is('member', 'projectManager'))
    store.set('customerInfo', {
      cusId: userId(),
      cusPhone: mobile || undefined,
      cusName: name || undefined,
    })
})

/** Loads the card for a user who opens a screen with it: he reads why the server refuses it. */
export const showProfile = () =>
  orNothing(() => unlessRefused(profile.renew(), ({ message }) => toast(message)))

export interface Unread {
  logisticMsg?: number
  notifyMsg?: number
}

const unread = feed(() => post<Unread | undefined>('/app/user/message/unread/number', me()))
export const refreshUnread = unread.refresh
export const unreadMessages = computed(() => {
  const { logisticMsg, notifyMsg } = unread.data.value ?? {}
  return { deliveries: Number(logisticMsg) || 0, notices: Number(notifyMsg) || 0 }
})
export const hasUnread = computed(() => Object.values(unreadMessages.value).some(count => count > 0))

/** How many material lists of his workers wait for a project manager. */
const audits = feed(() => {
  const fields = { ...meAsUserID(), status: 1, page: 1, size: 5 }
  return post<Page<unknown> | undefined>('/app/material/audit/manager/list', fields)
})
export const refreshPendingAudits = audits.refresh
export const pendingAudits = computed(() => Number(audits.data.value?.total) || 0)

/** What the user may see and do in the art-paint business; `configArtInfo` in the store and in many extras. */
export type ArtRights = {
  /** Which working steps he may add or leave out. */
  [key: `isChangePrice-${string}`]: number | string | undefined
  /** The product lines whose orders he follows, joined by commas. The two rights after it count only with a line. */
  companyFlag?: string
  showAppData?: boolean
  showJmsData?: boolean
  /** Pays what was left for finance. */
  unpaidinfo?: boolean
} & { [Line in ProductLine as `dispatch_${Line}`]?: boolean } & {
  [Line in ProductLine | typeof intentDepositSku]?: string
}

declare module '@/platform/store' {
  interface Stored {
    configArtInfo: ArtRights
  }
}

export const artRights = feed(
  async () => {
    // Nobody may go on with the rights of a former user.
    store.remove('configArtInfo')
    const path = '/app/artLacquer/getFwPayProportionConfigure'
    const rights = await post<ArtRights | undefined>(path, me())
    if (!rights) throw new Refusal({ code: 0, content: rights })
    return rights
  },
  rights => store.set('configArtInfo', rights),
)

/** The user's rights in the art-paint business as far as they are known. */
export const knownArtRights = () => artRights.data.value ?? store.record('configArtInfo')
