import { computed, reactive, ref } from 'vue'
import { parseList } from '@/core/server/answers'
import { minus } from '@/core/texts/format'
import { useLoad } from '@/core/server/work'
import type { ContractGoodsPrice } from '../order'
import { chosenGoodsJson, calculateContractRefund } from './application'
import { nonPromotionRefund, returnedContractTotal, contractGoodsAmount, expectedReturnTotal } from './money'
import { linesToReturn, type ReturnFormExtras, type ReturnGroup } from './returnable'

/**
 * Calculates the money back for the chosen goods. The server calculates goods of a contract, as their price
 * depends on everything that was shipped before. Until it has answered, no amount is shown.
 */
export function useRefundCalculation(
  { orderNo, isEngineeringOrder }: ReturnFormExtras,
  groups: () => ReturnGroup[],
  byGroup: boolean,
) {
  const ofContract = () => (isEngineeringOrder ? groups().filter(({ isPromotion }) => isPromotion) : [])

  /** The amounts that the server has calculated, by the goods that were sent. */
  const counted = reactive(new Map<string, ContractGoodsPrice[]>())
  /**
   * Returns the calculated amounts of a group. If the customer returns no group of a promotion, there is
   * nothing to calculate.
   */
  const pricedLines = (group: ReturnGroup) =>
    group.whole?.count === 0 ? [] : counted.get(chosenGoodsJson(group))

  const answer = useLoad(
    async () => {
      const goods = ofContract()
        .filter(group => !pricedLines(group))
        .map(chosenGoodsJson)
      await Promise.all(
        goods.map(async one =>
          counted.set(
            one,
            parseList<ContractGoodsPrice>((await calculateContractRefund(orderNo, one)) ?? []),
          ),
        ),
      )
    },
    { later: true, waiting: true },
  )

  /** No amount is shown before the user has changed something. */
  const isAsked = ref(false)
  function count() {
    isAsked.value = true
    if (isEngineeringOrder) void answer.load()
  }
  /** Calculates again after the order has changed: other goods may be returnable, or their price may differ. */
  function renew() {
    counted.clear()
    if (isAsked.value && isEngineeringOrder) void answer.renew()
  }

  const total = computed(() => {
    if (!isAsked.value || (byGroup && !isEngineeringOrder)) return undefined
    const lines = ofContract().map(pricedLines)
    const isKnown = lines.every(known => known)
    const due = minus(
      returnedContractTotal(lines.flatMap(known => known ?? [])),
      nonPromotionRefund(groups()),
    )
    const money = expectedReturnTotal(isKnown ? due : undefined, byGroup)
    // The total leaves out promotion goods: the money back for them is only certain when the goods have arrived.
    const hasChosen = (ofPromotion: boolean) =>
      linesToReturn(groups().filter(({ isPromotion }) => isPromotion === ofPromotion)).length > 0
    if (isEngineeringOrder || !hasChosen(true)) return money
    return { ...money, label: `${money.label}（不含促销商品）`, isGrey: !hasChosen(false) }
  })

  return {
    count,
    renew,
    failure: answer.failure,
    total,
    moneyOf(group: ReturnGroup) {
      const lines = ofContract().includes(group) ? pricedLines(group) : undefined
      return lines && (lines.length || group.whole) ? contractGoodsAmount(lines, byGroup) : undefined
    },
  }
}
