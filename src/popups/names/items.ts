/** A record of which only the name counts for the user. */
export interface NamedItem {
  id: number | string
  name: string
}

/** Where goods are picked up. */
export interface PickupPlace extends NamedItem {
  address: string
}
