import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'

/** An article on the content server, which needs no login. Some articles only hold data for the app. */
export interface ServerArticle {
  id: number | string
  title?: string
  /** The text of the article, as HTML. */
  content?: string
  /**
   * The path of the cover. `settings.contentServerUrl` must be put before it, and before the paths of pictures in the
   * text.
   */
  thumb?: string
}

export const loadServerArticle = (id: number | string) =>
  post<ServerArticle | undefined>(
    '/index.php/ApiCms/postSchoolInfo',
    { id },
    { base: settings.contentServerUrl, token: false },
  )

export const articleCover = ({ thumb }: ServerArticle) => thumb && settings.contentServerUrl + thumb

/** Tells whether an article has a title and a text. Of other articles, only the cover is useful. */
export const isReadableArticle = (
  article: ServerArticle | undefined,
): article is ServerArticle & { title: string; content: string } => !!article?.title && !!article.content
