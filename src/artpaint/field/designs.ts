import { dateOnly } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { maskedPhone } from '@/core/texts/format'
import { me } from '@/core/user'
import { hasCustomerOfOtherSeller } from '@/orders/facts'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { productLineOrAll } from '../lines'
import { artListDefaults, artListRequest, emptyListTexts } from '../order-list'

// Orders with effects that are designed for the customer (效果设计单). The user marks an order when its design files were
// sent.

export interface DesignOrder {
  /** The number of an art-paint order, or of an order from a franchise store (`JMS`). */
  orderNo: string
  orderSource?: 'APP' | 'JMS'
  handleStatus?: 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL'
  /** A product line, or several joined by commas. */
  companyFlag?: string
  /** The time in milliseconds or as text. */
  orderTime?: number | string
  expectReceiveTime?: number | string
  structureName?: string
  storeName?: string
  sellerName?: string
  sellerPhone?: string
  designerName?: string
  designerPhone?: string
  cusType?: 'LS' | 'HY' | 'XZ' | 'DZ'
  /** The member, or the project manager of a decoration firm. */
  customerName?: string
  customerPhone?: string
  cashStoreName?: string
  /** False if the customer belongs to another seller. */
  ascriptionSeller?: boolean
  identityType?: number | string
}

/**
 * Returns the product lines whose designs the user handles. At first, the list of designs shows only the first of these
 * lines.
 */
export const designProductLines = ({ companyFlag = '' }: ArtRights = {}) => companyFlag.split(',')

export const designListing = (line: () => string): Listing<DesignOrder> => ({
  ...artListDefaults,
  title: '效果设计单',
  tabs: { NOT_HANDLE: '未处理', SEND_FINISH: '已寄送', CANCEL: '已取消' },
  search: { placeholder: '请输入单号' },
  request: ({ tab, keywords }) =>
    artListRequest('/app/effectDesignOrder/page/condition', {
      ...me(),
      companyFlag: line(),
      handleStatus: tab,
      keywords: keywords || undefined,
    }),
  key: ({ orderNo }) => orderNo,
  read: design => ({
    ...design,
    customerPhone: maskedPhone(design.customerPhone, hasCustomerOfOtherSeller(design)),
    companyFlag: productLineOrAll(design),
  }),
  card: designCard,
  ...emptyListTexts('用尽洪荒之力，没有找到相关艺术漆订单哦！'),
})

const person = (label: string, value = '-', phone?: string): Fact => ({
  label,
  value,
  phone,
  isAlwaysDialled: true,
})

function designCustomerFacts({
  cusType,
  cashStoreName,
  customerName,
  customerPhone,
}: Omit<DesignOrder, 'orderNo'>) {
  if (cusType === 'HY' || cusType === 'LS')
    return [{ ...person('会员名称', customerName, customerPhone), leads: true }]
  if (cusType !== 'XZ' && cusType !== 'DZ')
    return [cusType && { ...person('顾客', customerName, customerPhone), leads: true }]
  const firm = cashStoreName && { label: '装饰公司', value: cashStoreName, leads: true }
  return [firm, person('项目经理', customerName, customerPhone)]
}

const designCard = ({ orderNo, orderSource, ...design }: DesignOrder): Card => ({
  title: `门店单号 ${orderNo || '-'}`,
  status: orderSource && { APP: '零售', JMS: '批发' }[orderSource],
  facts: facts([
    {
      label: '下单日期',
      value: dateOnly(design.orderTime) || '-',
      beside: { label: '预计提货', value: dateOnly(design.expectReceiveTime) || '-' },
    },
    { label: '分公司', value: design.structureName || '-' },
    { label: '门店名称', value: design.storeName || '-' },
    person('客户经理', design.sellerName, design.sellerPhone),
    design.designerName && person('设计师', design.designerName, design.designerPhone),
    ...designCustomerFacts(design),
  ]),
})
