import { computed, ref, shallowRef, type Ref } from 'vue'
import { mayAskForLocation } from '@/core/user/privacy'
import { failureText } from '@/core/server/request'
import { toast } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { PhoneFailure } from '@/platform/phone-failure'
import { askToAllowPhoneService } from '@/platform/permissions'
import type { Position as PhonePosition } from '@/platform/position'
import { useView } from '@/platform/use-view'
import { isRoughPosition, type Point } from './points'

/** The user's position and address, found by the phone or picked by the user. */
export interface UserLocation extends Point {
  /** The full address in one text. */
  addresses: string
  /** The name of the nearest building. */
  poi?: string
  province?: string
  city?: string
}

/** The position and address that the phone has found. */
export type PhoneLocation = UserLocation & PhonePosition

export interface LocateOptions {
  /** Searches for the phone's position in the background: asks the user nothing and shows no failure. */
  isQuiet: boolean
}

interface PhoneLocatorOptions {
  /** Why the app needs the position. Android users read this before the search. */
  reason?: string
  /** Runs at the same time as the search for the phone's position, such as the search for a store's position. */
  beside?: () => Promise<unknown>
  /** Runs after the search for the phone's position, such as a check whether the user is near the store. */
  after?: () => Promise<unknown>
}

/** Searches for the phone's position, and holds the last one. */
export interface PhoneLocator {
  /** Missing until a search has succeeded. An outdated position is removed if no new one is found. */
  here: Readonly<Ref<PhoneLocation | undefined>>
  isLocating: Readonly<Ref<boolean>>
  /** Searches for the phone's position when a screen opens. The user reads only failures. */
  look: () => Promise<void>
  /**
   * Searches for the phone's position because the user asks for it. The user also reads that the position was updated.
   */
  refresh: () => Promise<void>
  /** Searches for the phone's position every 30 seconds. Returns a function that stops this. */
  keepLooking: () => () => void
  /**
   * Returns a position to send or to write on a photo, or nothing if there is none. Waits for a first search that is
   * running. Searches again if the last position is outdated or `isEnough` returns false.
   */
  renew: (isEnough?: () => boolean) => Promise<PhoneLocation | undefined>
}

/** A position is outdated after 5 minutes, or if the phone's clock was set back in the meantime. */
const isOutdated = ({ foundAt }: PhoneLocation) => Math.abs(Date.now() - foundAt) > 5 * 60_000

/** Returns the text to show if a step fails. Returns nothing if the step succeeds or the user has ended the action. */
async function failureTextOf(step: Promise<unknown> | undefined) {
  try {
    await step
    return undefined
  } catch (failure) {
    return failure instanceof ActionEnded ? undefined : failureText(failure)
  }
}

/**
 * Searches for the phone's position with `find`, one search at a time. Searches again when the user comes back to the
 * app and the position is missing, outdated or rough.
 */
export function usePhoneLocator(
  find: (look: LocateOptions) => Promise<PhoneLocation | undefined>,
  { reason, beside, after }: PhoneLocatorOptions = {},
): PhoneLocator {
  const view = useView()
  const here = shallowRef<PhoneLocation>()
  const current = ref<LocateOptions & { isAsked: boolean }>()
  let last: PhoneLocation | undefined
  let looking: Promise<void> | undefined
  let isAllowed = true

  async function locate(options: LocateOptions) {
    const found = mayAskForLocation() ? await view.still(find(options)) : undefined
    // The search may have paused while the app was in the background: its position can be outdated.
    if (!found || isOutdated(found)) throw new PhoneFailure('failed', '定位失败，请重新获取定位信息！')
    here.value = last = found
  }

  async function run(options: LocateOptions & { isAsked: boolean }) {
    if (reason && !options.isQuiet) isAllowed = await askToAllowPhoneService('permissionLocation', reason)
    if (isAllowed && !view.ended) {
      const [lost, missing] = await Promise.all([failureTextOf(locate(options)), failureTextOf(beside?.())])
      forgetOutdated()
      const undecided = here.value && !view.ended ? await failureTextOf(after?.()) : undefined
      const problem = lost ?? missing ?? undecided
      if (!options.isQuiet && !view.ended)
        toast(problem ?? (options.isAsked ? '手机定位已更新！' : undefined))
    }
    current.value = undefined
  }

  function begin(wanted: LocateOptions & { isAsked: boolean }) {
    if (current.value) {
      // A user who asks during a background search also reads the result of this search.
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

  function forgetOutdated() {
    if (here.value && isOutdated(here.value)) here.value = undefined
  }
  view.onReturn(() => {
    forgetOutdated()
    // The user may have allowed the precise position in the phone's settings.
    if (looking && (!here.value || isRoughPosition(here.value))) lookQuietly()
  })

  return {
    here,
    isLocating: computed(() => current.value !== undefined && (!current.value.isQuiet || !here.value)),
    look,
    refresh: () => begin({ isQuiet: false, isAsked: true }),
    keepLooking: () => view.every(30_000, lookQuietly),
    async renew(isEnough = () => true) {
      if (last ? isOutdated(last) || !isEnough() : current.value) await look()
      return here.value
    },
  }
}
