import { ref } from 'vue'
import { isGoodsExchangeClosed } from '@/core/app/features'
import { Refusal, readWithFreshToken } from '@/core/server/request'
import { servedCustomer } from '@/core/user/staff'
import { is, isStoreStaff, me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { alert, askYesOrNo } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { findDecorationCompanies } from '@/popups/decoration-companies'
import { createRedemptionCode, isRedemptionCodeValid, noRedemptionCodeMessage } from '@/popups/warrant-code'
import type { ProductCoupon } from './coupons'
import type { CouponListExtras } from './transfer'

// Some product coupons come from an exchange for gifts. To pick up these goods, store staff need a redemption code
// from the customer.

declare module '@/platform/store' {
  interface Stored {
    GOODS_COUPONS_CODE: string
    goodsWarrantCodeInfo: CodeOwner & { warrantCode: string; couponId: ProductCoupon['couponId'] }
  }
}

const type = 'GOODS_COUPONS_CODE'

export const needsGiftCode = ({ sourceType, isDelist }: ProductCoupon) =>
  !isGoodsExchangeClosed && sourceType === 'GIFT_EXCHANGE' && Boolean(isDelist)

export const mayShowOwnGiftCode = () => is('member', 'projectManager')

/**
 * Returns an action that shows the user's own redemption code. If the last code is still valid, the user can keep it
 * or get a new one.
 */
export function useOwnGiftCode() {
  const view = useView()
  const isValid = (warrantCode: string) =>
    readWithFreshToken(() => isRedemptionCodeValid({ type, warrantCode, cusId: '' })).catch(failure => {
      if (failure instanceof Refusal) return false
      throw failure
    })

  async function findCode() {
    const last = store.get(type)
    if (last && (await isValid(last))) {
      const answer = await askYesOrNo('已存在有效的核销码，是否重新获取？', {
        yes: '重新获取',
        no: '继续使用',
      })
      if (answer !== 'yes') return answer === 'no' ? last : undefined
    }
    const code = await createRedemptionCode(me(), { type })
    store.set(type, code)
    return code
  }

  return useAction(
    async () => {
      const warrantCode = await findCode()
      const extrasobj = { title: '我的核销码', warrantCode: warrantCode ?? '' }
      if (warrantCode) view.open({ view: 'commonview/qdrCodeInfoView', extrasobj })
    },
    { fallback: noRedemptionCodeMessage },
  )
}

interface CodeOwner {
  cusId: number | string
  cusName: string
  /** The store id of a decoration company. `cusId` is then its project manager, who gives the redemption code. */
  storeId?: number | string
}

export type CustomerGiftCode = ReturnType<typeof useCustomerGiftCode>

/**
 * Keeps the redemption code of the customer for whom staff pick up goods. The code is valid for all coupons of this
 * customer, until the next order.
 */
export function useCustomerGiftCode(
  { cusid = '', cusName = '', cusType }: CouponListExtras,
  verified: (coupon: ProductCoupon) => void,
) {
  const view = useView()
  const kept = isStoreStaff() ? store.record('goodsWarrantCodeInfo') : undefined
  const isHis = [kept?.cusId, kept?.storeId].map(String).includes(String(cusid))
  const code = ref((isHis && kept?.warrantCode) || '')
  const isVerified = ref(false)

  /**
   * Returns the person who can give the code. Returns nothing if the user has turned back, or has read why there is
   * nobody.
   */
  async function findCodeOwner(): Promise<CodeOwner | undefined> {
    const served = servedCustomer()
    if (served || cusType !== 'COMPANY') return served ?? { cusId: cusid, cusName }
    const found = await findDecorationCompanies({ keywords: cusName, page: 1, size: 1000 })
    const company = found?.list?.find(({ storeId }) => String(storeId) === String(cusid))
    const [manager, ...others] = company?.employeeVOList ?? []
    if (!manager) return void alert(`【${cusName}】，没有维护装饰公司员工信息哦！`, { title: '提示' })
    if (!others.length) return { cusId: manager.id, cusName: manager.name, storeId: cusid }
    await view.ask({ view: 'sellerChooseCustom', extrasobj: { companyName: cusName } })
    return servedCustomer()
  }

  const { run: enter } = useAction(async (coupon: ProductCoupon) => {
    const cusInfo = await findCodeOwner()
    if (!cusInfo) return
    const extrasobj = { type, cusInfo, warrantCode: code.value } as const
    const warrantCode = await view.ask({ view: 'qdrWarrantCodeView', extrasobj })
    if (!warrantCode) return
    code.value = warrantCode
    isVerified.value = true
    store.set('goodsWarrantCodeInfo', { ...cusInfo, warrantCode, couponId: coupon.couponId })
    verified(coupon)
  })

  return {
    code,
    isVerified,
    enter,
    /** Asks for another code. The last code doesn't count any more. */
    enterAnother(coupon: ProductCoupon) {
      isVerified.value = false
      return enter(coupon)
    },
    /**
     * Returns whether these coupons can be picked up. If a code is missing, the user reads so and is asked for the
     * code.
     */
    async covers(coupons: ProductCoupon[]) {
      const last = coupons.at(-1)
      if (!last || !isStoreStaff() || isVerified.value) return true
      await alert('存在兑换赠送的产品券，需要获取会员核销码哦！', { title: '提示' })
      void enter(last)
      return false
    },
  }
}
