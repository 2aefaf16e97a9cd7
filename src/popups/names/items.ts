/** A record that the user recognises by its name. */
export interface NamedItem {
  id: number | string
  name: string
}

export interface PickupPlace extends NamedItem {
  address: string
}
