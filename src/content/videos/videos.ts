import { parseList } from '@/core/server/answers'
import { post, Refusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { readJson } from '@/platform/json'
import { isReadableArticle, loadServerArticle } from '../server-article'

/** A training video in the company's WeChat account. */
export interface WeChatVideo {
  id: string
  title: string
  videoSize?: string
  poster?: string
}

interface Material {
  media_id: string
  name: string
  size?: string
  cover_url?: string
}

const askLibrary = <T>(path: string, fields?: object) =>
  post<T | undefined>(path, fields, { base: settings.trainingVideos })

export async function loadWeChatVideos(): Promise<WeChatVideo[]> {
  const answer = await askLibrary<{ item?: Material[] }>('/list')
  return parseList<Material>(answer?.item ?? []).map(({ media_id, name, size, cover_url }) => ({
    id: media_id,
    title: name,
    videoSize: size,
    poster: cover_url,
  }))
}

export const unplayableText = '视频解析失败，请重试！'

/** The address expires after a while. */
export async function loadWeChatVideoAddress({ id }: WeChatVideo) {
  const answer = await askLibrary<{ down_url?: string }>('/address', { media_id: id })
  if (answer?.down_url) return answer.down_url
  throw new Refusal({ code: -1, message: unplayableText })
}

/** A training video on the content server, where staff maintain a list of them. */
export interface CatalogueVideo {
  id: string
  type?: string
  title: string
  coverImageURL: string
  /** The address of the video itself. */
  source: string
  /** For example "899.3MB". */
  videoSize?: string
}

export interface Catalogue {
  typeList: string[]
  videoList: CatalogueVideo[]
}

export async function loadVideoCatalogue() {
  const article = await loadServerArticle(75)
  return parseVideoCatalogue(isReadableArticle(article) ? article.content : '')
}

/**
 * Reads the list of videos that staff have typed into the editor's code block. Returns empty lists if the text can't be
 * read.
 */
export function parseVideoCatalogue(content: string): Catalogue {
  const text = content.replace('<pre class="prettyprint lang-js">', '').replace('</pre>', '')
  const { typeList, videoList } = readJson<Partial<Catalogue>>(strictJson(text)) ?? {}
  return {
    typeList: Array.isArray(typeList) ? typeList : [],
    videoList: Array.isArray(videoList) ? videoList : [],
  }
}

/** Turns the text into valid JSON: staff also use single quotes, and commas after the last entry. */
const strictJson = (text: string) =>
  text.replace(/"(?:[^"\\]|\\.)*"|'((?:[^'\\]|\\.)*)'|,(?=\s*[\]}])/g, (found, single?: string) => {
    if (found === ',') return ''
    if (single === undefined) return found
    return `"${single.replace(/\\.|"/g, part => ({ "\\'": "'", '"': '\\"' })[part] ?? part)}"`
  })

const all = '全部'

export const videosOfType = ({ videoList }: Catalogue, type = all) =>
  type === all ? videoList : videoList.filter(video => video.type === type)

/** Tells whether a video is so large that the user is asked before it plays over a mobile network. */
export const isLargeVideo = ({ videoSize = '' }: CatalogueVideo) =>
  parseInt(videoSize.replace('MB', '')) >= 200
