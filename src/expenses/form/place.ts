import { shallowRef, watch } from 'vue'
import { withFreshToken } from '@/core/server/request'
import { useAction } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import type { RecordKind } from '../kinds'
import { pickOther, soleOf } from '../picker'
import type { Company, Region } from '../requests'
import { findGap, placeGaps, type Entry } from './entry'

type Place = Pick<Entry, 'company' | 'region'>

interface Places {
  companies?: Company[]
  regions?: Region[]
}

interface Steps<Below> {
  /** Chooses for the user, who has entered nothing by it. */
  fill: (choice: () => unknown) => unknown
  /** What can be chosen below these, and below what there is only one of. */
  find: (place: Place) => Promise<Places & Below>
  /** Empties what was chosen below. */
  clear: () => void
  /** What can be chosen below has come: there may be only one of something. */
  settle?: (below: Below) => unknown
}

export interface PlaceChoice {
  chooseCompany: () => unknown
  chooseRegion: () => unknown
}

/** A company, then one of its regions, then what lies below. Whoever chooses anew begins anew below. */
export function usePlace<Below>(kind: RecordKind, place: Place, { fill, find, clear, settle }: Steps<Below>) {
  const view = useView()
  const options = { fallback: '数据初始化失败，请重试！' }
  const ask = (above: Place) => view.still(withFreshToken(() => find(above)))

  let companies: Company[] | undefined
  let regions: Region[] | undefined
  // Also others can have chosen another company for a draft.
  watch(
    () => place.company?.structureCode,
    () => (regions = undefined),
    { flush: 'sync' },
  )
  /** Nothing while it is not known. */
  const below = shallowRef<Below>()

  async function follow() {
    below.value = undefined
    const found = await ask({ ...place })
    if (!place.company) {
      companies = found.companies
      fill(() => (place.company = soleOf(companies)))
    }
    if (place.company && !place.region) {
      regions = found.regions
      fill(() => (place.region = soleOf(regions)))
    }
    below.value = found
    await settle?.(found)
  }

  const { run: load } = useAction(follow, options)

  const { run: chooseCompany } = useAction(async () => {
    companies ??= (await ask({})).companies
    const company = await pickOther(view, kind, {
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
    if (!company) return toast(findGap(placeGaps(place))?.text)
    regions ??= (await ask({ company })).regions
    const region = await pickOther(view, kind, {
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
    below,
    /** What can be chosen below. It is asked for once more when it has not come. */
    async findBelow() {
      if (!below.value) await follow()
      return below.value!
    },
  }
}
