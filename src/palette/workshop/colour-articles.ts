import { isPublic } from '@/content/articles'
import { coverOf, isReadable, loadServerArticle, type ServerArticle } from '@/content/server-article'
import { Refusal } from '@/core/server/request'

/** On the content server, in the order of the list. */
const ids = [46, 45, 44, 43, 42, 41, 40, 39, 20, 19, 18, 17, 16, 15, 12, 14, 11]

export interface ColourArticle {
  id: string
  /** Without one it can't be read. */
  title: string
  picture?: string
  /** Of one that is only a link. */
  url?: string
}

function listed(id: number, article?: ServerArticle): ColourArticle {
  if (!isReadable(article)) return { id: String(id), title: '' }
  const isLink = article.title.includes('qdrWeb')
  return {
    id: String(id),
    title: article.title.replace('qdrWeb', ''),
    picture: coverOf(article),
    url: isLink ? article.content : undefined,
  }
}

const size = 6

/** Each article is a request of its own, so they are asked for as the reader comes near. */
export async function findColourArticles(page: number) {
  const asked = ids.slice((page - 1) * size, page * size)
  const answers = await Promise.allSettled(asked.map(loadServerArticle))
  // The list does without some of them, but the reader hears that none could be reached.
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

/** People outside the app see a link, and those articles that their page has, too. */
export const canShare = (article: ColourArticle) => Boolean(article.url) || isPublic(article)
