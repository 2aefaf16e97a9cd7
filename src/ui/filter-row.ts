/** What a filter can be set to. Its id tells it apart; without one, its name. */
export interface Value {
  id?: number | string
  name: string
}

/** The values of a filter, once they have come. */
export interface Offer {
  data?: Value[]
  loading?: boolean
  failure?: string
  load?: () => unknown
}

export const keyOf = ({ id, name }: Value) => String(id ?? name)

export const has = (values: Value[], value: Value) => values.some(one => keyOf(one) === keyOf(value))

/** What is chosen after a tap on a value, where several can be. */
export const toggled = (values: Value[], value: Value) =>
  has(values, value) ? values.filter(one => keyOf(one) !== keyOf(value)) : [...values, value]
