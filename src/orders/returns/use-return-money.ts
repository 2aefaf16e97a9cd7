import { computed, reactive, ref } from 'vue'
import { listIn } from '@/core/server/answers'
import { minus } from '@/core/texts/format'
import { useLoad } from '@/core/server/work'
import type { ContractLine } from '../order'
import { countedGoods, countMoney } from './application'
import { backFor, dueOf, goodsMoney, totalMoney } from './money'
import { chosenLines, type ApplicationExtras, type GoodsGroup } from './returnable'

/**
 * What the customer gets for what he has chosen. The server counts the goods of a contract, whose price depends on all
 * that was shipped so far; until its answer is there, no amount is shown.
 */
export function useReturnMoney(
  { orderNo, isEngineeringOrder }: ApplicationExtras,
  groups: () => GoodsGroup[],
  byGroup: boolean,
) {
  const ofContract = () => (isEngineeringOrder ? groups().filter(({ isPromotion }) => isPromotion) : [])

  /** The answers, by the goods that were asked for. */
  const counted = reactive(new Map<string, ContractLine[]>())
  /** Without any group of a promotion there is nothing to ask. */
  const linesOf = (group: GoodsGroup) => (group.whole?.count === 0 ? [] : counted.get(countedGoods(group)))

  const answer = useLoad(
    async () => {
      const goods = ofContract()
        .filter(group => !linesOf(group))
        .map(countedGoods)
      await Promise.all(
        goods.map(async one =>
          counted.set(one, listIn<ContractLine>((await countMoney(orderNo, one)) ?? [])),
        ),
      )
    },
    { later: true, waiting: true },
  )

  /** Nothing is said of the money before the user has changed something. */
  const isAsked = ref(false)
  function count() {
    isAsked.value = true
    if (isEngineeringOrder) void answer.load()
  }
  /** Something else can be returned by now, or for another price. */
  function renew() {
    counted.clear()
    if (isAsked.value && isEngineeringOrder) void answer.renew()
  }

  const total = computed(() => {
    if (!isAsked.value || (byGroup && !isEngineeringOrder)) return undefined
    const lines = ofContract().map(linesOf)
    const isKnown = lines.every(known => known)
    const due = minus(dueOf(lines.flatMap(known => known ?? [])), backFor(groups()))
    const money = totalMoney(isKnown ? due : undefined, byGroup)
    // What promotion goods come to is only settled when they are there.
    const chosen = (ofPromotion: boolean) =>
      chosenLines(groups().filter(({ isPromotion }) => isPromotion === ofPromotion)).length > 0
    if (isEngineeringOrder || !chosen(true)) return money
    return { ...money, label: `${money.label}（不含促销商品）`, isOpen: !chosen(false) }
  })

  return {
    count,
    renew,
    failure: answer.failure,
    total,
    moneyOf(group: GoodsGroup) {
      const lines = ofContract().includes(group) ? linesOf(group) : undefined
      return lines && (lines.length || group.whole) ? goodsMoney(lines, byGroup) : undefined
    },
  }
}
