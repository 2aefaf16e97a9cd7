/** How far something is: it waits for this user, is under way without him, or is over; or money comes back by it. */
export type State = 'act' | 'busy' | 'over' | 'refund'
