import { post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { alert } from '@/platform/dialogs'

/** What a verification code is for: cash coupons or product coupons. */
export type WarrantCodeType = 'CASH_COUPONS_CODE' | 'GOODS_COUPONS_CODE'

interface Check {
  type: WarrantCodeType
  warrantCode: string
  /** The customer whose coupons are used; empty for the user's own. */
  cusId: number | string
}

/** Whether a customer's code is valid. Throws a `Refusal` when the server says why it is not. */
export const isWarrantCodeValid = async (check: Check) =>
  Boolean(await post<unknown>('/app/cusWarrantRecord/getCusWarrant', { ...me(), ...check }))

interface Receiver {
  userId: number | string
  /** 6 a member, 2 a project manager of a decoration company. */
  identityType?: number | string
}

const receiverKinds: Record<string, string> = { 6: 'CUSTOMER', 2: 'DECORATE_MANAGER' }

/** Has the server make a new code for a customer's coupons; the former one no longer holds. */
export async function generateWarrantCode(
  { userId, identityType = '' }: Receiver,
  about: { type: WarrantCodeType; source?: 'App' },
) {
  const cusIdentityType = receiverKinds[identityType]
  const fields = { userId, identityType, ...about, cusIdentityType }
  const code = await post<string | undefined>('/app/cusWarrantRecord/generate', fields)
  return code || Promise.reject(new Refusal({ code: 0 }))
}

export const noWarrantCode = '获取核销码失败，请稍后重试！'

/** `run` has a code for his cash coupons sent to a customer's phone; he tells it to the store staff. */
export const useCodeSending = () =>
  useAction(
    async (customer: Receiver) => {
      await generateWarrantCode(customer, { type: 'CASH_COUPONS_CODE', source: 'App' })
      await alert(
        '客户优惠券核销码短信已发送，请稍后联系客户获取吧！（短信核销码24小时有效，失效后需要重新获取！）',
        { title: '提示' },
      )
    },
    { fallback: noWarrantCode },
  )
