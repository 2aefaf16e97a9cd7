import { isInvented, standIn, storage } from '@/core/app/servers'

// Settings of the pages for people outside the app, beside the servers that they share with it. `.env.example` lists the
// variables; in development the stand-in takes the place of what is missing.

const env = import.meta.env

const invented = isInvented
  ? {
      payer: 'QDR0000000000',
      wechatAccount: 'wx0000000000000000',
      recruiter: '王女士',
      recruiterPhone: '028-8555 0100',
      recruiterEmail: 'hr@example.com',
    }
  : undefined

export const webSettings = {
  /** The Allinpay member in whose name somebody pays whom neither the order nor the link names. */
  defaultPayer: env.VITE_WEB_PAYER || invented?.payer || '',

  /** Where WeChat tells who somebody is, and the company's official account, which asks. */
  wechatLogin: env.VITE_WEB_WECHAT_LOGIN || standIn('services/wechat'),
  wechatAccount: env.VITE_WEB_WECHAT_ACCOUNT || invented?.wechatAccount || '',
  /** WeChat's library for web pages, and what signs a page for it. Without a signature no page has a card of its own. */
  wechatLibrary: env.VITE_WEB_WECHAT_LIBRARY || standIn('services/wechat/library'),
  shareSignature: env.VITE_WEB_SHARE_SIGNATURE || '',
  /** Whether orders are paid through the Allinpay processor, or directly by WeChat and Alipay. */
  isPayMethodWithTL: true,

  /** Where people get the app: its page in the App Store, and the package for Android phones. */
  appStorePage: env.VITE_PAGE_APP_STORE || standIn('services/app-store'),
  androidPackage: env.VITE_WEB_ANDROID_PACKAGE || `${storage}/app/quendry.apk`,
  /** The folder with the pictures of the page that leads there. */
  downloadPictures: `${storage}/h5/download`,

  /** Whom applicants for a job can ask. */
  recruiter: env.VITE_WEB_RECRUITER || invented?.recruiter || '',
  recruiterPhone: env.VITE_WEB_RECRUITER_PHONE || invented?.recruiterPhone || '',
  recruiterEmail: env.VITE_WEB_RECRUITER_EMAIL || invented?.recruiterEmail || '',
}
