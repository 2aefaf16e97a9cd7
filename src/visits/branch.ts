import { computed, shallowRef } from 'vue'
import { findBranchCompanies, type BranchCompany } from '@/buying/price-lists'
import { orNothing } from '@/core/server/request'
import { isOperationsStaff, userHas } from '@/core/rules'
import { currentUser } from '@/core/user'
import { useView } from '@/platform/use-view'
import { pickOneRecord } from '@/popups/lists'

export type BranchChoice = ReturnType<typeof useBranchChoice>

/**
 * Lets managers and operations staff choose the branch company whose prospects they see. At first, this is the user's
 * own branch.
 */
export function useBranchChoice() {
  const view = useView()
  const maySwitch = userHas('postType', 'MANAGEMENT_POST') || isOperationsStaff()
  const companies = shallowRef<BranchCompany[]>()
  const chosen = shallowRef<BranchCompany>()

  async function loadCompanies() {
    companies.value = await findBranchCompanies()
    chosen.value = companies.value.find(({ number }) => number === currentUser()?.number)
  }
  let companiesRequest: Promise<void> | undefined

  return {
    name: computed(() => chosen.value?.structureName),
    hasOthers: computed(() => (companies.value?.length ?? 0) > 1),

    /**
     * Returns the field that limits a request to the chosen branch. Returns nothing if the user has no choice, or the
     * branches can't be loaded.
     */
    async requestField() {
      if (maySwitch && !companies.value)
        await (companiesRequest ??= orNothing(loadCompanies).finally(() => (companiesRequest = undefined)))
      return chosen.value && { structureCode: chosen.value.number }
    },

    /** Returns true if the user has chosen another branch. */
    async choose() {
      const picked = await pickOneRecord(view, {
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
