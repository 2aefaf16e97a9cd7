import { addressAt, placeFields, type Address } from '@/address/address'
import { goodsIdOf } from '@/artpaint/cart'
import { isFirm } from '@/artpaint/goods'
import type { ArtPaintOrder } from '@/artpaint/order'
import { tidyRemark } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { currentUser, me, ownPhone } from '@/core/user'
import type { ChosenCustomer } from '@/customers/serving/served'
import { codeOfCompany } from '@/popups/decoration-companies'
import type { BoardLine } from './boards'
import type { RequestFacts, SampleRequest } from './request'

// What a user enters to ask for sample boards, and what is sent of it.

type Customer = Pick<
  RequestFacts,
  'customerId' | 'customerName' | 'customerPhone' | 'customerType' | 'customerStoreId' | 'customerStoreName'
>

export interface NewRequest {
  /** The boards are for an order, whose customer and place count; otherwise for those that the user chooses. */
  isLinked: boolean
  customer?: Customer
  site?: Address
  /** The place came with the customer of a former request. */
  isFormerSite: boolean
  lines: BoardLine[]
  isUrgent: boolean
  remark: string
}

export const emptyForm = (): NewRequest => ({
  isLinked: true,
  customer: undefined,
  site: undefined,
  isFormerSite: false,
  lines: [],
  isUrgent: false,
  remark: '',
})

export const customerOf = (chosen: ChosenCustomer): Customer => ({
  customerId: chosen.cusId,
  customerName: chosen.cusName,
  customerPhone: chosen.cusPhone,
  ...(chosen.fitCompayType
    ? {
        customerType: codeOfCompany(chosen.fitCompayType),
        customerStoreId: chosen.storeId,
        customerStoreName: chosen.storeName,
      }
    : { customerType: chosen.customerType }),
})

/** What changes with the customer: nobody gets boards at the place of another one. */
export const withCustomer = (form: NewRequest, customer: Customer) => ({
  customer,
  site: form.isFormerSite && form.customer?.customerId !== customer.customerId ? undefined : form.site,
})

/** The form for the same boards once more. */
export const formLike = ({ baseInfo }: SampleRequest, lines: BoardLine[]) => ({
  isLinked: Boolean(baseInfo.fwOrderNo),
  customer: {
    customerId: baseInfo.customerId,
    customerName: baseInfo.customerName,
    customerPhone: baseInfo.customerPhone,
    customerType: baseInfo.customerType,
    customerStoreId: baseInfo.customerStoreId,
    customerStoreName: baseInfo.customerStoreName,
  },
  site: addressAt(baseInfo, baseInfo.receiver, baseInfo.receiverPhone),
  isFormerSite: true,
  lines,
  isUrgent: Boolean(baseInfo.isUrgent),
  remark: '',
})

/** In yuan a board, whatever its size: the server decides in the end. */
const boardFee = 50
const urgentFee = 80

export function feesOf({ lines, isUrgent }: Pick<NewRequest, 'lines' | 'isUrgent'>) {
  const boards = boardFee * lines.length
  const urgent = isUrgent ? urgentFee * lines.length : 0
  return { boards, urgent, total: boards + urgent }
}

/** What the user has still to enter or to choose. */
export function missingIn(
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

/** For whom the walls of an order are, and where. */
function partiesOf(order: ArtPaintOrder): Pick<NewRequest, 'customer' | 'site'> {
  const { customerId, customerName, customerPhone, cusType } = order
  const customerType = order.customerType || (cusType && (orderKinds[cusType] ?? cusType))
  return {
    customer: {
      customerId,
      customerName,
      customerPhone,
      customerType,
      ...(isFirm(customerType) && {
        customerStoreId: order.zsStoreId,
        customerStoreName: order.zsStoreName,
      }),
    },
    site: addressAt(order, order.contactPeople, order.contactPhone),
  }
}

export function createRequest(form: NewRequest, order?: ArtPaintOrder) {
  const { storeId = '', storeName = '', number = '', structureName = '', ...user } = currentUser()!
  const { customer, site } = order ? partiesOf(order) : form
  const baseInfo = {
    storeId,
    storeName,
    structureCode: number,
    structureName,
    salesConsultId: user.userId,
    salesConsultName: user.userName ?? '',
    salesConsultPhone: ownPhone(),
    ...customer,
    // How they are collected is known when they are made.
    deliveryType: '',
    ...placeFields(site),
    ownerName: site?.ownerName,
    ownerPhone: site?.ownerPhone,
    isUrgent: form.isUrgent,
    // Only the auditor can do without it.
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
    // The server counts it for urgent requests only.
    urgentPrice: String(urgentFee),
    settlementPrice: line.vipPrice,
    styleNumber: line.styleNumber,
    specification: line.specification,
  }))
  // The server knows what a record lacks by its missing key.
  const fields = { ...me(), baseInfo: JSON.stringify(baseInfo), goodsInfo: JSON.stringify(goodsInfo) }
  return post<Partial<Pick<RequestFacts, 'proofingNo'>> | undefined>('/app/fwProofing/create', fields)
}
