// The company's own servers, which the app and its web pages share. Without a setting they are the stand-ins that
// `npm start` brings along; a release has none.

const env = import.meta.env

export const standIn = (name: string) =>
  import.meta.env.MODE === 'production' ? '' : `${location.origin}/servers/${name}`

/** Whether numbers, names and ids that nobody has told are invented, to fit the stand-in: no user may ever see them. */
export const isInvented = import.meta.env.MODE !== 'production' && !import.meta.env.VITE_SERVER_RELEASE

export const backEnds = {
  release: env.VITE_SERVER_RELEASE || standIn('main'),
  test: env.VITE_SERVER_TEST || standIn('test'),
}

const release = env.VITE_BACKSTAGE_RELEASE || standIn('services')

/** The back-office web servers, with the pages for people outside the app. */
export const backstage = { release, test: env.VITE_BACKSTAGE_TEST || standIn('services') || release }

/** The object storage. */
export const storage = env.VITE_STORAGE || standIn('services/storage')

/** What stands beside a link in a chat: the logo, or the picture of an article. */
export const sharePictures = {
  logo: env.VITE_LOGO || `${storage}/app/images/ui/分享缩略图/logo.png`,
  article: env.VITE_SHARE_PICTURE || `${storage}/app/images/ui/分享缩略图/share.png`,
}

/** Where people get the app. */
export const downloadPage = env.VITE_PAGE_DOWNLOAD || `${backstage.release}/productPromotion/upgrade`
