// The company's own servers, which the app and its web pages share. Without a setting they are the stand-ins that
// `npm start` brings along.

const env = import.meta.env

export const standIn = (name: string) => `${location.origin}/servers/${name}`

export const backEnds = {
  release: env.VITE_SERVER_RELEASE || standIn('main'),
  test: env.VITE_SERVER_TEST || standIn('test'),
}

/** The back-office web servers, with the pages for people outside the app. */
export const backstage = {
  release: env.VITE_BACKSTAGE_RELEASE || standIn('services'),
  test: env.VITE_BACKSTAGE_TEST || standIn('services'),
}

/** The object storage. */
export const storage = env.VITE_STORAGE || standIn('services/storage')

/** What stands beside a link in a chat: the logo, or the picture of an article. */
export const sharePictures = {
  logo: env.VITE_LOGO || `${storage}/app/images/ui/分享缩略图/logo.png`,
  article: env.VITE_SHARE_PICTURE || `${storage}/app/images/ui/分享缩略图/share.png`,
}

/** Where people get the app. */
export const downloadPage = env.VITE_PAGE_DOWNLOAD || `${backstage.release}/productPromotion/upgrade`
