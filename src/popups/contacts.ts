/** Whom the user has picked from the phone's address book. */
export interface PickedContact {
  name: string
  /** Digits only. */
  phone: string
}
