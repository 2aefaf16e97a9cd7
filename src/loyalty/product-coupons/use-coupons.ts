import { computed, ref, shallowReactive, watch } from 'vue'
import { cartPage } from '@/buying/material-list'
import { useEntered } from '@/core/entry/entries-by-line'
import { paysDebtsFromLimit } from '@/core/rules'
import { pricesChanged } from '@/core/user/staff'
import { useCreation } from '@/core/server/create'
import { mustLookAgain } from '@/core/server/steps'
import { tellByState } from '@/core/server/success'
import { useUnsaved } from '@/core/entry/unsaved'
import { useAction, useLoad } from '@/core/server/work'
import { alert } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { isOnScreen } from '@/platform/views'
import { rowKeys } from '@/ui/row-keys'
import {
  countCoupons,
  findCoupons,
  type Holder,
  type InvalidReason,
  type ProductCoupon,
  type State,
} from './coupons'
import { useExplainedList } from './explained-list'
import { problemOf, takeCoupons, type Chosen, type Transfer } from './transfer'

/** What the user says of a coupon. */
interface Choice {
  isTicked: boolean
  /** How many he picks up. */
  quantity: number
}

/** A coupon as the user chooses it. */
export interface CouponLine extends Chosen, Choice {
  /** Tells it from the others of its state. */
  key: string
  /** It can be picked up, if its goods are on the market. */
  isOpen: boolean
}

const untouched: Choice = { isTicked: false, quantity: 1 }

interface Options {
  holder: () => Holder
  /** They can only be looked at. */
  readOnly?: () => boolean
  /** What a credit limit has paid for can be picked up where the store allows it. */
  usesCredit?: boolean
  /** Coupons that name no goods are left out. */
  needsGoods?: boolean
  /** Said when there are none, unless the server has words of its own. */
  none: string
  /** Said when they can't be counted. */
  uncounted: string
  /**
   * The screen's own checks before coupons are picked up: what the request says besides, or nothing when the user has read
   * what speaks against it.
   */
  check?: (chosen: CouponLine[]) => Promise<Pick<Transfer, 'designerId'> | undefined>
}

export type Coupons = ReturnType<typeof useCoupons>

/** The coupons of one holder, state by state, and the way from there to the material list. */
export function useCoupons({ holder, readOnly, usesCredit, needsGoods, none, uncounted, check }: Options) {
  const view = useView()
  const state = ref<State>('notUsed')
  const reason = ref<InvalidReason>('EXPIRED')
  const counts = useLoad(() => countCoupons(holder()), { later: true, isAside: true, fallback: uncounted })

  const isOpen = ({ leftNumber = 0, empCreditMoney = 0, stCreditMoney = 0 }: ProductCoupon) =>
    !readOnly?.() &&
    leftNumber > 0 &&
    (state.value === 'notUsed' ||
      (state.value === 'notRepayment' &&
        Boolean(usesCredit) &&
        paysDebtsFromLimit() &&
        (empCreditMoney > 0 || stCreditMoney > 0)))

  /** The order that has taken or given back some units concerns those alone, not what is left of the coupon. */
  const withOwnOrder = ({ useOrderNumber, returnNo, ...coupon }: ProductCoupon): ProductCoupon => ({
    ...coupon,
    ...(state.value === 'used' && { useOrderNumber }),
    ...(state.value === 'overdue' && { returnNo }),
  })

  const list = useExplainedList(
    async () => {
      const wanted = state.value === 'overdue' ? reason.value : undefined
      const { list, message } = await findCoupons(holder(), state.value, wanted)
      const shown = needsGoods ? list.filter(({ goodsId }) => goodsId) : list
      // The same coupon can stand there several times: bought, and as a gift.
      const keys = rowKeys(shown, ({ couponId, goodsId, getType, useOrderNumber, returnNo }) =>
        [tab(), couponId, goodsId, getType, useOrderNumber, returnNo].join(),
      )
      const lines = shown.map((coupon, place) => ({
        ...withOwnOrder(coupon),
        key: String(keys[place]),
        isOpen: isOpen(coupon),
      }))
      return { list: lines, message }
    },
    () => none,
    {
      follows: 'account',
      seen: (): unknown => ticked.value.map(({ key, quantity }) => [key, quantity]),
      later: true,
      fallback: '获取产品券信息失败，请重试！',
    },
  )
  const tab = () => [...Object.values(holder()), state.value].join()
  /** As each tab has shown them last: what the user has chosen there stays while he looks at another. */
  const known = shallowReactive(new Map<string, NonNullable<typeof list.data.value>>())
  watch(list.data, shown => shown && known.set(tab(), shown), { flush: 'sync' })
  const choices = useEntered(
    () => [...known.values()].flat(),
    ({ key }) => key,
    () => untouched,
  )
  useUnsaved(choices.isChanged)
  const lines = computed(() =>
    (list.data.value ?? []).map((coupon): CouponLine => {
      const { isTicked, quantity } = choices.of(coupon)
      const { isOpen, isDelist, leftNumber = 0 } = coupon
      return {
        ...coupon,
        // What can't be picked up any more can't be unticked, either.
        isTicked: isTicked && isOpen && Boolean(isDelist),
        quantity: Math.max(1, Math.min(quantity, leftNumber)),
      }
    }),
  )
  const choose = (coupon: CouponLine, choice: Partial<Choice>) =>
    choices.set(coupon, { ...choices.of(coupon), ...choice })
  const ticked = computed(() => lines.value.filter(({ isTicked }) => isTicked))

  const load = async () => (await Promise.all([list.load(), counts.load()]))[0]
  const renew = () => Promise.all([list.renew(), counts.renew()])
  watch([state, reason], () => {
    list.data.value = undefined
    void load()
  })

  const transfers = useCreation('materialList', {
    owner: () => `coupons ${Object.values(holder()).join()}`,
    question: '刚才的产品券可能已经加入下料清单，确认再次加入吗？',
    yes: '再次加入',
    no: '查看清单',
    show: () => view.open(cartPage),
  })
  const { run: use } = useAction(
    async () => {
      const chosen = ticked.value
      // They may be in the list already.
      if (!chosen.length) mustLookAgain()
      const problem = problemOf(chosen)
      if (problem) return alert(problem)
      const more = check ? await check(chosen) : {}
      if (!more) return
      await transfers.create(() => takeCoupons(holder(), chosen, more))
      for (const coupon of chosen) choose(coupon, untouched)
      tellByState()
      view.open(cartPage)
    },
    // What is in the material list no longer counts as his.
    { changes: 'account' },
  )

  return {
    state,
    reason,
    counts,
    none,
    list,
    lines,
    choose,
    ticked,
    load,
    renew,
    use,
    hasOpen: computed(() => lines.value.some(({ isOpen }) => isOpen)),
  }
}

/** Keeps coupons up to date: after orders, for another customer's prices, and when the user comes back from his cart. */
export function keepFresh(renew: () => unknown) {
  const view = useView()
  view.on('refresh', renew)
  view.on('refreshGoodsInfo', () => pricesChanged() && renew())
  watch(
    () => isOnScreen(view.id),
    shown => shown && renew(),
  )
}
