import { computed, ref, watch } from 'vue'
import type { Kind } from '@/core/server/changes'
import { today } from '@/core/texts/dates'
import { useLoad } from '@/core/server/work'
import { findPurchaseFigures, lastPurchaseTime, type Purchaser } from './figures'
import { findPeriod, type DaySpan } from './periods'

/** Loads what a customer bought this year and in another period. `SalesCard.vue` can show both. */
export function usePurchases(buyer: () => Purchaser, period: () => DaySpan) {
  const options = {
    follows: ['order', 'return'] satisfies Kind[],
    fallback: '获取购买信息失败！',
    isSecondary: true,
  }
  const thisYear = useLoad(() => findPurchaseFigures(buyer(), findPeriod('今年')), options)
  const other = useLoad(() => findPurchaseFigures(buyer(), period()), options)

  /** The time of the last purchase in the periods that were shown before. */
  const formerLast = ref('')
  // Clears the old figures at once: they belong to the former period.
  watch(period, () => {
    formerLast.value = lastPurchaseTime(other.data.value, formerLast.value)
    other.data.value = undefined
    void other.load()
  })
  watch(today, thisYear.renew)

  const load = () => Promise.all([thisYear.load(), other.load()])

  const known = computed(() => [thisYear.data.value, other.data.value])
  const last = computed(() => {
    // A purchase of this year that was known before may have been cancelled. So only this year's figures count, once
    // they are loaded.
    const isOutdated = thisYear.data.value && formerLast.value >= findPeriod('今年').startTime
    return known.value.reduce(
      (time, figures) => lastPurchaseTime(figures, time),
      isOutdated ? '' : formerLast.value,
    )
  })
  return { thisYear, other, known, last, load }
}
