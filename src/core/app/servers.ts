// The addresses of the company's servers, for the app and its web pages. If a setting is missing, the app uses the
// stand-ins that `npm start` starts; a release has no stand-ins.

const env = import.meta.env

export const standInUrl = (name: string) =>
  import.meta.env.MODE === 'production' ? '' : `${location.origin}/servers/${name}`

/**
 * True if the app replaces missing settings by invented phone numbers, names and ids, which fit the stand-in. Users
 * must never see these.
 */
export const usesInventedSettings =
  import.meta.env.MODE !== 'production' && !import.meta.env.VITE_SERVER_RELEASE

export const backEndUrls = {
  release: env.VITE_SERVER_RELEASE || standInUrl('main'),
  test: env.VITE_SERVER_TEST || standInUrl('test'),
}

const release = env.VITE_BACKSTAGE_RELEASE || standInUrl('services')

/** The servers of the company's back office. They also have the web pages for people outside the app. */
export const backOfficeUrls = { release, test: env.VITE_BACKSTAGE_TEST || standInUrl('services') || release }

/** The address of the server with the company's pictures and files. */
export const storageUrl = env.VITE_STORAGE || standInUrl('services/storage')

/** The pictures beside a shared link in a chat. */
export const sharePictures = {
  logo: env.VITE_LOGO || `${storageUrl}/app/images/ui/分享缩略图/logo.png`,
  article: env.VITE_SHARE_PICTURE || `${storageUrl}/app/images/ui/分享缩略图/share.png`,
}

/** The web page from which people download the app. */
export const downloadPage = env.VITE_PAGE_DOWNLOAD || `${backOfficeUrls.release}/productPromotion/upgrade`
