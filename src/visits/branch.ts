import { computed, shallowRef } from 'vue'
import { findBranchCompanies, type BranchCompany } from '@/buying/price-lists'
import { orNothing } from '@/core/server/request'
import { isOfOperations, userHas } from '@/core/rules'
import { currentUser } from '@/core/user'
import { useView } from '@/platform/use-view'
import { pickOneByName } from '@/popups/lists'

export type Branch = ReturnType<typeof useBranch>

/**
 * The branch company whose prospects the user sees: his own, or another one in his charge. Only managers and operations
 * have a choice.
 */
export function useBranch() {
  const view = useView()
  const maySwitch = userHas('postType', 'MANAGEMENT_POST') || isOfOperations()
  const companies = shallowRef<BranchCompany[]>()
  const chosen = shallowRef<BranchCompany>()

  async function find() {
    companies.value = await findBranchCompanies()
    chosen.value = companies.value.find(({ number }) => number === currentUser()?.number)
  }
  let finding: Promise<void> | undefined

  return {
    name: computed(() => chosen.value?.structureName),
    hasOthers: computed(() => (companies.value?.length ?? 0) > 1),

    /** What narrows a request to the branch; nothing while none is known. */
    async field() {
      if (maySwitch && !companies.value)
        await (finding ??= orNothing(find).finally(() => (finding = undefined)))
      return chosen.value && { structureCode: chosen.value.number }
    },

    /** True: the user has chosen another one. */
    async choose() {
      const picked = await pickOneByName(view, {
        title: '分公司',
        list: companies.value!,
        name: ({ structureName }) => structureName,
        chosen: chosen.value,
      })
      if (!picked || picked === chosen.value) return false
      chosen.value = picked
      return true
    },
  }
}
