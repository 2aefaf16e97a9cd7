import { computed, ref, watch } from 'vue'
import { findOrderCounts } from '@/account/figures'
import { isOfRetailUnit, seesWholeStore } from '@/core/rules'
import { identities } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { ExtrasOf } from '@/platform/views'
import { isFirm, isNewKind, ownerOf } from '../customer'
import { renameServed } from '../serving/served'
import { findCentreRecord, findCredit } from './centre-record'
import type { Shown } from './version'

/** What the page of a customer shows of him, and whose customer he is. */
export function useCustomer(shown: Shown & ExtrasOf<'page/guide/customerHomeInfo'>) {
  const { version, kind, cusid, sellerInfo, cusInfo } = shown

  const customer = useLoad(() => findCentreRecord(cusid, kind), {
    follows: ['customer', 'account'],
    only: cusid,
    // Tags are joined with those that others have noted.
    seen: customer => [customer?.customerType, customer?.professionDesc],
  })
  const record = computed(() => customer.data.value)
  // A colleague may have corrected the name since the user chose to serve this member.
  watch(record, found => {
    if (found?.cusName && !isFirm(kind) && !isNewKind(kind))
      renameServed({ cusId: cusid, cusName: found.cusName, identityType: '6' })
  })

  /**
   * The heads of some stores look at the customers of their sellers. Who comes from a visit learns from the record whose
   * customer it is.
   */
  const owner = computed(() => {
    if (version !== 'centre') return undefined
    const { salesConsultId: empId, guideName } = record.value ?? {}
    return ownerOf(sellerInfo ?? cusInfo ?? (seesWholeStore() ? { empId, sellerName: guideName } : {}))
  })

  /** How many of a member's orders wait for something. */
  const counts = useLoad(() => findOrderCounts({ userId: cusid, identityType: identities.member }), {
    follows: ['order', 'return'],
    later: true,
    isAside: true,
  })
  const hasCounts = version !== 'purchases' && !isFirm(kind) && !isNewKind(kind)
  const loadCounts = () => hasCounts && counts.load()
  void loadCounts()

  const credit = useLoad(() => findCredit(cusid, owner.value), {
    follows: 'account',
    later: true,
    isAside: true,
  })
  const hasCredit = version === 'centre' && isFirm(kind) && !isOfRetailUnit()
  const loadCredit = () => hasCredit && credit.load()

  /** The record has come, or won't: only then it is known in whose name everything else is asked for. */
  const isAnswered = ref(false)
  watch(
    customer.loading,
    () => {
      isAnswered.value = true
      void loadCredit()
    },
    { once: true },
  )

  return {
    customer,
    record,
    owner,
    counts: computed(() => counts.data.value),
    credit: computed(() => credit.data.value),
    hasCredit,
    isAnswered,
    refresh: () => Promise.all([customer.load(), loadCounts(), loadCredit()]),
  }
}
