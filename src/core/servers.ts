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

/** Where people get the app. */
export const downloadPage = env.VITE_PAGE_DOWNLOAD || `${backstage.release}/productPromotion/upgrade`
