import { ref } from 'vue'
import { withoutSpaces } from '@/core/texts/format'
import { useLoad } from '@/core/server/work'
import { useSearchedList } from '@/ui/searched-list'
import { findDecorationCompanies } from '../decoration-companies'
import type { SearchedCustomer } from './members'

export type PersonKind = 'member' | 'company'

interface PersonSearchSettings {
  /** Whether the first search is for members or for companies. The default is members. */
  kind?: PersonKind
  /** The text of the first search. If it is missing, no members are shown at first. */
  text?: string
  findMembers: (keywords: string) => Promise<SearchedCustomer[]>
  /** The message for a failure that the server doesn't explain. */
  fallback?: string
  /** Restricts the search for companies, for example to one type. */
  companies?: Parameters<typeof findDecorationCompanies>[0]
  /** The message if the server refuses the search for companies. */
  noCompanies?: string
}

/** Returns a search for members by name or phone number, or for decoration companies with their project managers. */
export function usePersonSearch({
  findMembers,
  fallback,
  companies: wanted,
  noCompanies,
  ...start
}: PersonSearchSettings) {
  const kind = ref(start.kind ?? 'member')
  const companies = useSearchedList(
    (page, keywords) => findDecorationCompanies({ size: 10, ...wanted, keywords, page }),
    { key: ({ storeId }) => storeId, end: 'total', later: true, refused: noCompanies },
  )
  const { text, keywords } = companies
  const members = useLoad(() => findMembers(keywords.value), { later: true, fallback })

  function search(typed = text.value) {
    if (kind.value === 'company') return companies.search(typed)
    text.value = typed
    keywords.value = withoutSpaces(typed)
    members.data.value = undefined
    return members.load()
  }
  if (kind.value === 'company' || start.text) void search(start.text)

  return { kind, text, keywords, members, companies, search }
}
