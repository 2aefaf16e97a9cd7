import { isPublicArticle } from '@/content/articles'
import {
  articleCover,
  isReadableArticle,
  loadServerArticle,
  type ServerArticle,
} from '@/content/server-article'
import { Refusal } from '@/core/server/request'

/** The ids of the articles on the content server, in the order of the list. */
const ids = [46, 45, 44, 43, 42, 41, 40, 39, 20, 19, 18, 17, 16, 15, 12, 14, 11]

export interface ColourArticle {
  id: string
  /** Empty if the article can't be read. */
  title: string
  picture?: string
  /** The web address, if the article is only a link. */
  url?: string
}

function listed(id: number, article?: ServerArticle): ColourArticle {
  if (!isReadableArticle(article)) return { id: String(id), title: '' }
  const isLink = article.title.includes('qdrWeb')
  return {
    id: String(id),
    title: article.title.replace('qdrWeb', ''),
    picture: articleCover(article),
    url: isLink ? article.content : undefined,
  }
}

const size = 6

/**
 * Returns a part of the list of articles. Each article needs its own request, so the list asks for more only when the
 * user scrolls.
 */
export async function findColourArticles(page: number) {
  const asked = ids.slice((page - 1) * size, page * size)
  const answers = await Promise.allSettled(asked.map(loadServerArticle))
  // The list leaves out articles that fail. If all of them fail without an answer from the server, the user reads why.
  const failures = answers.flatMap(answer => (answer.status === 'rejected' ? [answer.reason as unknown] : []))
  if (failures.length === asked.length && !failures.some(failure => failure instanceof Refusal))
    throw failures[0]
  return {
    list: answers.map((answer, index) =>
      listed(asked[index]!, answer.status === 'fulfilled' ? answer.value : undefined),
    ),
    hasNextPage: page * size < ids.length,
  }
}

/** Returns whether people outside the app can open the article: it is a link, or it is also on a public web page. */
export const canShareArticle = (article: ColourArticle) => Boolean(article.url) || isPublicArticle(article)
