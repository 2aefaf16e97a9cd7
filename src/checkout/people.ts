import { sharesDeals, usesShowroom } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import type { Asker } from '@/platform/use-view'
import { pickDesigner, pickSeller } from '@/popups/persons'
import { buysCoupons, type EnteredOrder, type OrderDraft } from './order-draft'

// Who has a share in the order, as store staff name them.

/** A retail customer may have been brought by a member. */
export const namesDesigner = ({ order }: OrderDraft) => isStoreStaff() && order.customerType === 'RETAIL'

/** Where the server knows who that was, nobody changes it. */
export const hasFixedDesigner = (draft: OrderDraft) =>
  namesDesigner(draft) && !buysCoupons(draft) && Boolean(draft.order.designerId)

export const fixedDesigner = (order: EnteredOrder) => ({
  designerId: order.designerId,
  designerName: order.designerName,
  designerPhone: order.designerPhone,
  designerStoreId: order.designerStoreId,
})

export async function chooseDesigner(view: Asker, draft: OrderDraft) {
  const designer = await pickDesigner(view, {
    title: '带客会员',
    designerInfoDic: draft.designer,
    withCompanies: true,
  })
  if (designer) draft.designer = designer
}

/** The showroom of Zhengzhou serves the orders of its stores; several people can share one. */
export const namesServiceManager = (draft: OrderDraft) =>
  isStoreStaff() && usesShowroom() && !buysCoupons(draft)

export const serviceManagerTitle = '服务经理/方案设计师'

export const chooseServiceManager = choosing('seller', 'chooseSeller', serviceManagerTitle)

/** In these stores somebody else can have closed the deal. */
export const namesDealSeller = (draft: OrderDraft) => isStoreStaff() && sharesDeals() && !buysCoupons(draft)

export const dealSellerTitle = '成交客户经理'

export const chooseDealSeller = choosing('dealSeller', 'chooseDealSeller', dealSellerTitle)

/** Lets the user choose who stands in this field of the draft. */
function choosing(
  field: 'seller' | 'dealSeller',
  doType: 'chooseSeller' | 'chooseDealSeller',
  title: string,
) {
  return async (view: Asker, draft: OrderDraft) => {
    const seller = await pickSeller(view, { doType, title, designerInfoDic: draft[field] })
    if (seller) draft[field] = seller
  }
}
