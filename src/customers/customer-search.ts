import { ref } from 'vue'
import { qdr_reg_phone } from '@/core/format'
import { post } from '@/core/request'
import { me } from '@/core/user'
import { useLoad } from '@/core/work'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import { findDecorationCompanies } from '@/popups/decoration-companies'
import type { Member } from '@/popups/people/designers'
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
  const view = useView()
  const kind = ref(start.kind)
  const text = ref(start.text ?? '')
  const typed = () => text.value.replace(/\s/g, '')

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

  // The address book hands a contact over by way of the store.
  view.on('resetTel2', () => {
    const [contact] = store.json<{ phone: string }[]>('contactOne') ?? []
    store.remove('contactOne')
    if (contact) void searchFor(contact.phone)
  })

  const isHomeDecoration = wanted?.fitCompayType === 'MONTHLY'
  const placeholders = {
    member: `请输入${who}名称或电话`,
    company: isHomeDecoration ? '请输入家装名称' : '请输入装饰公司名称',
  }

  return { kinds, kind, text, placeholders, members, companies, search, searchFor, switchKind }
}

interface MemberQuestion {
  /** A name or a phone number. */
  keywords: string
  /** The seller whose customers are searched; the user himself without one. */
  userId?: number | string
  orderType?: 'FW_ORDER'
}

export const findMembers = async (question: MemberQuestion) =>
  (await post<Member[] | null>('/app/user/search/customer', { ...me(), ...question })) ?? []
