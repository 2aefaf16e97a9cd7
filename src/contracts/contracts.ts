import { withoutSpaces } from '@/core/format'
import { post, Refusal, type Page } from '@/core/request'
import { settings } from '@/core/settings'
import { is, me, userId } from '@/core/user'
import { prepareContract, type ListedContract, type SentContract } from './contract'

/** Passes or rejects what was handed in, and ships nothing. Members are numbered by themselves. */
export const isContractApprover = () =>
  userId() !== '' && userId() === settings.contractApproverUserId && !is('member')

/** The codes by which the server finds contracts, and their names. The records have words of their own. */
export const contractTabs = (): Record<string, string> =>
  isContractApprover()
    ? { SUBMIT: '待审核', checked: '已通过', REJECTED: '驳回' }
    : { ALL: '全部', STUDY_OUT: '新增', SUBMIT: '待审核', EFFECTIVE: '已生效', INVALID: '已失效' }

export const findContracts = (asked: { status: string; keyword: string }, page: number) =>
  post<Page<ListedContract>>('/app/engineering/contract/list', {
    ...me(),
    status: asked.status,
    keyword: withoutSpaces(asked.keyword) || undefined,
    page,
    size: 6,
  })

/** By the contract's id, or by its number. */
export async function findContract(contractId: number | string) {
  const path = '/app/engineering/contract/detail'
  const sent = await post<SentContract | undefined>(path, { ...me(), contractId })
  if (!sent) throw new Refusal({ code: 0 })
  return prepareContract(sent)
}

export const auditContract = (
  contractId: number | string,
  status: 'EFFECTIVE' | 'REJECTED',
  remarks: string,
) => post('/app/engineering/contract/check/contract', { ...me(), contractId, status, remarks })
