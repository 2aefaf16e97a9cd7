import { post } from '@/core/server/request'
import { userCountsMembersAsRetail } from '@/core/rules'
import { identities } from '@/core/user'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { askInput } from '@/popups/input-dialogs'
import { isDecorationCompany, isUnknownKind, customerKinds, type Customer } from '../customer'
import type { CustomerRecord } from '../record'
import type { RecordWithBalances } from './centre-record'
import type { OpenedCustomer } from './version'

/** The customer must be of a known kind, and not a member yet. */
export function mayBecomeMember({ customerType }: CustomerRecord, { version, kind }: OpenedCustomer) {
  if (!customerType || customerType === '会员' || customerType === '专供会员' || isUnknownKind(kind))
    return false
  return version === 'older' || (kind !== customerKinds.smallFirm && !userCountsMembersAsRetail())
}

/**
 * Turns a customer into a member after the user has confirmed it. If the customer in `row` has no account, a code from
 * the customer's phone is needed, too.
 */
export function useMemberConversion(row?: Customer) {
  const view = useView()
  return useAction(
    async ({ cusId, cusType, name = '', mobile = '' }: RecordWithBalances) => {
      const needsCode = row && !row.acctId
      const answer = await askInput(view, 'membership', { name, mobile, needsCode })
      if (!answer) return
      const identityType = isDecorationCompany(cusType) ? identities.projectManager : identities.member
      await post('/app/customer/update/type', {
        userId: cusId,
        identityType,
        mobileCode: answer.smsCode,
      })
      toast('修改成功')
    },
    { changes: ({ cusId }) => ['customer', cusId] },
  )
}
