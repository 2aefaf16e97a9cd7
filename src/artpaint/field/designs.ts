import { dateOnly } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { maskedPhone } from '@/core/texts/format'
import { me } from '@/core/user'
import { isOfOtherSeller } from '@/orders/facts'
import type { Card } from '@/ui/document-card'
import { facts, type Fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { lineOf } from '../lines'
import { artListing, artRequest, nothingFound } from '../order-list'

// Effects that are designed for a customer: their files have to be sent.

export interface DesignOrder {
  /** Of an art-paint order, or of what a franchise store has ordered. */
  orderNo: string
  orderSource?: 'APP' | 'JMS'
  handleStatus?: 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL'
  /** One line, or several joined by commas. */
  companyFlag?: string
  /** Milliseconds, or date-time texts. */
  orderTime?: number | string
  expectReceiveTime?: number | string
  structureName?: string
  storeName?: string
  sellerName?: string
  sellerPhone?: string
  designerName?: string
  designerPhone?: string
  cusType?: 'LS' | 'HY' | 'XZ' | 'DZ'
  /** The member, or the firm's project manager. */
  customerName?: string
  customerPhone?: string
  cashStoreName?: string
  /** False: the customer belongs to another manager. */
  ascriptionSeller?: boolean
  identityType?: number | string
}

/** The lines whose designs he looks after; the first is shown at the start. */
export const designLines = ({ companyFlag = '' }: ArtRights = {}) => companyFlag.split(',')

export const designListing = (line: () => string): Listing<DesignOrder> => ({
  ...artListing,
  title: '效果设计单',
  tabs: { NOT_HANDLE: '未处理', SEND_FINISH: '已寄送', CANCEL: '已取消' },
  search: { placeholder: '请输入单号' },
  request: ({ tab, keywords }) =>
    artRequest('/app/effectDesignOrder/page/condition', {
      ...me(),
      companyFlag: line(),
      handleStatus: tab,
      keywords: keywords || undefined,
    }),
  key: ({ orderNo }) => orderNo,
  read: design => ({
    ...design,
    customerPhone: maskedPhone(design.customerPhone, isOfOtherSeller(design)),
    companyFlag: lineOf(design),
  }),
  card: designCard,
  ...nothingFound('用尽洪荒之力，没有找到相关艺术漆订单哦！'),
})

const person = (label: string, value = '-', phone?: string): Fact => ({
  label,
  value,
  phone,
  isAlwaysDialled: true,
})

function customer({ cusType, cashStoreName, customerName, customerPhone }: Omit<DesignOrder, 'orderNo'>) {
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
    ...customer(design),
  ]),
})
