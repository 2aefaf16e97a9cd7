import { store } from '@/platform/store'

declare module '@/platform/store' {
  interface Stored {
    /** When he refused the privacy policy, in seconds, or "isAgree". */
    disAgreeAppDelegateTime: string
  }
}

/** Whether the user lets the app ask for the position. Only who refused the privacy policy doesn't. */
export const isAgreePrivacy = () => !Number(store.get('disAgreeAppDelegateTime'))
