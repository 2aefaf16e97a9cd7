import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'

/** An article on the content server, which needs no login. Some of them only hold data for the app. */
export interface ServerArticle {
  id: number | string
  title?: string
  /** Its HTML. */
  content?: string
  /** The cover. Like the pictures of the text it lacks the server's address, `settings.oCms`. */
  thumb?: string
}

export const loadServerArticle = (id: number | string) =>
  post<ServerArticle | undefined>(
    '/index.php/ApiCms/postSchoolInfo',
    { id },
    { base: settings.oCms, token: false },
  )

export const coverOf = ({ thumb }: ServerArticle) => thumb && settings.oCms + thumb

/** Whether there is something to read; of others at most the cover is of use. */
export const isReadable = (
  article: ServerArticle | undefined,
): article is ServerArticle & { title: string; content: string } => !!article?.title && !!article.content
