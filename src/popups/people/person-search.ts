import { ref } from 'vue'
import { withoutSpaces } from '@/core/texts/format'
import { useLoad } from '@/core/server/work'
import { useSearchedList } from '@/ui/searched-list'
import { findDecorationCompanies } from '../decoration-companies'
import type { Member } from './members'

export type PersonKind = 'member' | 'company'

interface Settings {
  /** Who is looked for at the start, and by what; without a text members wait for one. */
  kind?: PersonKind
  text?: string
  findMembers: (keywords: string) => Promise<Member[]>
  /** What the user reads when the server names no reason. */
  fallback?: string
  /** Narrows the companies down. */
  companies?: Parameters<typeof findDecorationCompanies>[0]
  /** What he reads instead when it refuses companies. */
  noCompanies?: string
}

/** The search for a member by name or phone, or for a decoration company with its project managers. */
export function usePersonSearch({
  findMembers,
  fallback,
  companies: wanted,
  noCompanies,
  ...start
}: Settings) {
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
