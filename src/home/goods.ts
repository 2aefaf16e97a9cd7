import { computed, watch } from 'vue'
import { beginsAtHome } from '@/core/user/sign-in'
import { priceFields, pricesChanged } from '@/core/user/staff'
import { currentUser, signedInUser } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { GoodsLine } from '@/goods/goods'
import { allGoods, goodsPage, inContext } from '@/goods/requests'
import { useView } from '@/platform/use-view'
import { useReconnect } from '@/ui/reconnect'

export const recommended = async () =>
  (await goodsPage('/app/goods/hot/list', { page: 1, size: 4 }))?.list ?? []

export const oftenBought = () => allGoods<GoodsLine>('/app/goods/often/list', inContext({}))

/** Whose goods they are; after a sign-out nobody's. */
const owner = () => currentUser() && signedInUser()
/** What the server goes by. */
const context = () => signedInUser() + priceFields()

/**
 * Goods on the home page. Whoever is known from last time gets them beside the first sign-in, and anew only if that has
 * changed what counts. Each further sign-in loads them again, and so do other prices.
 */
export function useHomeGoods(ask: () => Promise<GoodsLine[]>, signIns: () => number) {
  const signedIn = new Promise(resolve => watch(signIns, resolve, { once: true }))
  let asked = ''

  async function askInContext(): Promise<{ list: GoodsLine[]; user: unknown }> {
    asked = context()
    const user = owner()
    const isBeside = !signIns()
    try {
      return { list: await ask(), user }
    } catch (error) {
      if (!isBeside) throw error
      // As with a token that has expired: once the user is signed in, he gets them after all.
      await signedIn
      return askInContext()
    }
  }

  const { data, failure, isFailureShown, renew } = useLoad(askInContext, { later: true, question: context })
  function loadAnew() {
    data.value = undefined
    void renew()
  }

  if (beginsAtHome() || (signIns() && currentUser())) void renew()
  watch(signIns, count => {
    if (asked !== context()) loadAnew()
    else if (count > 1) void renew()
  })
  useView().on('refreshGoodsInfo', () => pricesChanged() && loadAnew())
  // The home stands ready, wherever the user is by then.
  useReconnect(() => failure.value, renew)

  const goods = computed(() => (data.value?.user === owner() ? data.value?.list : undefined))
  return { goods, failure, isFailureShown }
}
