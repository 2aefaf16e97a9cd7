import { mobilePattern, withoutSpaces } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { toast } from '@/platform/dialogs'
import type { findDecorationCompanies } from '@/popups/decoration-companies'
import { searchCustomers } from '@/popups/people/members'
import { usePersonSearch, type PersonKind } from '@/popups/people/person-search'

// Searches for a customer. `SearchBar.vue` shows the search field, `SearchResults.vue` the customers.

export type CustomerSearch = ReturnType<typeof useCustomerSearch>

interface Settings {
  /** The tabs: whom the user can search for, with the title of each tab. */
  kinds: Partial<Record<PersonKind, string>>
  /** The tab that is open at first. */
  kind: PersonKind
  /** The text that is searched for at first. */
  text?: string
  /** The word for members in the texts of this screen. */
  who?: string
  /** Finds only members who can order art paint. */
  orderType?: 'FW_ORDER'
  /** Limits which companies are found. */
  companies?: Parameters<typeof findDecorationCompanies>[0]
  /** Shown if no company is found. */
  noCompanies: string
}

export const noMembersText = (keywords: string) => `没有搜索到【${keywords}】相关信息！`

export function useCustomerSearch({ kinds, who = '', orderType, ...start }: Settings) {
  const people = usePersonSearch({
    ...start,
    findMembers: keywords =>
      withDefaultReason(searchCustomers({ keywords, orderType }), noMembersText(keywords)),
  })
  const { kind, text } = people

  function search(typed = text.value) {
    const keywords = withoutSpaces(typed)
    const isPartOfPhone = /^\d+$/.test(keywords) && !mobilePattern.test(keywords)
    if (kind.value === 'member' && isPartOfPhone) return toast('请输入正确的手机号！')
    return people.search(typed)
  }

  /** Loads the companies when the user opens their tab. Members are only loaded after a search. */
  function switchKind() {
    if (kind.value === 'company') void search()
  }

  const isHomeDecoration = start.companies?.fitCompayType === 'MONTHLY'
  const placeholders = {
    member: `请输入${who}名称或电话`,
    company: isHomeDecoration ? '请输入家装名称' : '请输入装饰公司名称',
  }

  return { ...people, kinds, who, placeholders, noCompanies: start.noCompanies, search, switchKind }
}
