import { settings } from '@/core/app/settings'

const env = import.meta.env

/** The maker of the phone's web component, which runs the app, has terms of its own. */
export const runtimeTerms = {
  url: env.VITE_RUNTIME_TERMS || `${settings.storageUrl}/app/privacyPolicy/runtimeTerms.html`,
  title: env.VITE_RUNTIME_TERMS_TITLE || '网页组件用户服务条款',
}
