import { store } from '@/platform/store'

declare module '@/platform/store' {
  interface Stored {
    /** The time, in seconds, when the user refused the privacy policy; "isAgree" after the user has agreed. */
    disAgreeAppDelegateTime: string
  }
}

/** The app may not ask for the phone's position after the user has refused the privacy policy. */
export const mayAskForLocation = () => !Number(store.get('disAgreeAppDelegateTime'))
