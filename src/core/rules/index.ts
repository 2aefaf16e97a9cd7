// Rules for what the signed-in user may see and do. Many features are open only in some branches, stores and cities, so
// most rules name these. Other files name them only in texts and settings.
// To open the app to a new branch, give it a name in `codes.ts`. Then search for the name of a similar branch to find
// the rules that the new one needs.
// Most rules answer no while nobody is signed in.

export * from '../user/company'
export * from './art-paint'
export * from './customers'
export * from './orders'
export * from './payments'
export * from './performance'
export * from './posts'
