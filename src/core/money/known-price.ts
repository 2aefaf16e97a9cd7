import { watch } from 'vue'
import { alert } from '@/platform/dialogs'
import { ActionEnded } from '@/platform/ended'
import { useView } from '@/platform/use-view'
import { today } from '../texts/dates'
import { roundTo, yuan } from '../texts/format'
import { ignoreFailure, readWithFreshToken } from '../server/request'

/**
 * Returns a warning if more is due than the user has agreed to, otherwise an empty text. Other people can raise a price
 * while the user orders.
 */
export const priceRiseProblem = (agreed: number | undefined, due: number | undefined) =>
  agreed !== undefined && due !== undefined && due > roundTo(agreed)
    ? `应付金额已由${yuan(Math.max(0, agreed))}变为${yuan(due)}，请核对后再支付！`
    : ''

export type AmountChangeCheck = ReturnType<typeof useAmountChangeCheck>

/**
 * Makes sure that the user agrees to the present amount. The screen can stay open for days, so the prices are loaded
 * again on another day. If the amount has changed, the user reads the new one and must confirm again.
 */
export function useAmountChangeCheck({
  label,
  amount,
  renew,
}: {
  /** The name of the amount, as the user reads it. */
  label: string
  /** Returns the amount as the screen shows it, or `undefined` while it can't be calculated. */
  amount: () => string | undefined
  /** Loads the prices again. Must keep what the user has entered. */
  renew: () => Promise<unknown>
}) {
  const view = useView()
  let loadedOn = today()
  /** The last amount that the user has seen. Only set while the new one can't be calculated. */
  let lastSeen: string | undefined

  async function ask() {
    const [day, shown] = [today(), lastSeen ?? amount()]
    await view.still(readWithFreshToken(renew))
    const current = amount()
    lastSeen = current === undefined ? shown : undefined
    if (current === undefined) return true
    loadedOn = day
    if (shown === undefined || current === shown) return true
    await alert(`${label}已由${shown}变为${current}，请核对后再提交！`)
    return false
  }

  let running: Promise<boolean> | undefined
  const askOnce = () => (running ??= ask().finally(() => (running = undefined)))
  const askQuietly = () => void askOnce().catch(error => error instanceof ActionEnded || ignoreFailure(error))

  return {
    /** Call this after a refusal: other people may have changed the prices or used up a balance. */
    renew: askQuietly,
    /**
     * Loads the prices again if they may be outdated. Returns `false` if the amount has changed: the user has read the
     * new one, and must confirm again.
     */
    isCurrent: async () => (!running && lastSeen === undefined && loadedOn === today()) || askOnce(),
    /** Call this after the user has agreed to the amount. The prices are then no longer loaded again at midnight. */
    settled: watch(today, askQuietly),
  }
}
