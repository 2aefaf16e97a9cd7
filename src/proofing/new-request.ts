import { addressFromOrder, deliveryAddressFields, type Address } from '@/address/address'
import { goodsIdOf } from '@/artpaint/cart'
import { isDecorationFirm } from '@/artpaint/goods'
import type { ArtPaintOrder } from '@/artpaint/order'
import { tidyRemark } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { currentUser, me, ownPhone } from '@/core/user'
import type { ChosenCustomer } from '@/customers/serving/served'
import { companyTypeCode } from '@/popups/decoration-companies'
import type { BoardLine } from './boards'
import type { RequestFacts, SampleRequest } from './request'

// The entries of the form for a request for sample boards, and how they are sent.

type Customer = Pick<
  RequestFacts,
  'customerId' | 'customerName' | 'customerPhone' | 'customerType' | 'customerStoreId' | 'customerStoreName'
>

export interface NewRequest {
  /** True if the boards are for an order. The customer and the site then come from this order, not from the form. */
  isLinked: boolean
  customer?: Customer
  site?: Address
  /** True if the site was copied from a former request. */
  isFormerSite: boolean
  lines: BoardLine[]
  isUrgent: boolean
  remark: string
}

export const emptyRequestForm = (): NewRequest => ({
  isLinked: true,
  customer: undefined,
  site: undefined,
  isFormerSite: false,
  lines: [],
  isUrgent: false,
  remark: '',
})

export const toRequestCustomer = (chosen: ChosenCustomer): Customer => ({
  customerId: chosen.cusId,
  customerName: chosen.cusName,
  customerPhone: chosen.cusPhone,
  ...(chosen.fitCompayType
    ? {
        customerType: companyTypeCode(chosen.fitCompayType),
        customerStoreId: chosen.storeId,
        customerStoreName: chosen.storeName,
      }
    : { customerType: chosen.customerType }),
})

/** Clears the site if it was copied from another customer's request. */
export const formFieldsForChosenCustomer = (form: NewRequest, customer: Customer) => ({
  customer,
  site: form.isFormerSite && form.customer?.customerId !== customer.customerId ? undefined : form.site,
})

export const formFromRequest = ({ baseInfo }: SampleRequest, lines: BoardLine[]) => ({
  isLinked: Boolean(baseInfo.fwOrderNo),
  customer: {
    customerId: baseInfo.customerId,
    customerName: baseInfo.customerName,
    customerPhone: baseInfo.customerPhone,
    customerType: baseInfo.customerType,
    customerStoreId: baseInfo.customerStoreId,
    customerStoreName: baseInfo.customerStoreName,
  },
  site: addressFromOrder(baseInfo, baseInfo.receiver, baseInfo.receiverPhone),
  isFormerSite: true,
  lines,
  isUrgent: Boolean(baseInfo.isUrgent),
  remark: '',
})

/** The estimated fee for a board of any size, in yuan. The server calculates the real fee. */
const boardFee = 50
const urgentFee = 80

export function estimatedBoardFees({ lines, isUrgent }: Pick<NewRequest, 'lines' | 'isUrgent'>) {
  const boards = boardFee * lines.length
  const urgent = isUrgent ? urgentFee * lines.length : 0
  return { boards, urgent, total: boards + urgent }
}

/** `choice` says what to open for the missing entry. */
export function findMissingRequestEntry(
  { isLinked, customer, site, lines }: NewRequest,
  orderNumber?: string,
): { text: string; choice?: 'order' | 'customer' | 'site' | 'colour' } | undefined {
  if (isLinked && !orderNumber) return { text: '请选择效果单！', choice: 'order' }
  if (!isLinked && !customer) return { text: '请选择顾客！', choice: 'customer' }
  if (!isLinked && !site) return { text: '请选择打样工地地址！', choice: 'site' }
  if (!lines.length) return { text: '请选择效果商品！' }
  return lines.every(({ colorNumber }) => colorNumber)
    ? undefined
    : { text: '请输入色号！', choice: 'colour' }
}

const orderKinds = { HY: 'MEMBER', LS: 'RETAIL', XZ: 'XZ', DZ: 'DZ' }

function orderCustomerAndSite(order: ArtPaintOrder): Pick<NewRequest, 'customer' | 'site'> {
  const { customerId, customerName, customerPhone, cusType } = order
  const customerType = order.customerType || (cusType && (orderKinds[cusType] ?? cusType))
  return {
    customer: {
      customerId,
      customerName,
      customerPhone,
      customerType,
      ...(isDecorationFirm(customerType) && {
        customerStoreId: order.zsStoreId,
        customerStoreName: order.zsStoreName,
      }),
    },
    site: addressFromOrder(order, order.contactPeople, order.contactPhone),
  }
}

/** With an order, the customer and the site are those of the order. */
export function createSampleRequest(form: NewRequest, order?: ArtPaintOrder) {
  const { storeId = '', storeName = '', number = '', structureName = '', ...user } = currentUser()!
  const { customer, site } = order ? orderCustomerAndSite(order) : form
  const baseInfo = {
    storeId,
    storeName,
    structureCode: number,
    structureName,
    salesConsultId: user.userId,
    salesConsultName: user.userName ?? '',
    salesConsultPhone: ownPhone(),
    ...customer,
    // The user chooses how the boards are collected only after they are made.
    deliveryType: '',
    ...deliveryAddressFields(site),
    ownerName: site?.ownerName,
    ownerPhone: site?.ownerPhone,
    isUrgent: form.isUrgent,
    // Only the auditor can waive the fee for the boards.
    isPay: true,
    desireConstructTime: '',
    remark: tidyRemark(form.remark),
    fwOrderNo: order?.fwOrderNo,
  }
  const goodsInfo = form.lines.map(line => ({
    gid: goodsIdOf(line.id),
    sku: line.sku,
    skuName: line.goodsName,
    colorNumber: line.colorNumber,
    samplePlate: '',
    coverImageUri: line.coverImageUri,
    retailPrice: line.retailPrice,
    // The server charges this fee only if the request is urgent.
    urgentPrice: String(urgentFee),
    settlementPrice: line.vipPrice,
    styleNumber: line.styleNumber,
    specification: line.specification,
  }))
  // The server expects that missing values are left out. `JSON.stringify` does this.
  const fields = { ...me(), baseInfo: JSON.stringify(baseInfo), goodsInfo: JSON.stringify(goodsInfo) }
  return post<Partial<Pick<RequestFacts, 'proofingNo'>> | undefined>('/app/fwProofing/create', fields)
}
