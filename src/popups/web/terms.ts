import { settings } from '@/core/app/settings'

const env = import.meta.env

/** The terms of use for the phone's web component, in which the app runs. They come from the maker of the component. */
export const runtimeTerms = {
  url: env.VITE_RUNTIME_TERMS || `${settings.storageUrl}/app/privacyPolicy/runtimeTerms.html`,
  title: env.VITE_RUNTIME_TERMS_TITLE || '网页组件用户服务条款',
}
