import { computed, watch } from 'vue'
import { lineTotal } from '@/buying/lines'
import {
  lineQuantity,
  listOwner,
  loadCouponList,
  loadMaterialList,
  removeLines,
} from '@/buying/material-list'
import type { CartLine } from '@/buying/server-list'
import { catchUp } from '@/core/server/changed-meanwhile'
import { changed, useChanges, whenSeen } from '@/core/server/changes'
import { useSeen } from '@/core/server/create'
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
  watch(answer.loading, isLoading => (isOutdated &&= isLoading || answer.failure.value !== ''), {
    flush: 'sync',
  })
  const isOthers = () => data.value !== undefined && data.value.ownerId !== listOwner()

  /** Nobody may order what another customer has collected, and its coupons say nothing of whom to serve. */
  function begin() {
    ticks.edit(false)
    if (isOthers()) {
      data.value = undefined
      store.remove('cartCouponInfo')
    }
  }
  function reload() {
    begin()
    return answer.load()
  }
  view.on('refresh', reload)
  view.on('refreshGoodsInfo', () => {
    begin()
    void renew()
  })

  function renew() {
    isOutdated = true
    return answer.renew()
  }

  /** The only change since the last answer is one that the lines show already. */
  let isShown = false
  const follow = whenSeen(() => {
    if (isOthers()) begin()
    return isShown ? answer.renew() : renew()
  })
  useChanges('materialList', () => {
    isOutdated ||= !isShown
    follow()
    isShown = false
  })

  /** Nobody orders from a list that is known to be outdated: he sees first what has become of it. */
  async function mustBeCurrent() {
    if (!isOutdated) return
    await catchUp(answer, {
      seen: () => ticked.value.map(line => [line.id, lineTotal(line, lineQuantity(line))]),
      text: '下料清单已更新，请核对后再下单！',
      tellOthers: () => {},
    })
  }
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
    isShown = !isOutdated
    if (data.value) data.value = { ...data.value, lines: lines.value.filter(line => !ids.includes(line.id)) }
  }

  const list = computed(() => data.value?.list ?? {})
  const lines = computed(() => data.value?.lines ?? [])
  const ticked = computed(() => lines.value.filter(ticks.isTicked))
  return { answer, list, lines, ticked, reload, renew, mustBeCurrent, remove, ...ticks }
}
