import { store } from '@/platform/store'

/** Whether the user lets the app ask for the position. Only who refused the privacy policy doesn't. */
export const isAgreePrivacy = () => !Number(store.get('disAgreeAppDelegateTime'))
