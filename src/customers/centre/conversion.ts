import { post } from '@/core/server/request'
import { isOfRetailUnit } from '@/core/rules'
import { identities } from '@/core/user'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { askInput } from '@/popups/input-dialogs'
import { isFirm, isNewKind, kinds, type Customer } from '../customer'
import type { CustomerRecord } from '../record'
import type { CentreRecord } from './centre-record'
import type { Shown } from './version'

// Who buys without being a member can become one.

export function mayBecomeMember({ customerType }: CustomerRecord, { version, kind }: Shown) {
  if (!customerType || customerType === '会员' || customerType === '专供会员' || isNewKind(kind)) return false
  return version === 'older' || (kind !== kinds.smallFirm && !isOfRetailUnit())
}

/** Makes a customer a member once the user has confirmed it. Who has a `row` in the book, and no account, proves his phone. */
export function useConversion(row?: Customer) {
  const view = useView()
  return useAction(
    async ({ cusId, cusType, name = '', mobile = '' }: CentreRecord) => {
      const needsCode = row && !row.acctId
      const answer = await askInput(view, 'membership', { name, mobile, needsCode })
      if (!answer) return
      const identityType = isFirm(cusType) ? identities.projectManager : identities.member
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
