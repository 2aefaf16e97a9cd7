import { ref } from 'vue'
import { qdr_reg_phone, withoutSpaces } from '@/core/format'
import { useLoad } from '@/core/work'
import { toast } from '@/platform/dialogs'
import { findDecorationCompanies } from '@/popups/decoration-companies'
import { findMembers } from '@/popups/people/members'
import { usePagedList } from '@/ui/paged-list'

// The search for a customer: a member by name or phone, or a decoration company with its project managers. SearchBar.vue
// stands above SearchResults.vue.

export type CustomerKind = 'member' | 'company'
export type CustomerSearch = ReturnType<typeof useCustomerSearch>

interface Settings {
  /** Who can be looked for, with the titles of the tabs. */
  kinds: Partial<Record<CustomerKind, string>>
  /** The tab at the start. */
  kind: CustomerKind
  /** What is looked for at the start. */
  text?: string
  /** What members are called in the texts. */
  who?: string
  /** Narrows the members down to those for an art-paint order. */
  orderType?: 'FW_ORDER'
  /** Narrows the companies down. */
  companies?: Parameters<typeof findDecorationCompanies>[0]
}

export function useCustomerSearch({ kinds, who = '', orderType, companies: wanted, ...start }: Settings) {
  const kind = ref(start.kind)
  const text = ref(start.text ?? '')
  const typed = () => withoutSpaces(text.value)

  const members = useLoad(
    async () => {
      const keywords = typed()
      return { keywords, list: await findMembers({ keywords, orderType }) }
    },
    { later: true },
  )

  /** What the companies shown were found by; the field may hold something else by now. */
  let keywords = ''
  const companies = usePagedList(page => findDecorationCompanies({ size: 10, ...wanted, keywords, page }), {
    end: 'total',
    later: true,
  })

  async function search() {
    members.data.value = undefined
    if (kind.value === 'company') {
      keywords = typed()
      return companies.reload()
    }
    if (!typed()) toast(`请输入${who}姓名或电话！`)
    else if (/^\d+$/.test(typed()) && !qdr_reg_phone.test(typed())) toast('请输入正确的手机号！')
    else await members.load()
  }

  function searchFor(name: string) {
    text.value = name
    return search()
  }

  /** Members are shown once they are searched for, companies at once. */
  function switchKind() {
    if (kind.value === 'company') void search()
  }
  if (kind.value === 'company' || typed()) void search()

  const isHomeDecoration = wanted?.fitCompayType === 'MONTHLY'
  const placeholders = {
    member: `请输入${who}名称或电话`,
    company: isHomeDecoration ? '请输入家装名称' : '请输入装饰公司名称',
  }

  return { kinds, kind, text, placeholders, members, companies, search, searchFor, switchKind }
}
