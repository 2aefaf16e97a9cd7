import { computed, watch } from 'vue'
import { lineTotal } from '@/buying/lines'
import {
  cartLineQuantity,
  listOwnerKey,
  loadCouponCart,
  loadMaterialList,
  removeLines,
} from '@/buying/material-list'
import type { MaterialListLine } from '@/buying/server-list'
import { onChange, tellChange } from '@/core/server/changes'
import { stopAskingAboutDuplicatesOnceSeen } from '@/core/server/create'
import { useRecordChangeCheck } from '@/core/server/shared-record'
import { userId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { isViewVisible } from '@/platform/views'
import { useLineTicks } from './use-ticks'

export type Cart = ReturnType<typeof useCart>

/** Loads the lines of the shopping cart, keeps them up to date, and knows which ones the user has ticked. */
export function useCart(buysCoupons: boolean) {
  const view = useView()
  const answer = useLoad(buysCoupons ? loadCouponCart : loadMaterialList, {
    follows: 'materialList',
    question: listOwnerKey,
    // Without a login there is no list. The tab is created again after the next login.
    later: !userId(),
  })
  const { data } = answer
  /** Lines were changed, but the new list has not arrived. */
  let isOutdated = false
  watch(answer.loading, isLoading => (isOutdated &&= isLoading || answer.failure.value !== ''), {
    flush: 'sync',
  })
  const ticks = useLineTicks(() => data.value?.lines)
  const isOthers = () => data.value !== undefined && data.value.ownerId !== listOwnerKey()

  /**
   * Ends the editing. Removes a list that belongs to another customer, together with the owner of its coupons: nobody
   * may order from this list.
   */
  function dropOtherCustomersList() {
    ticks.edit(false)
    if (isOthers()) {
      data.value = undefined
      store.remove('cartCouponInfo')
    }
  }
  function reload() {
    dropOtherCustomersList()
    return answer.load()
  }
  function renew() {
    dropOtherCustomersList()
    isOutdated = true
    void answer.renew()
  }
  view.on('refresh', reload)
  view.on('refreshGoodsInfo', renew)
  /** The user has left the app. Since then, somebody can have ordered from the list, and prices can have changed. */
  let isOld = false
  /**
   * Renews an old list once the cart is visible. Another customer may have been chosen for the order, which
   * changes the list.
   */
  function renewWhenSeen() {
    if (!isViewVisible(view.id)) return
    if (isOthers()) renew()
    else if (isOld) void answer.renew()
    isOld = false
  }
  view.onReturn(() => {
    isOld = data.value !== undefined
    renewWhenSeen()
  })
  watch(() => isViewVisible(view.id), renewWhenSeen)
  // The app asks about duplicates until the user has seen the whole list. The cart for product coupons shows only a
  // part of it.
  stopAskingAboutDuplicatesOnceSeen(
    'materialList',
    () => !buysCoupons && !answer.loading.value && !answer.failure.value,
  )

  onChange('materialList', ({ id, isNewToUser }) => {
    // Remove deleted lines at once, so that nobody orders them while the list is loading.
    const deleted = isNewToUser ? [] : (id?.split(',') ?? [])
    if (!deleted.length) isOutdated = true
    else if (data.value)
      data.value = { ...data.value, lines: lines.value.filter(line => !deleted.includes(String(line.id))) }
  })

  const mustBeUnchanged = useRecordChangeCheck(answer, {
    seen: () => ticked.value.map(line => [line.id, lineTotal(line, cartLineQuantity(line))]),
    text: '下料清单已更新，请核对后再下单！',
  })
  /** Stops the order if the list is outdated: the user must see the new list first. */
  const mustBeCurrent = async () => isOutdated && mustBeUnchanged()

  async function remove(doomed: MaterialListLine[]) {
    await removeLines(doomed.map(({ id }) => id))
    // Deleting a coupon's line returns the coupon to its owner.
    if (doomed.some(({ section }) => section === 'coupon')) tellChange('account')
    if (ticks.isEditing.value) ticks.edit(false)
  }

  const list = computed(() => data.value?.list ?? {})
  const lines = computed(() => data.value?.lines ?? [])
  const ticked = computed(() => lines.value.filter(ticks.isTicked))
  return { answer, list, lines, ticked, reload, mustBeCurrent, remove, ...ticks }
}
