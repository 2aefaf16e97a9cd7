import { changed } from '@/core/changes'
import { post } from '@/core/request'
import { identities } from '@/core/user'
import { useAction } from '@/core/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { askInput } from '@/popups/input-dialogs'
import { isFirm, isOfRetailUnit, type Customer, type Kind } from '../customer'
import type { CustomerRecord } from '../record'
import type { Shown } from './version'

// Who buys without being a member can become one.

export function mayBecomeMember({ customerType }: CustomerRecord, { version, kind }: Shown) {
  if (!customerType || customerType === '会员' || customerType === '专供会员') return false
  return version === 'older' || (kind !== '2' && !isOfRetailUnit())
}

interface Converted {
  cusId: Customer['cusId']
  kind: Kind
  record: CustomerRecord
  /** His row of the book; who has no account in it proves his phone. */
  row?: Customer
}

/** Makes a customer a member once the user has confirmed it. */
export function useConversion() {
  const view = useView()
  return useAction(
    async ({ cusId, kind, record: { name = '', mobile = '' }, row }: Converted) => {
      const needsCode = row && !row.acctId
      const answer = await askInput(view, 'membership', { name, mobile, needsCode })
      if (!answer) return
      const identityType = isFirm(kind) ? identities.projectManager : identities.member
      await post('/app/customer/update/type', {
        userId: cusId,
        identityType,
        mobileCode: answer.smsCode,
      })
      toast('修改成功')
      changed('customer', cusId)
    },
    { reload: ({ cusId }) => changed('customer', cusId) },
  )
}
