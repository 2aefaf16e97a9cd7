import { post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { alert } from '@/platform/dialogs'

/** What a redemption code (核销码) allows: using a customer's cash coupons, or using the product coupons. */
export type RedemptionCodeType = 'CASH_COUPONS_CODE' | 'GOODS_COUPONS_CODE'

interface Check {
  type: RedemptionCodeType
  warrantCode: string
  /** The customer whose coupons are used. Empty for the user's own coupons. */
  cusId: number | string
}

/** Returns whether the server accepts the customer's code. Throws a `Refusal` if the server says why it doesn't. */
export const isRedemptionCodeValid = async (check: Check) =>
  Boolean(await post<unknown>('/app/cusWarrantRecord/getCusWarrant', { ...me(), ...check }))

interface CodeReceiver {
  userId: number | string
  /** The type of the customer's account. 6: member, 2: project manager of a decoration company. */
  identityType?: number | string
}

const customerKinds: Record<string, string> = { 6: 'CUSTOMER', 2: 'DECORATE_MANAGER' }

/** Creates a code that store staff need to use the customer's coupons. The customer's previous code becomes invalid. */
export async function createRedemptionCode(
  { userId, identityType = '' }: CodeReceiver,
  about: { type: RedemptionCodeType; source?: 'App' },
) {
  const cusIdentityType = customerKinds[identityType]
  const fields = { userId, identityType, ...about, cusIdentityType }
  const code = await post<string | undefined>('/app/cusWarrantRecord/generate', fields)
  return code || Promise.reject(new Refusal({ code: 0 }))
}

export const noRedemptionCodeMessage = '获取核销码失败，请稍后重试！'

/**
 * Returns an action: `run` sends a customer a text message with a code for cash coupons. The customer then tells the
 * store's staff the code.
 */
export const useRedemptionCodeSms = () =>
  useAction(
    async (customer: CodeReceiver) => {
      await createRedemptionCode(customer, { type: 'CASH_COUPONS_CODE', source: 'App' })
      await alert(
        '客户优惠券核销码短信已发送，请稍后联系客户获取吧！（短信核销码24小时有效，失效后需要重新获取！）',
        { title: '提示' },
      )
    },
    { fallback: noRedemptionCodeMessage },
  )
