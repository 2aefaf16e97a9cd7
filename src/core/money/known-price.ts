import { watch } from 'vue'
import { alert } from '@/platform/dialogs'
import { Ended } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { today } from '../texts/dates'
import { roundTo, yuan } from '../texts/format'
import { ignoreFailure, withFreshToken } from '../server/request'

/** Others can have raised a price while the user ordered: what he reads when more is due now than he has agreed to. */
export const riseText = (agreed: number | undefined, due: number | undefined) =>
  agreed !== undefined && due !== undefined && due > roundTo(agreed)
    ? `应付金额已由${yuan(Math.max(0, agreed))}变为${yuan(due)}，请核对后再支付！`
    : ''

export type KnownPrice = ReturnType<typeof useKnownPrice>

/**
 * What the user is about to agree to, on a screen that can lie open for days: on another day the prices are asked for
 * anew. He reads when it has become another amount, and has not agreed to it before.
 */
export function useKnownPrice({
  label,
  amount,
  renew,
}: {
  /** What the amount is called. */
  label: string
  /** As it stands on the screen; nothing while it can't be counted. */
  amount: () => string | undefined
  /** Asks for the prices. What the user has entered stays. */
  renew: () => Promise<unknown>
}) {
  const view = useView()
  let knownOn = today()
  /** What he takes it to be, while it can't be counted anew to its end. */
  let known: string | undefined

  async function ask() {
    const [day, was] = [today(), known ?? amount()]
    await view.still(withFreshToken(renew))
    const is = amount()
    known = is === undefined ? was : undefined
    if (is === undefined) return true
    knownOn = day
    if (was === undefined || is === was) return true
    await alert(`${label}已由${was}变为${is}，请核对后再提交！`)
    return false
  }

  let running: Promise<boolean> | undefined
  const askOnce = () => (running ??= ask().finally(() => (running = undefined)))
  const askQuietly = () => void askOnce().catch(error => error instanceof Ended || ignoreFailure(error))

  return {
    /** After a refusal: others may have changed the prices, or spent what the user counts on. */
    renew: askQuietly,
    /** Whether he can agree to what he sees; otherwise he reads what it is by now. */
    isCurrent: async () => (!running && known === undefined && knownOn === today()) || askOnce(),
    /** He has agreed: nothing is asked any more. */
    settled: watch(today, askQuietly),
  }
}
