/** The view that waited for an answer has closed or started anew: what was to follow must not happen any more. */
export class Ended extends Error {}
