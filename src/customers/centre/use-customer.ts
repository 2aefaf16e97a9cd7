import { computed, ref, watch } from 'vue'
import { findOrderCounts } from '@/account/figures'
import { userCountsMembersAsRetail, maySeeAllStoreRecords } from '@/core/rules'
import { identities } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { ExtrasOf } from '@/platform/views'
import { isDecorationCompany, isUnknownKind, sellerOtherThanUser } from '../customer'
import { renameServedCustomer } from '../serving/served'
import { findRecordWithBalances, findRemainingFirmCredit } from './centre-record'
import type { OpenedCustomer } from './version'

/** Loads what the page of a customer shows. */
export function useCustomer(shown: OpenedCustomer & ExtrasOf<'page/guide/customerHomeInfo'>) {
  const { version, kind, cusid, sellerInfo, cusInfo } = shown
  // If the kind is missing, the customer is a member.
  const isMember = !isDecorationCompany(kind) && !isUnknownKind(kind)

  const customer = useLoad(() => findRecordWithBalances(cusid, kind), {
    follows: ['customer', 'account'],
    only: cusid,
    // The user's action ends if others have changed these fields. It doesn't end for tags: the app merges them.
    seen: customer => [customer?.customerType, customer?.professionDesc],
  })
  const record = computed(() => customer.data.value)
  // A colleague may have corrected the name since the user chose to serve this member.
  watch(record, found => {
    if (found?.cusName && isMember)
      renameServedCustomer({ cusId: cusid, cusName: found.cusName, identityType: '6' })
  })

  /**
   * The customer's seller, if this is not the user. The heads of some stores see the customers of their sellers. If the
   * page was opened from a visit, only the record names the seller.
   */
  const owner = computed(() => {
    if (version !== 'centre') return undefined
    const { salesConsultId: empId, guideName } = record.value ?? {}
    return sellerOtherThanUser(
      sellerInfo ?? cusInfo ?? (maySeeAllStoreRecords() ? { empId, sellerName: guideName } : {}),
    )
  })

  /** How many orders of a member wait for payment, delivery or a rating, or are being returned. */
  const counts = useLoad(() => findOrderCounts({ userId: cusid, identityType: identities.member }), {
    follows: ['order', 'return'],
    later: true,
    isSecondary: true,
  })
  const hasCounts = version !== 'purchases' && isMember
  const loadCounts = () => hasCounts && counts.load()
  void loadCounts()

  const credit = useLoad(() => findRemainingFirmCredit(cusid, owner.value), {
    follows: 'account',
    later: true,
    isSecondary: true,
  })
  const hasCredit = version === 'centre' && isDecorationCompany(kind) && !userCountsMembersAsRetail()
  const loadCredit = () => hasCredit && credit.load()

  /**
   * True after the record has loaded or failed. Other requests wait for this, as only the record may tell whose
   * customer this is.
   */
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
