/*
 * Describes the list of prospects for the general record list: what to request, how to tell
 * records apart and what each card shows.
 */
import { formatDateParts } from '@/core/texts/dates'
import { settings } from '@/core/app/settings'
import { me } from '@/core/user'
import { facts } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import type { BranchChoice } from '../branch'
import type { Prospect } from './prospect'

/**
 * Missing data shows as "-". A phone number goes into `phone` and leaves `value` empty, and a
 * market can be copied only if there is one.
 */
const prospectCardFacts = (prospect: Prospect) => {
  const { structureName, memberPhone, attribute7: market, creatorName, createTime } = prospect
  return facts([
    { label: '分公司', value: structureName || '-' },
    { label: '电话', value: memberPhone ? '' : '-', phone: memberPhone },
    { label: '建材市场', value: market || '-', copy: Boolean(market) },
    { label: '创建人', value: creatorName || '-' },
    { label: '创建时间', value: formatDateParts(createTime, 'isHM') || '-' },
  ])
}

export const prospectListing = (branch: BranchChoice): Listing<Prospect> => ({
  title: '外部客户',
  search: { placeholder: '客户姓名或电话' },
  // The branch's field comes after the user's own fields, so it replaces one of the same name.
  // Empty keywords become undefined.
  request: async ({ keywords }) => ({
    path: '/app/cusServeRecord/intention/list/page',
    fields: { ...me(), ...(await branch.requestField()), keywords: keywords || undefined },
    size: 10,
    timeout: settings.longRequestTimeout,
  }),
  end: 'total',
  key: ({ id }) => id,
  card: prospect => ({ title: prospect.memberName || '-', facts: prospectCardFacts(prospect) }),
  empty: '没有外部客户哦!',
  refused: '没有外部客户信息哦！',
  kind: 'prospect',
})
