/*
 * Loads a request for sample boards and sends the steps that a user takes with it.
 * `sendRequestStep` looks up the step in `steps`, whose entry turns the request and the form into
 * a path and its own fields, and then adds the user and the number of the request. The loaded
 * request is therefore the source of that number, and of the boards that a confirmation sends
 * back.
 */
import { requiredAmount, recordsWithId, withBooleans, withLists } from '@/core/server/answers'
import { tidyRemark } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { SampleRequest } from '../request'
import type { RequestAction } from '../rights'
import { boardsWithMakers, collectionFields, type StepForm } from './form'

// The steps of a request for sample boards, such as its approval

export async function loadSampleRequest(proofingNo: string) {
  const sent = await post<SampleRequest | undefined>('/app/fwProofing/detail', { ...me(), proofingNo })
  const request = withLists(withBooleans(sent, ['isPay', 'isUrgent', 'isZKZY']), ['simpleEmployeeParams'])
  // The lines below and the form read `baseInfo` unchecked, so an answer without it ends here.
  if (!request?.baseInfo) throw new Refusal({ code: 0 })
  const { status, isPay, isUrgent, totalGoodsPrice, urgentPrice } = request.baseInfo
  // `sampleRequestFees` counts the price of the boards only with `isPay` and the urgent price only
  // with `isUrgent`, so a missing amount matters just in these cases.
  if (status === 'UNPAID' && isPay) requiredAmount(totalGoodsPrice)
  if (status === 'UNPAID' && isUrgent) requiredAmount(urgentPrice)
  return { ...request, advOrderList: recordsWithId(request.advOrderList, 'advOrderNo') }
}

const auditFields = (status: 'PASS' | 'FAIL', { remark, isPay, isUrgent }: StepForm) => ({
  status,
  processRemark: tidyRemark(remark),
  isPay,
  isUrgent,
})

/** The path and the fields of the request for each step. */
const steps = {
  cancel: () => ['/app/fwProofing/cancel'],
  reject: (_request, form) => ['/app/fwProofing/audit', auditFields('FAIL', form)],
  pass: (_request, form) => ['/app/fwProofing/audit', auditFields('PASS', form)],
  confirm: (request, form) => [
    '/app/fwProofing/confirmed',
    {
      goodsInfo: writeJson(boardsWithMakers(request, form)),
      confirmedRemark: tidyRemark(form.remark),
      constructTime: form.constructTime,
    },
  ],
  complete: () => ['/app/fwProofing/completed'],
  saveCollection: (_request, form) => ['/app/fwProofing/saveAddressee', collectionFields(form)],
  confirmCollection: (_request, form) => ['/app/fwProofing/finished', collectionFields(form)],
} satisfies Partial<
  Record<RequestAction, (request: SampleRequest, form: StepForm) => [path: string, fields?: object]>
>

export type RequestStep = keyof typeof steps

export function sendRequestStep(step: RequestStep, request: SampleRequest, form: StepForm) {
  const [path, fields] = steps[step](request, form)
  // `cancel` and `complete` have no fields, and spreading undefined adds nothing.
  return post(path, { ...me(), proofingNo: request.baseInfo.proofingNo, ...fields })
}
