import { parseList } from '@/core/server/answers'
import { isAmount, withoutBreaks, withoutSpaces } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { store } from '@/platform/store'

// The receipt that a driver fills in when goods are delivered or picked up.

export const emptyDeliveryReceipt = () => ({
  pickUpCode: '',
  upstairsFee: '',
  amount: '',
  /** The name that the server gives the method. */
  paymentMethod: '',
  remark: '',
  /** The photo of the delivery note. There is at most one. */
  note: [] as string[],
  /** Photos of the goods at the customer's place. */
  photos: [] as string[],
})
export type DeliveryReceipt = ReturnType<typeof emptyDeliveryReceipt>

interface ReceiptRules {
  /** Whether the driver must collect money. */
  isDue: boolean
  needsFee: boolean
  /** Whether photos of the delivery note and of the goods are required. */
  needsPhotos: boolean
}

/** Finds the first required field that is empty. Returns its name and the text for the driver. */
export const findMissingReceiptField = (
  receipt: DeliveryReceipt,
  { isDue, needsFee, needsPhotos }: ReceiptRules,
) =>
  (
    [
      ['pickUpCode', '还未填收货码呢！', true],
      ['amount', '还未填实收金额呢', isDue],
      ['paymentMethod', '还未填选择付款方式呢', isDue],
      ['upstairsFee', '请输入上楼费！', needsFee],
      ['note', '请先上传送货单照片吧！', needsPhotos],
      ['photos', '您还需要上传材料到场照片哦！', needsPhotos],
    ] as const
  ).find(([field, , isNeeded]) => isNeeded && !receipt[field].length)

/**
 * The questions about empty fields that aren't required. The key lists these fields, `add` is the text of the button
 * that leads to them.
 */
const questions: Record<string, [question: string, add: string]> = {
  remark: ['您还有备注没有填写哦，确定要提交吗？', '填写备注'],
  note: ['您还有送货单图片没有上传哦，确定要提交吗？？', '上传图片'],
  photos: ['您还有材料到场图片没有上传哦，确定要提交吗？', '上传图片'],
  'note,photos': ['您还有图片没有上传哦，确定要提交吗？', '上传图片'],
  'remark,note': ['您还有备注和送货单图片没有补充哦，确定要提交吗？', '补充内容'],
  'remark,photos': ['您还有备注和材料到场图片没有补充哦，确定要提交吗？', '补充内容'],
  'remark,note,photos': ['您还有备注和图片没有补充哦，确定要提交吗？', '补充内容'],
}

/** If fields that aren't required are empty, returns a question for the driver. `field` is the first of them. */
export function findOmissionQuestion(receipt: DeliveryReceipt) {
  const missing = (['remark', 'note', 'photos'] as const).filter(field => !receipt[field].length)
  const [field] = missing
  if (!field) return undefined
  const [question, add] = questions[missing.join()]!
  return { field, question, add }
}

const validAmount = (typed: string) => (isAmount(typed, { min: 0 }) ? typed : '')

/**
 * Returns the receipt as the app sends it: without spaces in the pickup code, without line breaks in the remark, and
 * without invalid amounts.
 */
export const cleanedReceipt = (entered: DeliveryReceipt): DeliveryReceipt => ({
  ...entered,
  pickUpCode: withoutSpaces(entered.pickUpCode),
  upstairsFee: validAmount(entered.upstairsFee),
  amount: validAmount(entered.amount),
  remark: withoutBreaks(entered.remark),
})

/**
 * Returns the fields that every receipt for a shipment has. The server expects a space if there is no payment method.
 */
export const receiptFields = ({ pickUpCode, upstairsFee, paymentMethod, remark }: DeliveryReceipt) => ({
  ...me(),
  pickUpCode,
  upstairsFee: upstairsFee || undefined,
  paymentMethod: paymentMethod || ' ',
  remarks: remark,
})

/** Returns the photos by their names for the upload. The server expects the delivery note first. */
export const receiptPhotosForUpload = ({ note, photos }: DeliveryReceipt) =>
  new Map([...note.map(one => ['erp', one] as const), ...photos.map((one, at) => [String(at), one] as const)])

export interface PaymentMethod {
  method: string
}

/** Finds the payment methods for customers in the driver's city. */
export async function findDeliveryPaymentMethods() {
  const fields = { ...me(), cityId: store.get('userCity') }
  const methods = await post<PaymentMethod[] | undefined>('/app/distributionAgent/list', fields)
  return parseList(methods ?? []).map(({ method }) => ({ name: method }))
}
