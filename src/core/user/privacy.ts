import { store } from '@/platform/store'

declare module '@/platform/store' {
  interface Stored {
    /** The time, in seconds, when the user refused the privacy policy; "isAgree" after the user has agreed. */
    disAgreeAppDelegateTime: string
  }
}

/** Tells whether the app may ask for the phone's position. It may not after the user has refused the privacy policy. */
export const isLocationAllowed = () => !Number(store.get('disAgreeAppDelegateTime'))
