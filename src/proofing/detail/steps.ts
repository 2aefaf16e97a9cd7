import { amountIn, namedIn, withFlags, withLists } from '@/core/server/answers'
import { tidyRemark } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import type { SampleRequest } from '../request'
import type { RequestAction } from '../rights'
import { boardsOf, collectionOf, type StepForm } from './form'

// A request for sample boards is loaded, and moved on step by step.

export async function loadRequest(proofingNo: string) {
  const sent = await post<SampleRequest | undefined>('/app/fwProofing/detail', { ...me(), proofingNo })
  const request = withLists(withFlags(sent, ['isPay', 'isUrgent', 'isZKZY']), ['simpleEmployeeParams'])
  if (!request?.baseInfo) throw new Refusal({ code: 0 })
  const { status, isPay, isUrgent, totalGoodsPrice, urgentPrice } = request.baseInfo
  if (status === 'UNPAID' && isPay) amountIn(totalGoodsPrice)
  if (status === 'UNPAID' && isUrgent) amountIn(urgentPrice)
  return { ...request, advOrderList: namedIn(request.advOrderList, 'advOrderNo') }
}

const auditFields = (status: 'PASS' | 'FAIL', { remark, isPay, isUrgent }: StepForm) => ({
  status,
  processRemark: tidyRemark(remark),
  isPay,
  isUrgent,
})

/** What each step sends, and where to. */
const steps = {
  cancel: () => ['/app/fwProofing/cancel'],
  reject: (_request, form) => ['/app/fwProofing/audit', auditFields('FAIL', form)],
  pass: (_request, form) => ['/app/fwProofing/audit', auditFields('PASS', form)],
  confirm: (request, form) => [
    '/app/fwProofing/confirmed',
    {
      goodsInfo: writeJson(boardsOf(request, form)),
      confirmedRemark: tidyRemark(form.remark),
      constructTime: form.constructTime,
    },
  ],
  complete: () => ['/app/fwProofing/completed'],
  saveCollection: (_request, form) => ['/app/fwProofing/saveAddressee', collectionOf(form)],
  confirmCollection: (_request, form) => ['/app/fwProofing/finished', collectionOf(form)],
} satisfies Partial<
  Record<RequestAction, (request: SampleRequest, form: StepForm) => [path: string, fields?: object]>
>

export type Step = keyof typeof steps

export function takeStep(step: Step, request: SampleRequest, form: StepForm) {
  const [path, fields] = steps[step](request, form)
  return post(path, { ...me(), proofingNo: request.baseInfo.proofingNo, ...fields })
}
