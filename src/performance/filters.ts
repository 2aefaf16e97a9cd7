import { reactive, ref } from 'vue'
import { uniqueByKeys } from '@/core/texts/format'
import { hasFigures, type CompanyChoice } from '@/core/rules'
import type { NamedItem } from '@/popups/names/items'
import type { SellerType } from '@/core/user/codes'

// What narrows the figures: rows of values that come from the server, of which the user chooses. A choice empties the
// rows that depend on it, and the next answer fills them again.

/** A row; its name is the field by which requests send what is chosen. */
export interface Filter {
  name: string
  label: string
  /** What an answer offers; nothing where it says nothing of this row. */
  read?: (answer: never) => NamedItem[] | undefined
  /** In place of that: what there is to choose at any time. */
  fixed?: NamedItem[]
  several?: boolean
  /** One is always chosen: this one at first. */
  first?: NamedItem
  /** What a question mark in the row tells. */
  help?: string
  /** The rows that a choice empties: all those below, or some. */
  empties?: 'below' | string[]
  /** From so many values on the user finds his in a list, which says what they are. */
  list?: { from: number; title: string; prompt?: string }
  /** Said when there is nothing to choose; otherwise the row goes. */
  none?: string
  /** Who has no such choice. */
  hiddenFrom?: SellerType[]
}

export type Choices = Record<string, NamedItem[]>
export type Filters = ReturnType<typeof useFilters>

export function useFilters(all: Filter[], role?: SellerType) {
  const chosen = reactive<Choices>({})
  /** What there is to choose in each row. */
  const offered = reactive<Choices>({})
  /** The rows that have had something to choose. They stay while the next answer is on its way. */
  const present = reactive(new Set<string>())

  /** Counts the choices, also those that change nothing. */
  const round = ref(0)

  /** As at the start: nothing is chosen, and nothing known. */
  function reset() {
    for (const { name, first, fixed } of all) {
      chosen[name] = first ? [first] : []
      offered[name] = fixed ?? []
      if (fixed) present.add(name)
      else present.delete(name)
    }
  }
  reset()

  function choose(filter: Filter, values: NamedItem[]) {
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

  /** Fills the rows with what an answer offers. Where it offers nothing, an empty row says so, or goes. */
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

/** As requests send choices: by their ids. */
export const sentChoices = (chosen: Choices) =>
  Object.fromEntries(Object.entries(chosen).map(([name, values]) => [name, idsOf(values)]))

export const idsOf = (values: NamedItem[]) => values.map(({ id }) => id).join()

/** Values under the names that the server has for them; who lacks one can't be chosen. */
export const valuesIn = <Id extends string, Name extends string>(
  records: ({ [field in Id]?: number | string } & { [field in Name]?: string })[] | undefined,
  id: Id,
  name: Name,
) => records?.flatMap(one => (one[id] && one[name] ? [{ id: one[id], name: one[name] }] : []))

/** Values that come as records of one field each, `{ ZY: '直营' }`. */
export const namedByCode = (records: Record<string, string>[] | undefined) =>
  records?.flatMap(record => Object.entries(record).flatMap(([id, name]) => (name ? [{ id, name }] : [])))

/** By their ids flagship stores stand apart from all others. */
export const flagshipTypes: NamedItem[] = [
  { id: 'true', name: '旗舰店' },
  { id: 'false', name: '非旗舰店' },
]

/** Companies as most answers offer them. */
export const companiesIn = (
  records: { number?: string; structureName?: string }[] | undefined,
  choice?: CompanyChoice,
) => valuesIn(records, 'number', 'structureName')?.filter(({ id }) => hasFigures(id, choice))
