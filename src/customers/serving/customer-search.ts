import { mobilePattern, withoutSpaces } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { toast } from '@/platform/dialogs'
import type { findDecorationCompanies } from '@/popups/decoration-companies'
import { findMembers } from '@/popups/people/members'
import { usePersonSearch, type PersonKind } from '@/popups/people/person-search'

// The search for a customer. SearchBar.vue stands above SearchResults.vue.

export type CustomerSearch = ReturnType<typeof useCustomerSearch>

interface Settings {
  /** Who can be looked for, with the titles of the tabs. */
  kinds: Partial<Record<PersonKind, string>>
  /** The tab at the start. */
  kind: PersonKind
  /** What is looked for at the start. */
  text?: string
  /** What members are called in the texts. */
  who?: string
  /** Narrows the members down to those for an art-paint order. */
  orderType?: 'FW_ORDER'
  /** Narrows the companies down. */
  companies?: Parameters<typeof findDecorationCompanies>[0]
  /** What the user reads in place of companies. */
  noCompanies: string
}

export const noMembers = (keywords: string) => `没有搜索到【${keywords}】相关信息！`

export function useCustomerSearch({ kinds, who = '', orderType, ...start }: Settings) {
  const people = usePersonSearch({
    ...start,
    findMembers: keywords => saidIfRefused(findMembers({ keywords, orderType }), noMembers(keywords)),
  })
  const { kind, text } = people

  function search(typed = text.value) {
    const keywords = withoutSpaces(typed)
    const isPartOfPhone = /^\d+$/.test(keywords) && !mobilePattern.test(keywords)
    if (kind.value === 'member' && isPartOfPhone) return toast('请输入正确的手机号！')
    return people.search(typed)
  }

  /** Members are shown once they are searched for, companies at once. */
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
