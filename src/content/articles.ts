import { storageUrl } from '@/core/app/servers'

// The articles that are part of the app. The text of each is a file in `articles/`, in which pictures have only their
// file names.

export interface Article {
  id: string
  title: string
  /** The list that contains the article. If it is missing, the article only opens by its number. */
  list?: ArticleList
  /** How often the article was read. */
  read?: number
  /** The address of an article on the company's official WeChat account. Such an article has no text in the app. */
  url?: string
  /** Set if only the app has this article, or only the page for people outside the app. */
  only?: ArticlePlace
  isPng?: true
}

export type ArticleList = 'products' | 'school'

/** The note above the articles of the business school, which are only for store staff. They can't be shared. */
export const confidentialityNote = '机密文档，仅内部使用，请勿外传'

type ArticlePlace = 'app' | 'page'

const officialAccountUrl = (id: number) => `${storageUrl}/cms/articles/${id}.html`

const policy = '会员积分政策'

const articles: Article[] = [
  { id: '74', title: '净味儿童漆上市', url: officialAccountUrl(74), only: 'page' },
  { id: '73', title: '关注Harlund公众号和抖音', read: 742 },
  { id: '72', title: '春季焕新活动回顾', url: officialAccountUrl(72), read: 61 },
  { id: '65', title: '涂刷常见问题与处理办法', list: 'school', read: 337645 },
  { id: '64', title: '先找平，再刷漆', list: 'school', read: 19035 },
  { id: '63', title: '艺术漆样板间赏析', list: 'school', read: 7905 },
  { id: '62', title: '辅材怎么配', list: 'school', read: 13837 },
  { id: '61', title: '一位老师傅的十五步', list: 'school', read: 120075 },
  { id: '60', title: '门店陈列手册', list: 'school', read: 3563 },
  { id: '58', title: '一桶好漆是怎样做成的', list: 'products', read: 2628 },
  { id: '57', title: '艺术漆工艺图解', list: 'school', read: 896 },
  { id: '55', title: '乳胶漆产品手册', list: 'school', read: 939 },
  { id: '54', title: `${policy}-郑州`, read: 30, only: 'app', isPng: true },
  { id: '53', title: policy, read: 140, only: 'app', isPng: true },
  { id: '15', title: '看视频学艺术漆', only: 'page' },
  { id: '7', title: '环保检测报告', only: 'page' },
  { id: '3', title: '退货说明', list: 'products', read: 852, isPng: true },
]

export const articlesInList = (list: ArticleList) => articles.filter(article => article.list === list)

export const findArticle = (id: string | number | undefined, place: ArticlePlace = 'app') =>
  articles.find(article => article.id === String(id) && (article.only ?? place) === place)

/**
 * Tells whether people outside the app can read the article. An article of the content server can have the same number
 * as another one here, so the title must be the same, too.
 */
export const isPublicArticle = ({ id, title }: Pick<Article, 'id' | 'title'>) =>
  findArticle(id, 'page')?.title === title

export const articlePictures = `${storageUrl}/cms/images/`

export const articleThumbnail = ({ id, isPng }: Article) =>
  `${articlePictures}school-${id}.${isPng ? 'png' : 'jpg'}`
