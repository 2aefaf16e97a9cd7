import { dateOnly } from '@/core/texts/dates'
import { post, Refusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { is, me, userId } from '@/core/user'
import { fact, facts, type Fact } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { prepareContract, type ListedContract, type SentContract } from './contract'

/**
 * Tells whether the user approves contracts, and so can't ship anything. False for members: a member can have the same
 * id as an employee.
 */
export const isContractApprover = () =>
  userId() !== '' && userId() === settings.contractApproverUserId && !is('member')

const colours: Partial<Record<string, string>> = {
  新增: '#4b5cc4',
  待审核: 'var(--van-orange)',
  生效: 'var(--van-green)',
  失效: 'var(--van-text-color-2)',
  作废: 'var(--van-danger-color)',
  结案: 'var(--van-text-color-2)',
  过期: 'var(--van-text-color-2)',
  驳回: '#9b1c22',
}

function statusBadge({ contractStatus: text }: ListedContract) {
  const colour = text && colours[text]
  return colour && { text, colour }
}

export function contractListing(): Listing<ListedContract> {
  const isApprover = isContractApprover()
  const known = (label: string, value?: string) => value && { label, value }
  /** Puts two short facts into one line. If only one is known, this fact gets the whole line. */
  const pair = (one: ReturnType<typeof known>, other: ReturnType<typeof known>): Fact | '' | undefined =>
    one && other ? { ...one, beside: other } : one || other
  return {
    title: '大宗销售合同管理',
    // The names of the tabs differ from the statuses that the records show.
    tabs: isApprover
      ? { SUBMIT: '待审核', checked: '已通过', REJECTED: '驳回' }
      : { ALL: '全部', STUDY_OUT: '新增', SUBMIT: '待审核', EFFECTIVE: '已生效', INVALID: '已失效' },
    search: {
      placeholder: isApprover
        ? '请输入客户经理姓名/合同编号/合同名称/乙方名称'
        : '请输入合同编号/合同名称/乙方名称',
      tab: 'ALL',
      stays: true,
    },
    request: ({ tab, keywords }) => ({
      path: '/app/engineering/contract/list',
      fields: { ...me(), status: tab, keyword: keywords || undefined },
      size: 6,
    }),
    key: ({ id }) => id,
    card: contract => ({
      title: contract.contractName,
      status: statusBadge(contract),
      facts: facts([
        pair(known('合同编号', contract.contractNumber), known('合同类型', contract.contractType)),
        known('项目方', contract.partyBName),
        pair(
          known('生效日期', dateOnly(contract.contractStartTime)),
          known('失效日期', dateOnly(contract.contractEndTime)),
        ),
        isApprover && fact('归属门店', contract.storeName),
        isApprover && fact('客户经理', contract.empName),
      ]),
    }),
    empty: '暂无相关合同',
    failed: '获取合同数据失败，请重试!',
    kind: 'contract',
  }
}

/** Loads a contract by its id or its number. */
export async function findContract(contractId: number | string) {
  const path = '/app/engineering/contract/detail'
  const sent = await post<SentContract | undefined>(path, { ...me(), contractId })
  if (!sent) throw new Refusal({ code: 0 })
  return prepareContract(sent)
}

export const approveOrRejectContract = (
  contractId: number | string,
  status: 'EFFECTIVE' | 'REJECTED',
  remarks: string,
) => post('/app/engineering/contract/check/contract', { ...me(), contractId, status, remarks })
