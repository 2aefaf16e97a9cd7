import { computed, watch } from 'vue'
import { willStartAtHome } from '@/core/user/sign-in'
import { currentPricesKey, havePricesChanged } from '@/core/user/staff'
import { currentUser, uniqueUserId } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { ListedGoods } from '@/goods/goods'
import { loadAllGoods, loadGoodsPage, withPriceContext } from '@/goods/requests'
import { useView } from '@/platform/use-view'
import { useRetryOnReconnect } from '@/ui/reconnect'

export const loadRecommendedGoods = async () =>
  (await loadGoodsPage('/app/goods/hot/list', { page: 1, size: 4 }))?.list ?? []

export const loadOftenBoughtGoods = () =>
  loadAllGoods<ListedGoods>('/app/goods/often/list', withPriceContext({}))

/** Identifies the user for whom goods are loaded. Undefined after a logout. */
const goodsOwner = () => currentUser() && uniqueUserId()
/** Returns a text that changes when the server would send other goods or prices. */
const requestContext = () => uniqueUserId() + currentPricesKey()

/**
 * Loads goods for the home page. If the phone has stored a user, this doesn't wait for the sign-in. Loads them again
 * after each later sign-in, and when the user or the prices have changed.
 */
export function useHomeGoods(ask: () => Promise<ListedGoods[]>, signIns: () => number) {
  const signedIn = new Promise(resolve => watch(signIns, resolve, { once: true }))
  let loadedContext = ''

  async function loadForUser(): Promise<{ list: ListedGoods[]; user: unknown }> {
    loadedContext = requestContext()
    const user = goodsOwner()
    const isBeforeSignIn = !signIns()
    try {
      return { list: await ask(), user }
    } catch (error) {
      if (!isBeforeSignIn) throw error
      // The token may have expired, so try again after the sign-in.
      await signedIn
      return loadForUser()
    }
  }

  const { data, failure, isFailureShown, renew } = useLoad(loadForUser, {
    later: true,
    question: requestContext,
  })
  function loadAnew() {
    data.value = undefined
    void renew()
  }

  if (willStartAtHome() || (signIns() && currentUser())) void renew()
  watch(signIns, count => {
    if (loadedContext !== requestContext()) loadAnew()
    else if (count > 1) void renew()
  })
  useView().on('refreshGoodsInfo', () => havePricesChanged() && loadAnew())
  // The user may be on another screen when the phone is connected again. The home should be ready by then.
  useRetryOnReconnect(() => failure.value, renew)

  const goods = computed(() => (data.value?.user === goodsOwner() ? data.value?.list : undefined))
  return { goods, failure, isFailureShown }
}
