import { listIn } from '@/core/server/answers'
import { isAmount, withoutBreaks, withoutSpaces } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { store } from '@/platform/store'

// What a driver notes when he hands goods over, or fetches them.

export const emptyReceipt = () => ({
  pickUpCode: '',
  upstairsFee: '',
  amount: '',
  /** In the words of the server. */
  paymentMethod: '',
  remark: '',
  /** The delivery note, at most one. */
  note: [] as string[],
  /** The goods on site. */
  photos: [] as string[],
})
export type Receipt = ReturnType<typeof emptyReceipt>

interface Demands {
  /** There is money to collect. */
  isDue: boolean
  needsFee: boolean
  /** Of the delivery note and of the goods. */
  needsPhotos: boolean
}

/** The first thing that is missing: where it is entered, and what the driver reads. */
export const findGap = (receipt: Receipt, { isDue, needsFee, needsPhotos }: Demands) =>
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

/** Asked when something is missing that he could add, by what it is. */
const questions: Record<string, [question: string, add: string]> = {
  remark: ['您还有备注没有填写哦，确定要提交吗？', '填写备注'],
  note: ['您还有送货单图片没有上传哦，确定要提交吗？？', '上传图片'],
  photos: ['您还有材料到场图片没有上传哦，确定要提交吗？', '上传图片'],
  'note,photos': ['您还有图片没有上传哦，确定要提交吗？', '上传图片'],
  'remark,note': ['您还有备注和送货单图片没有补充哦，确定要提交吗？', '补充内容'],
  'remark,photos': ['您还有备注和材料到场图片没有补充哦，确定要提交吗？', '补充内容'],
  'remark,note,photos': ['您还有备注和图片没有补充哦，确定要提交吗？', '补充内容'],
}

/** What the driver is asked before he sends a receipt that could say more: `field` is where he adds it first. */
export function findOmission(receipt: Receipt) {
  const missing = (['remark', 'note', 'photos'] as const).filter(field => !receipt[field].length)
  const [field] = missing
  if (!field) return undefined
  const [question, add] = questions[missing.join()]!
  return { field, question, add }
}

const amountOf = (typed: string) => (isAmount(typed, { min: 0 }) ? typed : '')

/** The receipt as it counts. */
export const written = (entered: Receipt): Receipt => ({
  ...entered,
  pickUpCode: withoutSpaces(entered.pickUpCode),
  upstairsFee: amountOf(entered.upstairsFee),
  amount: amountOf(entered.amount),
  remark: withoutBreaks(entered.remark),
})

/** What every receipt of a shipment says; a blank stands for nothing. */
export const fieldsOf = ({ pickUpCode, upstairsFee, paymentMethod, remark }: Receipt) => ({
  ...me(),
  pickUpCode,
  upstairsFee: upstairsFee || undefined,
  paymentMethod: paymentMethod || ' ',
  remarks: remark,
})

/** The server wants the delivery note first. */
export const picturesOf = ({ note, photos }: Receipt) =>
  new Map([...note.map(one => ['erp', one] as const), ...photos.map((one, at) => [String(at), one] as const)])

export interface PaymentMethod {
  method: string
}

/** The ways in which customers of this city can pay. */
export async function findPaymentMethods() {
  const fields = { ...me(), cityId: store.get('userCity') }
  const methods = await post<PaymentMethod[] | undefined>('/app/distributionAgent/list', fields)
  return listIn(methods ?? []).map(({ method }) => ({ name: method }))
}
