import { reactive, ref } from 'vue'
import { uniqueByKeys } from '@/core/texts/format'
import { hasSalesFigures, type CompanyChoice } from '@/core/rules'
import type { NamedItem } from '@/popups/names/items'
import type { SellerType } from '@/core/user/codes'

// Filters for sales figures: rows of values from the server, from which the user chooses. A choice clears the rows that
// depend on it, and the next answer fills them again.

/** A row of values. `name` is the field in which requests send the chosen values. */
export interface FigureFilter {
  name: string
  label: string
  /** Returns the row's values from an answer, or undefined if the answer has no list for this row. */
  read?: (answer: never) => NamedItem[] | undefined
  /** Values that don't come from the server. */
  fixed?: NamedItem[]
  several?: boolean
  /** The value that is chosen at first. In a row with this field, one value is always chosen. */
  first?: NamedItem
  /** The text behind a question mark in the row. */
  help?: string
  /** The rows that a choice clears: all rows below, or the rows with these names. */
  empties?: 'below' | string[]
  /** If the row has at least `from` values, the user chooses them in a separate list. */
  list?: { from: number; title: string; prompt?: string }
  /** Shown if there is nothing to choose. Without this text, an empty row is hidden. */
  none?: string
  /** Users in these roles don't see the row. */
  hiddenFrom?: SellerType[]
}

export type FigureChoices = Record<string, NamedItem[]>
export type FigureFilters = ReturnType<typeof useFigureFilters>

export function useFigureFilters(all: FigureFilter[], role?: SellerType) {
  const chosen = reactive<FigureChoices>({})
  /** The values that the user can choose, by row. */
  const offered = reactive<FigureChoices>({})
  /** The rows that have had values. They stay visible while the next answer is loading. */
  const present = reactive(new Set<string>())

  /** Counts the user's choices. Each choice loads the figures again, even if it changes nothing. */
  const round = ref(0)

  /** Removes the user's choices, and the values from the server. */
  function reset() {
    for (const { name, first, fixed } of all) {
      chosen[name] = first ? [first] : []
      offered[name] = fixed ?? []
      if (fixed) present.add(name)
      else present.delete(name)
    }
  }
  reset()

  function choose(filter: FigureFilter, values: NamedItem[]) {
    round.value++
    chosen[filter.name] = values
    const { empties = [] } = filter
    const below = all.slice(all.indexOf(filter) + 1).map(({ name }) => name)
    for (const { name, fixed } of all) {
      if (!(empties === 'below' ? below : empties).includes(name)) continue
      chosen[name] = []
      offered[name] = fixed ?? []
    }
  }

  /** Fills the rows with the values from an answer. A row without values shows its text `none`, or is hidden. */
  function take(answer: object) {
    for (const { name, read, none } of all) {
      const values = read?.(answer as never)
      if (values?.length) {
        offered[name] = uniqueByKeys(values, ['id'])
        present.add(name)
      } else if (none && values && !chosen[name]!.length) offered[name] = []
      else if (!none && !offered[name]!.length) present.delete(name)
    }
  }

  const shown = () =>
    all.filter(
      ({ name, hiddenFrom }) =>
        !(role && hiddenFrom?.includes(role)) && (present.has(name) || chosen[name]!.length),
    )

  return { chosen, offered, round, reset, choose, take, shown }
}

export const chosenFilterFields = (chosen: FigureChoices) =>
  Object.fromEntries(Object.entries(chosen).map(([name, values]) => [name, joinIds(values)]))

export const joinIds = (values: NamedItem[]) => values.map(({ id }) => id).join()

/** Turns records into values for a filter. Leaves out records without an id or a name. */
export const toFilterValues = <Id extends string, Name extends string>(
  records: ({ [field in Id]?: number | string } & { [field in Name]?: string })[] | undefined,
  id: Id,
  name: Name,
) => records?.flatMap(one => (one[id] && one[name] ? [{ id: one[id], name: one[name] }] : []))

/** Turns records with one field each, such as `{ ZY: '直营' }`, into values for a filter. */
export const codesToFilterValues = (records: Record<string, string>[] | undefined) =>
  records?.flatMap(record => Object.entries(record).flatMap(([id, name]) => (name ? [{ id, name }] : [])))

/** Types of stores. The id `true` stands for a flagship store, `false` for any other store. */
export const flagshipTypes: NamedItem[] = [
  { id: 'true', name: '旗舰店' },
  { id: 'false', name: '非旗舰店' },
]

/** Returns the companies that have sales figures, as values for a filter. */
export const companyFilterValues = (
  records: { number?: string; structureName?: string }[] | undefined,
  choice?: CompanyChoice,
) => toFilterValues(records, 'number', 'structureName')?.filter(({ id }) => hasSalesFigures(id, choice))
