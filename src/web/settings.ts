import { usesInventedSettings, standInUrl, storageUrl } from '@/core/app/servers'

// Settings of the pages for people outside the app. `core/app/servers` has the servers that the pages share with the
// app. `.env.example` lists the variables. In development, the stand-in replaces what is missing.

const env = import.meta.env

const invented = usesInventedSettings
  ? {
      payer: 'QDR0000000000',
      wechatAccount: 'wx0000000000000000',
      recruiter: '王女士',
      recruiterPhone: '028-8555 0100',
      recruiterEmail: 'hr@example.com',
    }
  : undefined

export const webSettings = {
  /** The Allinpay member who pays if neither the order nor the link names a payer. */
  defaultPayer: env.VITE_WEB_PAYER || invented?.payer || '',

  /** The address of WeChat's login. */
  wechatLogin: env.VITE_WEB_WECHAT_LOGIN || standInUrl('services/wechat'),
  /** The id of the company's official account in WeChat. */
  wechatAccount: env.VITE_WEB_WECHAT_ACCOUNT || invented?.wechatAccount || '',
  /** The address of WeChat's library for web pages. */
  wechatLibrary: env.VITE_WEB_WECHAT_LIBRARY || standInUrl('services/wechat/library'),
  /**
   * The address of the server that signs a page for WeChat's library. Without a signature, WeChat shows a shared page
   * in its own way.
   */
  shareSignature: env.VITE_WEB_SHARE_SIGNATURE || '',
  /**
   * True if orders are paid through the processor Allinpay, false if they are paid directly through WeChat and Alipay.
   */
  isPayMethodWithTL: true,

  appStorePage: env.VITE_PAGE_APP_STORE || standInUrl('services/app-store'),
  androidPackage: env.VITE_WEB_ANDROID_PACKAGE || `${storageUrl}/app/quendry.apk`,
  /** The folder with the pictures of the download page. */
  downloadPictures: `${storageUrl}/h5/download`,

  /** The person whom applicants for a job can ask. */
  recruiter: env.VITE_WEB_RECRUITER || invented?.recruiter || '',
  recruiterPhone: env.VITE_WEB_RECRUITER_PHONE || invented?.recruiterPhone || '',
  recruiterEmail: env.VITE_WEB_RECRUITER_EMAIL || invented?.recruiterEmail || '',
}
