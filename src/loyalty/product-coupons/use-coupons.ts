import { computed, ref, shallowReactive, watch } from 'vue'
import { cartPageOptions } from '@/buying/material-list'
import { useEntryPerLine } from '@/core/entry/entries-by-line'
import { canPayDebtsOnCredit } from '@/core/rules'
import { havePricesChanged } from '@/core/user/staff'
import { useCreationWithoutDuplicates } from '@/core/server/create'
import { endBecauseChanged } from '@/core/server/steps'
import { toastSuccessUnlessSeenSoon } from '@/core/server/success'
import { useUnsavedWarning } from '@/core/entry/unsaved'
import { useAction, useLoad } from '@/core/server/work'
import { alert } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { isViewVisible } from '@/platform/views'
import { rowKeys } from '@/ui/row-keys'
import {
  countProductCoupons,
  findProductCoupons,
  type CouponHolder,
  type CouponInvalidReason,
  type ProductCoupon,
  type ProductCouponState,
} from './coupons'
import { useListWithMessage } from './explained-list'
import {
  couponPickupProblem,
  addCouponsToMaterialList,
  type ChosenCoupon,
  type CouponTransfer,
} from './transfer'

interface CouponChoice {
  isTicked: boolean
  /** The number of units to pick up. */
  quantity: number
}

/** A coupon in the list, with what the user has entered for it. */
export interface CouponLine extends ChosenCoupon, CouponChoice {
  /** Tells the coupon from all others in the same tab. */
  key: string
  /**
   * Whether units are left that the user may pick up. If the goods aren't on sale, the row then shows the hotline in
   * place of a checkbox.
   */
  hasUnitsToPickUp: boolean
}

const noChoice: CouponChoice = { isTicked: false, quantity: 1 }

interface PickupOptions {
  holder: () => CouponHolder
  readOnly?: () => boolean
  /** Whether the user can pick up unsettled coupons that a credit limit has paid. The store must allow this, too. */
  usesCredit?: boolean
  /** Leaves out coupons that name no goods. */
  needsGoods?: boolean
  /** Shown if there are no coupons, unless the server sends a text. */
  none: string
  /** Shown if the numbers of coupons can't be loaded. */
  uncounted: string
  /**
   * The screen's own check before coupons are picked up. Returns further fields for the request, or nothing if the user
   * has read why the coupons can't be picked up.
   */
  check?: (chosen: CouponLine[]) => Promise<Pick<CouponTransfer, 'designerId'> | undefined>
}

export type ProductCouponPickup = ReturnType<typeof useProductCouponPickup>

/** Loads the coupons of one holder by state, and adds the chosen ones to the material list. */
export function useProductCouponPickup({
  holder,
  readOnly,
  usesCredit,
  needsGoods,
  none,
  uncounted,
  check,
}: PickupOptions) {
  const view = useView()
  const state = ref<ProductCouponState>('notUsed')
  const reason = ref<CouponInvalidReason>('EXPIRED')
  const counts = useLoad(() => countProductCoupons(holder()), {
    later: true,
    isSecondary: true,
    fallback: uncounted,
  })

  const hasUnitsToPickUp = ({ leftNumber = 0, empCreditMoney = 0, stCreditMoney = 0 }: ProductCoupon) =>
    !readOnly?.() &&
    leftNumber > 0 &&
    (state.value === 'notUsed' ||
      (state.value === 'notRepayment' &&
        Boolean(usesCredit) &&
        canPayDebtsOnCredit() &&
        (empCreditMoney > 0 || stCreditMoney > 0)))

  /**
   * Keeps the order number only for units that were used, and the return number only for invalid ones. The units that
   * are left have neither.
   */
  const withNumberOfState = ({ useOrderNumber, returnNo, ...coupon }: ProductCoupon): ProductCoupon => ({
    ...coupon,
    ...(state.value === 'used' && { useOrderNumber }),
    ...(state.value === 'overdue' && { returnNo }),
  })

  const list = useListWithMessage(
    async () => {
      const wanted = state.value === 'overdue' ? reason.value : undefined
      const { list, message } = await findProductCoupons(holder(), state.value, wanted)
      const shown = needsGoods ? list.filter(({ goodsId }) => goodsId) : list
      // The same coupon can be in the list several times: bought, and as a gift.
      const keys = rowKeys(shown, ({ couponId, goodsId, getType, useOrderNumber, returnNo }) =>
        [tab(), couponId, goodsId, getType, useOrderNumber, returnNo].join(),
      )
      const lines = shown.map((coupon, place) => ({
        ...withNumberOfState(coupon),
        key: String(keys[place]),
        hasUnitsToPickUp: hasUnitsToPickUp(coupon),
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
  /** The last list of each tab. The user's choice stays while another tab is open. */
  const listsByTab = shallowReactive(new Map<string, NonNullable<typeof list.data.value>>())
  watch(list.data, shown => shown && listsByTab.set(tab(), shown), { flush: 'sync' })
  const choices = useEntryPerLine(
    () => [...listsByTab.values()].flat(),
    ({ key }) => key,
    () => noChoice,
  )
  useUnsavedWarning(choices.isChanged)
  const lines = computed(() =>
    (list.data.value ?? []).map((coupon): CouponLine => {
      const { isTicked, quantity } = choices.of(coupon)
      const { hasUnitsToPickUp, isDelist, leftNumber = 0 } = coupon
      return {
        ...coupon,
        // A coupon that can't be picked up has no checkbox, so it must not stay ticked.
        isTicked: isTicked && hasUnitsToPickUp && Boolean(isDelist),
        quantity: Math.max(1, Math.min(quantity, leftNumber)),
      }
    }),
  )
  const choose = (coupon: CouponLine, choice: Partial<CouponChoice>) =>
    choices.set(coupon, { ...choices.of(coupon), ...choice })
  const ticked = computed(() => lines.value.filter(({ isTicked }) => isTicked))

  const load = () => Promise.all([list.load(), counts.load()])
  const renew = () => Promise.all([list.renew(), counts.renew()])
  watch([state, reason], () => {
    list.data.value = undefined
    void load()
  })

  const transfers = useCreationWithoutDuplicates('materialList', {
    owner: () => `coupons ${Object.values(holder()).join()}`,
    question: '刚才的产品券可能已经加入下料清单，确认再次加入吗？',
    yes: '再次加入',
    no: '查看清单',
    show: () => view.open(cartPageOptions),
  })
  const { run: use } = useAction(
    async () => {
      const chosen = ticked.value
      // The chosen coupons have left the list. They may be in the material list already.
      if (!chosen.length) endBecauseChanged()
      const problem = couponPickupProblem(chosen)
      if (problem) return alert(problem)
      const more = check ? await check(chosen) : {}
      if (!more) return
      await transfers.create(() => addCouponsToMaterialList(holder(), chosen, more))
      for (const coupon of chosen) choose(coupon, noChoice)
      toastSuccessUnlessSeenSoon()
      view.open(cartPageOptions)
    },
    // Coupons in the material list don't count in the account, so the account has changed.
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
    hasCouponsToPickUp: computed(() => lines.value.some(({ hasUnitsToPickUp }) => hasUnitsToPickUp)),
  }
}

/**
 * Calls `renew` after orders, when the prices of another customer apply, and when the user comes back to the screen.
 */
export function keepCouponsUpToDate(renew: () => unknown) {
  const view = useView()
  view.on('refresh', renew)
  view.on('refreshGoodsInfo', () => havePricesChanged() && renew())
  watch(
    () => isViewVisible(view.id),
    shown => shown && renew(),
  )
}
