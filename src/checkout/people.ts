import { canAnotherSellerCloseDeal, isUserServedByShowroom } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import type { Asker } from '@/platform/use-view'
import { pickDesigner, pickSeller } from '@/popups/persons'
import { isProductCouponOrder, type CheckoutOrder, type CheckoutDraft } from './order-draft'

// The people who have a share in the order. Store staff choose them.

/** Returns whether staff can choose the member who brought a retail customer. */
export const asksForReferringMember = ({ order }: CheckoutDraft) =>
  isStoreStaff() && order.customerType === 'RETAIL'

/** Returns whether the server already knows the member who brought the customer. The user can't change this member. */
export const hasFixedReferringMember = (draft: CheckoutDraft) =>
  asksForReferringMember(draft) && !isProductCouponOrder(draft) && Boolean(draft.order.designerId)

export const fixedReferringMember = (order: CheckoutOrder) => ({
  designerId: order.designerId,
  designerName: order.designerName,
  designerPhone: order.designerPhone,
  designerStoreId: order.designerStoreId,
})

export async function chooseReferringMember(view: Asker, draft: CheckoutDraft) {
  const designer = await pickDesigner(view, {
    title: '带客会员',
    designerInfoDic: draft.designer,
    withCompanies: true,
  })
  if (designer) draft.designer = designer
}

/** Returns whether staff can choose a service manager. Only the stores served by the Zhengzhou showroom have one. */
export const asksForServiceManager = (draft: CheckoutDraft) =>
  isStoreStaff() && isUserServedByShowroom() && !isProductCouponOrder(draft)

export const serviceManagerTitle = '服务经理/方案设计师'

export const chooseServiceManager = sellerChooser('seller', 'chooseSeller', serviceManagerTitle)

/** Returns whether staff can choose who closed the deal. In some stores this can be another seller. */
export const asksWhoClosedDeal = (draft: CheckoutDraft) =>
  isStoreStaff() && canAnotherSellerCloseDeal() && !isProductCouponOrder(draft)

export const dealSellerTitle = '成交客户经理'

export const chooseDealSeller = sellerChooser('dealSeller', 'chooseDealSeller', dealSellerTitle)

/** Returns a function that lets the user choose the seller for a field of the draft. */
function sellerChooser(
  field: 'seller' | 'dealSeller',
  doType: 'chooseSeller' | 'chooseDealSeller',
  title: string,
) {
  return async (view: Asker, draft: CheckoutDraft) => {
    const seller = await pickSeller(view, { doType, title, designerInfoDic: draft[field] })
    if (seller) draft[field] = seller
  }
}
