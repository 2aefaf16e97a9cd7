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
import { onChange, tellChange } from '@/core/server/changes'
import { useSeen } from '@/core/server/create'
import { useAsSeen } from '@/core/server/shared-record'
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
  const answer = useLoad(buysCoupons ? loadCouponList : loadMaterialList, {
    follows: 'materialList',
    question: listOwner,
    // Nobody has a list: the tab begins anew with the next login.
    later: !userId(),
  })
  const { data } = answer
  /** Lines were changed, and have not come. */
  let isOutdated = false
  watch(answer.loading, isLoading => (isOutdated &&= isLoading || answer.failure.value !== ''), {
    flush: 'sync',
  })
  const ticks = useTicks(() => data.value?.lines)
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
  function renew() {
    begin()
    isOutdated = true
    void answer.renew()
  }
  view.on('refresh', reload)
  view.on('refreshGoodsInfo', renew)
  /** The app was left: meanwhile somebody can have ordered from the list, and on another day it can have other prices. */
  let isOld = false
  /** Asks once the cart is seen. An order's customer is chosen without a word: the list may be another one's by then. */
  function look() {
    if (!isOnScreen(view.id)) return
    if (isOthers()) renew()
    else if (isOld) void answer.renew()
    isOld = false
  }
  view.onReturn(() => {
    isOld = data.value !== undefined
    look()
  })
  watch(() => isOnScreen(view.id), look)
  // Coupons are bought with a part of the list.
  useSeen('materialList', () => !buysCoupons && !answer.loading.value && !answer.failure.value)

  onChange('materialList', ({ id, isNews }) => {
    // Lines that are deleted go at once: nobody may order them while the list loads again.
    const deleted = isNews ? [] : (id?.split(',') ?? [])
    if (!deleted.length) isOutdated = true
    else if (data.value)
      data.value = { ...data.value, lines: lines.value.filter(line => !deleted.includes(String(line.id))) }
  })

  const mustBeAsSeen = useAsSeen(answer, {
    seen: () => ticked.value.map(line => [line.id, lineTotal(line, lineQuantity(line))]),
    text: '下料清单已更新，请核对后再下单！',
  })
  /** Nobody orders from a list that is known to be outdated: he sees first what has become of it. */
  const mustBeCurrent = async () => isOutdated && mustBeAsSeen()

  async function remove(doomed: CartLine[]) {
    await removeLines(doomed.map(({ id }) => id))
    // Coupons go back to their holder.
    if (doomed.some(({ section }) => section === 'coupon')) tellChange('account')
    if (ticks.isEditing.value) ticks.edit(false)
  }

  const list = computed(() => data.value?.list ?? {})
  const lines = computed(() => data.value?.lines ?? [])
  const ticked = computed(() => lines.value.filter(ticks.isTicked))
  return { answer, list, lines, ticked, reload, mustBeCurrent, remove, ...ticks }
}
