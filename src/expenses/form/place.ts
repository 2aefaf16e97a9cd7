import { shallowRef, watch } from 'vue'
import { readWithFreshToken } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { ExpenseKind } from '../kinds'
import { pickAnotherItem, onlyItem } from '../picker'
import type { CompanyBranch, CompanyRegion } from '../requests'
import { firstMissingEntryProblem, placeChecks, type ExpenseEntry } from './entry'

type CompanyAndRegion = Pick<ExpenseEntry, 'company' | 'region'>

interface Places {
  companies?: CompanyBranch[]
  regions?: CompanyRegion[]
}

interface PlaceOptions<Choices> {
  /** Makes a choice for the user. The form doesn't count it as the user's entry. */
  fill: (choice: () => unknown) => unknown
  /**
   * Loads the next choices: the branches, the regions of a branch, and what belongs to a region. If there is only one
   * branch or region, the answer also contains its choices.
   */
  find: (place: CompanyAndRegion) => Promise<Places & Choices>
  /** Clears everything that depends on the region. */
  clear: () => void
  /**
   * Called after the choices of the region were loaded, such as its budgets or activities. If there is only one, the
   * form can choose it.
   */
  onChoices?: (choices: Choices) => unknown
}

export interface PlaceChoice {
  chooseCompany: () => unknown
  chooseRegion: () => unknown
}

/** Lets the user choose a branch, and then one of its regions. A new choice clears everything that depends on it. */
export function useCompanyAndRegion<Choices>(
  kind: ExpenseKind,
  place: CompanyAndRegion,
  { fill, find, clear, onChoices }: PlaceOptions<Choices>,
) {
  const view = useView()
  const options = { fallback: '数据初始化失败，请重试！' }
  const ask = (above: CompanyAndRegion) => view.still(readWithFreshToken(() => find(above)))

  let companies: CompanyBranch[] | undefined
  let regions: CompanyRegion[] | undefined
  // The branch also changes if the draft was changed on another phone.
  watch(
    () => place.company?.structureCode,
    () => (regions = undefined),
    { flush: 'sync' },
  )
  /** The choices of the region. Missing until they are loaded. */
  const choices = shallowRef<Choices>()

  async function follow() {
    choices.value = undefined
    const found = await ask({ ...place })
    if (!place.company) {
      companies = found.companies
      fill(() => (place.company = onlyItem(companies)))
    }
    if (place.company && !place.region) {
      regions = found.regions
      fill(() => (place.region = onlyItem(regions)))
    }
    choices.value = found
    await onChoices?.(found)
  }

  const { run: load } = useAction(follow, options)

  const { run: chooseCompany } = useAction(async () => {
    companies ??= (await ask({})).companies
    const company = await pickAnotherItem(view, kind, {
      title: '分公司',
      list: companies ?? [],
      read: ({ structureCode, structureName }) => ({ id: structureCode, name: structureName }),
      chosen: place.company?.structureCode,
    })
    if (!company) return
    Object.assign(place, { company, region: undefined })
    clear()
    await follow()
  }, options)

  const { run: chooseRegion } = useAction(async () => {
    const { company } = place
    if (!company) return toast(firstMissingEntryProblem(placeChecks(place))?.text)
    regions ??= (await ask({ company })).regions
    const region = await pickAnotherItem(view, kind, {
      title: '区域',
      list: regions ?? [],
      read: ({ regionId, regionName }) => ({ id: regionId, name: regionName }),
      chosen: place.region?.regionId,
    })
    if (!region) return undefined
    place.region = region
    clear()
    return follow()
  }, options)

  return {
    load,
    chooseCompany,
    chooseRegion,
    choices,
    /** Asks the server only if the choices are missing. */
    async loadChoices() {
      if (!choices.value) await follow()
      return choices.value!
    },
  }
}
