/**
 * The state of a record. `act`: the record waits for this user. `busy`: other people work on it. `over`: it is
 * finished. `refund`: the customer gets money back.
 */
export type RecordState = 'act' | 'busy' | 'over' | 'refund'
