import { computed, watch } from 'vue'
import { listOwner, loadCouponList, loadMaterialList, removeLines } from '@/buying/material-list'
import type { CartLine } from '@/buying/server-list'
import { changed, useChanges, whenSeen } from '@/core/server/changes'
import { useSeen } from '@/core/server/never-twice'
import { userId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { isOnScreen } from '@/platform/views'
import { useTicks } from './use-ticks'

export type Cart = ReturnType<typeof useCart>

/** The lines of a cart with their boxes, kept as they are on the server. */
export function useCart(buysCoupons: boolean) {
  const view = useView()
  // Nobody has a list: the tab begins anew with the next login.
  const answer = useLoad(buysCoupons ? loadCouponList : loadMaterialList, { later: !userId() })
  const { data } = answer
  const ticks = useTicks(() => data.value?.lines)
  /** Lines were changed elsewhere, and have not come. */
  let isOutdated = false
  const isOthers = () => data.value !== undefined && data.value.ownerId !== listOwner()

  /** Nobody may order what another customer has collected, and its coupons say nothing of whom to serve. */
  function reload() {
    ticks.edit(false)
    if (isOthers()) {
      data.value = undefined
      store.remove('cartCouponInfo')
    }
    return bring(answer.load())
  }
  view.on('refresh', reload)
  view.on('refreshGoodsInfo', reload)

  /** What is known to be outdated goes where nothing newer comes: nobody may order what was deleted. */
  async function bring(newer: Promise<unknown>) {
    await newer
    if (!answer.failure.value) isOutdated = false
    else if (isOutdated) data.value = undefined
  }
  function renew() {
    isOutdated = true
    return bring(answer.renew())
  }

  const follow = whenSeen(() => (isOthers() ? reload() : renew()))
  useChanges('materialList', () => {
    isOutdated = true
    void follow()
  })
  // Meanwhile somebody can have ordered from it, and on another day it can have other prices.
  view.onReturn(whenSeen(() => data.value && answer.renew()))
  // An order's customer is chosen without a word: by the time the cart is seen again the list may be another one's.
  watch(
    () => isOnScreen(view.id),
    isSeen => isSeen && isOthers() && follow(),
  )
  // Coupons are bought with a part of the list.
  useSeen('materialList', () => !buysCoupons && !answer.loading.value && !answer.failure.value)

  /** Lines that are deleted go at once: nobody may order them while the list loads again. */
  async function remove(doomed: CartLine[]) {
    const ids = doomed.map(line => line.id)
    await removeLines(ids)
    // Coupons go back to their holder.
    if (doomed.some(({ section }) => section === 'coupon')) changed('account')
    if (ticks.isEditing.value) ticks.edit(false)
    if (data.value) data.value = { ...data.value, lines: lines.value.filter(line => !ids.includes(line.id)) }
  }

  const list = computed(() => data.value?.list ?? {})
  const lines = computed(() => data.value?.lines ?? [])
  const ticked = computed(() => lines.value.filter(ticks.isTicked))
  return { answer, list, lines, ticked, reload, renew, remove, ...ticks }
}
