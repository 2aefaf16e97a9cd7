import { computed, ref, shallowRef, type Ref } from 'vue'
import { isAgreePrivacy } from '@/core/user/privacy'
import { failureText } from '@/core/server/request'
import { toast } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { PhoneFailure } from '@/platform/phone-failure'
import { consent } from '@/platform/permissions'
import type { Position as PhonePosition } from '@/platform/position'
import { useView } from '@/platform/use-view'
import { isRough, type Point } from './points'

/** Where the user is, or says that he was. */
export interface Here extends Point {
  /** All of it in one text. */
  addresses: string
  /** The nearest building. */
  poi?: string
  province?: string
  city?: string
}

/** Where the phone has found itself. */
export type FoundHere = Here & PhonePosition

/** One search for the phone. */
export interface Look {
  /** The screen looks by itself: it asks nothing, and keeps to itself what goes wrong. */
  isQuiet: boolean
}

interface Steps {
  /** Android users read it before the phone is looked for: what the position is for. */
  reason?: string
  /** What is needed besides the position, at the same time. */
  beside?: () => Promise<unknown>
  /** What the new position decides. */
  after?: () => Promise<unknown>
}

/** The phone's position, and the ways to look for it. */
export interface Position {
  /** Nothing before the first look has found it, nor when it is old and can't be found any more. */
  here: Readonly<Ref<FoundHere | undefined>>
  isLocating: Readonly<Ref<boolean>>
  /** When a screen opens. */
  look: () => Promise<void>
  /** For the user, who reads that it was done. */
  refresh: () => Promise<void>
  /** Every 30 seconds from now on; the function that comes back ends it. */
  keepLooking: () => () => void
  /**
   * For what is sent, or written on a photo: waits for the position that is looked for, and looks again when the last one is
   * old or not enough. Nothing when there is none.
   */
  renew: (isEnough?: () => boolean) => Promise<FoundHere | undefined>
}

/** After some minutes the phone can be elsewhere. Its clock may have been set back meanwhile. */
const isOld = ({ foundAt }: FoundHere) => Math.abs(Date.now() - foundAt) > 5 * 60_000

/** What the user can read of a step that failed. */
async function problemOf(step: Promise<unknown> | undefined) {
  try {
    await step
    return undefined
  } catch (failure) {
    return failure instanceof Ended ? undefined : failureText(failure)
  }
}

/** Looks for the phone as a map service finds it, once at a time, and again when the user comes back to the app. */
export function useHere(
  find: (look: Look) => Promise<FoundHere | undefined>,
  { reason, beside, after }: Steps = {},
): Position {
  const view = useView()
  const here = shallowRef<FoundHere>()
  const current = ref<Look & { isAsked: boolean }>()
  let last: FoundHere | undefined
  let looking: Promise<void> | undefined
  let isAllowed = true

  async function locate(look: Look) {
    const found = isAgreePrivacy() ? await view.still(find(look)) : undefined
    // The app may have lain in the background meanwhile.
    if (!found || isOld(found)) throw new PhoneFailure('failed', '定位失败，请重新获取定位信息！')
    here.value = last = found
  }

  async function run(look: Look & { isAsked: boolean }) {
    if (reason && !look.isQuiet) isAllowed = await consent('permissionLocation', reason)
    if (isAllowed && !view.ended) {
      const [lost, missing] = await Promise.all([problemOf(locate(look)), problemOf(beside?.())])
      forgetOld()
      const undecided = here.value && !view.ended ? await problemOf(after?.()) : undefined
      const problem = lost ?? missing ?? undecided
      if (!look.isQuiet && !view.ended) toast(problem ?? (look.isAsked ? '手机定位已更新！' : undefined))
    }
    current.value = undefined
  }

  function begin(wanted: Look & { isAsked: boolean }) {
    if (current.value) {
      // Who asks while the screen looks by itself hears what comes of it.
      current.value.isQuiet &&= wanted.isQuiet
      current.value.isAsked ||= wanted.isAsked
    } else {
      current.value = wanted
      looking = run(current.value)
    }
    return looking!
  }
  const look = () => begin({ isQuiet: false, isAsked: false })
  const lookQuietly = () => void begin({ isQuiet: true, isAsked: false })

  function forgetOld() {
    if (here.value && isOld(here.value)) here.value = undefined
  }
  view.onReturn(() => {
    forgetOld()
    // He may have allowed the precise one in the settings.
    if (looking && (!here.value || isRough(here.value))) lookQuietly()
  })

  return {
    here,
    isLocating: computed(() => current.value !== undefined && (!current.value.isQuiet || !here.value)),
    look,
    refresh: () => begin({ isQuiet: false, isAsked: true }),
    keepLooking: () => view.every(30_000, lookQuietly),
    async renew(isEnough = () => true) {
      if (last ? isOld(last) || !isEnough() : current.value) await look()
      return here.value
    },
  }
}
