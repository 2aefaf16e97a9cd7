/** A value that the user can choose in a filter. Without an `id`, the name identifies the value. */
export interface FilterValue {
  id?: number | string
  name: string
}

/** The values that a filter offers: still loading, loaded, or with the reason why loading failed. */
export interface FilterOffer {
  data?: FilterValue[]
  loading?: boolean
  failure?: string
  load?: () => unknown
}

export const filterValueKey = ({ id, name }: FilterValue) => String(id ?? name)

export const includesValue = (values: FilterValue[], value: FilterValue) =>
  values.some(one => filterValueKey(one) === filterValueKey(value))

/** Adds the value, or removes it if it was chosen. */
export const toggleValue = (values: FilterValue[], value: FilterValue) =>
  includesValue(values, value)
    ? values.filter(one => filterValueKey(one) !== filterValueKey(value))
    : [...values, value]
