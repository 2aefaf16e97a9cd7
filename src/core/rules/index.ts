// What the signed-in user may see and do. The company opens its features branch by branch and store by store, so most
// rules name branches, stores and cities. Elsewhere only texts and settings do. So whoever opens a branch gives it a name
// in `codes.ts`, and finds what it may need by the name of one like it. Without a signed-in user every rule answers no.

export * from '../user/company'
export * from './art-paint'
export * from './customers'
export * from './orders'
export * from './payments'
export * from './performance'
export * from './posts'
