import { computed, ref, watch } from 'vue'
import type { Kind } from '@/core/server/changes'
import { today } from '@/core/texts/dates'
import { useLoad } from '@/core/server/work'
import { figuresOf, lastPurchase, type Buyer } from './figures'
import { periodNamed, type Span } from './periods'

/** What a customer bought this year, beside another period; a SalesCard.vue shows either. */
export function usePurchases(buyer: () => Buyer, period: () => Span) {
  const options = {
    follows: ['order', 'return'] satisfies Kind[],
    fallback: '获取购买信息失败！',
    isAside: true,
  }
  const thisYear = useLoad(() => figuresOf(buyer(), periodNamed('今年')), options)
  const other = useLoad(() => figuresOf(buyer(), period()), options)

  /** When the customer bought last in the periods that were shown before. */
  const former = ref('')
  // The figures of one period don't stand under the name of the next.
  watch(period, () => {
    former.value = lastPurchase(other.data.value, former.value)
    other.data.value = undefined
    void other.load()
  })
  watch(today, thisYear.renew)

  const load = () => Promise.all([thisYear.load(), other.load()])

  const known = computed(() => [thisYear.data.value, other.data.value])
  const last = computed(() => {
    // Leaves out a former time of this year once this year's figures are known: its order may be cancelled by now.
    const isOutdated = thisYear.data.value && former.value >= periodNamed('今年').startTime
    return known.value.reduce((time, figures) => lastPurchase(figures, time), isOutdated ? '' : former.value)
  })
  return { thisYear, other, known, last, load }
}
